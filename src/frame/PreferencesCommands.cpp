/*
 * Runs the preferences dialog and brings the running program into line with the result.
 * ShowPreferences stores and saves the accepted values first, because the steps after it read
 * CurrentPreferences. A SettingsChange made from the old and the new values then picks the steps
 * in Apply, while the file watcher follows the settings after each accepted dialog.
 */
#include "frame/PreferencesCommands.h"

#include <memory>

#include <wx/frame.h>
#include <wx/menu.h>
#include <wx/msgdlg.h>

#include "app/CommandIds.h"
#include "app/MenuCommands.h"
#include "app/Preferences.h"
#include "frame/AppController.h"
#include "frame/CommandLineWindows.h"
#include "frame/CurrentGame.h"
#include "platform/Appearance.h"
#include "preferences/PreferencesDialog.h"
#include "preferences/SettingsChange.h"
#include "safety/FileChangeWatcher.h"
#include "window/IAppFrame.h"

void PreferencesCommands::ShowPreferences() {
    Preferences& preferences = CurrentPreferences();
    CommandLineWindows& commandLine = controller.CommandLine();
    PreferencesDialog dialog(frame.GetFrameWindow(), preferences,
                             [&](int percent) { commandLine.SetOpacity(percent); });
    // The display would keep the key from the dialog, where the user may want to choose it for something.
    const bool hadGlobalHotkey = globalHotkey.IsRegistered();
    globalHotkey.Unregister();
    const int answer = dialog.ShowModal();
    // Registers the key from the settings as they were, before the answer is looked at, so that a
    // cancelled dialog keeps it too. If the user accepts another key, Apply registers that one
    // afterwards.
    if (hadGlobalHotkey) ApplyGlobalHotkey(false);
    // The dialog can change the overlay's opacity through the callback while it is open, so any
    // answer but OK puts the stored value back.
    if (answer != wxID_OK) return commandLine.SetOpacity(preferences.overlayOpacity);

    // Not a copy from before the dialog: files may have been opened meanwhile, which are remembered.
    const Preferences before = preferences;
    dialog.StoreInto(preferences);
    preferences.Save();
    ApplyFileWatching();
    Apply(SettingsChange(before, preferences, dialog.ColoursWereReset()));
}

void PreferencesCommands::Apply(const SettingsChange& change) {
    if (change.theme) SetApplicationAppearance(CurrentPreferences().theme);
    if (change.code) frame.ApplyFonts();
    if (change.windowColours) frame.ApplyPreferences();
    if (change.globalHotkey) ApplyGlobalHotkey(true);
    if (change.shortcuts) ApplyShortcuts();
    if (change.indentation) frame.ConvertIndentationInAllEditors();
    if (change.layout)
        wxMessageBox("Layout changes take effect on restart.", "Preferences", wxOK | wxICON_INFORMATION,
                     frame.GetFrameWindow());
}

void PreferencesCommands::ApplyShortcuts() {
    const Preferences& preferences = CurrentPreferences();
    ActiveShortcutOverrides() = preferences.shortcuts;

    wxFrame* window = frame.GetFrameWindow();
    // SetMenuBar does not delete the bar that it replaces. This pointer does so at the end of the
    // method, when the new bar is in place.
    const std::unique_ptr<wxMenuBar> old(window->GetMenuBar());
    // The settings may name another layout already.
    const bool isMdiFrame = old->FindItem(CommandId::WindowTileHorz);
    wxMenuBar* bar = AppController::BuildMenuBar(isMdiFrame, frame.GetGameVersion());
    window->SetMenuBar(bar);
    // What changes at run time has to be filled into the new bar again: recent files, open
    // windows, the game and the running engines.
    AppController::UpdateRecentFilesMenu(bar, preferences.recentFiles);
    AppController::UpdateWindowMenu(bar, frame, frame.GetActiveDocumentIndex());
    controller.ShowGameInFront();
    controller.Game().RefreshRunningEngines();
    controller.CommandLine().UpdateOverlayAccelerators();
}

void PreferencesCommands::ApplyFileWatching() {
    FileChangeWatcher& watcher = controller.FileWatcher();
    CurrentPreferences().watchFilesForChanges ? watcher.Start() : watcher.Stop();
}

void PreferencesCommands::ApplyGlobalHotkey(bool interactive) {
    const Preferences& preferences = CurrentPreferences();
    // Switching the shortcut off also gives up a key that was registered earlier.
    if (!preferences.globalHotkeyEnabled) return globalHotkey.Unregister();
    wxString error;
    if (globalHotkey.Register(
            preferences.globalHotkey, [this] { controller.CommandLine().Toggle(); }, error))
        return;
    const wxString message =
        wxString::Format("Couldn't register %s as a global shortcut. %s", preferences.globalHotkey, error);
    if (interactive)
        wxMessageBox(message, "Command Line Shortcut", wxOK | wxICON_EXCLAMATION, frame.GetFrameWindow());
    else
        frame.AppendError(message);
}

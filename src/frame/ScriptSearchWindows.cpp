/*
 * Opens the two search windows on demand and passes news of changed scripts on to them. Both are
 * held by weak references, which turn null when a window is destroyed, so a notification tests
 * each one and skips a window that is not open. Showing references takes care to leave the
 * keyboard with a command line that had it.
 */
#include "frame/ScriptSearchWindows.h"

#include "commandline/CommandLinePanel.h"
#include "frame/AppController.h"
#include "platform/WindowPlace.h"
#include "search/FindReferencesDialog.h"
#include "window/IAppFrame.h"

ScriptSearchFrame& ScriptSearchWindows::ShowScriptSearch() {
    auto& window = controller.OpenPopup(scriptSearch, [this] { return new ScriptSearchFrame(appFrame); });
    window.FocusSearch();
    return window;
}

FindReferencesFrame& ScriptSearchWindows::ShowReferences(const SpeciesKey& classifier,
                                                         FindReferencesTab tab) {
    const auto make = [this] { return new FindReferencesFrame(appFrame); };
    // Whoever types commands goes on with the next one.
    CommandLinePanel* const commandLine = CommandLinePanel::WithPrompt(wxWindow::FindFocus());
    // The focus was looked up before this, because opening a window can move it.
    if (commandLine)
        ShowWithoutKeyboard(controller.FindPopup(findReferences, make));
    else
        controller.OpenPopup(findReferences, make);
    // Both branches must have filled the weak reference by now: it is dereferenced without a test.
    FindReferencesFrame& window = *findReferences;
    window.ShowTab(tab);
    window.StartSearch(classifier);
    // The toolkit names the window's list now, though the prompt still has the keyboard.
    if (commandLine) commandLine->FocusInput();
    return window;
}

void ScriptSearchWindows::AskForReferences() {
    FindReferencesDialog dialog(appFrame.GetFrameWindow());
    // A cancelled dialog leaves an open references window as it is.
    if (dialog.ShowModal() == wxID_OK)
        ShowReferences({dialog.family, dialog.genus, dialog.species}, FindReferencesTab::References);
}

void ScriptSearchWindows::CancelAndReset() {
    if (scriptSearch) scriptSearch->CancelAndReset();
    if (findReferences) findReferences->CancelAndReset();
}

void ScriptSearchWindows::GameScriptsChanged(const wxString& reason) {
    if (scriptSearch) scriptSearch->GameScriptsChanged(reason);
    if (findReferences) findReferences->GameScriptsChanged(reason);
}

void ScriptSearchWindows::OfflineScriptsChanged() {
    if (scriptSearch) scriptSearch->OfflineScriptsChanged();
    if (findReferences) findReferences->OfflineScriptsChanged();
}

/*
 * Carries the colours, fonts, zoom and indentation of the settings to what the window holds.
 * Passes that need colours build them from the preferences and hand the one set round. Script
 * editors take new fonts by being read anew, while other documents and the tool panels apply their
 * preferences. The command line windows belong to the controller and are reached through it.
 */
#include "frame/AppFrameBase.h"

#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/CommandLineWindows.h"
#include "window/ToolPanel.h"

void AppFrameBase::ApplyPreferences() {
    const ThemeColors colours = MakeThemeColors(preferences);
    for (int i = 0; i < GetDocumentCount(); ++i)
        GetDocument(i)->ApplyPreferences(colours);
    for (ToolPanel* panel : ToolPanels())
        panel->ApplyTheme(colours);
    controller->ApplyThemeToToolWindows(colours);
    ApplyThemeToFrame(colours);
    Refresh();
}

void AppFrameBase::ApplyThemeToFrame(const ThemeColors& colours) {
    // The light palette has none: the desktop's own, as in every other window.
    documentArea->SetBackgroundColour(colours.panelBackground);
    SetBackgroundColour(colours.panelBackground);
    SetForegroundColour(colours.panelForeground);
    UpdateLayout();
}

// The same step goes to the script editors, the tool panels and the command line; documents of
// other kinds are left alone.
void AppFrameBase::SetZoom(int step) {
    for (CaosEditorPanel* editor : CaosEditors())
        editor->control->SetZoom(step);
    for (ToolPanel* panel : ToolPanels())
        panel->SetFontSize(step);
    controller->CommandLine().SetZoom(step);
}

void AppFrameBase::ApplyFonts() {
    ApplyThemeToEditors();
    const ThemeColors colours = MakeThemeColors(preferences);
    // ApplyThemeToEditors has already read the script editors anew, so only the other kinds are
    // left for this loop.
    for (int i = 0; i < GetDocumentCount(); ++i)
        if (GetDocument(i)->GetKind() != DocumentKind::Caos) GetDocument(i)->ApplyPreferences(colours);
    for (ToolPanel* panel : ToolPanels())
        panel->ApplyPreferences();
    controller->CommandLine().ApplyPreferences();
}

void AppFrameBase::ApplyThemeToEditors() {
    const ThemeColors colours = MakeThemeColors(preferences);
    for (CaosEditorPanel* editor : CaosEditors())
        editor->ReadAnew(colours);
}

void AppFrameBase::ConvertIndentationInAllEditors() {
    for (CaosEditorPanel* editor : CaosEditors())
        editor->ConvertIndentation();
}

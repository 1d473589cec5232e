/*
 * Builds the page of editor settings in three groups: font, editing and notifications. Most of its
 * check boxes come from two tables that pair a Preferences member with its texts; AddEditing and
 * AddNotifications turn each row into a control, in the order of the table. The other settings are
 * made one by one with the Make methods of the base class.
 */
#include "preferences/EditorPage.h"

#include <wx/checkbox.h>
#include <wx/spinctrl.h>

#include "GameVersion.h"
#include "window/PropertyForm.h"
#include "window/WindowHelpers.h"

namespace {

// One check box. The pointer to a member names a field without needing a Preferences object, so
// the tables can be constants. It fits bool settings alone; others need a control of their own, as
// in AddEditing.
struct Check {
    bool Preferences::*setting;
    const char* label;
    // Rows with only two values, such as that of decodeOnHover, get this default.
    const char* tip = "";
};

using P = Preferences;

// A further check box needs just a row here, and its place in the table is its place on the page.
// Neighbouring literals join into one tip without a gap, so a text that is broken over two lines
// needs its space before the quote.
const Check editingChecks[] = {
    {&P::decodeOnHover, "Decode values on hover"},
    {&P::referenceOnHover, "Show contextual help on hover"},
    {&P::variableDescriptionsOnHover, "Show variable descriptions on hover",
     "Use comments such as '* ov00: panel agent' to explain indexed CAOS variables throughout the script."},
    {&P::collapseMetadataOnOpen, "Collapse metadata comments when opening a file",
     "Collapse the *#CLASS, *#SCRIPT, and *#VAR comments at the top of the file when it opens."},
    {&P::showTickBoundaries, "Show tick boundaries",
     "Draw separator lines below instructions that yield to the next tick"},
    {&P::preserveNewlinesOnReformat, "Preserve newlines when reformatting"},
    {&P::reformatOnPaste, "Reformat pasted text",
     "Automatically re-indent multi-line text when it is pasted. Disable to paste verbatim."},
    {&P::indentComments, "Indent comments with surrounding code",
     "Align comments with the surrounding code when reformatting. Turn this off to align them with the left "
     "margin."},
    {&P::autoIndentWhileTyping, "Auto-indent the current line while typing",
     "Adjust the current line's indentation when you pause typing. Enter always indents the new line."},
    {&P::tabCompletion, "Tab completes CAOS keywords",
     "Press Tab to complete the keyword you are typing. Tab indents when there are no auto-completions "
     "available."},
    {&P::autoRecoveryEnabled, "Save recovery copies",
     "Save a recovery copy of unsaved edits so you can restore them after a crash."},
    {&P::watchFilesForChanges, "Watch open files for external changes",
     "When a file is modified outside the editor, prompt to reload it."},
};

const Check notificationChecks[] = {
    {&P::errorBeep, "Play a sound for script errors and warnings",
     "Play the system alert sound when checking or injecting a script finds an error or warning. See Error "
     "Output for details."},
    {&P::errorPopup, "Show a dialog for script errors and warnings",
     "Show a dialog summarizing the problem count, in addition to the Error Output panel."},
};

} // namespace

EditorPage::EditorPage(wxWindow* notebook, const Preferences& shown) : SettingsPage(notebook, shown) {
    // The groups appear on the page in the order of these calls.
    AddFont();
    AddEditing();
    AddNotifications();
}

void EditorPage::AddFont() {
    PropertyForm* form = AddForm(AddGroup("Editor Font"));
    form->AddRow("Font:", MakeFontName(&P::fontName));
    form->AddRow("Size:", MakeNumber(&P::fontSize, 6, 72), PropertyForm::Width::Natural);
}

void EditorPage::AddEditing() {
    wxSizer* group = AddGroup("Editor");
    PropertyForm* form = AddForm(group);

    // Number and unit share one row of the form, so they go into a sizer that AddRow takes like a
    // single control.
    auto* indentation = new wxBoxSizer(wxHORIZONTAL);
    indentation->Add(MakeNumber(&P::tabWidth, 1, 8), InRow(*this, 5));
    // The bool in each pair is the value of indentUseTabs that the text stands for: "tabs" is
    // true.
    wxChoice* character = MakeChoice<bool>(&P::indentUseTabs, {{"spaces", false}, {"tabs", true}}, 0, 110);
    character->SetToolTip("Sets the number of spaces per indent and the display width of a tab.");
    indentation->Add(character, InRow(*this));
    form->AddRow("Tab Width:", indentation, PropertyForm::Width::Natural);

    Options<GameVersion> games;
    // Counts through the enumerators from 1 up to and including SM, so a value of 0 is not
    // offered. This needs values without gaps, and a game added behind SM would be left out until
    // the bound is changed.
    for (int game = 1; game <= static_cast<int>(GameVersion::SM); ++game)
        games.emplace_back(GameDisplayName(static_cast<GameVersion>(game)), static_cast<GameVersion>(game));
    form->AddRow("Default Syntax:", MakeChoice(&P::defaultGameVersion, games, 2, 220),
                 PropertyForm::Width::Natural);

    for (const Check& check : editingChecks)
        AddToGroup(group, MakeCheck(check.setting, check.label, check.tip));
    AddHint(group, "Default syntax is used when no game is detected at startup.");
}

void EditorPage::AddNotifications() {
    // These rows have a table of their own because they go into a separate group.
    wxSizer* group = AddGroup("Error Notifications");
    for (const Check& check : notificationChecks)
        AddToGroup(group, MakeCheck(check.setting, check.label, check.tip));
}

/*
 * Drives the preferences dialog through its real controls and checks what it stores. Open builds a
 * dialog from the fixture's preferences, the helpers find controls by type and label and send them
 * events, and StoreInto copies the result into another Preferences. Whole sets of settings are
 * compared as the text of their saved files. Modal windows that open on the way are answered by
 * DialogUser and ModalAnswers, which have to exist before the button is pressed.
 */
#include "preferences/PreferencesDialog.h"

#include <fstream>
#include <sstream>

#include <gtest/gtest.h>

#include <wx/clrpicker.h>
#include <wx/listctrl.h>
#include <wx/notebook.h>
#include <wx/spinctrl.h>
#include <wx/wx.h>

#include "app/MenuCommands.h"
#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "platform/Appearance.h"
#include "preferences/ShortcutCaptureDialog.h"
#include "support/DialogUser.h"
#include "support/FindWindow.h"
#include "support/ModalAnswers.h"
#include "support/Waiting.h"

namespace {

struct PreferencesDialogs : testing::Test {
    PreferencesDialog Open() {
        return {nullptr, preferences, [this](int percent) { previewed = percent; }};
    }

    template <typename Control>
    static Control& Labelled(const wxWindow& dialog, const wxString& label) {
        auto* control = Find<Control>(dialog.GetChildren(),
                                      [&](const Control& each) { return each.GetLabel() == label; });
        EXPECT_TRUE(control) << label;
        return *control;
    }
    // Sends the event directly, so no mouse or visible window is needed. The handler, with any
    // modal dialog it opens, has finished when this returns.
    static void Press(const wxWindow& dialog, const wxString& label) {
        auto& button = Labelled<wxButton>(dialog, label);
        wxCommandEvent event(wxEVT_BUTTON, button.GetId());
        event.SetEventObject(&button);
        button.ProcessWindowEvent(event);
    }

    // Saving writes to the one settings path of the program, so the file is removed again and the
    // next caller starts without it.
    static std::string SettingsFileOf(const Preferences& preferences) {
        preferences.Save();
        std::ostringstream content;
        content << std::ifstream(Preferences::GetConfigPath().utf8_string()).rdbuf();
        wxRemoveFile(Preferences::GetConfigPath());
        return content.str();
    }

    Preferences preferences;
    int previewed = 0;
};

// Everything that the dialog sets has another value than at first.
Preferences OtherSettings() {
    Preferences other;
    using P = Preferences;
    // Pointers to members let one loop flip each switch, whatever its default is. A new switch of
    // the dialog belongs in this list, or the round trip would not notice if it were lost.
    for (bool P::*setting : {&P::indentUseTabs,
                             &P::decodeOnHover,
                             &P::referenceOnHover,
                             &P::variableDescriptionsOnHover,
                             &P::collapseMetadataOnOpen,
                             &P::preserveNewlinesOnReformat,
                             &P::reformatOnPaste,
                             &P::indentComments,
                             &P::autoIndentWhileTyping,
                             &P::tabCompletion,
                             &P::rememberOverlayPosition,
                             &P::attachToGame,
                             &P::assumeHots,
                             &P::globalHotkeyEnabled,
                             &P::commandLineUseEditorFont,
                             &P::errorBeep,
                             &P::errorPopup,
                             &P::autoRecoveryEnabled,
                             &P::watchFilesForChanges,
                             &P::showTickBoundaries,
                             &P::confirmReplaceScript,
                             &P::scriptoriumAutoLoad})
        other.*setting = !(other.*setting);
    other.layoutMode = 0;
    other.theme = 1;
    // The spaces around the name, like the one after the wiki address, have to survive the
    // dialog's text fields.
    other.fontName = " my font ";
    other.fontSize = 17;
    other.tabWidth = 7;
    other.wikiUrlTemplate = "https://example.org/%s ";
    other.overlayOpacity = 33;
    other.globalHotkey = "Ctrl+F7";
    other.commandLineFontName = "";
    other.commandLineFontSize = 21;
    other.defaultGameVersion = GameVersion::SM;
    // An override whose name the program does not know must be kept, not dropped, when the dialog
    // stores the colours. The shortcut of "no.command" below tests the same for commands.
    other.lightColourOverrides = {{"editorCaret", *wxRED}, {"from another version", *wxBLUE}};
    other.darkColourOverrides = {{"diffPaddingBg", *wxGREEN}};
    other.shortcuts = {{"file.save", ""}, {"file.new", "F4"}, {"no.command", "F2"}};
    return other;
}

} // namespace

TEST_F(PreferencesDialogs, ShowAndStoreEverySetting) {
    preferences = OtherSettings();
    const PreferencesDialog dialog = Open();
    // Starts from the defaults, so a setting that StoreInto forgets keeps its default and shows up
    // as a difference in the saved text.
    Preferences stored;
    dialog.StoreInto(stored);
    EXPECT_EQ(SettingsFileOf(stored), SettingsFileOf(preferences));
    EXPECT_TRUE(stored.rememberOverlayPosition);
    EXPECT_FALSE(dialog.ColoursWereReset());
}

TEST_F(PreferencesDialogs, ColoursOfBothPalettesCanBeChangedAndReset) {
    preferences.theme = 0;
    preferences.darkColourOverrides = {{"editorCaret", *wxRED}};
    const PreferencesDialog dialog = Open();
    auto& light = Labelled<wxRadioButton>(dialog, "Light");
    auto& dark = Labelled<wxRadioButton>(dialog, "Dark");
    // SetValue changes the button without sending an event, so the event that a click would cause
    // is sent by hand.
    const auto show = [](wxRadioButton& palette) {
        palette.SetValue(true);
        wxCommandEvent event(wxEVT_RADIOBUTTON, palette.GetId());
        palette.ProcessWindowEvent(event);
    };
    // Takes the first colour picker of the dialog, which belongs to "editorBackground", as the
    // stored names below show.
    auto* background = Find<wxColourPickerCtrl>(dialog.GetChildren(), [](auto&) { return true; });
    Preferences stored;

    background->SetColour(*wxBLUE);
    // The blue has to be remembered for the light palette when the picker changes over to the dark
    // one.
    show(dark);
    EXPECT_EQ(background->GetColour(), ThemeColors(1).editorBackground);
    background->SetColour(*wxGREEN);
    dialog.StoreInto(stored);
    // Each palette keeps its own changes. The red caret was there from the start and was never
    // touched, yet it stays next to the new green.
    EXPECT_EQ(stored.lightColourOverrides, (std::map<wxString, wxColour>{{"editorBackground", *wxBLUE}}));
    EXPECT_EQ(stored.darkColourOverrides,
              (std::map<wxString, wxColour>{{"editorBackground", *wxGREEN}, {"editorCaret", *wxRED}}));

    Press(dialog, "Reset Colors to Theme Defaults");
    show(light);
    // Choosing the default colour by hand counts as no change, so no override is stored for it.
    background->SetColour(ThemeColors(0).editorBackground);
    dialog.StoreInto(stored);
    EXPECT_TRUE(stored.lightColourOverrides.empty() && stored.darkColourOverrides.empty());
    EXPECT_TRUE(dialog.ColoursWereReset());
}

TEST_F(PreferencesDialogs, TheLightPaletteIsLightInADarkProgram) {
    // The light palette has to keep its plain white and black while the program itself appears
    // dark.
    SetApplicationAppearance(1);
    EXPECT_EQ(ThemeColors(0).commandLineBackground, *wxWHITE);
    EXPECT_EQ(ThemeColors(0).commandLineResult, *wxBLACK);
    // The appearance holds for the whole program, so it must not stay dark for the tests that
    // follow.
    SetApplicationAppearance(2);
}

TEST_F(PreferencesDialogs, ACommandGetsAnotherShortcut) {
    const PreferencesDialog dialog = Open();
    auto* list = Find<wxListView>(dialog.GetChildren(), [](auto&) { return true; });
    const long save = list->FindItem(-1, "Save");
    // Presses "Change..." with a helper waiting that enters `shortcut` and confirms, then returns
    // what the list shows for Save.
    const auto rebind = [&](const char* shortcut) {
        const DialogUser<ShortcutCaptureDialog> user([=](ShortcutCaptureDialog& capture) {
            capture.shortcut = shortcut;
            return wxID_OK;
        });
        Press(*list->GetParent(), "Change...");
        return list->GetItemText(save, 1);
    };
    Preferences stored;
    list->Select(save);
    EXPECT_EQ(rebind("F4"), "F4");
    {
        // The answers are used in order. Ctrl+O belongs to another command, so No leaves F4 in
        // place and the second try, with Yes, assigns it.
        const ModalAnswers questions{wxID_NO, wxID_YES};
        EXPECT_EQ(rebind("Ctrl+O"), "F4");
        EXPECT_EQ(rebind("Ctrl+O"), "Ctrl+O");
        // The command's own label ends in three dots, and the full stop of the sentence makes the
        // fourth.
        EXPECT_EQ(questions.messages[0],
                  "Ctrl+O is already used by Open....\n\nAssign it to \"Save\" as well?");
    }
    EXPECT_EQ(rebind(""), "(none)");
    dialog.StoreInto(stored);
    // An empty text is an override of its own, meaning that the command has no shortcut. The F4
    // and Ctrl+O tried before leave no trace.
    EXPECT_EQ(stored.shortcuts, (ShortcutOverrideMap{{"file.save", ""}}));

    Press(*list->GetParent(), "Reset");
    EXPECT_EQ(list->GetItemText(save, 1), "Ctrl+S");
    // The row must stay selected, so that the buttons still apply to the same command.
    EXPECT_EQ(list->GetFirstSelected(), save);
}

TEST_F(PreferencesDialogs, AHotkeyWithoutATextIsDisabled) {
    // Enabled but without a key is a state that the dialog must not store.
    preferences.globalHotkey = "";
    preferences.globalHotkeyEnabled = true;
    Preferences stored;
    Open().StoreInto(stored);
    EXPECT_FALSE(stored.globalHotkeyEnabled);
}

TEST_F(PreferencesDialogs, TheWheelScrollsThePageAndChangesNothing) {
    PreferencesDialog dialog = Open();
    dialog.Show();
    auto* notebook = Find<wxNotebook>(dialog.GetChildren(), [](auto&) { return true; });
    // Controls on hidden pages are not on the screen, so the page has to be chosen, and given time
    // to appear, before a spin control is looked for.
    notebook->SetSelection(1);
    Wait(200);
    auto* size = Find<wxSpinCtrl>(notebook->GetChildren(), [](auto& each) { return each.IsShownOnScreen(); });
    const int before = size->GetScreenPosition().y;
    wxMouseEvent wheel(wxEVT_MOUSEWHEEL);
    wheel.m_wheelDelta = 120;
    // A rotation of -120 with a delta of 120 is one notch downwards.
    wheel.m_wheelRotation = -120;
    wheel.m_linesPerAction = 3;
    size->ProcessWindowEvent(wheel);
    // Scrolling down moves the content up, so the control's position gets smaller. A spin control
    // that used the wheel itself would have changed its value instead.
    EXPECT_LT(size->GetScreenPosition().y, before);
    EXPECT_EQ(size->GetValue(), 10);
}

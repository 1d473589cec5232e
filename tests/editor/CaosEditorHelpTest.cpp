/*
 * Drives the help that the script editor gives about the place under the mouse: the context menu,
 * the popups with explanations and the call tips. A backquote in a test text marks that place;
 * Load removes it and returns its position, which MenuAt and Hover pass on. Choose then acts on
 * the menu that MenuAt kept, while PopupText reads whatever popup is open. What the editor asks of
 * other windows ends up as a string in the frame's request. Several tests move the real mouse
 * pointer, so they depend on the window being on screen and on the waits between steps.
 */
#include <wx/html/htmlwin.h>
#include <wx/popupwin.h>
#include <wx/uiaction.h>

#include "app/CommandIds.h"
#include "editor/EditorFixture.h"
#include "editor/EditorMarks.h"
#include "editor/EditorPopup.h"
#include "support/ShippedGame.h"
#include "window/Clipboard.h"

namespace {

class EditorHelp : public EditorFixture {
protected:
    EditorHelp() { SetGame(GameVersion::C3); }

    // The frame and the lexer hold separate pointers to the syntax, so both are switched. A text
    // loaded before the switch keeps its old styling, so SetGame has to come before Load.
    void SetGame(GameVersion game) {
        ShippedGame& shipped = ShippedGame::Of(game);
        frame.gameVersion = game;
        frame.syntax = &shipped.syntax;
        frame.reference = &shipped.reference;
        frame.decodeInfo = &shipped.decodeInfo;
        editor->lexer.syntax = &shipped.syntax;
    }

    // Loads a text and gives the place of the '`' in it.
    int Load(std::string text) {
        // The mark must be there: without it find gives npos and erase throws. For "attr 1`98" the
        // result is 6, the place of the 9 in "attr 198".
        const std::size_t mark = text.find('`');
        text.erase(mark, 1);
        editor->LoadText(wxString::FromUTF8(text));
        // Styles the text to its end now instead of when it is next painted, so that what looks at
        // the styles does not meet an unstyled word.
        control->Colourise(0, -1);
        return static_cast<int>(mark);
    }

    // The labels above "Cut", a dash for each separator.
    std::string MenuAt(const std::string& text) {
        // The menu stays in a member because Choose needs it after this method has returned.
        menu = editor->BuildContextMenu(Load(text));
        std::string labels;
        for (const wxMenuItem* item : menu->GetMenuItems()) {
            if (item->GetId() == CommandId::EditCut) break;
            // An item ends with a bar and a separator is a bare dash, so one item followed by a
            // separator reads "Open CAOS2PRAY in Wiki|-".
            labels += item->IsSeparator() ? "-" : item->GetItemLabelText().utf8_string() + '|';
        }
        return labels;
    }

    // Sends the command to the menu directly without showing it. The label must match an item,
    // since FindItem gives wxNOT_FOUND otherwise and the event would reach no command. One menu
    // can serve several choices in a row.
    void Choose(const wxString& label) {
        wxCommandEvent event(wxEVT_MENU, menu->FindItem(label));
        menu->ProcessEvent(event);
    }

    // Rests the mouse on the marked character.
    void Hover(const std::string& text) { HoverAt(Load(text)); }
    // Takes the pointer off the text first, so that a popup of an earlier call is gone. The
    // pointer then really moves to the word, a few pixels inside the character, but the dwell
    // event is sent by hand, which saves waiting for the control's own dwell time.
    void HoverAt(int position) {
        LeaveText();
        const wxPoint point = control->PointFromPosition(position) + wxPoint(2, 5);
        wxUIActionSimulator().MouseMove(control->ClientToScreen(point));
        Wait(50);
        wxStyledTextEvent event(wxEVT_STC_DWELLSTART);
        event.SetX(point.x);
        event.SetY(point.y);
        control->ProcessWindowEvent(event);
    }

    // The point lies near the lower right corner of the 700 by 500 window, clear of the short
    // texts used here. The wait gives an open popup time to notice that the mouse has gone.
    void LeaveText() {
        wxUIActionSimulator().MouseMove(control->ClientToScreen(wxPoint(600, 450)));
        Wait(150);
    }

    wxWindow* FindPopup() {
        for (wxWindow* child : editor->GetChildren())
            if (wxDynamicCast(child, wxPopupWindow)) return child;
        return nullptr;
    }

    // There are two kinds of popup, told apart by the name of the child window: plain text in
    // "text" and a page in "htmlWindow". No popup gives an empty string, which the tests use as
    // the sign that it has closed.
    wxString PopupText() {
        wxWindow* popup = FindPopup();
        if (!popup) return "";
        if (auto* text = wxDynamicCast(popup->FindWindow("text"), wxTextCtrl)) return text->GetValue();
        return wxDynamicCast(popup->FindWindow("htmlWindow"), wxHtmlWindow)->ToText();
    }

    std::unique_ptr<wxMenu> menu;
};

} // namespace

TEST_F(EditorHelp, ContextMenuOffersWhatIsUnderTheMouse) {
    // An empty string means that nothing is offered above "Cut": on blank space, in a comment, on
    // a plain number, or on a "*#" line that is not the first. Several offers can meet in one
    // place, as on SIMP, which is part of a command and also has the classifier 2 15 1000 behind
    // it.
    const struct {
        const char* text;
        const char* labels;
    } cases[] = {
        {"inst `\n", ""},
        {"* doif `targ", ""},
        {"*# Pray-File \"`x\"", "Open CAOS2PRAY in Wiki|-"},
        {"inst\n*# `Pray-File", ""},
        {"attr 1`98", "Decode ATTR Value '198'|Show ATTR in Value Reference|-"},
        {"NEW: `simp 2 15 1000 \"x\" 1 0 0",
         "Look Up 'NEW: SIMP'|Open 'NEW: SIMP' in Wiki|-Find All References to 2 15 1000|-"},
        {"a`ttr 198", "Look Up 'ATTR'|Open 'ATTR' in Wiki|Show ATTR in Value Reference|-"},
        {"gsub f`oo", "Go to SUBR FOO|-"},
        {"`subr foo\nretn", "Look Up 'SUBR'|Open 'SUBR' in Wiki|-"
                            "Go to First GSUB FOO|Go to Matching Block (SUBR)|-"},
        {"setv va00 `5", ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(MenuAt(c.text), c.labels) << c.text;

    // The same kind of first line leads to another page in this game, and the "#" of "gnd#" has to
    // count as part of the word.
    SetGame(GameVersion::C1);
    EXPECT_EQ(MenuAt("*# `x"), "Open CAOS2COB in Wiki|-");
    EXPECT_EQ(MenuAt("setv var0 g`nd# 5"), "Look Up 'GND#'|Open 'GND#' in Wiki|-");
}

TEST_F(EditorHelp, ContextMenuActsOnItsTarget) {
    MenuAt("new: `simp 2 15 1000 \"x\" 1 0 0");
    Choose("Look Up 'NEW: SIMP'");
    EXPECT_EQ(frame.request, "reference new: simp");
    Choose("Find All References to 2 15 1000");
    EXPECT_EQ(frame.request, "references 2 15 1000");

    MenuAt("attr `198");
    Choose("Show ATTR in Value Reference");
    // The frame writes the table's id and then the value, so this is table 0 with 198 selected.
    EXPECT_EQ(frame.request, "table 0 198");
    Choose("Decode ATTR Value '198'");
    EXPECT_TRUE(PopupText().Contains("Suffer Physics"));
    Wait(250);
    EXPECT_FALSE(PopupText().empty()) << "it stays until the next click or key";

    MenuAt("doif 1 eq 1\nelse\n`endi\ngsub foo\ngsub foo\nsubr foo\nretn");
    Choose("Go to Matching Block (ENDI)");
    EXPECT_EQ(control->GetCurrentLine(), 1);
    MenuAt("doif 1 eq 1\nelse\nendi\ngsub foo\ngsub foo\nsubr `foo\nretn");
    Choose("Go to First GSUB FOO");
    EXPECT_EQ(control->GetCurrentLine(), 3);
    // MarkerGet returns one bit for each marker, so the comparison also proves that the line has
    // no other marker.
    EXPECT_EQ(control->MarkerGet(3), 1 << flashMarker);
}

TEST_F(EditorHelp, MouseAtRestExplainsNumbersAndCommands) {
    Hover("attr `198");
    EXPECT_TRUE(PopupText().StartsWith("ATTR = 198"));
    // The same number now falls back to the reference text of the command that it belongs to.
    preferences.decodeOnHover = false;
    Hover("attr `198");
    EXPECT_TRUE(PopupText().StartsWith("ATTR (command) attributes (integer)")) << PopupText();
    Hover("inst\nnew: s`imp 2 15 1000 \"x\" 1 0 0");
    EXPECT_TRUE(PopupText().StartsWith("NEW: SIMP (command)")) << PopupText();

    // A command's name explains nothing inside a comment, a string or a "*#" line, and an unknown
    // word has no reference entry.
    for (const char* text : {"inst\n* a`ttr", "inst\nouts \"a`ttr\"", "inst\n`foo", "*# `attr"}) {
        Hover(text);
        EXPECT_EQ(PopupText(), "") << text;
    }
    preferences.referenceOnHover = false;
    Hover("attr `198");
    EXPECT_EQ(PopupText(), "");
}

TEST_F(EditorHelp, PagesLoadNothing) {
    // Notes each location it is asked about and declines it, so that any attempt to load an image
    // or follow a link leaves a trace.
    struct Recorder : wxFileSystemHandler {
        bool CanOpen(const wxString& location) override {
            asked += location;
            return false;
        }
        wxFSFile* OpenFile(wxFileSystem&, const wxString&) override { return nullptr; }
        wxString asked;
    };
    auto* recorder = new Recorder;
    wxFileSystem::AddHandler(recorder);
    wxWindow* popup = OpenHtmlPopup(editor, "<img src=\"nowhere:a.gif\"><a href=\"nowhere:b\">b</a>", {0, 0});
    auto* page = wxDynamicCast(popup->FindWindow("htmlWindow"), wxHtmlWindow);
    page->OnLinkClicked(wxHtmlLinkInfo("nowhere:b"));
    EXPECT_EQ(recorder->asked, "");
    // wxFileSystem keeps the handlers it is given. RemoveHandler takes this one out of the list
    // and hands it back, so it can be deleted here.
    delete wxFileSystem::RemoveHandler(recorder);
}

TEST_F(EditorHelp, AltClickExplainsUntilTheNextKey) {
    // With both hover settings off, the explanation can only come from the click.
    preferences.decodeOnHover = preferences.referenceOnHover = false;
    const wxPoint point = control->PointFromPosition(Load("attr `198")) + wxPoint(2, 5);
    wxMouseEvent click(wxEVT_LEFT_DOWN);
    click.SetAltDown(true);
    click.SetPosition(point);
    control->ProcessWindowEvent(click);
    EXPECT_TRUE(PopupText().StartsWith("ATTR (command) attributes (integer)")) << PopupText();
    wxKeyEvent key(wxEVT_KEY_DOWN);
    control->ProcessWindowEvent(key);
    EXPECT_EQ(PopupText(), "");
}

TEST_F(EditorHelp, PopupGoesWhenTheMouseLeavesTheWord) {
    frame.editor = nullptr; // a window beside the documents is active
    Hover("attr 198 a`ttr 198\n\n\n\n\ninst");
    // The mouse rests on the word all this time, so the popup has to outlast the wait.
    Wait(250);
    EXPECT_FALSE(PopupText().empty());
    LeaveText();
    EXPECT_TRUE(PopupText().empty());
}

TEST_F(EditorHelp, AClickThroughAnExplanationGoesToTheTextBelow) {
    Hover("a`ttr 198\n\n\nsetv va00 5\n");
    wxUIActionSimulator mouse;
    const wxPoint below = control->PointFromPosition(control->PositionFromLine(3) + 4) + wxPoint(1, 5);
    mouse.MouseMove(control->ClientToScreen(below));
    Wait(150);
    ASSERT_FALSE(PopupText().empty());
    mouse.MouseClick();
    Wait(150);
    EXPECT_TRUE(PopupText().empty());
    EXPECT_EQ(control->GetCurrentPos(), control->PositionFromLine(3) + 4);
}

TEST_F(EditorHelp, ALaterDoubleClickMarksAWordOfTheExplanation) {
    for (const char* text : {"a`ttr 198", "attr `198"}) {
        // Known content shows whether the copy below did anything, also in the second round, where
        // "ATTR" would otherwise be left over from the first.
        CopyToClipboard("before");
        Hover(text);
        const int caret = control->GetCurrentPos();
        wxUIActionSimulator mouse;
        mouse.MouseMove(FindPopup()->ClientToScreen(wxPoint(15, 15)));
        Wait(1100);
        mouse.MouseDblClick();
        Wait(150);
        // Pressing Ctrl comes before a copy by keyboard, so this key must not close the popup as
        // others do.
        wxKeyEvent key(wxEVT_KEY_DOWN);
        key.m_keyCode = WXK_CONTROL;
        control->ProcessWindowEvent(key);
        editor->Copy();
        EXPECT_EQ(ReadClipboardText().Trim(), "ATTR");
        // An unmoved caret shows that the double click stayed in the popup and did not go through
        // to the text.
        EXPECT_EQ(control->GetCurrentPos(), caret);
    }
}

TEST_F(EditorHelp, WhatIsMarkedInThePopupIsCopied) {
    const struct {
        const char* text;
        const char* marked;
    } cases[] = {{"a`ttr 198", "ATTR (comm"}, {"attr `198", "ATTR = 198"}};
    wxUIActionSimulator user;
    for (const auto& c : cases) {
        Hover(c.text);
        wxWindow* popup = FindPopup();
        ASSERT_TRUE(popup);
        const wxPoint start = popup->ClientToScreen(wxPoint(8, 15));
        user.MouseMove(start);
        Wait(50);
        user.MouseDown();
        Wait(50);
        // The width in pixels covers a varying number of characters, so the check below compares
        // just the beginning of what was copied.
        user.MouseMove(start + wxPoint(120, 0));
        Wait(50);
        user.MouseUp();
        Wait(50);
        wxKeyEvent key(wxEVT_KEY_DOWN);
        key.m_keyCode = WXK_CONTROL;
        control->ProcessWindowEvent(key);
        editor->Copy();
        EXPECT_TRUE(ReadClipboardText().StartsWith(c.marked)) << ReadClipboardText();
        EXPECT_EQ(PopupText(), "");
    }
}

TEST_F(EditorHelp, TipsTellFindingsAndVariables) {
    Hover("*#VAR va00 speed\nsetv `va00 1");
    EXPECT_TRUE(control->CallTipActive());
    EXPECT_EQ(PopupText(), "");
    control->CallTipCancel();

    preferences.variableDescriptionsOnHover = preferences.referenceOnHover = false;
    // The text is still loaded. Four characters before its end is inside the "va00" of "setv va00
    // 1".
    HoverAt(control->GetLength() - 4);
    EXPECT_FALSE(control->CallTipActive());
    Hover("inst\nbo`gus");
    EXPECT_TRUE(control->CallTipActive());
    wxUIActionSimulator().MouseMove(10, 10); // outside of the window
    Wait(500);                               // the control still takes it for resting on the word
    EXPECT_FALSE(control->CallTipActive());
}

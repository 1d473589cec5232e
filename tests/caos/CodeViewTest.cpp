/*
 * Checks a real code view: styling, themes, HTML export and completion at the caret. The fixture
 * connects a wxStyledTextCtrl to a CAOSLexer, which styles text when the control asks for it.
 * Tests set a text, force a full styling pass and compare the style of each byte as a string of
 * digits. The themes read the current preferences, so these are set before the first theme is
 * applied.
 */
#include <wx/frame.h>
#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CAOSLexer.h"
#include "caos/CodeHtmlExport.h"
#include "caos/CodeTheme.h"
#include "caos/CommandCompletion.h"
#include "support/SmallSyntax.h"
#include "window/CodeText.h"

namespace {

// A code view as the program's windows make it.
class CaosCodeView : public testing::Test {
protected:
    CaosCodeView() {
        SetCurrentPreferences(&preferences);
        // The control does no lexing of its own here. It sends this event when it needs styles up
        // to a position, and the lexer supplies them.
        control.Bind(wxEVT_STC_STYLENEEDED,
                     [this](wxStyledTextEvent& event) { lexer.Style(&control, event.GetPosition()); });
        ApplyEditorTheme(lexer, &control, &syntax, ThemeColors(1));
        SetUpCompletionList(control);
    }
    // The global pointer refers to a member of this fixture, so it is cleared before that member
    // is destroyed.
    ~CaosCodeView() override { SetCurrentPreferences(nullptr); }

    void SetText(const wxString& text) {
        SetCodeText(control, text);
        // Styling otherwise waits until the text is needed on screen. This asks for the whole text
        // at once, so that Styles has something to read.
        control.Colourise(0, -1);
    }
    // One hexadecimal digit for each byte, not each character. This lines up with the text only
    // while style numbers stay below 16.
    wxString Styles() {
        wxString result;
        for (int i = 0; i < control.GetLength(); ++i)
            result += wxString::Format("%x", control.GetStyleAt(i));
        return result;
    }

    Preferences preferences;
    const CAOSSyntax syntax = SmallSyntax();
    wxFrame frame{nullptr, wxID_ANY, ""};
    // The frame is the parent and deletes the control, so a reference is enough.
    wxStyledTextCtrl& control = *new wxStyledTextCtrl(&frame);
    CAOSLexer lexer;
};

} // namespace

TEST_F(CaosCodeView, StylesFollowTheText) {
    // A line that begins with *# has style 9 only ahead of the first code. The same line after
    // inst is an ordinary comment, style 7.
    SetText("*#a\n* b\ninst\n*#a");
    EXPECT_EQ(Styles(), "9990"
                        "7770"
                        "11110"
                        "777");
    // Lines count from 0, so this is the line of inst.
    EXPECT_EQ(lexer.firstCodeLine, 2);

    // Code in front turns the old first line into an ordinary comment. An edit can thus change the
    // style of lines below it that were not touched.
    control.InsertText(0, "inst\n");
    control.Colourise(0, -1);
    EXPECT_EQ(Styles(), "11110"
                        "7770"
                        "7770"
                        "11110"
                        "777");

    // Takes out the five bytes inserted above, and the directive gets its style back.
    control.DeleteRange(0, 5);
    control.Colourise(0, -1);
    EXPECT_EQ(Styles(), "9990"
                        "7770"
                        "11110"
                        "777");

    // A whole pass and one that begins in the middle of a line agree.
    control.InsertText(9, "setv va00 5 ");
    control.Colourise(0, -1);
    EXPECT_EQ(Styles(), "9990"
                        "7770"
                        "88888"
                        "0"
                        "3333"
                        "0"
                        "5"
                        "0"
                        "888"
                        "0"
                        "777");
}

TEST_F(CaosCodeView, WhatFollowsADirectivesValueKeepsItsStyle) {
    SetText("* b = 1 c\n");
    // Turns a comment that is already styled into a directive. The " c" behind the value 1 is
    // expected to end with 77, the style it had as part of the comment.
    control.InsertText(1, "#");
    control.Colourise(0, -1);
    EXPECT_EQ(Styles(), "99"
                        "0"
                        "9"
                        "000"
                        "5"
                        "77"
                        "0");
}

TEST_F(CaosCodeView, WithoutADictionaryAllIsPlain) {
    const CAOSSyntax empty;
    // The cast gives both elements one type, which the list needs for its deduction. A null
    // dictionary and an empty one must behave alike.
    for (const CAOSSyntax* none : {static_cast<const CAOSSyntax*>(nullptr), &empty}) {
        SetText("inst \"a\" * b");
        ApplyEditorTheme(lexer, &control, none, ThemeColors(0));
        SetText("inst \"a\" * b");
        EXPECT_EQ(Styles(), wxString('0', 12));
    }
}

TEST_F(CaosCodeView, TheCommandLineKnowsSlashCommands) {
    const std::vector<wxString> builtin = {"help"};
    // The lexer keeps only a pointer, so the vector has to live as long as text is being styled.
    lexer.builtinSlashNames = &builtin;
    lexer.commandLineMode = true;
    SetText("\n/help 5");
    // The slash shares the style of its word, and the empty line before it does no harm. Ordinary
    // words are still coloured in this mode, as the next text shows.
    EXPECT_EQ(Styles(), "0aaaaa05");
    SetText("inst");
    EXPECT_EQ(Styles(), "1111");
}

TEST_F(CaosCodeView, Themes) {
    SetText("inst");
    const wxColour dark = control.StyleGetForeground(1);
    // Remembered because the plain theme further down must keep this margin while it closes margin
    // 2.
    const int numberMargin = control.GetMarginWidth(0);
    EXPECT_EQ(dark, ThemeColors(1).syntaxCommand);
    EXPECT_TRUE(control.StyleGetBold(4));
    EXPECT_EQ(control.GetMarginWidth(2), 16);

    ApplyEditorTheme(lexer, &control, &syntax, ThemeColors(0));
    EXPECT_EQ(control.StyleGetForeground(1), ThemeColors(0).syntaxCommand);
    // A change of theme alters the colours and leaves the styles in the text as they were.
    EXPECT_EQ(Styles(), "1111");

    ApplyPlainTextTheme(&control, ThemeColors(0));
    // The plain theme also resets the styles already set in the text, without another pass.
    EXPECT_EQ(Styles(), "0000");
    EXPECT_EQ(control.GetMarginWidth(0), numberMargin);
    EXPECT_EQ(control.GetMarginWidth(2), 0);
}

TEST_F(CaosCodeView, ExportsHtml) {
    preferences.fontName = "Mono";
    // The constructor has applied a theme with the earlier font, so it is applied again to pick up
    // the new name.
    ApplyEditorTheme(lexer, &control, &syntax, ThemeColors(1));
    SetText(wxString::FromUTF8("inst inst\r\noutv < \t5 new: simp \"\xc3\xa9\" "));
    // Neighbouring words of the same look share one span, even across spaces and a line break,
    // which comes out as \n. "new:" and "simp" have one colour but differ in weight, so they get a
    // span each. Text in the default colour gets none.
    const wxString expected = wxString::FromUTF8(
        "<pre style=\"display:inline-block;box-sizing:border-box;max-width:100%;margin:0;background:#1E1E1E;"
        "color:#D4D4D4;font-family:'Mono',monospace;font-size:10pt;padding:12px 14px;border:1px solid "
        "#555555;"
        "border-radius:6px;line-height:1.4;overflow-x:auto;\">"
        "<span style=\"color:#569CD6;\">inst inst\noutv</span> &lt; \t<span "
        "style=\"color:#B5CEA8;\">5</span> "
        "<span style=\"color:#569CD6;font-weight:bold;\">new:</span> <span "
        "style=\"color:#569CD6;\">simp</span> "
        "<span style=\"color:#CE9178;\">\"\xc3\xa9\"</span> </pre>");
    EXPECT_EQ(ExportCodeAsHtml(&control, 0, control.GetLength()), expected);
    // An empty range gives an empty string without the surrounding pre element, and so does a null
    // control.
    EXPECT_EQ(ExportCodeAsHtml(&control, 3, 3), "");
    EXPECT_EQ(ExportCodeAsHtml(nullptr, 0, 3), "");
    EXPECT_EQ(WrapHtmlDocument("<pre></pre>", "a < b"),
              "<!DOCTYPE html>\n<html>\n<head>\n<meta charset=\"UTF-8\">\n<title>a &lt; b</title>\n</head>\n"
              "<body>\n<pre></pre>\n</body>\n</html>\n");
}

TEST_F(CaosCodeView, CompletesTheWordAtTheCaret) {
    // The tests below ask whether the list is open, so the window is shown and its pending events
    // are handled first.
    frame.Show();
    wxYield();
    const auto complete = [&](const wxString& text) {
        SetText(text);
        control.GotoPos(control.GetLength());
        return CompleteCaosCommand(&control, &syntax, {}, false);
    };
    // A single candidate is put in at once, without a list, and replaces the typed capitals.
    EXPECT_TRUE(complete("inst\nNEW"));
    EXPECT_EQ(GetCodeText(control), "inst\nnew:");
    EXPECT_EQ(control.GetCurrentPos(), 9);
    EXPECT_FALSE(control.AutoCompActive());

    // Several words begin with "set", so the list opens and the text waits for a choice.
    // Completing it then takes the first, seta.
    EXPECT_TRUE(complete("x set"));
    EXPECT_TRUE(control.AutoCompActive());
    control.AutoCompComplete();
    EXPECT_EQ(GetCodeText(control), "x seta");

    // The list does not stay in front of the window that is opened next.
    EXPECT_TRUE(complete("x set"));
    // The event is handed to the control directly, so the test doesn't depend on the desktop
    // moving the focus.
    wxFocusEvent focusGoes(wxEVT_KILL_FOCUS, control.GetId());
    control.ProcessWindowEvent(focusGoes);
    EXPECT_FALSE(control.AutoCompActive());

    // The rest of the word goes.
    for (const auto& [text, completed] :
         {std::pair("inst rand", "inst rand"), std::pair("new: simp", "new: simp")}) {
        SetText(text);
        // The caret stands inside the first word. Its last character is replaced, not doubled, and
        // the caret ends up behind the completed word.
        control.GotoPos(3);
        EXPECT_TRUE(CompleteCaosCommand(&control, &syntax, {}, false));
        EXPECT_EQ(GetCodeText(control), completed);
        EXPECT_EQ(control.GetCurrentPos(), 4);
    }
    // No candidate chosen here ends in a colon, so only the t goes and the colon stays.
    SetText("set: 1"); // the colon of a text, perhaps
    control.GotoPos(2);
    EXPECT_TRUE(CompleteCaosCommand(&control, &syntax, {}, false));
    control.AutoCompComplete();
    EXPECT_EQ(GetCodeText(control), "seta: 1");

    // A word in front of which another one is typed stays.
    SetText("gsinst");
    // The caret is behind "gs". The rest, "inst", is a known word by itself and must survive.
    control.GotoPos(2);
    EXPECT_TRUE(CompleteCaosCommand(&control, &syntax, {}, false));
    EXPECT_EQ(GetCodeText(control), "gsubinst");
    SetText("seta va00 ra5");
    // The caret is between "ra" and 5, and the number is kept as a separate token.
    control.GotoPos(12);
    EXPECT_TRUE(CompleteCaosCommand(&control, &syntax, {}, false));
    EXPECT_EQ(GetCodeText(control), "seta va00 rand5");
    const std::vector<wxString> names{"norn1", "norn2"}; // here the number belongs to the word
    // The names end in digits, so the 1 is taken for the rest of the word; keeping it would give
    // "/norn11".
    SetText("/norn1");
    control.GotoPos(5);
    EXPECT_TRUE(CompleteCaosCommand(&control, &syntax, {&names}, true));
    control.AutoCompComplete();
    EXPECT_EQ(GetCodeText(control), "/norn1");
    SetText("setnew: simp");
    control.GotoPos(3);
    EXPECT_TRUE(CompleteCaosCommand(&control, &syntax, {}, false));
    control.AutoCompComplete();
    EXPECT_EQ(GetCodeText(control), "setanew: simp");

    // The word is already complete and nothing longer begins with it.
    EXPECT_FALSE(complete("setv"));
    control.SelectAll();
    EXPECT_FALSE(CompleteCaosCommand(&control, &syntax, {}, false));
}

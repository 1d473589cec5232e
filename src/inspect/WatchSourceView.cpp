/*
 * Lays out a running script for reading and highlights the place where it is. ShowScript wraps the
 * engine's body in a scrp line and an endm, reformats the whole and keeps the raw body.
 * MarkPosition then turns a byte offset in that body into a place in the laid-out text. It needs a
 * script from ShowScript first, because FindInView builds on it; ShowMessage drops the script.
 */
#include "inspect/WatchSourceView.h"

#include <algorithm>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "caos/TokenEnds.h"
#include "editor/EditorMarks.h"
#include "editor/TextReplacement.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

constexpr int markLength = 4; // in characters

std::string HeaderOf(const ScriptTuple& script) {
    return "scrp " + ClassifierText(script) + " ";
}

} // namespace

WatchSourceView::WatchSourceView(wxWindow* parent, IAppFrame& appFrame)
    : CodeField(parent, Margins::None), appFrame(appFrame) {
    MakeReadOnly(*this);
    SetUndoCollection(false);
    SetWrapMode(wxSTC_WRAP_WORD);
    SetUseHorizontalScrollBar(false);
    SetCaretWidth(0);
}

void WatchSourceView::ApplyTheme(const ThemeColors& colours) {
    CodeField::ApplyTheme(script ? &appFrame.GetSyntax() : nullptr, colours);
    IndicatorSetStyle(runningCode, wxSTC_INDIC_ROUNDBOX);
    IndicatorSetForeground(runningCode, wxColour(255, 255, 0));
    IndicatorSetAlpha(runningCode, 100);
    IndicatorSetOutlineAlpha(runningCode, 200);
    IndicatorSetUnder(runningCode, true);
}

void WatchSourceView::ShowMessage(const wxString& message) {
    script.reset();
    lexer.syntax = nullptr; // its words are no code
    SetText(message);
}

void WatchSourceView::ShowScript(const ScriptTuple& shown, const std::string& newBody) {
    script = shown;
    body = newBody;
    lexer.syntax = &appFrame.GetSyntax();
    const Preferences& preferences = CurrentPreferences();
    SetText(CAOSFormatter::Reformat(DecodeCreaturesText(HeaderOf(shown) + body + " endm"),
                                    appFrame.GetSyntax(), preferences.tabWidth, false,
                                    preferences.indentComments, preferences.indentUseTabs));
}

void WatchSourceView::SetText(const wxString& text) {
    // An equal text keeps its scroll position and its mark. Otherwise the -1 below makes the next
    // MarkPosition scroll to its place.
    if (text == GetCode()) return;
    SetReadOnly(false);
    SetCode(text);
    SetReadOnly(true);
    markedPosition = -1;
}

void WatchSourceView::MarkPosition(int position) {
    const int place = FindInView(position);
    if (place == markedPosition) return;
    // The view follows the code until the user scrolls away from it.
    const bool follows = markedPosition < 0 || IsLineShown(markedPosition);
    markedPosition = place;
    SetIndicatorCurrent(runningCode);
    IndicatorClearRange(0, GetLength());
    if (place >= GetLength()) return;
    // PositionRelative gives 0 when fewer than four characters are left; the mark then runs to the
    // end of the text.
    const int end = PositionRelative(place, markLength);
    IndicatorFillRange(place, (end > place ? end : GetLength()) - place);
    if (follows) ShowRange(*this, place, place);
}

// Builds the same text that ShowScript formatted, so that both sides of the mapping hold the same
// code. With a header of 14 bytes, position 5 is offset 19. A negative position counts as 0, and
// one past the end stops at the end.
int WatchSourceView::FindInView(int position) {
    std::string engineText = HeaderOf(*script) + body + " endm";
    std::size_t place = std::min(engineText.size(), HeaderOf(*script).size() + std::max(position, 0));
    while (place < engineText.size() && IsCaosSeparator(engineText[place]))
        ++place;
    const auto toUtf8 = [](const std::string& text) { return DecodeCreaturesText(text).utf8_string(); };
    // The offset is counted again in UTF-8, where one byte of the engine's text can become
    // several.
    return static_cast<int>(MapPositionToReformattedText(toUtf8(engineText), GetCodeBytes(*this),
                                                         toUtf8(engineText.substr(0, place)).size()));
}

bool WatchSourceView::IsLineShown(int position) {
    // Counts display rows, since a wrapped line takes several; only the first row of the line is
    // tested.
    const int row = VisibleFromDocLine(LineFromPosition(position)) - GetFirstVisibleLine();
    return row >= 0 && row < LinesOnScreen();
}

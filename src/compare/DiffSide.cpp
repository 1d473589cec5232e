/*
 * Draws one column of a comparison in a read-only code control. Each DiffLine becomes one row,
 * with a background marker for its kind and its number as margin text, and an indicator covers the
 * bytes that differ within a line. ApplyTheme defines those markers and the indicator, ShowLines
 * sets them on the rows, and DiffView calls them in that order.
 */
#include "compare/DiffSide.h"

#include <wx/wupdlock.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CodeTheme.h"
#include "window/CodeText.h"

namespace {

enum Margin { NumberMargin = 0, FoldMargin = 2 };
// The first indicators mark the findings of the checker.
enum Indicator { AddedBytes = 4, DeletedBytes = 5 };

struct RowColour {
    DiffLineKind kind;
    wxColour ThemeColors::*colour;
};

constexpr RowColour rowColours[] = {
    {DiffLineKind::Added, &ThemeColors::diffAddedBg},
    {DiffLineKind::Deleted, &ThemeColors::diffDeletedBg},
    {DiffLineKind::Modified, &ThemeColors::diffModifiedBg},
    {DiffLineKind::Padding, &ThemeColors::diffPaddingBg},
};

// Both the definition and the use of a marker go through here, so their numbers agree.
int MarkerOf(DiffLineKind kind) {
    return static_cast<int>(kind) + 1;
}

// The control would end a line at a lone CR, and the text at a NUL byte; all positions stay valid.
std::string WithoutControlBytes(std::string text) {
    for (char& byte : text)
        if (byte == '\r' || byte == '\0') byte = ' ';
    return text;
}

} // namespace

DiffSide::DiffSide(wxWindow* parent, Role role)
    : CodeField(parent, Margins::Shown), indicator(role == Role::After ? AddedBytes : DeletedBytes) {
    SetCaretWidth(2);
    MakeReadOnly(*this);
}

void DiffSide::ApplyTheme(const CAOSSyntax& syntax, const ThemeColors& colours) {
    CodeField::ApplyTheme(&syntax, colours);
    // Text instead of automatic numbers, because padding rows would be counted too.
    SetMarginType(NumberMargin, wxSTC_MARGIN_TEXT);
    SetMarginWidth(FoldMargin, 0);
    for (const auto& [kind, colour] : rowColours)
        MarkerDefine(MarkerOf(kind), wxSTC_MARK_BACKGROUND, wxNullColour, colours.*colour);
    IndicatorSetStyle(indicator, wxSTC_INDIC_STRAIGHTBOX);
    IndicatorSetForeground(indicator,
                           indicator == AddedBytes ? colours.diffInlineAdded : colours.diffInlineDeleted);
    IndicatorSetAlpha(indicator, 80);
    IndicatorSetUnder(indicator, true);
    SetZoom(CurrentPreferences().zoomLevel);
}

void DiffSide::ShowLines(const std::vector<DiffLine>& lines, const std::vector<InlineRange>& differing) {
    const wxWindowUpdateLocker freeze(this);
    std::string text;
    // The break goes before each line but the first, so row n of the control is lines[n] and no
    // extra row follows.
    for (const DiffLine& line : lines)
        text += (&line == &lines.front() ? "" : "\n") + line.text;
    // The control ignores changes of its text while it is read-only.
    SetReadOnly(false);
    // -1 removes markers of all numbers, which would otherwise outlast the old text.
    MarkerDeleteAll(-1);
    SetCode(wxString::FromUTF8(WithoutControlBytes(std::move(text))));
    SetReadOnly(true);

    for (int row = 0; const DiffLine& line : lines) {
        if (line.kind != DiffLineKind::Unchanged) MarkerAdd(row, MarkerOf(line.kind));
        MarginSetText(row, line.number > 0 ? std::to_string(line.number) : "");
        MarginSetStyle(row++, wxSTC_STYLE_LINENUMBER);
    }
    SetIndicatorCurrent(indicator);
    // Starts and lengths count UTF-8 bytes, as the control's positions do: a row that begins at 40
    // with start 5 is filled from 45.
    for (const auto& [row, start, length] : differing)
        IndicatorFillRange(PositionFromLine(row) + start, length);
    FitLineNumberMargin(*this);
}

void DiffSide::PutCaretInRow(int row) {
    // Moves the caret without scrolling; the caller sets the visible line itself.
    SetEmptySelection(PositionFromLine(row));
}

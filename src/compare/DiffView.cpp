/*
 * Compares two texts and shows them in two DiffSides that scroll as one. SetTexts computes the
 * result, ApplyTheme pours it into both sides, and GoToHunk moves to a difference and updates the
 * buttons. Padding gives both sides the same number of rows, so one row number or scroll position
 * serves for both. currentHunk is an index into the result's hunks, or -1 when there is none.
 */
#include "compare/DiffView.h"

#include <algorithm>

#include <wx/button.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/utils.h>

#include "app/ThemeColors.h"
#include "compare/DiffSide.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"
#include "window/Splitter.h"

namespace {

// Returns false when this side has no marked bytes in the row. Ranges are stored from left to
// right, so the first one found is the leftmost.
bool ScrollToFirst(const std::vector<InlineRange>& differing, int row, DiffSide& side) {
    const auto found = std::ranges::find(differing, row, &InlineRange::row);
    if (found == differing.end()) return false;
    const int start = side.PositionFromLine(row) + found->start;
    // The second argument has priority: if the range is wider than the window, its start is what
    // stays visible.
    side.ScrollRange(start + found->length, start);
    return true;
}

} // namespace

DiffView::DiffView(wxWindow* parent, IAppFrame& appFrame) : wxPanel(parent), appFrame(appFrame) {
    statusLabel = new wxStaticText(this, wxID_ANY, "");
    statusRow = new wxBoxSizer(wxHORIZONTAL);
    statusRow->Add(statusLabel, 1, wxALIGN_CENTRE_VERTICAL);

    // The first control gets the keyboard from a button that turns grey. "< Prev" would lead back whoever
    // presses the space bar once too often.
    wxWindow* sides = MakeSides();
    auto* rows = new wxBoxSizer(wxVERTICAL);
    rows->Add(MakeHeaders(), 0, wxEXPAND);
    rows->Add(MakeNavigation(), 0, wxEXPAND | wxLEFT, FromDIP(2));
    rows->Add(sides, 1, wxEXPAND);
    rows->Add(statusRow, 0, wxEXPAND | wxALL, FromDIP(5));
    SetSizer(rows);
    // Needs the sides to exist. The result is still empty, so this only sets colours, and
    // UpdateNavigation then greys both buttons.
    ApplyTheme(CurrentThemeColors());
    UpdateNavigation();
}

wxSizer* DiffView::MakeHeaders() {
    auto* headers = new wxBoxSizer(wxHORIZONTAL);
    // Goes through the addresses of the two fields, so that each gets its own label.
    for (wxStaticText** header : {&leftHeader, &rightHeader}) {
        *header = new wxStaticText(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                                   wxST_ELLIPSIZE_START | wxST_NO_AUTORESIZE);
        (*header)->SetMinSize(wxSize(1, -1)); // else a long title would take the room of the other
        (*header)->SetFont((*header)->GetFont().Bold());
        headers->Add(*header, 1, wxEXPAND | wxLEFT | wxTOP, FromDIP(5));
    }
    return headers;
}

wxSizer* DiffView::MakeNavigation() {
    prevButton = new wxButton(this, wxID_ANY, "< Prev");
    nextButton = new wxButton(this, wxID_ANY, "Next >");
    navLabel = new wxStaticText(this, wxID_ANY, "");
    // No range check is needed here, as GoToHunk ignores numbers that do not exist.
    prevButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { GoToHunk(currentHunk - 1); });
    nextButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { GoToHunk(currentHunk + 1); });

    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(prevButton, 0, wxALL, FromDIP(3));
    row->Add(nextButton, 0, wxALL, FromDIP(3));
    row->Add(navLabel, 0, wxALIGN_CENTRE_VERTICAL | wxLEFT, FromDIP(8));
    return row;
}

wxWindow* DiffView::MakeSides() {
    auto* splitter = new Splitter(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                                  wxSP_3DSASH | wxSP_BORDER | wxSP_LIVE_UPDATE);
    left = new DiffSide(splitter, DiffSide::Role::Before);
    right = new DiffSide(splitter, DiffSide::Role::After);
    splitter->SetMinimumPaneSize(FromDIP(100));
    // Both sides share a change of the window's width equally.
    splitter->SetSashGravity(0.5);
    splitter->SplitVertically(left, right);
    // Either side can lead: whichever reports an update passes its position to the other.
    left->Bind(wxEVT_STC_UPDATEUI, [this](wxStyledTextEvent&) { ScrollTogether(*left, *right); });
    right->Bind(wxEVT_STC_UPDATEUI, [this](wxStyledTextEvent&) { ScrollTogether(*right, *left); });
    return splitter;
}

void DiffView::SetTexts(const wxString& leftText, const wxString& leftTitle, const wxString& rightText,
                        const wxString& rightTitle) {
    const wxBusyCursor busy;
    leftHeader->SetLabelText(leftTitle);
    rightHeader->SetLabelText(rightTitle);
    // Compared as UTF-8, so the positions in the result are bytes, as the sides expect.
    result = ComputeDiff(leftText.utf8_string(), rightText.utf8_string());
    // ApplyTheme carries the left side's scroll position over to both, so it must be reset first
    // or the new texts would open where the old ones stood.
    left->SetFirstVisibleLine(0);
    left->SetXOffset(0);
    ApplyTheme(CurrentThemeColors()); // the zoom and the game may have changed

    const std::size_t count = result.hunks.size();
    statusLabel->SetLabelText(
        count == 0 ? identicalMessage : wxString::Format("%zu difference%s", count, count == 1 ? "" : "s"));
    // With no hunks GoToHunk(0) changes nothing, so the old number has to go first; the label then
    // stays empty.
    currentHunk = -1;
    GoToHunk(0);
    // Comes last, when all labels have their new text and size.
    Layout();
}

void DiffView::ApplyTheme(const ThemeColors& colours) {
    ApplyPanelColours(*this, colours);
    // Saved because ShowLines replaces the text. The left side speaks for both, as they scroll
    // together.
    const int firstLine = left->GetFirstVisibleLine(), offset = left->GetXOffset();
    for (DiffSide* side : {left, right})
        side->ApplyTheme(appFrame.GetSyntax(game), colours);
    // The lines are filled in again after the theme, with their markers, margin texts and
    // indicators.
    left->ShowLines(result.leftLines, result.leftInline);
    right->ShowLines(result.rightLines, result.rightInline);
    for (DiffSide* side : {left, right}) {
        side->PutCaretInRow(firstLine);
        side->SetFirstVisibleLine(firstLine);
        side->SetXOffset(offset);
    }
    Refresh();
}

// Shows the difference in the middle of both sides; does nothing when there is none of that number.
void DiffView::GoToHunk(int hunk) {
    if (hunk >= 0 && hunk < HunkCount()) {
        currentHunk = hunk;
        const int row = result.hunks[static_cast<std::size_t>(hunk)].first;
        const int firstLine = row - left->LinesOnScreen() / 2;
        for (DiffSide* side : {left, right}) {
            side->PutCaretInRow(row);
            side->SetFirstVisibleLine(std::max(firstLine, 0));
        }
        ShowDifferingBytes(row);
    }
    // Also runs when the number was out of range, so the buttons are right after a comparison
    // without differences.
    UpdateNavigation();
}

// The start of the row, or what differs first in it when that lies too far to the right.
void DiffView::ShowDifferingBytes(int row) {
    // Both start at the left edge, so a difference that is visible from there causes no sideways
    // scrolling.
    left->SetXOffset(0);
    right->SetXOffset(0);
    // The right side is asked only if the left has no marked bytes in this row, as when bytes were
    // only added. The other side takes over the offset to stay aligned.
    if (ScrollToFirst(result.leftInline, row, *left))
        right->SetXOffset(left->GetXOffset());
    else if (ScrollToFirst(result.rightInline, row, *right))
        left->SetXOffset(right->GetXOffset());
}

void DiffView::UpdateNavigation() {
    // Counts from 0 while the label counts from 1: at hunk 0 of 3 it reads "Difference 1 of 3",
    // with only "Next >" enabled.
    prevButton->Enable(currentHunk > 0);
    nextButton->Enable(currentHunk >= 0 && currentHunk + 1 < HunkCount());
    navLabel->SetLabel(
        currentHunk < 0 ? wxString() : wxString::Format("Difference %d of %d", currentHunk + 1, HunkCount()));
}

void DiffView::ScrollTogether(DiffSide& moved, DiffSide& other) {
    // Moving the other side can bring its own update event back here. The flag stops one that
    // arrives during the call, and the comparisons below leave a later one nothing to do once both
    // positions agree.
    if (isScrolling) return;
    isScrolling = true;
    if (other.GetFirstVisibleLine() != moved.GetFirstVisibleLine())
        other.SetFirstVisibleLine(moved.GetFirstVisibleLine());
    if (other.GetXOffset() != moved.GetXOffset()) other.SetXOffset(moved.GetXOffset());
    isScrolling = false;
}

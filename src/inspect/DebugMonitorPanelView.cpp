/*
 * Builds the panel's controls and keeps the text view in step with the log. Changes to the text go
 * through ChangeText, which lifts the write protection for a moment and scrolls to the end if the
 * view follows it. Whether it follows is decided by FollowEnd: after the user's keys, wheel or
 * dragging it depends on where the view stands, while clearing and the scroll button turn it on.
 * Heights are counted in rows on the screen, of which a wrapped line has several, and log entries
 * in lines of the document.
 */
#include "inspect/DebugMonitorPanel.h"

#include <algorithm>

#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>
#include <wx/utils.h>

#include "app/ThemeColors.h"
#include "window/CodeText.h"
#include "window/DroppedText.h"
#include "window/ListColours.h"
#include "window/OutputText.h"
#include "window/TextTips.h"

namespace {

constexpr int dwellMilliseconds = 500;

} // namespace

void DebugMonitorPanel::SetUpView() {
    MakeReadOnly(*output);
    // Otherwise the control would remember each appended and removed line for an undo that a
    // read-only view does not need.
    output->SetUndoCollection(false);
    output->SetModEventMask(0); // converting long texts for events that nobody hears takes seconds
    output->SetLexer(wxSTC_LEX_NULL);
    output->SetWrapMode(wxSTC_WRAP_NONE);
    // Tracking makes the width grow with the widest line displayed but does not shrink it, so it
    // begins at the smallest value.
    output->SetScrollWidth(1);
    output->SetScrollWidthTracking(true);
    output->SetEndAtLastLine(false); // else a scroll bar that appears keeps the last line out of reach
    for (int margin = 0; margin < output->GetMarginCount(); ++margin)
        output->SetMarginWidth(margin, 0);
    TakeTextByMouse(*output);

    output->Bind(wxEVT_CONTEXT_MENU, &DebugMonitorPanel::OnContextMenu, this);
    output->Bind(wxEVT_STC_DOUBLECLICK, &DebugMonitorPanel::OnDoubleClick, this);
    OnMouseRest(*output, dwellMilliseconds, [this](wxStyledTextEvent& event) { ShowContext(event); });
    output->Bind(wxEVT_STC_UPDATEUI, &DebugMonitorPanel::OnViewScrolled, this);
    output->Bind(wxEVT_KEY_DOWN, &DebugMonitorPanel::OnUserInput, this);
    output->Bind(wxEVT_MOUSEWHEEL, [this](wxMouseEvent& event) {
        // With Ctrl held the event is not skipped, so it goes no further and the control does not
        // zoom.
        if (!event.ControlDown()) OnUserInput(event); // no zoom of its own
    });
    OnSettledSize(*output, [this] { FollowEnd(isFollowing); }); // a smaller view hides its end
}

wxSizer* DebugMonitorPanel::MakeFilterRow() {
    filter->Bind(wxEVT_TEXT, [this](wxCommandEvent&) {
        log.SetFilter(filter->GetValue());
        // The filter can let other old lines in as well as out, so the whole text is set anew.
        ShowAllLines();
    });
    auto* clear = new wxButton(this, wxID_ANY, "Clear");
    clear->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { Clear(); });

    auto* row = new wxBoxSizer(wxHORIZONTAL);
    const int gap = FromDIP(5);
    row->Add(new wxStaticText(this, wxID_ANY, "Filter:"),
             wxSizerFlags().CentreVertical().Border(wxRIGHT, gap));
    row->Add(filter, wxSizerFlags(1).Expand().Border(wxRIGHT, gap));
    row->Add(clear);
    return row;
}

wxSizer* DebugMonitorPanel::MakeButtonRow() {
    auto* wrap = new wxCheckBox(this, wxID_ANY, "Word Wrap");
    wrap->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent& event) {
        output->SetWrapMode(event.IsChecked() ? wxSTC_WRAP_WORD : wxSTC_WRAP_NONE);
        // Wrapping changes the number of rows, and with it the place of the end.
        FollowEnd(isFollowing);
    });
    scrollButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { FollowEnd(true); });
    scrollButton->Hide();

    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(wrap, wxSizerFlags().CentreVertical());
    row->AddStretchSpacer();
    row->Add(scrollButton, wxSizerFlags().CentreVertical());
    return row;
}

void DebugMonitorPanel::SetFontSize(int zoom) {
    output->StyleSetFont(wxSTC_STYLE_DEFAULT, OutputFont(zoom));
    // Copies the default style to all others. Without it, styles already set would keep their old
    // font.
    output->StyleClearAll();
}

void DebugMonitorPanel::ApplyTheme(const ThemeColors& colours) {
    const wxColour text = ColourOr(colours.listForeground, wxSYS_COLOUR_WINDOWTEXT);
    output->StyleSetBackground(wxSTC_STYLE_DEFAULT, ColourOr(colours.listBackground, wxSYS_COLOUR_WINDOW));
    output->StyleSetForeground(wxSTC_STYLE_DEFAULT, text);
    // Must follow the two colours above, because it hands them on to the other styles.
    output->StyleClearAll();
    output->SetCaretForeground(text);
    output->Refresh();
    ApplyPanelColours(*this, colours);
}

void DebugMonitorPanel::Clear() {
    log.Clear();
    ChangeText([this] {
        output->ClearAll();
        // The width does not shrink by itself, so the scroll bar would remain as wide as the text
        // that has gone.
        output->SetScrollWidth(1);
    });
    FollowEnd(true);
}

void DebugMonitorPanel::Add(std::vector<DebugLineEntry> lines) {
    if (lines.empty()) return;
    const DebugLog::ViewChange change = log.Add(std::move(lines));
    // The new lines were all filtered out and no shown line was dropped, so the text can stay as
    // it is.
    if (change.linesGone == 0 && change.appended.empty()) return;
    ChangeText([&] {
        // Comes before the appending, because the count refers to lines that the view already had.
        if (change.linesGone > 0) RemoveFirstLines(change.linesGone);
        output->AppendText(change.appended);
    });
}

// The control keeps its selection, but with wrapped lines not its place.
void DebugMonitorPanel::RemoveFirstLines(int count) {
    const int row = output->GetFirstVisibleLine();
    const int line = output->DocLineFromVisible(row);
    const int rowsAbove = row - output->VisibleFromDocLine(line); // of the line itself
    // With as many lines to remove as there are, no line begins after them, so the whole text
    // goes.
    output->DeleteRange(0, count < output->GetLineCount() ? output->PositionFromLine(count)
                                                          : output->GetLength());
    if (line >= count) output->SetFirstVisibleLine(output->VisibleFromDocLine(line - count) + rowsAbove);
    // A view that is scrolled sideways keeps its width, since a smaller one could pull it back to
    // the left.
    if (output->GetXOffset() == 0) output->SetScrollWidth(1); // the widest line may be among them
}

void DebugMonitorPanel::ShowAllLines() {
    const int firstVisible = output->GetFirstVisibleLine();
    ChangeText([&] {
        output->SetText(log.ViewText());
        // Setting the text goes to its start, so the old place is restored. A view that follows
        // the end leaves it again in ChangeText.
        output->SetFirstVisibleLine(firstVisible);
    });
}

void DebugMonitorPanel::ChangeText(const std::function<void()>& change) {
    output->Freeze();
    // The protection holds for the program's own changes too: without this they would have no
    // effect.
    output->SetReadOnly(false);
    change();
    output->SetReadOnly(true);
    // Still between Freeze and Thaw, so the change and the scrolling appear as one step.
    if (isFollowing) ScrollToEnd();
    output->Thaw();
}

void DebugMonitorPanel::FollowEnd(bool follow) {
    isFollowing = follow;
    if (follow) ScrollToEnd();
    // Show returns true just when the visibility changes, so the layout is not done again on each
    // call.
    if (scrollButton->Show(!follow)) Layout();
}

void DebugMonitorPanel::ScrollToEnd() {
    // With 120 rows and 40 on the screen the first visible one is 80. A text shorter than the view
    // would give a negative number.
    output->SetFirstVisibleLine(std::max(0, EndRow() - output->LinesOnScreen()));
}

// The number of rows, counting each row of a wrapped line.
int DebugMonitorPanel::EndRow() const {
    const int last = output->GetLineCount() - 1;
    // Rows before the last line plus its own: two plain lines and a last one wrapped into 2 rows
    // make 4.
    return output->VisibleFromDocLine(last) + output->WrapCount(last);
}

bool DebugMonitorPanel::IsAtEnd() const {
    return output->GetFirstVisibleLine() + output->LinesOnScreen() >= EndRow();
}

void DebugMonitorPanel::OnUserInput(wxEvent& event) {
    event.Skip();
    // The control scrolls after this handler, so the place is looked at once the event is done.
    CallAfter([this] { FollowEnd(IsAtEnd()); });
}

void DebugMonitorPanel::OnViewScrolled(wxStyledTextEvent& event) {
    event.Skip();
    if (!(event.GetUpdated() & wxSTC_UPDATE_V_SCROLL) || IsAtEnd() == isFollowing) return;
    // Lines that wrap, or a scroll bar that appears, move the view as well as a user who drags.
    const bool isDragged = wxGetMouseState().LeftIsDown();
    // Reaching the end starts following. Leaving it stops following when the left button is down;
    // otherwise the layout moved the view, and FollowEnd scrolls back to the end. The button is
    // read before the delay, as it may be up by then.
    CallAfter([this, isDragged] { FollowEnd(IsAtEnd() || (isFollowing && !isDragged)); });
}

/*
 * Shows output in a read-only text control and leads from a line of it to a line of a script. The
 * list of targets runs in step with the control, entry n for line n, so appending, trimming and
 * clearing have to change both. A double click or Enter looks up the caret's line in that list.
 * Appending follows the end of the text only if the view was already there, and otherwise keeps
 * the reader's place.
 */
#include "panes/OutputPanel.h"

#include <algorithm>

#include <wx/sizer.h>
#include <wx/textctrl.h>

#include "app/CommandIds.h"
#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"
#include "window/MenuItems.h"
#include "window/OutputText.h"
#include "window/PlainKey.h"
#include "window/PopupMenu.h"

namespace {

constexpr std::size_t mostLines = 5000;
constexpr std::size_t linesAfterTrimming = 4000;

// Appending makes the control glide to its end. Any new place stops that.
void StopGliding(wxTextCtrl& control) {
    const int place = control.GetScrollPos(wxVERTICAL);
    control.SetScrollPos(wxVERTICAL, place + 1);
    control.SetScrollPos(wxVERTICAL, place);
}

long FirstVisiblePosition(const wxTextCtrl& control) {
    long position = 0;
    control.HitTest(wxPoint(2, 2), &position);
    return position;
}

} // namespace

OutputPanel::OutputPanel(wxWindow* parent)
    : ToolPanel(parent),
      textCtrl(new wxTextCtrl(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                              wxTE_MULTILINE | wxTE_READONLY | wxTE_RICH2 | wxTE_DONTWRAP)) {
    // A virtual call in a constructor does not reach a derived class anyway; the class name makes
    // that plain.
    OutputPanel::SetFontSize(CurrentPreferences().zoomLevel);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(textCtrl, 1, wxEXPAND);
    SetSizer(sizer);
    textCtrl->Bind(wxEVT_CONTEXT_MENU, &OutputPanel::OnContextMenu, this);
    textCtrl->Bind(wxEVT_LEFT_DCLICK, &OutputPanel::OnDoubleClick, this);
    textCtrl->Bind(wxEVT_KEY_DOWN, &OutputPanel::OnKeyDown, this);
    ApplyTheme(CurrentThemeColors());
}

void OutputPanel::SetFontSize(int zoom) {
    textCtrl->SetFont(OutputFont(zoom));
}

void OutputPanel::ApplyTheme(const ThemeColors& colors) {
    ApplyListColours(*textCtrl, colors);
    const wxTextAttr style(textCtrl->GetForegroundColour(), textCtrl->GetBackgroundColour());
    // The default style holds for text appended from now on. Text that is already there needs
    // SetStyle.
    textCtrl->SetDefaultStyle(style);
    if (!textCtrl->IsEmpty()) textCtrl->SetStyle(0, textCtrl->GetLastPosition(), style);
    textCtrl->Refresh();
}

void OutputPanel::AppendMessage(const wxString& text, OutputLineTarget target) {
    // Must be measured before the text is appended, which by itself moves the end away from the
    // view.
    const bool following = HeightBelowView(*textCtrl) == 0;
    const long firstVisible = following ? 0 : FirstVisiblePosition(*textCtrl);

    const wxString lines = ToOutputText(text);
    textCtrl->AppendText(lines + "\n");
    if (!following) StopGliding(*textCtrl);
    lineTargets.push_back(target);
    // Fills up with empty targets, one for each further line. "a\nb\nc" has two line feeds, so one
    // target and two empty ones stand for its three lines.
    lineTargets.resize(lineTargets.size() + lines.Freq('\n'));

    // Trimming shifts all positions. If the view began at 1200 and 900 characters went, it begins
    // at 300 now; if its first line went as well, at 0.
    const long removed = TrimLines();
    if (following)
        textCtrl->ShowPosition(textCtrl->GetLastPosition());
    else
        textCtrl->ShowPosition(std::max(0L, firstVisible - removed));
}

long OutputPanel::TrimLines() {
    if (lineTargets.size() <= mostLines) return 0;
    const std::size_t surplus = lineTargets.size() - linesAfterTrimming;
    // The start of the first line to stay, which is also the number of characters to remove.
    // Without a valid position neither text nor targets are touched, so they still match.
    const long end = textCtrl->XYToPosition(0, static_cast<long>(surplus));
    if (end <= 0) return 0;
    RemoveOutput(*textCtrl, end);
    lineTargets.erase(lineTargets.begin(), lineTargets.begin() + static_cast<std::ptrdiff_t>(surplus));
    return end;
}

void OutputPanel::Clear() {
    RemoveOutput(*textCtrl, textCtrl->GetLastPosition());
    lineTargets.clear();
}

void OutputPanel::OnContextMenu(wxContextMenuEvent&) {
    wxMenu menu;
    AppendAction(menu, "Copy", textCtrl->CanCopy(), [this] { textCtrl->Copy(); });
    AppendAction(menu, "Select All", true, [this] {
        textCtrl->SelectAll();
        textCtrl->SetFocus(); // Ctrl+C comes next
    });
    menu.AppendSeparator();
    AppendItem(menu, CommandId::OutputClear, "Clear", [this] { Clear(); });
    textCtrl->PopupMenu(&menu);
}

void OutputPanel::OnDoubleClick(wxMouseEvent& event) {
    event.Skip();
    // The text control places its caret after this event.
    if (appFrame) CallAfter(&OutputPanel::GoToTargetAtCaret);
}

void OutputPanel::OnKeyDown(wxKeyEvent& event) {
    const bool isEnter = PlainKey(event.GetKeyCode()) == WXK_RETURN;
    // Without a frame to go to, Enter is passed on like other keys.
    if (isEnter && appFrame)
        GoToTargetAtCaret();
    else
        event.Skip();
}

void OutputPanel::GoToTargetAtCaret() {
    long column = 0;
    long line = 0;
    if (!textCtrl->PositionToXY(textCtrl->GetInsertionPoint(), &column, &line)) return;
    // The text ends in a line feed, so the caret can stand in an empty last line that has no
    // target.
    if (line < 0 || line >= static_cast<long>(lineTargets.size())) return;
    const OutputLineTarget target = lineTargets[static_cast<std::size_t>(line)];
    if (target.documentId >= 0 && target.line >= 0) appFrame->GoToEditorLine(target.documentId, target.line);
}

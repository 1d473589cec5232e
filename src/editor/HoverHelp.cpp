/*
 * Chooses an explanation for a place in the script and controls how long its popup lives. A dwell
 * of the mouse tries the sources in a fixed order, and the first that has something to show ends
 * the search. Tips belong to the text control, while popups are separate windows that Watch
 * follows with a timer. The popup, its word and the timer change together: Close clears all three,
 * so it must run before Watch takes a new popup, and SetWord must come after it.
 */
#include "editor/HoverHelp.h"

#include <algorithm>

#include <wx/app.h>
#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSStyle.h"
#include "caos/CAOSSyntax.h"
#include "caos/VariableDescriptions.h"
#include "editor/CaosEditorPanel.h"
#include "editor/EditorLookups.h"
#include "editor/EditorMarks.h"
#include "editor/EditorPopup.h"
#include "reference/ValueDecodeInfo.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

constexpr int popupPeriod = 100;         // milliseconds
constexpr int clickThroughPeriod = 1000; // milliseconds
constexpr int lineHeight = 20;           // device-independent pixels

bool IsMouseButtonDown() {
    const wxMouseState mouse = wxGetMouseState();
    return mouse.LeftIsDown() || mouse.MiddleIsDown() || mouse.RightIsDown();
}

} // namespace

HoverHelp::HoverHelp(CaosEditorPanel& editor, IAppFrame& frame) : editor(editor), frame(frame) {
    timer.Bind(wxEVT_TIMER, &HoverHelp::OnTimer, this);
}

// Findings come first because they can lie in strings, comments and directives, where the other
// sources are not asked. A number's meaning is tried before its command's reference entry, each
// subject to its own preference.
void HoverHelp::OnDwellStart(wxStyledTextEvent& event) {
    wxStyledTextCtrl& control = *editor.control;
    // The event's own position is a border between two characters.
    const int position = control.CharPositionFromPointClose(event.GetX(), event.GetY());
    if (position < 0 || isPaused || editor.plainTextMode || !IsFocusNear()) return;
    const bool isExplained = word.first <= position && position < word.second;
    // A popup stays while the mouse is on its word. One that does not close when left also blocks
    // new explanations elsewhere.
    if (popup && (isExplained || !popupClosesWhenLeft)) return;
    if (ShowFinding(position)) return;

    const auto style = static_cast<CAOSStyle>(control.GetStyleAt(position));
    if (style == CAOSStyle::String || style == CAOSStyle::Comment || IsInDirective(control, position)) return;
    if (ShowVariable(position)) return;
    const Preferences& preferences = CurrentPreferences();
    if (preferences.decodeOnHover && ShowNumberMeaning(position, true)) return;
    if (!preferences.referenceOnHover || style == CAOSStyle::Default) return;
    if (!ShowArgument(position)) ShowCommand(position);
}

void HoverHelp::SetPaused(bool paused) {
    isPaused = paused;
    if (!paused) return; // what the menu has shown stays
    editor.control->CallTipCancel();
    Close();
}

// Unlike hovering, this ignores the hover preferences and tries the reference entry for an
// argument before the meaning of the number.
bool HoverHelp::Explain(int position) {
    return ShowArgument(position) || ShowNumberMeaning(position, false) || ShowCommand(position);
}

void HoverHelp::ShowText(const wxString& text, const wxPoint& screenPosition) {
    Close();
    Watch(OpenTextPopup(&editor, text, screenPosition), false);
}

// Whether the focus is in the editor's main window or in the popup; tool windows are other windows.
bool HoverHelp::IsFocusNear() {
    const wxWindow* focus = wxGetTopLevelParent(wxWindow::FindFocus());
    return focus && (focus == popup || focus == wxGetTopLevelParent(&editor));
}

bool HoverHelp::ShowFinding(int position) {
    // The indicator is a quick test that spares the walk through all findings for unmarked text.
    // Where findings overlap, the first in the list is shown.
    if (!editor.control->IndicatorValueAt(findingSquiggle, position)) return false;
    for (const CAOSDiagnostic& finding : editor.diagnostics) {
        const auto [start, end] = editor.GetFindingRange(finding);
        if (position < start || position >= end) continue;
        ShowTip(start, finding.message);
        return true;
    }
    return false;
}

bool HoverHelp::ShowVariable(int position) {
    if (!CurrentPreferences().variableDescriptionsOnHover) return false;
    const auto [name, start, end] = editor.GetWordAt(position);
    if (!IsCaosVariableName(name)) return false;
    const std::string description = DescribeVariable(name, position);
    if (description.empty()) return false;
    ShowTip(start, name + ": " + description);
    return true;
}

void HoverHelp::ShowTip(int position, const std::string& text) {
    const ThemeColors colours = CurrentThemeColors();
    editor.control->CallTipSetBackground(colours.popupBackground);
    editor.control->CallTipSetForeground(colours.popupForeground);
    editor.control->CallTipShow(position, wxString::FromUTF8(text));
}

// The collected help is kept until TextChanged, since hovering asks often and collecting reads the
// whole text. The line is passed on because the answer can depend on where the variable stands.
std::string HoverHelp::DescribeVariable(const std::string& name, int position) {
    const std::string text = GetCodeBytes(*editor.control);
    if (!areVariablesKnown) variables = CollectVariableHelp(text, editor.GetSyntax().NamedVariableWords());
    areVariablesKnown = true;
    return FindVariableHelp(variables, text, name, editor.control->LineFromPosition(position));
}

bool HoverHelp::ShowNumberMeaning(int position, bool closesWhenLeft) {
    const GameVersion game = editor.GetGameVersion();
    const auto number = FindDecodableNumber(*editor.control, position, editor.GetSyntax(), game);
    if (!number) return false;
    const std::string meaning =
        frame.GetDecodeInfo(game).FormatValue(number->command, number->argument, number->value, game);
    // Nothing is closed before a number has been found, so a failed attempt leaves the present
    // popup open.
    Close();
    Watch(OpenTextPopup(&editor, wxString::FromUTF8(meaning), PopupPoint(position)), closesWhenLeft);
    SetWord(position);
    return true;
}

bool HoverHelp::ShowArgument(int position) {
    // Without a number at the position there is no argument to mark, and the callers go on to
    // their next source.
    if (GetNumberAt(*editor.control, position).empty()) return false;
    const ArgumentPlace owner = FindArgumentOwner(*editor.control, position, editor.GetSyntax()).statement;
    return ShowReference(position, owner.command, owner.argument, -1);
}

bool HoverHelp::ShowCommand(int position) {
    return ShowReference(position, editor.GetCommandAt(position), -1, editor.control->GetStyleAt(position));
}

bool HoverHelp::ShowReference(int position, const std::string& command, int argument, int style) {
    const CAOSReferenceEntry* entry = frame.GetReference(editor.GetGameVersion()).Find(command);
    if (!entry) return false;
    const bool asFunction = style == static_cast<int>(CAOSStyle::Keyword);
    const wxString page = ReferenceEntryPage(*entry, asFunction, argument, CurrentThemeColors());
    Close();
    Watch(OpenHtmlPopup(&editor, page, PopupPoint(position)), true);
    SetWord(position);
    return true;
}

// The point lies one line height below the top of the character, so that the popup does not cover
// the text it explains.
wxPoint HoverHelp::PopupPoint(int position) {
    wxStyledTextCtrl& control = *editor.control;
    return control.ClientToScreen(control.PointFromPosition(position)) +
           wxPoint(0, control.FromDIP(lineHeight));
}

void HoverHelp::SetWord(int position) {
    word = {editor.control->WordStartPosition(position, true),
            editor.control->WordEndPosition(position, true)};
    // A minus sign at 7 behind a space gives 7 for both ends, a range that contains nothing. The
    // end becomes 8, so the popup does not close while the mouse is still on the sign.
    word.second = std::max(word.second, position + 1); // a sign belongs to no word
}

// Needs a popup that exists, and Close before it, as the old pointer is overwritten. Focus and
// mouse buttons are noted now so that MayStay reacts to changes from here on: a button already
// held is not a new press.
void HoverHelp::Watch(wxWindow* newPopup, bool closesWhenLeft) {
    popup = newPopup;
    popupClosesWhenLeft = closesWhenLeft;
    focusBefore = wxWindow::FindFocus();
    mouseWasDown = IsMouseButtonDown();
    timer.Start(popupPeriod);

    // The popup can have opened over the place where the user was about to click. Who marks text moves the
    // mouse, or clicks later.
    for (wxWindow* view : popup->GetChildren()) {
        // A press 400 ms after opening is remembered as a possible click on the editor below; one
        // after 1500 ms is meant for the popup and stores no place. Skip lets the view handle the
        // press as well, so marking text works.
        view->Bind(wxEVT_LEFT_DOWN, [this, opened = wxGetLocalTimeMillis()](wxMouseEvent& event) {
            event.Skip();
            const bool isNew = wxGetLocalTimeMillis() - opened < clickThroughPeriod;
            pressed = isNew ? wxGetMousePosition() : wxDefaultPosition;
        });
        view->Bind(wxEVT_LEFT_UP, [this](wxMouseEvent& event) {
            event.Skip();
            // Releasing at another place means that the user was marking text. The click is put
            // off with CallAfter because it destroys the popup whose event is still being handled.
            if (const wxPoint place = wxGetMousePosition(); place == pressed)
                editor.CallAfter([this, place] { ClickText(place); });
        });
    }
}

// The popup goes first, then the editor gets the focus and the caret that the click would have
// given it. A place outside the text area moves the focus but not the caret.
void HoverHelp::ClickText(const wxPoint& screenPosition) {
    Close();
    wxStyledTextCtrl& control = *editor.control;
    const wxPoint point = control.ScreenToClient(screenPosition);
    control.SetFocus();
    if (control.GetClientRect().Contains(point)) control.GotoPos(control.PositionFromPoint(point));
}

// May be called without a popup. Stopping the timer matters because MayStay uses the popup without
// testing for it.
void HoverHelp::Close() {
    timer.Stop();
    if (popup) popup->Destroy();
    popup = nullptr;
    word = {-1, -1};
}

wxString HoverHelp::GetMarkedText() const {
    return popup ? ::GetMarkedText(*popup) : wxString();
}

// The popup does not hear of what happens outside it.
void HoverHelp::OnTimer(wxTimerEvent&) {
    if (!MayStay()) Close();
}

bool HoverHelp::MayStay() {
    const wxPoint mouse = wxGetMousePosition();
    const bool isInPopup = popup->GetScreenRect().Contains(mouse);
    // The former state is swapped out for the present one, so that a press counts once, at the
    // tick that first sees it, and holding the button does not.
    const bool wasMouseDown = std::exchange(mouseWasDown, IsMouseButtonDown());
    if (mouseWasDown && !wasMouseDown && !isInPopup) return false;
    wxWindow* focus = wxWindow::FindFocus();
    const bool hasFocusMoved = focus != focusBefore && wxGetTopLevelParent(focus) != popup;
    if (hasFocusMoved || !wxTheApp->IsActive()) return false;

    // A held button keeps the popup open even outside it, so marking text may drag beyond its
    // edge.
    if (!popupClosesWhenLeft || mouseWasDown || isInPopup) return true;
    const wxPoint point = editor.control->ScreenToClient(mouse);
    const int position = editor.control->CharPositionFromPointClose(point.x, point.y);
    // No character near the mouse gives a negative position, which lies before any word and lets
    // the popup close.
    return editor.IsShownOnScreen() && word.first <= position && position < word.second;
}

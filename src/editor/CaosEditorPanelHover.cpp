/*
 * Explains what the pointer rests on. OnDwellStart tries one kind of help after another, and the
 * first that has something to show ends the search. Findings and variable descriptions appear as
 * the control's call tip, which goes when the pointer moves on; numbers and commands get a popup
 * window, one at a time. A timer then polls mouse and focus to decide whether the popup stays.
 * Opening a popup resets hoverWord, so SetHoverWord has to come after it.
 */
#include "editor/CaosEditorPanel.h"

#include <wx/app.h>
#include <wx/stc/stc.h>

#include "app/AsciiText.h"
#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSStyle.h"
#include "caos/CAOSSyntax.h"
#include "caos/VariableDescriptions.h"
#include "editor/EditorMarks.h"
#include "editor/EditorPopup.h"
#include "reference/ValueDecodeInfo.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

constexpr int popupPeriod = 100; // milliseconds
constexpr int lineHeight = 20;   // device-independent pixels

bool IsMouseButtonDown() {
    const wxMouseState mouse = wxGetMouseState();
    return mouse.LeftIsDown() || mouse.MiddleIsDown() || mouse.RightIsDown();
}

} // namespace

void CaosEditorPanel::OnDwellStart(wxStyledTextEvent& event) {
    // The event's own position is a border between two characters.
    const int position = control->CharPositionFromPointClose(event.GetX(), event.GetY());
    // The position is -1 where no character is close to the pointer, such as behind the end of a
    // line.
    if (position < 0 || contextMenuOpen || plainTextMode || !IsFocusNear()) return;
    const bool isExplained = hoverWord.first <= position && position < hoverWord.second;
    // A popup stays while the pointer rests on its own word, and one that does not close when left
    // is not replaced by hovering elsewhere.
    if (lookupPopup && (isExplained || !popupClosesWhenLeft)) return;
    if (ShowFinding(position)) return;

    const auto style = static_cast<CAOSStyle>(control->GetStyleAt(position));
    // Findings come before this test, so they show in strings, comments and directives as well.
    if (style == CAOSStyle::String || style == CAOSStyle::Comment || IsInDirective(*control, position))
        return;
    if (ShowVariableHelp(position)) return;
    const Preferences& preferences = CurrentPreferences();
    if (preferences.decodeOnHover && ShowNumberMeaning(position, true)) return;
    if (!preferences.referenceOnHover || style == CAOSStyle::Default) return;
    // A number that belongs to no known command falls through to the help for a command.
    if (!ShowArgumentHelp(position)) ShowCommandHelp(position);
}

void CaosEditorPanel::OnDwellEnd(wxStyledTextEvent&) {
    control->CallTipCancel();
}

// Whether the focus is in the editor's main window or in the popup; tool windows are other windows.
bool CaosEditorPanel::IsFocusNear() {
    const wxWindow* focus = wxGetTopLevelParent(wxWindow::FindFocus());
    return focus && (focus == lookupPopup || focus == wxGetTopLevelParent(this));
}

bool CaosEditorPanel::ShowFinding(int position) {
    // Asks the control first, which spares the walk through the findings where nothing is marked.
    if (!control->IndicatorValueAt(findingSquiggle, position)) return false;
    for (const CAOSDiagnostic& finding : diagnostics) {
        const auto [start, end] = GetFindingRange(finding);
        // The end is exclusive: a finding from 10 to 14 covers the positions 10 to 13.
        if (position < start || position >= end) continue;
        ShowTip(start, finding.message);
        return true;
    }
    // The squiggle moves along with edits, but the list keeps the places of the last check. A
    // marked position can therefore lie in no finding's range, and other help gets its turn.
    return false;
}

bool CaosEditorPanel::ShowVariableHelp(int position) {
    if (!CurrentPreferences().variableDescriptionsOnHover) return false;
    const auto [word, start, end] = GetWordAt(position);
    if (!IsCaosVariableName(word)) return false;
    const std::string description = GetVariableDescription(word, position);
    // Without a description the word is left to the kinds of help that follow.
    if (description.empty()) return false;
    ShowTip(start, word + ": " + description);
    return true;
}

void CaosEditorPanel::ShowTip(int position, const std::string& text) {
    const ThemeColors colours = CurrentThemeColors();
    // Set before each tip, so that a change of theme shows in the next one.
    control->CallTipSetBackground(colours.popupBackground);
    control->CallTipSetForeground(colours.popupForeground);
    control->CallTipShow(position, wxString::FromUTF8(text));
}

std::string CaosEditorPanel::GetVariableDescription(const std::string& word, int position) {
    // Needed even when the collected descriptions are still valid: the search below reads the text
    // around the line too.
    const std::string text = GetCodeBytes(*control);
    if (!variableDescriptionsValid)
        variableDescriptions = CollectVariableHelp(text, frame->GetSyntax().NamedVariableWords());
    variableDescriptionsValid = true;
    return FindVariableHelp(variableDescriptions, text, word, control->LineFromPosition(position));
}

bool CaosEditorPanel::ShowNumberMeaning(int position, bool closesWhenLeft) {
    const GameVersion game = frame->GetGameVersion();
    const auto number = FindDecodableNumber(*control, position, frame->GetSyntax(), game);
    if (!number) return false;
    const std::string meaning =
        frame->GetDecodeInfo().FormatValue(number->command, number->argument, number->value, game);
    ShowTextPopup(wxString::FromUTF8(meaning), PopupPoint(position), closesWhenLeft);
    SetHoverWord(position);
    return true;
}

bool CaosEditorPanel::ShowArgumentHelp(int position) {
    if (GetNumberAt(*control, position).empty()) return false;
    const ArgumentPlace owner = FindArgumentOwner(*control, position, frame->GetSyntax()).statement;
    // The last value is the style; an argument has no use for it, just as ShowCommandHelp passes
    // -1 for the argument.
    return ShowReferenceHelp(position, owner.command, owner.argument, -1);
}

bool CaosEditorPanel::ShowCommandHelp(int position) {
    return ShowReferenceHelp(position, GetCommandAt(position), -1, control->GetStyleAt(position));
}

bool CaosEditorPanel::ShowReferenceHelp(int position, const std::string& command, int argument, int style) {
    const CAOSReferenceEntry* entry = frame->GetReference().Find(command);
    if (!entry) return false;
    ShowLookupPopup(entry, PopupPoint(position), argument, style);
    SetHoverWord(position);
    return true;
}

std::string CaosEditorPanel::GetCommandAt(int position) {
    const auto [word, start, end] = GetWordAt(position);
    const CAOSSyntax& syntax = frame->GetSyntax();
    // "new:" stands for itself; only the word behind it tells which command it is.
    if (control->GetCharAt(end) == ':' && syntax.IsMultiWordPrefix(word + ':')) return word;
    // The name may span several words. If the reference does not know it, the single word is
    // looked up instead.
    const std::string name = GetNameAt(*control, start, syntax);
    return frame->GetReference().Find(name) ? name : word;
}

wxPoint CaosEditorPanel::PopupPoint(int position) {
    // Starts from the top of the character, so the popup opens below the line and leaves the word
    // in view. At a scale of 1.5 the 20 units become 30 pixels.
    return control->ClientToScreen(control->PointFromPosition(position)) + wxPoint(0, FromDIP(lineHeight));
}

void CaosEditorPanel::SetHoverWord(int position) {
    hoverWord = {control->WordStartPosition(position, true), control->WordEndPosition(position, true)};
    // For the minus of "-5" at position 10, behind a space, both word borders are 10 and the range
    // would be empty. It becomes 10 to 11, which keeps the popup open over the sign.
    hoverWord.second = std::max(hoverWord.second, position + 1); // a sign belongs to no word
}

void CaosEditorPanel::ShowTextPopup(const wxString& text, const wxPoint& screenPosition,
                                    bool closesWhenLeft) {
    ClosePopup();
    lookupPopup = OpenTextPopup(this, text, screenPosition);
    WatchPopup(closesWhenLeft);
}

void CaosEditorPanel::ShowLookupPopup(const CAOSReferenceEntry* entry, const wxPoint& screenPosition,
                                      int argument, int style) {
    ClosePopup();
    // The style tells a word used as a function from the same word used as a command; the page
    // depends on it.
    const bool asFunction = style == static_cast<int>(CAOSStyle::Keyword);
    const wxString page = ReferenceEntryPage(*entry, asFunction, argument, CurrentThemeColors());
    lookupPopup = OpenHtmlPopup(this, page, screenPosition);
    WatchPopup(true);
}

void CaosEditorPanel::WatchPopup(bool closesWhenLeft) {
    popupClosesWhenLeft = closesWhenLeft;
    // Read after the popup has opened, so focus that it took while opening does not count as a
    // move.
    focusBeforePopup = FindFocus();
    // A button that is already down now must not pass for a new press at the first tick.
    mouseWasDown = IsMouseButtonDown();
    popupTimer.Start(popupPeriod);
}

void CaosEditorPanel::ClosePopup() {
    popupTimer.Stop();
    if (lookupPopup) lookupPopup->Destroy();
    lookupPopup = nullptr;
    // No position lies in this range, so a later hover does not take its word for explained.
    hoverWord = {-1, -1};
}

// The popup does not hear of what happens outside it.
void CaosEditorPanel::OnPopupTimer(wxTimerEvent&) {
    if (!MayPopupStay()) ClosePopup();
}

bool CaosEditorPanel::MayPopupStay() {
    const wxPoint mouse = wxGetMousePosition();
    const bool isInPopup = lookupPopup->GetScreenRect().Contains(mouse);
    // Must run before the first return, at each tick: a press is seen as the change from up to
    // down since the last one.
    const bool wasMouseDown = std::exchange(mouseWasDown, IsMouseButtonDown());
    if (mouseWasDown && !wasMouseDown && !isInPopup) return false;
    wxWindow* focus = FindFocus();
    // Focus that went into the popup itself is no reason to close it.
    const bool hasFocusMoved = focus != focusBeforePopup && wxGetTopLevelParent(focus) != lookupPopup;
    if (hasFocusMoved || !wxTheApp->IsActive()) return false;

    // A held button keeps the popup even when the pointer has left it.
    if (!popupClosesWhenLeft || mouseWasDown || isInPopup) return true;
    const wxPoint point = control->ScreenToClient(mouse);
    const int position = control->CharPositionFromPointClose(point.x, point.y);
    // Away from the text the position is -1, which no word contains, so the popup closes.
    return frame->GetActiveCaosEditor() == this && hoverWord.first <= position && position < hoverWord.second;
}

/*
 * Decides for a key press in a form with slots whether the form acts itself or leaves the key to
 * the prompt; true means that it is used up. HandleKey first settles which slot is active, then
 * passes deleting, moving and typing on to the helpers. These take the slot's start and end as
 * positions in the prompt and hold caret and deletions between them. A slot that is not filled
 * shows a placeholder, which is treated as one piece.
 */
#include <algorithm>

#include <wx/stc/stc.h>

#include "commandline/CommandLineArgumentForm.h"
#include "window/CodeText.h"
#include "window/PlainKey.h"

bool CommandLineArgumentForm::HandleKey(const wxKeyEvent& event) {
    if (slots.IsEmpty()) return false; // the prompt handles it as in any other line
    // A scheduled follow may still be waiting for the last event to end. Without this call the key
    // could act on the slot that the caret has just left.
    FollowSelection();
    const bool isOnPad = event.GetKeyCode() != PlainKey(event.GetKeyCode());
    const int key = PlainKey(event.GetKeyCode());
    const bool isShift = event.ShiftDown();
    const bool toEdge = event.ControlDown() || event.AltDown();
    switch (key) {
    case WXK_BACK:
    case WXK_DELETE:
        DeleteInSlot(key == WXK_BACK, toEdge);
        return true;
    case WXK_TAB:
        SelectSlot(slots.NextIndex(isShift));
        return true;
    case WXK_RETURN:
        return isShift; // a form has one line
    case WXK_ESCAPE:
        return false;
    case WXK_UP:
    case WXK_DOWN:
        return isOnPad;
    case WXK_HOME:
    case WXK_END:
        return MoveToSlotEdge(key == WXK_END, isShift);
    case WXK_LEFT:
    case WXK_RIGHT:
        return MoveHorizontally(key == WXK_LEFT, isShift, toEdge);
    case WXK_INSERT:
        if (isShift) PasteIntoSlot();
        // Ctrl+Insert goes on to the prompt, while Insert alone is swallowed, so that it can't
        // switch to overtyping.
        return isShift || !event.ControlDown();
    }
    return HandleEditKey(event, key);
}

bool CommandLineArgumentForm::HandleEditKey(const wxKeyEvent& event, int key) {
    // AltGr can arrive as Ctrl and Alt together and types characters, so that pair counts as
    // typing and not as a command.
    const bool isCommand = event.ControlDown() && !event.AltDown();
    if (!isCommand && key == WXK_SPACE) return HandleSpace();
    if (!isCommand) {
        if (event.GetUnicodeKey() >= ' ') EnterActiveSlot();
        return false;
    }
    if (key == 'A') SelectActiveSlot();
    if (key == 'V') PasteIntoSlot();
    if (key == 'X') CutFromSlot();
    return key != 'C'; // the others would change the text around the slot
}

bool CommandLineArgumentForm::HandleSpace() {
    EnterActiveSlot();
    const ArgumentSlot& slot = *slots.Active();
    const std::string before = GetCodeBytes(prompt, slot.start, std::max(slot.start, prompt.GetCurrentPos()));
    // An odd number of quotes before the caret means an open string: after "ab with one quote a
    // blank is typed, after "ab" with two it leads to the next slot. In the last slot the blank is
    // used up without effect.
    const bool isInString = std::ranges::count(before, '"') % 2 == 1;
    if (slot.isFilled && (isInString || slot.takesBlanks)) return false;
    if (slots.At(slots.ActiveIndex() + 1)) SelectSlot(slots.ActiveIndex() + 1);
    return true;
}

void CommandLineArgumentForm::PlaceCaret(int position, bool extends) {
    if (extends)
        prompt.SetSelection(prompt.GetAnchor(), position);
    else
        prompt.SetEmptySelection(position);
    prompt.EnsureCaretVisible();
}

bool CommandLineArgumentForm::MoveToSlotEdge(bool toEnd, bool extends) {
    const ArgumentSlot* slot = slots.Active();
    if (!slot) return false;
    if (!IsSelectionInActiveSlot())
        ActivateSlot(slots.ActiveIndex(), toEnd);
    else if (slot->isFilled)
        PlaceCaret(toEnd ? slot->end : slot->start, extends);
    return true;
}

bool CommandLineArgumentForm::MoveHorizontally(bool backwards, bool extends, bool toEdge) {
    const ArgumentSlot* slot = slots.Active();
    if (!slot) return false;
    const int edge = backwards ? slot->start : slot->end;
    const int caret = prompt.GetCurrentPos();
    if (!IsSelectionInActiveSlot()) {
        ActivateSlot(slots.ActiveIndex(), backwards);
        return true;
    }
    if (extends) {
        const int next = backwards ? prompt.PositionBefore(caret) : prompt.PositionAfter(caret);
        // The clamp keeps the selection in the slot: with a slot from 5 to 9 and the caret at 9,
        // Shift+Right asks for 10 and gets 9.
        const int target = toEdge ? edge : std::clamp(next, slot->start, slot->end);
        if (slot->isFilled) PlaceCaret(target, true);
        return true;
    }
    if (slot->isFilled && !prompt.GetSelectionEmpty()) {
        const int side = backwards ? prompt.GetSelectionStart() : prompt.GetSelectionEnd();
        PlaceCaret(toEdge ? edge : side, false);
        return true;
    }
    // Inside the text false lets the prompt move by one character. At the edge, or on a
    // placeholder, the key goes on to the neighbouring slot, which is entered at its end when
    // moving backwards.
    if (slot->isFilled && caret != edge) {
        if (toEdge) PlaceCaret(edge, false);
        return toEdge;
    }
    ActivateSlot(slots.ActiveIndex() + (backwards ? -1 : 1), backwards);
    return true;
}

void CommandLineArgumentForm::DeleteInSlot(bool backwards, bool toEdge) {
    const ArgumentSlot* slot = slots.Active();
    if (!slot) return;
    if (!IsSelectionInActiveSlot()) return ActivateSlot(slots.ActiveIndex(), true);
    if (!slot->isFilled) return; // a placeholder goes only as a whole
    int start = prompt.GetSelectionStart();
    int end = prompt.GetSelectionEnd();
    // Backspace at the slot's start gives an empty range and ends below without a change, so the
    // text before the slot stays.
    if (start == end && backwards)
        start = toEdge ? slot->start : std::max(slot->start, prompt.PositionBefore(start));
    else if (start == end)
        end = toEdge ? slot->end : std::min(slot->end, prompt.PositionAfter(end));
    if (start == end) return;
    // Deleting the whole content resets the slot instead of leaving an empty one: in a slot from 5
    // to 6, Backspace at 6 covers all of it.
    if (start == slot->start && end == slot->end) return ResetSlot();
    EditWithin(start, end, "");
}

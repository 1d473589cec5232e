/*
 * Keeps an undo list for the focused text field by watching the program's events before their
 * handlers run. A focus change starts a new list, and each text event is compared with `known` to
 * find what was replaced. Undo and Redo move `done` through the list and put the old or new piece
 * back. A text that differs from `known` without such an event empties the list, as its positions
 * no longer fit.
 */
#include "window/FieldHistory.h"

#include <algorithm>

#include <wx/event.h>
#include <wx/frame.h>
#include <wx/textentry.h>

namespace {

// What letters typed in a row add up to; each word is an edit of its own.
bool GoesOn(const wxString& typed, const wxString& letter) {
    // After "one " the letter "t" starts a new edit, while a blank after "one" still joins it.
    return letter.length() == 1 && !typed.empty() && (!wxIsspace(typed.Last()) || wxIsspace(letter[0]));
}

} // namespace

FieldHistory& FieldHistory::Get() {
    static FieldHistory history;
    return history;
}

FieldHistory::FieldHistory() {
    wxEvtHandler::AddFilter(this);
}

FieldHistory::~FieldHistory() {
    wxEvtHandler::RemoveFilter(this);
}

int FieldHistory::FilterEvent(wxEvent& event) {
    const wxEventType type = event.GetEventType();
    if (type == wxEVT_SET_FOCUS) {
        Follow(*static_cast<wxWindow*>(event.GetEventObject()));
    } else if (field && event.GetEventObject() == field.get() && !isReplacing) {
        // The edit is recorded before the field's own handlers can correct the text;
        // `FollowCorrection` then amends it.
        if (type == wxEVT_TEXT) TakeEdit();
        if (type == wxEVT_KEY_DOWN || type == wxEVT_LEFT_DOWN || type == wxEVT_MIDDLE_DOWN) CheckText();
        if (type == wxEVT_KEY_DOWN && UndoesByItself(event)) return Event_Processed;
    }
    return Event_Skip;
}

void FieldHistory::Follow(wxWindow& window) {
    if (&window == field.get()) return CheckText(); // the user comes back from another program
    text = dynamic_cast<wxTextEntry*>(&window);
    // `field` turns null when the window is destroyed, but `text` does not, so `field` has to be
    // tested before `text` is used.
    field = text && text->IsEditable() ? &window : nullptr;
    known = field ? text->GetValue() : wxString();
    edits.clear();
    done = 0;
}

// A text that the program has set itself, perhaps that of another document, has no history.
void FieldHistory::CheckText() {
    const wxString now = text->GetValue();
    if (now == known) return;
    known = now;
    edits.clear();
    done = 0;
}

void FieldHistory::TakeEdit() {
    const wxString now = text->GetValue();
    const std::size_t shorter = std::min(now.length(), known.length());
    // Strips the common start and end. From "abcd" to "abXd", `start` is 2 and `end` is 1, so "c"
    // was replaced by "X" at 2. The limit `shorter - start` keeps the two parts from overlapping.
    std::size_t start = 0, end = 0;
    while (start < shorter && now[start] == known[start])
        ++start;
    while (end < shorter - start && now[now.length() - 1 - end] == known[known.length() - 1 - end])
        ++end;
    const Edit edit{start, known.substr(start, known.length() - end - start),
                    now.substr(start, now.length() - end - start)};
    known = now;
    if (edit.removed.empty() && edit.inserted.empty()) return;

    // A new edit drops those that were undone, so they cannot be redone.
    edits.resize(done);
    Edit* last = edits.empty() ? nullptr : &edits.back();
    const bool isNext =
        last && edit.removed.empty() && edit.position == last->position + last->inserted.length();
    if (isNext && GoesOn(last->inserted, edit.inserted))
        last->inserted += edit.inserted;
    else
        edits.push_back(edit);
    done = edits.size();
}

bool FieldHistory::Undo(wxTextEntryBase& wanted) {
    if (!field || &wanted != text) return false;
    CheckText();
    // True even with nothing left to undo: the field is the right one, and the request is dealt
    // with.
    if (done == 0) return true;
    const Edit& edit = edits[--done];
    Replace(edit.position, edit.inserted, edit.removed);
    return true;
}

bool FieldHistory::Redo(wxTextEntryBase& wanted) {
    if (!field || &wanted != text) return false;
    CheckText();
    if (done == edits.size()) return true;
    const Edit& edit = edits[done++];
    Replace(edit.position, edit.removed, edit.inserted);
    return true;
}

void FieldHistory::FollowCorrection(const wxTextEntryBase& corrected) {
    if (!field || &corrected != text || isReplacing || edits.empty() || text->GetValue() == known) return;
    // A copy, since `pop_back` destroys the original.
    const Edit last = edits.back();
    edits.pop_back();
    done = edits.size();
    // Takes the entry back, then compares anew. If "c\nd" was pasted behind "ab" and corrected to
    // "cd", `known` returns to "ab" and the one edit inserts "cd".
    known.replace(last.position, last.inserted.length(), last.removed);
    TakeEdit();
}

void FieldHistory::Replace(std::size_t position, const wxString& old, const wxString& replacement) {
    // The change raises a text event, which must not be recorded as a new edit.
    isReplacing = true;
    const long from = static_cast<long>(position);
    const long to = from + static_cast<long>(old.length());
    // Replacing by nothing would tell nobody of the change.
    replacement.empty() ? text->Remove(from, to) : text->Replace(from, to, replacement);
    isReplacing = false;
    // Handlers of that event may have altered the text or moved the focus, so both are looked at
    // afresh.
    if (field) known = text->GetValue();
}

// In windows without the Edit menu.
bool FieldHistory::UndoesByItself(const wxEvent& event) {
    const auto& key = static_cast<const wxKeyEvent&>(event);
    const auto* frame = dynamic_cast<wxFrame*>(wxGetTopLevelParent(field));
    // Where a frame has a menu bar, the keys are left to it.
    if (key.GetModifiers() != wxMOD_CONTROL || (frame && frame->GetMenuBar())) return false;
    if (key.GetKeyCode() == 'Z') return Undo(*text);
    return key.GetKeyCode() == 'Y' && Redo(*text);
}

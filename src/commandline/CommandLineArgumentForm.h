#pragma once

#include <optional>

#include <wx/string.h>

#include "commandline/ArgumentSlots.h"

class ThemeColors;
class wxKeyEvent;
class wxMouseEvent;
class wxStyledTextCtrl;
class wxStyledTextEvent;

// A form that the user put aside.
struct ArgumentFormState {
    wxString text;
    wxString snippetName;
    wxString originalText;
    ArgumentSlots slots;
    int selectionStart = 0;
    int selectionEnd = 0;
};

// Turns the prompt into "/name" with one slot for each argument of a snippet. The user can write only into
// the slots, one at a time. Without any, the line becomes ordinary text when the user changes it.
class CommandLineArgumentForm {
public:
    explicit CommandLineArgumentForm(wxStyledTextCtrl& prompt);
    ~CommandLineArgumentForm();
    CommandLineArgumentForm(const CommandLineArgumentForm&) = delete;
    CommandLineArgumentForm& operator=(const CommandLineArgumentForm&) = delete;

    void Begin(const wxString& name, const wxString& body);
    void Reset(); // ends the form; the text stays
    bool IsActive() const { return isActive; }
    bool HasSlots() const { return isActive && !slots.IsEmpty(); }
    const wxString& SnippetName() const { return snippetName; }
    const wxString& OriginalText() const { return originalText; } // of the prompt, from before the form
    // The line to run. None when an argument is missing: its slot is selected then.
    std::optional<wxString> FilledLine();

    ArgumentFormState SaveState() const;
    void RestoreState(const ArgumentFormState& state);

    // True when the key is used up.
    bool HandleKey(const wxKeyEvent& event);
    bool IsSelectionInActiveSlot() const;
    void InsertIntoSlot(const wxString& text);
    void PasteIntoSlot();
    void CutFromSlot();
    bool CanCutFromSlot() const;
    void SelectActiveSlot(); // or all text, without slots

    void ApplyTheme(const ThemeColors& colours);

private:
    void OnModified(wxStyledTextEvent& event);
    void OnUpdateUI(wxStyledTextEvent& event);
    void OnStartDrag(wxStyledTextEvent& event);
    void OnLeftUp(wxMouseEvent& event);
    void CheckInsertion(int position);

    // Both happen when the present event is through, once for all events until then.
    void ScheduleMarks();
    void ScheduleFollow();
    void ShowMarks();
    void FollowSelection(); // the slot that holds it becomes the active one

    void EnterActiveSlot(); // moves the selection there when it is elsewhere
    void SelectSlot(int index);
    void ActivateSlot(int index, bool atEnd);
    void ResetSlot();
    void EditWithin(int start, int end, const wxString& text);

    bool HandleEditKey(const wxKeyEvent& event, int key);
    bool MoveToSlotEdge(bool toEnd, bool extends);
    bool MoveHorizontally(bool backwards, bool extends, bool toEdge);
    void DeleteInSlot(bool backwards, bool toEdge);
    bool HandleSpace();
    void PlaceCaret(int position, bool extends);

    wxStyledTextCtrl& prompt;
    bool isActive = false;
    wxString snippetName;
    wxString originalText;
    ArgumentSlots slots;
    bool isOwnEdit = false;
    bool marksPending = false;
    bool followPending = false;
};

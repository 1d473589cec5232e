#pragma once

#include <vector>

#include <wx/eventfilter.h>
#include <wx/string.h>
#include <wx/weakref.h>

class wxTextEntry;
class wxTextEntryBase;
class wxWindow;

// Undo and Redo for the text field that has the keyboard: the desktop's own fields have none. The next field
// begins anew.
class FieldHistory : private wxEventFilter {
public:
    // One for all windows of the program; it follows the user from its first call.
    static FieldHistory& Get();

    // False when the text is not the field that it follows.
    bool Undo(wxTextEntryBase& text);
    bool Redo(wxTextEntryBase& text);
    // After the program has changed what the user has just entered: both count as one edit.
    void FollowCorrection(const wxTextEntryBase& text);

private:
    struct Edit {
        std::size_t position;
        wxString removed;
        wxString inserted;
    };

    FieldHistory();
    ~FieldHistory() override;
    int FilterEvent(wxEvent& event) override;
    void Follow(wxWindow& window);
    void CheckText();
    void TakeEdit();
    void Replace(std::size_t position, const wxString& old, const wxString& replacement);
    bool UndoesByItself(const wxEvent& event);

    wxWeakRef<wxWindow> field;   // none while something else has the keyboard
    wxTextEntry* text = nullptr; // the same object
    wxString known;              // its text after the last edit
    std::vector<Edit> edits;
    std::size_t done = 0; // the edits behind it were undone
    bool isReplacing = false;
};

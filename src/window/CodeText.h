#pragma once

#include <functional>
#include <string>
#include <utility>

#include <wx/string.h>

class wxPoint;
class wxStyledTextCtrl;

// All edits during its life are one step of the undo history.
class UndoStep {
public:
    explicit UndoStep(wxStyledTextCtrl& control);
    ~UndoStep();
    UndoStep(const UndoStep&) = delete;
    UndoStep& operator=(const UndoStep&) = delete;

private:
    wxStyledTextCtrl& control;
};

// The toolkit tries a view with and without its scroll bars whenever it is laid out. Told of each size in
// between, the view would wrap its lines anew and move the last one behind a scroll bar.
void OnSettledSize(wxStyledTextCtrl& control, std::function<void()> then);

// What all views have in common in which users write.
void SetUpCodeView(wxStyledTextCtrl& control);

// The text of a code view, with its length, so that a NUL byte cuts nothing off. Views hold UTF-8.
std::string GetCodeBytes(wxStyledTextCtrl& control);
std::string GetCodeBytes(wxStyledTextCtrl& control, int from, int to);
std::string GetCodeLine(wxStyledTextCtrl& control, int line); // without its line end
wxString GetCodeText(wxStyledTextCtrl& control);

// Leaves the view alone. What is selected for a moment only would take the place of the selection that the
// desktop shares between programs; so an empty selection comes in one step.
void SelectBetween(wxStyledTextCtrl& control, int anchor, int caret);

// Brings the caret's line to the middle. The control's own way leaves the scroll bar at the old place.
void CentreCaret(wxStyledTextCtrl& control);

// Selects a range and brings it into view, with some lines around it when the view has to move.
void ShowRange(wxStyledTextCtrl& control, int start, int end);

// The first and the last selected line. A line whose start ends the selection does not count.
std::pair<int, int> GetSelectedLines(wxStyledTextCtrl& control);

// Where a menu opens that the user asks for with a key.
wxPoint PointBelowCaret(wxStyledTextCtrl& control);

// Replaces the whole text as one step of the undo history.
void SetCodeText(wxStyledTextCtrl& control, const wxString& text);
// The same for the text of a file, which keeps its line ends: new lines end as the first one does.
void SetFileText(wxStyledTextCtrl& control, const wxString& text);
// A text from elsewhere with the line ends of the view's text.
wxString WithLineEndsOf(const wxStyledTextCtrl& control, const wxString& text);
// Shows the text of another file from its start. It counts as saved, and no undo leads behind it.
void LoadFileText(wxStyledTextCtrl& control, const wxString& text);
// The same for the file that it shows already: caret and view stay where they are.
void ReloadFileText(wxStyledTextCtrl& control, const wxString& text);

// The Tab key leads on to the next control, as in a plain field: else no key reaches the buttons beside it.
void LeaveByTabKey(wxStyledTextCtrl& control);
// The user can only read the text, and leaves it by the Tab key.
void MakeReadOnly(wxStyledTextCtrl& control);

// Makes the text count as unsaved, whatever the user undoes.
void MarkTextModified(wxStyledTextCtrl& control);

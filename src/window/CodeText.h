#pragma once

#include <string>

#include <wx/string.h>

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

// The text of a code view, with its length, so that a NUL byte cuts nothing off. Views hold UTF-8.
std::string GetCodeBytes(wxStyledTextCtrl& control);
std::string GetCodeBytes(wxStyledTextCtrl& control, int from, int to);
wxString GetCodeText(wxStyledTextCtrl& control);

// Replaces the whole text as one step of the undo history.
void SetCodeText(wxStyledTextCtrl& control, const wxString& text);

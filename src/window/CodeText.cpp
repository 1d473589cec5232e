#include "window/CodeText.h"

#include <wx/stc/stc.h>

UndoStep::UndoStep(wxStyledTextCtrl& control) : control(control) {
    control.BeginUndoAction();
}

UndoStep::~UndoStep() {
    control.EndUndoAction();
}

std::string GetCodeBytes(wxStyledTextCtrl& control, int from, int to) {
    const wxCharBuffer bytes = control.GetTextRangeRaw(from, to);
    return std::string(bytes.data(), bytes.length());
}

std::string GetCodeBytes(wxStyledTextCtrl& control) {
    return GetCodeBytes(control, 0, control.GetLength());
}

wxString GetCodeText(wxStyledTextCtrl& control) {
    const std::string bytes = GetCodeBytes(control);
    return wxString::FromUTF8(bytes.data(), bytes.size());
}

void SetCodeText(wxStyledTextCtrl& control, const wxString& text) {
    const wxScopedCharBuffer bytes = text.utf8_str();
    const UndoStep step(control);
    control.ClearAll();
    control.AddTextRaw(bytes.data(), static_cast<int>(bytes.length()));
}

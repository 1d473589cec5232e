#pragma once

#include <wx/stattext.h>

// The text with line breaks where its lines would be wider than so many pixels in the window's font.
wxString WrapLines(wxWindow& window, const wxString& text, int width);

// A message that takes as many lines as it needs in the width that its sizer gives it: it needs wxEXPAND.
class WrappedText : public wxStaticText {
public:
    explicit WrappedText(wxWindow* parent, long alignment = wxALIGN_LEFT);
    void ShowText(const wxString& newText);

private:
    void WrapToWidth();

    wxString text;
    int width = 0;
    wxSize room;    // of the parent
    int widest = 0; // that the text has had in this room
};

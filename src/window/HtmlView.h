#pragma once

#include <wx/html/htmlwin.h>

// Shows pages that can hold texts from other people's files: it loads no picture and no other page for them.
class HtmlView : public wxHtmlWindow {
public:
    HtmlView(wxWindow* parent, const wxSize& size, long style);

    wxString MarkedText() const; // with tabs between the cells of a table's row

    wxHtmlOpeningStatus OnOpeningURL(wxHtmlURLType, const wxString&, wxString*) const override {
        return wxHTML_BLOCK;
    }
};

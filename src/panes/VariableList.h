#pragma once

#include <wx/htmllbox.h>
#include <wx/settings.h>

#include "app/ThemeColors.h"

// A list of HTML texts in the colours of the theme: the toolkit's own draws them black.
class VariableList : public wxSimpleHtmlListBox {
public:
    explicit VariableList(wxWindow* parent) : wxSimpleHtmlListBox(parent, wxID_ANY) {}

private:
    wxString OnGetItemMarkup(std::size_t item) const override {
        return "<font color=\"" + HtmlColour(GetForegroundColour()) + "\">" + OnGetItem(item) + "</font>";
    }
    wxColour GetSelectedTextColour(const wxColour&) const override {
        return wxSystemSettings::GetColour(wxSYS_COLOUR_HIGHLIGHTTEXT);
    }
};

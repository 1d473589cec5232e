#include "window/PropertyForm.h"

#include <wx/statbox.h>
#include <wx/stattext.h>

wxStaticBoxSizer* AddFormSection(wxWindow* page, const wxString& title, int border, int proportion) {
    auto* section = new wxStaticBoxSizer(wxVERTICAL, page, title);
    page->GetSizer()->Add(section, proportion, wxEXPAND | wxALL, border);
    return section;
}

PropertyForm::PropertyForm(wxWindow* page, const Gaps& gaps)
    : wxFlexGridSizer(2, gaps.rows, gaps.columns), page(page), afterLabel(gaps.afterLabel) {
    AddGrowableCol(1, 1);
}

void PropertyForm::AddLabel(const wxString& label) {
    Add(new wxStaticText(page, wxID_ANY, label), 0, wxALIGN_CENTER_VERTICAL | wxRIGHT, afterLabel);
}

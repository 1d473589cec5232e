/*
 * Edits the document's author block. The check box decides whether the block is present and
 * whether its fields can be used; their contents stay in the record when it is switched off. The
 * record is part of the document itself, so it is used without a test for null.
 */
#include "cobeditor/CobAuthorPage.h"

#include <wx/checkbox.h>
#include <wx/statbox.h>

CobAuthorPage::CobAuthorPage(wxWindow* book, ICobEditor& editor) : CobFieldsPage(book, editor) {
    ScrollBothWays();
    wxStaticBoxSizer* section = AddFormSection(this, "Author Information (Creatures 2)", 6, 1);
    isPresent = new wxCheckBox(this, wxID_ANY, "Include author info block");
    section->Add(isPresent, 0, wxALL, 4);
    PropertyForm& form = *NewForm();
    section->Add(&form, 1, wxEXPAND | wxALL, 4);
    // The elements of a braced list are evaluated from left to right, so this is also the order of
    // the rows.
    fields = {AddText(form, "Name:", &CobAuthorInfo::name),
              AddText(form, "Email:", &CobAuthorInfo::email),
              AddText(form, "URL:", &CobAuthorInfo::url),
              AddLongText(form, "Comments:", &CobAuthorInfo::comments),
              AddNumber(form, "Month:", 0, 12, &CobAuthorInfo::month),
              AddNumber(form, "Day:", 0, 31, &CobAuthorInfo::day),
              AddNumber(form, "Year:", 0, 9999, &CobAuthorInfo::year),
              AddNumber(form, "Version:", 0, 255, &CobAuthorInfo::version),
              AddNumber(form, "Revision:", 0, 255, &CobAuthorInfo::revision)};
    isPresent->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) {
        GetRecord()->present = isPresent->GetValue();
        EnableFields();
        RecordChanged();
    });
}

void CobAuthorPage::ShowItem(const NodeKey&) {
    FillFields(*GetRecord());
    // Before EnableFields, which reads the box and not the record. SetValue sends no event, so
    // showing an item doesn't mark the document as modified.
    isPresent->SetValue(GetRecord()->present);
    EnableFields();
}

void CobAuthorPage::EnableFields() {
    for (wxWindow* field : fields)
        field->Enable(isPresent->GetValue());
}

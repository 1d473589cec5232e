/*
 * Lays out property pages as titled sections and two-column rows of label and editor. Each label
 * is put before its editor in the tab order, for which the first real window inside a sizer is
 * looked up.
 */
#include "window/PropertyForm.h"

#include <wx/statbox.h>
#include <wx/stattext.h>

wxStaticBoxSizer* AddFormSection(wxWindow* page, const wxString& title, int border, int proportion) {
    auto* section = new wxStaticBoxSizer(wxVERTICAL, page, title);
    // The page must have its sizer before the first section is added.
    page->GetSizer()->Add(section, proportion, wxEXPAND | wxALL, border);
    return section;
}

PropertyForm::PropertyForm(wxWindow* page, const Gaps& gaps)
    : wxFlexGridSizer(2, gaps.rows, gaps.columns), page(page), afterLabel(gaps.afterLabel) {
    // Columns count from 0, so this is the editors' column.
    AddGrowableCol(1, 1);
}

// A screen reader names a field after the label that comes before it.
void PropertyForm::AddLabel(const wxString& text, wxWindow* editor) {
    auto* label = new wxStaticText(page, wxID_ANY, text);
    if (editor) label->MoveBeforeInTabOrder(editor);
    Add(label, 0, wxALIGN_CENTER_VERTICAL | wxRIGHT, afterLabel);
}

wxWindow* PropertyForm::FirstWindow(const wxSizer* editors) {
    // Goes depth first through nested sizers; spacers have no window and are passed over.
    for (const wxSizerItem* item : editors->GetChildren())
        if (wxWindow* window = item->IsSizer() ? FirstWindow(item->GetSizer()) : item->GetWindow())
            return window;
    return nullptr;
}

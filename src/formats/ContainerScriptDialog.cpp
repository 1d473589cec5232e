/*
 * Lets the user tick which scripts of a container file to open, with all of them ticked at first.
 * The constructor adds one row for each entry in the order given, so a row number is also an index
 * into the caller's entries. Both buttons go through CheckAll, and the choice stays in the public
 * checkList for the caller to read.
 */
#include "formats/ContainerScriptDialog.h"

#include <wx/button.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

ContainerScriptDialog::ContainerScriptDialog(wxWindow* parent, const wxString& fileName,
                                             const std::vector<ContainerScriptEntry>& entries)
    : wxDialog(parent, wxID_ANY, "Open Scripts from " + fileName, wxDefaultPosition, wxDefaultSize,
               wxDEFAULT_DIALOG_STYLE | wxRESIZE_BORDER) {
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    const wxString question = wxString::Format("Select scripts to open (%zu available):", entries.size());
    sizer->Add(new wxStaticText(this, wxID_ANY, question), 0, wxALL, 10);

    checkList = new wxCheckListBox(this, wxID_ANY, wxDefaultPosition, FromDIP(wxSize(400, 250)));
    for (const ContainerScriptEntry& entry : entries)
        checkList->Append(entry.title);
    // The rows must be there first, since CheckAll runs over what the list holds now.
    CheckAll(true);
    sizer->Add(checkList, 1, wxEXPAND | wxLEFT | wxRIGHT, 10);

    auto* selectAll = new wxButton(this, wxID_ANY, "Select All");
    auto* selectNone = new wxButton(this, wxID_ANY, "Select None");
    selectAll->Bind(wxEVT_BUTTON, &ContainerScriptDialog::OnSelectAll, this);
    selectNone->Bind(wxEVT_BUTTON, &ContainerScriptDialog::OnSelectNone, this);
    auto* buttons = new wxBoxSizer(wxHORIZONTAL);
    buttons->Add(selectAll, 0, wxRIGHT, 5);
    buttons->Add(selectNone);
    sizer->Add(buttons, 0, wxALL, 10);

    sizer->Add(CreateStdDialogButtonSizer(wxOK | wxCANCEL), 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, 10);
    // Comes after all controls are in the sizer, as the dialog takes its smallest size from them.
    SetSizerAndFit(sizer);
    if (!entries.empty()) checkList->SetSelection(0);
    checkList->SetFocus();
    CentreOnParent();
}

void ContainerScriptDialog::OnSelectAll(wxCommandEvent&) {
    CheckAll(true);
}

void ContainerScriptDialog::OnSelectNone(wxCommandEvent&) {
    CheckAll(false);
}

void ContainerScriptDialog::CheckAll(bool checked) {
    for (unsigned row = 0; row < checkList->GetCount(); ++row)
        checkList->Check(row, checked);
}

/*
 * Lists the embedded files of the document and lets the user add, export and remove them. ShowItem
 * refills the list in the order of embeddedFiles, so the selected row doubles as the position in
 * the document; GetFile, the details, export and removal rely on that. Adding and removing go
 * through the editor, which owns the document.
 */
#include "cobeditor/CobEmbeddedFilesPage.h"

#include <wx/button.h>
#include <wx/listbox.h>
#include <wx/sizer.h>
#include <wx/statbox.h>
#include <wx/stattext.h>

#include "app/CreaturesText.h"
#include "cobeditor/CobNodes.h"
#include "formats/StoredFileName.h"
#include "platform/FileDialogs.h"
#include "window/ExportFile.h"
#include "window/PropertyForm.h"
#include "window/WindowHelpers.h"

CobEmbeddedFilesPage::CobEmbeddedFilesPage(wxWindow* book, ICobEditor& editor) : CobEditorPage(book, editor) {
    wxStaticBoxSizer* section = AddFormSection(this, "Embedded Files (Creatures 2)", 6, 1);
    files = new wxListBox(this, wxID_ANY);
    details = new wxStaticText(this, wxID_ANY, "");
    auto* row = NewButtonRow();
    auto* add = new wxButton(this, wxID_ANY, "Add...");
    auto* exportFile = new wxButton(this, wxID_ANY, "Export...");
    auto* remove = new wxButton(this, wxID_ANY, "Remove");
    row->Add(add, 0, wxRIGHT, 4);
    row->Add(exportFile, 0, wxRIGHT, 4);
    row->Add(remove);
    section->Add(files, 1, wxEXPAND | wxALL, 4);
    section->Add(details, 0, wxALL, 4);
    section->Add(row, 0, wxEXPAND | wxALL, 4);

    files->Bind(wxEVT_LISTBOX, [this](wxCommandEvent&) { ShowDetails(); });
    // The constructor's parameter has the same name as the member, so `this->` is needed to reach
    // the member, which outlives the constructor.
    add->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { this->editor.ChooseEmbeddedFile(); });
    exportFile->Bind(wxEVT_BUTTON, &CobEmbeddedFilesPage::OnExport, this);
    remove->Bind(wxEVT_BUTTON, &CobEmbeddedFilesPage::OnRemove, this);
}

const CobEmbeddedFile* CobEmbeddedFilesPage::GetFile() {
    // With nothing selected the index is wxNOT_FOUND, that is -1, and ItemAt has to answer with
    // null.
    return ItemAt(editor.GetDocument().embeddedFiles, files->GetSelection());
}

void CobEmbeddedFilesPage::ShowItem(const NodeKey&) {
    const CobDocument& document = editor.GetDocument();
    files->Clear();
    // The loop ends at the first position for which ItemAt gives null, so an empty document leaves
    // an empty list.
    for (int i = 0; const CobEmbeddedFile* file = ItemAt(document.embeddedFiles, i); ++i)
        files->Append(CobNodeLabel(document, {CobNode::EmbeddedFile, 0, i}) +
                      wxString::Format(" (%zu bytes)", file->data.size()));
    // Clearing the list dropped the selection, so the details of the former file must go, too.
    ShowDetails();
}

void CobEmbeddedFilesPage::ShowDetails() {
    const CobEmbeddedFile* file = GetFile();
    // SetLabelText shows an ampersand in a file name as it is, where SetLabel would take it for a
    // shortcut mark.
    details->SetLabelText(file ? OneLine(DecodeCreaturesText(file->name)) +
                                     wxString::Format("  (%s, %zu bytes)",
                                                      file->type == CobSound ? "WAV" : "S16",
                                                      file->data.size())
                               : wxString());
}

void CobEmbeddedFilesPage::OnExport(wxCommandEvent&) {
    const CobEmbeddedFile* file = GetFile();
    if (!file) return;
    const wxString path =
        ChooseFileToSave(this, ForPart({"Export Embedded File",
                                        file->type == CobSound ? "WAV (*.wav)|*.wav" : "S16 (*.s16)|*.s16",
                                        "", BareStoredName(file->name)}));
    if (!path.empty()) ExportFile(editor.GetFrame(), this, path, file->data);
}

void CobEmbeddedFilesPage::OnRemove(wxCommandEvent&) {
    if (!GetFile()) return;
    // The 0 stands in for an agent, as embedded files belong to the whole document. Remove gives
    // nothing when the user declines, and the list then stays as it is.
    if (const auto next = editor.Remove({CobNode::EmbeddedFile, 0, files->GetSelection()})) ShowItem(*next);
}

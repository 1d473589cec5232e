/*
 * Lists the files that an agent requires and lets the user add, remove, rename or retype them. A
 * row of the list has the same position as its file in the agent, and GetFile relies on this to
 * find the file being edited. SelectRow fills the fields from the file, and edits go straight into
 * the document, after which FileChanged renews the labels. Adding and removing are left to the
 * editor, and the list is then filled again.
 */
#include "cobeditor/CobRequiredFilesPage.h"

#include <wx/button.h>
#include <wx/choice.h>
#include <wx/listbox.h>
#include <wx/statbox.h>
#include <wx/textctrl.h>

#include "cobeditor/CobNodes.h"
#include "window/PropertyForm.h"
#include "window/WindowHelpers.h"

CobRequiredFilesPage::CobRequiredFilesPage(wxWindow* book, ICobEditor& editor) : CobEditorPage(book, editor) {
    wxStaticBoxSizer* section = AddFormSection(this, "Required Files (Creatures 2)", 6, 1);
    files = new wxListBox(this, wxID_ANY);
    section->Add(files, 1, wxEXPAND | wxALL, 4);
    PropertyForm& form = *NewForm();
    section->Add(&form, 0, wxEXPAND | wxALL, 4);
    name = form.AddRow("Filename:", new wxTextCtrl(this, wxID_ANY));
    type = form.AddRow("Type:", new wxChoice(this, wxID_ANY));
    // The selected index is compared with CobSound and set from the type, so the order of these
    // two entries must match the values of CobFileType.
    type->Append("S16 Sprite"); // at the place of its CobFileType
    type->Append("WAV Sound");
    KeepFromWheel(*type);
    auto* row = NewButtonRow();
    auto* add = new wxButton(this, wxID_ANY, "Add");
    auto* remove = new wxButton(this, wxID_ANY, "Remove");
    row->Add(add, 0, wxRIGHT, 4);
    row->Add(remove);
    section->Add(row, 0, wxEXPAND | wxALL, 4);

    files->Bind(wxEVT_LISTBOX, [this](wxCommandEvent&) { SelectRow(files->GetSelection()); });
    name->Bind(wxEVT_TEXT, [this](wxCommandEvent&) {
        // Filling the field can raise this event too, so the file counts as changed only when
        // ReadName says so.
        if (GetFile() && ReadName(*name, GetFile()->name)) FileChanged();
    });
    type->Bind(wxEVT_CHOICE, [this](wxCommandEvent&) {
        if (!GetFile()) return;
        GetFile()->type = type->GetSelection() == CobSound ? CobSound : CobSprite;
        FileChanged();
    });
    add->Bind(wxEVT_BUTTON, &CobRequiredFilesPage::OnAdd, this);
    remove->Bind(wxEVT_BUTTON, &CobRequiredFilesPage::OnRemove, this);
}

// Without a selected row the position is wxNOT_FOUND, which names no file, so the result is null.
// The handlers test for that before they touch anything.
CobRequiredFile* CobRequiredFilesPage::GetFile() {
    CobAgent* shown = ItemAt(editor.GetDocument().agents, agent);
    return shown ? ItemAt(shown->requiredFiles, files->GetSelection()) : nullptr;
}

// Fills the list from the document and selects the first file, whatever item the key names. OnAdd
// and OnRemove therefore select their own row afterwards.
void CobRequiredFilesPage::ShowItem(const NodeKey& key) {
    agent = key.agent;
    const CobDocument& document = editor.GetDocument();
    const CobAgent* shown = ItemAt(document.agents, agent);
    if (!shown) return;
    files->Clear();
    for (int i = 0; ItemAt(shown->requiredFiles, i); ++i)
        files->Append(CobNodeLabel(document, {CobNode::RequiredFile, agent, i}));
    SelectRow(shown->requiredFiles.empty() ? wxNOT_FOUND : 0);
}

void CobRequiredFilesPage::SelectRow(int row) {
    // Must come first, since GetFile goes by the selection. Setting it from code sends no
    // wxEVT_LISTBOX, so the fields have to be filled here.
    files->SetSelection(row);
    const CobRequiredFile* file = GetFile();
    FillField(*name, file ? file->name : std::string());
    type->SetSelection(file && file->type == CobSound ? CobSound : CobSprite);
    // With no file selected the fields are emptied and disabled, so there is nothing to type into.
    name->Enable(file);
    type->Enable(file);
}

// Call it after the file has been changed: both the list and the tree take their text from the
// document. It needs a selected row, which the callers make sure of through GetFile.
void CobRequiredFilesPage::FileChanged() {
    const int row = files->GetSelection();
    const NodeKey key{CobNode::RequiredFile, agent, row};
    files->SetString(static_cast<unsigned>(row), CobNodeLabel(editor.GetDocument(), key));
    editor.RenewLabel(key);
    editor.MarkModified();
}

void CobRequiredFilesPage::OnAdd(wxCommandEvent&) {
    const std::optional<NodeKey> added = editor.AskForRequiredFile(agent);
    if (!added) return;
    ShowItem(*added);
    SelectRow(added->item);
}

void CobRequiredFilesPage::OnRemove(wxCommandEvent&) {
    if (!GetFile()) return;
    // The editor returns the key to show next, or nothing, in which case the page stays as it is.
    const auto next = editor.Remove({CobNode::RequiredFile, agent, files->GetSelection()});
    if (!next) return;
    ShowItem(*next);
    // The next key may name something other than a file; the selection made by ShowItem then
    // stands.
    if (next->kind == CobNode::RequiredFile) SelectRow(next->item);
}

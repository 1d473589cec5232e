/*
 * Edits the name and compression of a file in the document, exports its bytes and opens it in a
 * tab. ShowItem must run first: it sets the key and collects the mentions that OnName later
 * renames along with the file. RefreshItem renews only the size and the preview, leaving the name
 * field and the mentions alone.
 */
#include "agenteditor/FilePage.h"

#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/msgdlg.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "agenteditor/FilePreview.h"
#include "agenteditor/StoredFileNames.h"
#include "app/FileBytes.h"
#include "editor/ScriptTabs.h"
#include "platform/FileDialogs.h"
#include "window/DocumentNode.h"
#include "window/ExportFile.h"
#include "window/PropertyForm.h"
#include "window/WindowHelpers.h"

FilePage::FilePage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
    auto* form = NewForm();
    name = form->AddRow("Chunk Name:", new wxTextCtrl(this, 11124));
    size = form->AddRow("Size:", new wxStaticText(this, wxID_ANY, "0 bytes"), PropertyForm::Width::Natural);
    GetSizer()->Add(form, 0, wxEXPAND | wxALL, 8);
    isCompressed = new wxCheckBox(this, wxID_ANY, "Store compressed (zlib)");
    GetSizer()->Add(isCompressed, 0, wxLEFT | wxRIGHT | wxBOTTOM, 8);

    auto* row = NewButtonRow();
    auto* exportToFile = new wxButton(this, 11122, "Export to file...");
    open = new wxButton(this, 11123, "Open in Editor Tab");
    row->Add(exportToFile, 0, wxRIGHT, 8);
    row->Add(open);
    // Stays hidden until ShowOpenButton has asked the editor whether the shown file can be opened.
    open->Hide();
    GetSizer()->Add(row, 0, wxEXPAND | wxALL, 8);
    preview = new FilePreview(this, editor);
    GetSizer()->Add(preview, 1, wxEXPAND | wxALL, 4);

    name->Bind(wxEVT_TEXT, &FilePage::OnName, this);
    isCompressed->Bind(wxEVT_CHECKBOX, &FilePage::OnCompressed, this);
    exportToFile->Bind(wxEVT_BUTTON, &FilePage::OnExport, this);
    // The constructor's parameter hides the member of the same name and is not captured, so the
    // lambda has to reach the editor through this.
    open->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { this->editor.OpenInTab(shown); });
}

BundledFile* FilePage::GetFile() {
    return ItemAt(editor.GetDocument().files, shown.item);
}

void FilePage::ShowItem(const NodeKey& key) {
    shown = key;
    const BundledFile* file = GetFile();
    if (!file) return;
    // Collected once per showing and not at each keystroke, because a half-typed name could happen
    // to match a mention of some other file.
    mentions = FindMentions(editor.GetDocument(), shown.item);
    FillField(*name, file->name);
    isCompressed->SetValue(file->compressed);
    size->SetLabelText(FormatByteSize(file->data.size()));
    preview->ShowStoredFile(shown.item);
    ShowOpenButton();
}

void FilePage::RefreshItem() {
    const BundledFile* file = GetFile();
    if (!file) return;
    size->SetLabelText(FormatByteSize(file->data.size()));
    preview->RefreshStoredFile(shown.item);
}

void FilePage::ShowOpenButton() {
    open->Show(editor.CanOpenInTab(shown));
    Layout();
}

void FilePage::OnName(wxCommandEvent&) {
    if (!GetFile()) return;
    // Works on a copy, so the document still holds the old name when RenameFile is called. The old
    // extension must be taken before ReadName overwrites the copy.
    std::string entered = GetFile()->name;
    const wxString oldType = StoredFileExtension(entered);
    if (!ReadName(*name, entered)) return;
    for (const NodeKey& mention : RenameFile(editor.GetDocument(), shown.item, entered, mentions))
        editor.RenewLabel(mention);
    editor.RenewLabel(shown);
    if (KeepOthersListed(editor.GetDocument(), mentions)) editor.RenewRows();
    editor.GetTabs().UpdateTitles();
    editor.MarkModified();
    // The extension decides the kind of preview. Going from "a.wav" to "ab.wav" keeps the view,
    // while "a.wa" needs a new one.
    if (StoredFileExtension(entered) != oldType) preview->ShowStoredFile(shown.item);
    ShowOpenButton();
}

void FilePage::OnCompressed(wxCommandEvent&) {
    BundledFile* file = GetFile();
    if (!file) return;
    file->compressed = isCompressed->GetValue();
    // An empty packed form replaces the previous one, so no packed bytes from before the change
    // stay with the data.
    file->data.SetPacked({});
    editor.MarkModified();
}

void FilePage::OnExport(wxCommandEvent&) {
    const BundledFile* file = GetFile();
    if (!file) return;
    if (file->data.empty()) {
        wxMessageBox("File chunk has no data to export.", "Export", wxOK | wxICON_INFORMATION, this);
        return;
    }
    const wxString path = ChooseFileToSave(
        this, ForPart({"Export Chunk Bytes", "All Files (*.*)|*.*", "", BareStoredName(file->name)}));
    // An empty path means that no target was chosen, and nothing is written.
    if (!path.empty()) ExportFile(editor.GetFrame(), this, path, file->data);
}

/*
 * Shows one script of an agent as read-only text, opens it in a tab and exports it to a file.
 * ShowItem keeps the key in shown, which the buttons and RefreshItem use afterwards. The script is
 * looked up by that key each time instead of being held, so one that is gone shows "(missing)" and
 * is not exported.
 */
#include "agenteditor/ScriptPage.h"

#include <wx/button.h>
#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "agenteditor/AgentNodes.h"
#include "agenteditor/PreviewText.h"
#include "app/CreaturesText.h"
#include "editor/CaosEditorPanel.h"
#include "editor/ScriptTabs.h"
#include "platform/FileDialogs.h"
#include "window/CodeText.h"
#include "window/ExportFile.h"
#include "window/IAppFrame.h"
#include "window/PreviewField.h"
#include "window/WindowHelpers.h"

ScriptPage::ScriptPage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
    auto* row = NewButtonRow();
    auto* open = new wxButton(this, 11120, "Open in Editor Tab");
    auto* exportScript = new wxButton(this, 11121, "Export...");
    row->Add(open, 0, wxRIGHT, 8);
    row->Add(exportScript);
    GetSizer()->Add(row, 0, wxEXPAND | wxALL, 8);
    title = new wxStaticText(this, wxID_ANY, "Script");
    GetSizer()->Add(title, 0, wxLEFT | wxRIGHT | wxBOTTOM, 8);
    text = NewPreviewField(this);
    GetSizer()->Add(text, 1, wxEXPAND | wxALL, 8);

    open->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { this->editor.OpenInTab(shown); });
    exportScript->Bind(wxEVT_BUTTON, &ScriptPage::OnExport, this);
}

void ScriptPage::ShowItem(const NodeKey& key) {
    shown = key;
    const CaosEditorPanel* tab = editor.GetTabs().Find(key);
    const std::string* script = FindAgentScript(editor.GetDocument(), key);
    title->SetLabelText(script ? AgentScriptTitle(editor.GetDocument(), key) + " (read-only preview)"
                               : wxString("(missing)"));
    // An open tab goes before the stored script, so that the preview has the edits that are not
    // stored yet. The tab's text is shown as typed; only the stored script is laid out.
    ShowInField(*text, tab      ? GetCodeText(*tab->control)
                       : script ? FormatScriptPreview(*script, editor.GetSyntax(key))
                                : wxString());
}

void ScriptPage::OnExport(wxCommandEvent&) {
    const std::string* script = FindAgentScript(editor.GetDocument(), shown);
    if (!script) return;
    wxString name = AgentScriptTitle(editor.GetDocument(), shown) + ".cos";
    // The title becomes a file name here, and a "/" in it would be taken for the end of a folder's
    // name.
    name.Replace("/", "_");
    name.Replace(":", "_");
    const wxString path =
        ChooseFileToSave(this, {"Export Script", "CAOS Scripts (*.cos)|*.cos|All Files (*.*)|*.*", "", name});
    if (path.empty()) return;

    // As it stands in its tab, saved or not.
    std::string code = *script;
    wxString unsupported;
    const CaosEditorPanel* tab = editor.GetTabs().Find(shown);
    // An unmodified tab adds nothing to the stored script, so only a modified one is encoded. If
    // that fails, the export ends before the chosen file is written.
    if (tab && tab->IsModified() && !EncodeCreaturesText(GetCodeText(*tab->control), code, &unsupported)) {
        wxMessageBox(FormatUnsupportedCharsMessage(unsupported), "Export Failed", wxOK | wxICON_ERROR, this);
        return;
    }
    // The exported code is laid out like the preview and gets CR LF line ends, so its bytes can
    // differ from those of the stored script.
    std::string bytes;
    EncodeCreaturesText(ToCrLfLineEndings(FormatScriptPreview(code, editor.GetSyntax(shown))), bytes);
    ExportFile(editor.GetFrame(), this, path, bytes);
}

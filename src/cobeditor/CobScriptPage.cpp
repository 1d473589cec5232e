/*
 * Shows a title and a preview of one script, with a button that opens the script in a tab.
 * ShowItem keeps the key in `shown` and looks up both an open tab and the stored script; the
 * button and RefreshItem later work from that key. The page writes nothing back to the document.
 */
#include "cobeditor/CobScriptPage.h"

#include <wx/button.h>
#include <wx/statbox.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "cobeditor/CobNodes.h"
#include "cobeditor/CobScriptText.h"
#include "editor/CaosEditorPanel.h"
#include "editor/ScriptTabs.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/PreviewField.h"
#include "window/PropertyForm.h"
#include "window/WrappedText.h"

CobScriptPage::CobScriptPage(wxWindow* book, ICobEditor& editor) : CobEditorPage(book, editor) {
    wxStaticBoxSizer* section = AddFormSection(this, "Script", 6, 1);
    title = new WrappedText(this);
    auto* hint = new WrappedText(this);
    hint->ShowText("Double-click the script in the tree to open it in the script editor.");
    open = new wxButton(this, wxID_ANY, "Open in Editor");
    preview = NewPreviewField(this);
    section->Add(title, 0, wxEXPAND | wxALL, 4);
    section->Add(hint, 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, 4);
    section->Add(open, 0, wxALL, 4);
    section->Add(new wxStaticText(this, wxID_ANY, "Preview:"), 0, wxLEFT | wxRIGHT | wxTOP, 4);
    section->Add(preview, 1, wxEXPAND | wxALL, 4);
    // Reads `shown` at the click, so one binding serves whichever script the page shows by then.
    open->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { this->editor.OpenInTab(shown); });
}

void CobScriptPage::ShowItem(const NodeKey& key) {
    shown = key;
    const CobDocument& document = editor.GetDocument();
    const CaosEditorPanel* tab = editor.GetTabs().Find(key);
    const std::string* script = FindCobScript(document, key);
    title->ShowText(CobScriptTitle(document, key));
    open->Enable(script);
    // An open tab wins, since its text may be ahead of the document; without one the stored script
    // is laid out afresh.
    ShowInField(*preview, tab      ? GetCodeText(*tab->control)
                          : script ? LayOutCobScript(*script, key, editor.GetSyntax())
                                   : wxString("(no content)"));
}

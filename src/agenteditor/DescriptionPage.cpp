/*
 * Edits the language and text of one description of an agent. ShowItem stores the key and fills
 * both controls, and the handlers find the description again through that key before they write to
 * it. Changes end in DescriptionChanged, which renews the item's label and marks the document as
 * modified.
 */
#include "agenteditor/DescriptionPage.h"

#include <wx/choice.h>
#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "platform/WholeEdits.h"
#include "window/DocumentNode.h"

DescriptionPage::DescriptionPage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(new wxStaticText(this, wxID_ANY, "Language:"), 0, wxALIGN_CENTER_VERTICAL | wxRIGHT, 8);
    language = new wxChoice(this, 11116);
    KeepFromWheel(*language);
    for (const char* name : DescriptionLanguageNames)
        language->Append(name);
    row->Add(language);
    GetSizer()->Add(row, 0, wxALL, 4);

    GetSizer()->Add(new wxStaticText(this, wxID_ANY, "Description text:"), 0, wxLEFT | wxTOP, 4);
    text = new wxTextCtrl(this, 11117, "", wxDefaultPosition, wxDefaultSize, wxTE_MULTILINE);
    TellOfWholeEdits(*text);
    GetSizer()->Add(text, 1, wxEXPAND | wxALL, 4);

    language->Bind(wxEVT_CHOICE, &DescriptionPage::OnLanguage, this);
    text->Bind(wxEVT_TEXT, &DescriptionPage::OnText, this);
}

AgentDescription* DescriptionPage::GetDescription() {
    AgentBlock* agent = ItemAt(editor.GetDocument().agents, shown.agent);
    return agent ? ItemAt(agent->descriptions, shown.item) : nullptr;
}

void DescriptionPage::ShowItem(const NodeKey& key) {
    shown = key;
    const AgentDescription* description = GetDescription();
    if (!description) return;
    // The language number doubles as the row in the choice. A number equal to the row count or
    // above selects nothing, and the stored value is kept.
    const bool isKnown = description->language < language->GetCount();
    language->SetSelection(isKnown ? static_cast<int>(description->language) : wxNOT_FOUND);
    FillField(*text, description->text);
}

void DescriptionPage::OnLanguage(wxCommandEvent&) {
    AgentDescription* description = GetDescription();
    const auto chosen = static_cast<std::uint32_t>(language->GetSelection());
    // The unchanged language has to be ruled out before the duplicate test, which would otherwise
    // find this very description. A description also implies its agent, so the agent can be
    // dereferenced below.
    if (!description || description->language == chosen) return;
    if (HasDescription(*ItemAt(editor.GetDocument().agents, shown.agent), chosen)) {
        wxMessageBox(
            wxString::Format("This agent already has a description in %s. Choose a different language.",
                             DescriptionLanguageName(chosen)),
            "Duplicate Description Language", wxOK | wxICON_INFORMATION, this);
        // Nothing has been written yet, so filling the page again puts the choice back to the
        // stored language.
        ShowItem(shown);
        return;
    }
    description->language = chosen;
    DescriptionChanged();
}

void DescriptionPage::OnText(wxCommandEvent&) {
    AgentDescription* description = GetDescription();
    // The document is marked as modified only when ReadText returns true.
    if (description && ReadText(*text, description->text)) DescriptionChanged();
}

void DescriptionPage::DescriptionChanged() {
    editor.RenewLabel(shown);
    editor.MarkModified();
}

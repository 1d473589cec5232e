/*
 * Builds rows of controls for the properties of an agent and keeps them in step with the document.
 * Derived pages call the Add methods once to make the rows, which are remembered in `texts` and
 * `numbers`; ShowItem then fills the same controls for whichever agent is selected. The handlers
 * look up the agent by the shared position `agent` at the time of each event, write to it and mark
 * the document as modified.
 */
#include "agenteditor/AgentFieldsPage.h"

#include <wx/checkbox.h>
#include <wx/combobox.h>
#include <wx/spinctrl.h>
#include <wx/statbox.h>
#include <wx/textctrl.h>

#include "agenteditor/AgentNodes.h"
#include "agenteditor/StoredFileNames.h"
#include "editor/ScriptTabs.h"
#include "platform/NumberField.h"
#include "window/PropertyForm.h"

namespace {

// The combo box's own Clear would empty its text, too.
void ReplaceChoices(wxComboBox& combo, const std::vector<wxString>& names) {
    combo.wxItemContainer::Clear();
    if (!names.empty()) combo.Append(names);
}

} // namespace

// Looked up on each call instead of kept as a pointer, which would dangle once the document's
// agents move in memory. Callers must expect null.
AgentBlock* AgentFieldsPage::GetAgent() {
    return ItemAt(editor.GetDocument().agents, agent);
}

PropertyForm& AgentFieldsPage::AddSection(const char* title) {
    auto* form = NewForm();
    AddFormSection(this, title, 4)->Add(form, 0, wxEXPAND | wxALL, 4);
    return *form;
}

void AgentFieldsPage::AddChunkName(PropertyForm& form, int id, const char* tooltip) {
    chunkName = form.AddRow("Chunk Name:", new wxTextCtrl(this, id));
    chunkName->SetToolTip(tooltip);
    chunkName->Bind(wxEVT_TEXT, [this](wxCommandEvent&) {
        // Labels, tab titles and the modified mark follow only when ReadName returns true.
        if (!GetAgent() || !ReadName(*chunkName, GetAgent()->chunkName)) return;
        for (std::size_t i = 0; i < GetAgent()->scripts.size(); ++i) // they are named after the agent
            editor.RenewLabel({AgentNode::InstallScript, agent, static_cast<int>(i)});
        editor.RenewLabel({AgentNode::Agent, agent});
        editor.GetTabs().UpdateTitles();
        editor.MarkModified();
    });
}

void AgentFieldsPage::AddTexts(PropertyForm& form, std::initializer_list<TextRow> rows) {
    for (const TextRow& row : rows) {
        // `entry` is the text side that both kinds of control share. `combo` stays null without a
        // list, so FillLists has to look at row.names before it uses it.
        TextField field{row, nullptr, nullptr};
        wxControl* control;
        if (row.names == Names::None) {
            auto* text = new wxTextCtrl(this, row.id);
            field.entry = text;
            control = text;
        } else {
            field.combo = new wxComboBox(this, row.id);
            field.combo->SetMinSize(wxSize(FromDIP(120), -1)); // also with long names in its list
            field.entry = field.combo;
            control = field.combo;
            KeepFromWheel(*control);
        }
        control->SetToolTip(row.tooltip);
        form.AddRow(row.label, control);
        texts.push_back(field);

        // The field is captured by value because the handler outlives this loop.
        const auto store = [this, field](wxCommandEvent&) {
            if (GetAgent() && ReadName(*field.entry, field.row.text(*GetAgent()))) editor.MarkModified();
        };
        control->Bind(wxEVT_TEXT, store);
        // Picking a name from the list is an event of its own, besides typing. A plain text field
        // never sends it, so binding it there does no harm.
        control->Bind(wxEVT_COMBOBOX, store);
    }
}

void AgentFieldsPage::AddNumber(PropertyForm& form, const NumberRow& row) {
    const NumberField field = MakeNumber(row);
    form.AddOptionalRow(field.checkBox, field.spin);
}

// Makes and connects the two controls but doesn't place them; AddNumber does that, and a derived
// page can do it in its own way. A row with id 100 also takes 101, so the next one can start at
// 102.
AgentFieldsPage::NumberField AgentFieldsPage::MakeNumber(const NumberRow& row) {
    auto* checkBox = new wxCheckBox(this, row.id, row.label);
    auto* spin = new wxSpinCtrl(this, row.id + 1, "", wxDefaultPosition, wxDefaultSize, wxSP_ARROW_KEYS, 0,
                                row.largest, 0);
    NameNumberField(*spin, row.label);
    // [=] copies the row itself, although it is a reference parameter, so the handler doesn't
    // depend on the caller's object.
    checkBox->Bind(wxEVT_CHECKBOX, [=, this](wxCommandEvent&) {
        spin->Enable(checkBox->GetValue());
        if (!GetAgent()) return;
        // Only the flag changes. The number stays in the agent and is there again when the box is
        // checked once more.
        GetAgent()->*row.isPresent = checkBox->GetValue();
        editor.MarkModified();
    });
    FollowNumber(*spin, [=, this] {
        const auto value = static_cast<std::uint32_t>(spin->GetValue());
        // An event that brings the stored value again must not mark the document as modified.
        if (!GetAgent() || GetAgent()->*row.value == value) return;
        GetAgent()->*row.value = value;
        editor.MarkModified();
    });
    return numbers.emplace_back(NumberField{row, checkBox, spin});
}

// AddChunkName must have run before, as chunkName is used without a check. A key that leads to no
// agent leaves the page as it was.
void AgentFieldsPage::ShowItem(const NodeKey& key) {
    if (!ItemAt(editor.GetDocument().agents, key.agent)) return;
    agent = key.agent;
    AgentBlock& shown = *GetAgent();
    FillField(*chunkName, shown.chunkName);
    FillLists();
    for (const TextField& field : texts)
        FillField(*field.entry, field.row.text(shown));
    for (const NumberField& field : numbers) {
        field.checkBox->SetValue(shown.*field.row.isPresent);
        // The minimum is taken unsigned, before the cast: a stored 4000000000 with a largest value
        // of 100 shows as 100 and not as a negative number.
        field.spin->SetValue(static_cast<int>(
            std::min(shown.*field.row.value, static_cast<std::uint32_t>(field.row.largest))));
        field.spin->Enable(shown.*field.row.isPresent);
    }
}

void AgentFieldsPage::FillLists() {
    // Listed anew for each item shown, so the choices follow files that were added or removed
    // since.
    const StoredFileLists lists = ListStoredFiles(editor.GetDocument());
    for (const TextField& field : texts) {
        if (field.row.names == Names::Genomes) ReplaceChoices(*field.combo, lists.genomes);
        if (field.row.names == Names::Sprites) ReplaceChoices(*field.combo, lists.sprites);
        if (field.row.names == Names::Galleries) ReplaceChoices(*field.combo, lists.galleries);
    }
}

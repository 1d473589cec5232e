/*
 * Shows and edits one agent of the COB document, found by its position at each access. ShowItem
 * stores the position and fills the controls from the record; the controls' handlers write back
 * into the record and mark the document as modified. Which controls can be used depends on the
 * game: the sprinkle box is for Creatures 1, the reuse delay and the reset button are for the
 * other.
 */
#include "cobeditor/CobAgentPage.h"

#include <limits>

#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/datetime.h>
#include <wx/statbox.h>
#include <wx/stattext.h>

#include "cobeditor/CobNodes.h"
#include "editor/ScriptTabs.h"

CobAgentPage::CobAgentPage(wxWindow* book, ICobEditor& editor) : CobFieldsPage(book, editor) {
    ScrollBothWays();
    PropertyForm& form = *NewForm();
    AddFormSection(this, "Agent Properties", 6)->Add(&form, 0, wxEXPAND | wxALL, 6);
    AddText(form, "Name:", &CobAgent::name);
    AddLongText(form, "Description:", &CobAgent::description);
    AddNumber(form, "Quantity available:", 0, 65535, &CobAgent::quantity);
    isSprinkled =
        form.AddRow("Sprinkle:", new wxCheckBox(this, wxID_ANY, "Inject all units at once (sprinkle)"));
    // In a narrow window its last word may be cut off, which the row's label says, too.
    const int lastWord = isSprinkled->GetTextExtent(" (sprinkle)").x;
    // The smaller minimum lets the sizer shrink the box by the width of its last word instead of
    // demanding the full label.
    isSprinkled->SetMinSize(isSprinkled->GetBestSize() - wxSize(lastWord, 0));
    reuseDelay = AddNumber(form, "Reuse delay (sec):", 0, std::numeric_limits<std::int32_t>::max(),
                           &CobAgent::reuseDelay);
    // The box is no field of the form's record binding, so it needs a handler of its own here and
    // its own SetValue in ShowItem.
    isSprinkled->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) {
        if (!GetRecord()) return;
        GetRecord()->sprinkle = isSprinkled->GetValue();
        RecordChanged();
    });
    BuildExpiration();
    BuildLastInjection();
}

// The three numbers write to the record themselves when edited; the check box has no member of its
// own in the record and works through OnExpires.
void CobAgentPage::BuildExpiration() {
    wxStaticBoxSizer* section = AddFormSection(this, "Expiration", 6);
    expires = new wxCheckBox(this, wxID_ANY, "Has expiration date");
    section->Add(expires, 0, wxALL, 4);
    PropertyForm& form = *NewForm();
    section->Add(&form, 0, wxEXPAND | wxALL, 4);
    day = AddNumber(form, "Day:", 1, 31, &CobAgent::expiryDay);
    month = AddNumber(form, "Month:", 1, 12, &CobAgent::expiryMonth);
    year = AddNumber(form, "Year:", 0, 9999, &CobAgent::expiryYear);
    expires->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) { OnExpires(); });
}

void CobAgentPage::BuildLastInjection() {
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    lastInjection = new wxStaticText(this, wxID_ANY, "(never)");
    reset = new wxButton(this, wxID_ANY, "Reset");
    row->Add(lastInjection, 1, wxALIGN_CENTER_VERTICAL | wxRIGHT, 6);
    row->Add(reset, 0, wxALIGN_CENTER_VERTICAL);
    AddFormSection(this, "Last Injection (engine-maintained)", 6)->Add(row, 0, wxEXPAND | wxALL, 4);
    reset->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) {
        if (!GetRecord()) return;
        // 0 stands for an agent that was never injected, which ShowLastInjection then shows as
        // "(never)".
        GetRecord()->lastInjection = 0;
        ShowLastInjection();
        editor.MarkModified();
    });
}

// Looked up anew at each call, because the list of agents may move its elements when one is added
// or removed. Callers other than ShowLastInjection test the result for null.
CobAgent* CobAgentPage::GetRecord() {
    return ItemAt(editor.GetDocument().agents, agent);
}

// The agent's name is among the fields, so its row in the tree and the titles of the tabs are
// renewed with each change.
void CobAgentPage::RecordChanged() {
    editor.RenewLabel({CobNode::Agent, agent});
    editor.GetTabs().UpdateTitles();
    editor.MarkModified();
}

void CobAgentPage::ShowItem(const NodeKey& key) {
    // Must come before GetRecord, which reads it.
    agent = key.agent;
    if (!GetRecord()) return;
    const CobAgent& shown = *GetRecord();
    const bool isCreatures1 = editor.GetDocument().game == CobGame::Creatures1;
    FillFields(shown);
    isSprinkled->SetValue(shown.sprinkle != 0);
    isSprinkled->Enable(isCreatures1);
    reuseDelay->Enable(!isCreatures1);
    // A date is set as soon as one of its parts isn't 0. The parts are enabled from the box, so
    // its value has to be set first.
    expires->SetValue(shown.expiryDay != 0 || shown.expiryMonth != 0 || shown.expiryYear != 0);
    for (wxSpinCtrl* part : {day, month, year})
        part->Enable(expires->GetValue());
    ShowLastInjection();
    reset->Enable(!isCreatures1);
}

// Needs an existing record: both callers have tested it.
void CobAgentPage::ShowLastInjection() {
    const std::uint32_t time = GetRecord()->lastInjection;
    lastInjection->SetLabel(time == 0 ? wxString("(never)") : wxString::Format("time_t %u", time));
}

// The fields keep their date for when the user changes his mind.
void CobAgentPage::OnExpires() {
    CobAgent* shown = GetRecord();
    if (!shown) return;
    const bool isSet = expires->GetValue();
    // In a low window nobody sees that it is still 0, and the agent would have expired long ago.
    if (isSet && year->GetValue() == 0) year->SetValue(wxDateTime::GetCurrentYear() + 1);
    // Sets whether a part can be edited and gives the number to store. Switched off, the record
    // gets 0, 0, 0 while the controls keep theirs, so switching on again stores the old date.
    // Setting a spin control from code sends no event, so the new year reaches the record only
    // through this.
    const auto read = [&](wxSpinCtrl* part) {
        part->Enable(isSet);
        return isSet ? static_cast<std::uint32_t>(part->GetValue()) : 0;
    };
    shown->expiryDay = read(day);
    shown->expiryMonth = read(month);
    shown->expiryYear = read(year);
    RecordChanged();
}

/*
 * Converts between a number and the check boxes of its flags, in both directions. A click on a box
 * rebuilds the number, and a typed number sets the boxes. The two do not set each other off,
 * because a number made from the boxes is written with ChangeValue, which sends no text event.
 * SetGame loads the game's tables, and RebuildCheckBoxes makes one box per row of the chosen
 * table, so checkBoxes and Flags() match by index. Where a click mode is needed, the output is a
 * whole bhvr command.
 */
#include "reference/BitfieldCalculatorDialog.h"

#include <wx/checkbox.h>
#include <wx/choice.h>
#include <wx/panel.h>
#include <wx/sizer.h>
#include <wx/statline.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "app/ThemeColors.h"
#include "caos/DataFile.h"
#include "window/ListColours.h"
#include "window/WindowHelpers.h"

namespace {

constexpr int bhvrPermissions = 1; // the place in the list of tables

} // namespace

BitfieldCalculatorDialog::BitfieldCalculatorDialog(IAppFrame& appFrame)
    : OutputDialog(appFrame, "Bitfield Calculator"), typeChoice(new wxChoice(this, wxID_ANY)),
      clickLabel(new wxStaticText(this, wxID_ANY, "Click:")), clickChoice(new wxChoice(this, wxID_ANY)),
      flagsPanel(new wxPanel(this)), flagsSizer(new wxBoxSizer(wxVERTICAL)),
      resultLine(new wxStaticText(this, wxID_ANY, "")),
      valueText(new wxTextCtrl(this, wxID_ANY, "0", wxDefaultPosition, wxSize(TextWidth(*this, 80), -1),
                               wxTE_PROCESS_ENTER)) {
    BuildUI();
    typeChoice->Bind(wxEVT_CHOICE, [this](wxCommandEvent&) { RebuildCheckBoxes(); });
    typeChoice->Bind(wxEVT_MOUSEWHEEL, [](wxMouseEvent&) {}); // it would choose the next, and empty the value
    clickChoice->Bind(wxEVT_CHOICE, [this](wxCommandEvent&) {
        UpdateClickToolTip();
        UpdateValueFromCheckBoxes();
    });
    valueText->Bind(wxEVT_TEXT, [this](wxCommandEvent&) { UpdateCheckBoxesFromValue(); });
    // By now BuildUI has filled the click choice, whose selection is read in this call, and the
    // text handler is bound, through which the call sets the boxes.
    SetGame(game);
    CentreOnParent();
}

void BitfieldCalculatorDialog::BuildUI() {
    const int border = FromDIP(10);

    auto* typeRow = new wxBoxSizer(wxHORIZONTAL);
    typeRow->Add(new wxStaticText(this, wxID_ANY, "Type:"), InRow(*this, 5));
    typeRow->Add(typeChoice, InRow(*this, 15));
    typeRow->Add(gameLabel, InRow(*this).Proportion(1));

    auto* clickRow = new wxBoxSizer(wxHORIZONTAL);
    clickRow->Add(clickLabel, InRow(*this, 5));
    clickRow->Add(clickChoice, InRow(*this).Proportion(1));
    for (const FlagRow& mode : ClickModes())
        clickChoice->Append(wxString::Format("%d - %s", mode.value, mode.name));
    clickChoice->SetSelection(0);

    flagsPanel->SetSizer(flagsSizer);
    UseFixedWidthFont(*resultLine);

    auto* valueRow = new wxBoxSizer(wxHORIZONTAL);
    valueRow->Add(new wxStaticText(this, wxID_ANY, "Value:"), InRow(*this, 5));
    valueRow->Add(valueText, InRow(*this, 10));
    AddButtons(*valueRow);

    auto* rows = new wxBoxSizer(wxVERTICAL);
    rows->Add(typeRow, wxSizerFlags().Expand().Border(wxALL, border));
    rows->Add(clickRow, wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxBOTTOM, border));
    rows->Add(flagsPanel, wxSizerFlags(1).Expand().Border(wxLEFT | wxRIGHT, border));
    rows->Add(new wxStaticLine(this), wxSizerFlags().Expand().Border(wxTOP | wxBOTTOM, FromDIP(5)));
    rows->Add(resultLine, wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT, border));
    rows->Add(valueRow, wxSizerFlags().Expand().Border(wxALL, border));
    SetSizer(rows);
    SetMinSize(FromDIP(wxSize(300, 200)));
}

void BitfieldCalculatorDialog::SetGame(GameVersion version) {
    // In the constructor's call both games are the same, so nothing is stored while the type
    // choice is still empty and its selection is -1.
    if (version != game) inputs[game] = {typeChoice->GetSelection(), valueText->GetValue()};
    OutputDialog::SetGame(version);
    tables = FlagTablesForGame(game);
    typeChoice->Clear();
    for (const NamedFlagTable& table : tables)
        typeChoice->Append(table.name);
    // A game without stored input gets an entry here with the defaults of Input, the first table
    // and "0".
    typeChoice->SetSelection(inputs[game].table);
    RebuildCheckBoxes();
    // RebuildCheckBoxes sets the value to 0, so the stored one goes in after it. SetValue, unlike
    // ChangeValue, sends the text event that ticks the boxes.
    valueText->SetValue(inputs[game].value); // and its flags
}

void BitfieldCalculatorDialog::ApplyTheme(const ThemeColors& colours) {
    OutputDialog::ApplyTheme(colours);
    ApplyListColours(*valueText, colours);
    // These parts take the dialog's own colours, so they come after the base class has applied the
    // theme.
    std::vector<wxWindow*> parts(checkBoxes.begin(), checkBoxes.end());
    parts.push_back(flagsPanel);
    for (wxWindow* part : parts) {
        part->SetBackgroundColour(GetBackgroundColour());
        part->SetForegroundColour(GetForegroundColour());
    }
}

FlagTable BitfieldCalculatorDialog::Flags() const {
    // With no type selected, -1 becomes a huge index and at() throws, so a selection must be made
    // before this runs.
    return tables.at(static_cast<std::size_t>(typeChoice->GetSelection())).rows;
}

bool BitfieldCalculatorDialog::NeedsClickMode() const {
    return typeChoice->GetSelection() == bhvrPermissions &&
           (game == GameVersion::C1 || game == GameVersion::C2);
}

void BitfieldCalculatorDialog::RebuildCheckBoxes() {
    // This deletes the boxes themselves, and the pointers in checkBoxes are dead until the next
    // line drops them.
    flagsSizer->Clear(true);
    checkBoxes.clear();
    for (const FlagRow& flag : Flags()) {
        auto* box = new wxCheckBox(flagsPanel, wxID_ANY, wxString::Format("%d  %s", flag.value, flag.name));
        if (flag.description) box->SetToolTip(flag.description);
        box->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) { UpdateValueFromCheckBoxes(); });
        flagsSizer->Add(box, wxSizerFlags().Border(wxBOTTOM, FromDIP(2)));
        checkBoxes.push_back(box);
    }
    // New boxes are unticked, and 0 is the number that matches them.
    valueText->ChangeValue("0");
    resultLine->SetLabel("");
    for (wxWindow* part : {static_cast<wxWindow*>(clickLabel), static_cast<wxWindow*>(clickChoice),
                           static_cast<wxWindow*>(resultLine)})
        part->Show(NeedsClickMode());
    UpdateClickToolTip();
    ApplyTheme(CurrentThemeColors());
    FitToContent();
}

void BitfieldCalculatorDialog::UpdateCheckBoxesFromValue() {
    const int value = ReadLeadingNumber(valueText->GetValue().utf8_string()).value_or(0);
    const FlagTable flags = Flags();
    // With rows of 1, 2 and 4, a typed 13 ticks 1 and 4. The 8 stays in the text but has no box,
    // so ticking 2 next makes 7, the sum of the boxes alone.
    for (std::size_t i = 0; i < checkBoxes.size(); ++i)
        checkBoxes[i]->SetValue((value & flags[i].value) != 0);
    if (NeedsClickMode()) resultLine->SetLabel(CommandText(wxString::Format("%d", value)));
}

void BitfieldCalculatorDialog::UpdateValueFromCheckBoxes() {
    int value = 0;
    const FlagTable flags = Flags();
    for (std::size_t i = 0; i < checkBoxes.size(); ++i)
        if (checkBoxes[i]->GetValue()) value |= flags[i].value;
    valueText->ChangeValue(wxString::Format("%d", value));
    if (NeedsClickMode()) resultLine->SetLabel(OutputText());
}

void BitfieldCalculatorDialog::UpdateClickToolTip() {
    clickChoice->SetToolTip(ClickModes()[static_cast<std::size_t>(clickChoice->GetSelection())].description);
}

wxString BitfieldCalculatorDialog::CommandText(const wxString& value) const {
    // The place in the choice is written as the click number, so ClickModes must count up from 0.
    // Place 2 with the value 12 gives "bhvr 2 12".
    return wxString::Format("bhvr %d ", clickChoice->GetSelection()) + value;
}

wxString BitfieldCalculatorDialog::OutputText() const {
    const wxString value = valueText->GetValue();
    return NeedsClickMode() ? CommandText(value) : value;
}

/*
 * Binds the controls of a property page to members of one record, in both directions. Each Add
 * method creates a field, handles its edits by writing to the record and calling RecordChanged,
 * and adds a function to `fills` that loads the field again. A derived page adds its fields,
 * supplies GetRecord, and calls FillFields when it shows a record.
 */
#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include <wx/spinctrl.h>
#include <wx/textctrl.h>

#include "cobeditor/CobEditorPage.h"
#include "platform/WholeEdits.h"
#include "window/PropertyForm.h"

// A page with the properties of one record, each with a field that edits it.
template <typename Record>
class CobFieldsPage : public CobEditorPage {
protected:
    using CobEditorPage::CobEditorPage;

    virtual Record* GetRecord() = 0; // the one that the page shows, or null
    // Called after an edit has changed the record, not when the fields are being compared or found
    // unchanged.
    virtual void RecordChanged() = 0;

    void FillFields(const Record& record) {
        for (const auto& fill : fills)
            fill(record);
    }

    // `text` names a member, not a particular string. The handler asks GetRecord at each edit, so
    // the same field serves whichever record is shown and does nothing when there is none.
    wxTextCtrl* AddText(PropertyForm& form, const char* label, std::string Record::*text) {
        auto* field = form.AddRow(label, new wxTextCtrl(this, wxID_ANY));
        field->Bind(wxEVT_TEXT, [=, this](wxCommandEvent&) {
            if (GetRecord() && this->ReadName(*field, GetRecord()->*text)) RecordChanged();
        });
        fills.push_back([=, this](const Record& record) { this->FillField(*field, record.*text); });
        return field;
    }

    wxTextCtrl* AddLongText(PropertyForm& form, const char* label, std::string Record::*text) {
        auto* field = form.AddRow(
            label, new wxTextCtrl(this, wxID_ANY, "", wxDefaultPosition, wxSize(-1, 80), wxTE_MULTILINE));
        TellOfWholeEdits(*field);
        field->Bind(wxEVT_TEXT, [=, this](wxCommandEvent&) {
            if (GetRecord() && this->ReadText(*field, GetRecord()->*text)) RecordChanged();
        });
        fills.push_back([=, this](const Record& record) { this->FillField(*field, record.*text); });
        return field;
    }

    // A stored number outside the range stays until the user chooses another one.
    template <typename Number>
    wxSpinCtrl* AddNumber(PropertyForm& form, const char* label, int smallest, int largest,
                          Number Record::*number) {
        auto* field = form.AddRow(label, new wxSpinCtrl(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                                                        wxSP_ARROW_KEYS, smallest, largest, smallest));
        // Fits the stored number into the range of the field: with a range of 0 to 255, a stored
        // 300 appears as 255.
        const auto shown = [=](const Record& record) {
            return static_cast<int>(std::clamp<std::int64_t>(record.*number, smallest, largest));
        };
        this->FollowNumber(*field, [=, this] {
            Record* record = GetRecord();
            // Compares with the shown value, not the stored one. With 300 stored and 255 shown, an
            // event that still carries 255 leaves the 300 alone, while choosing 254 stores 254.
            if (!record || field->GetValue() == shown(*record)) return;
            record->*number = static_cast<Number>(field->GetValue());
            RecordChanged();
        });
        fills.push_back([=](const Record& record) { field->SetValue(shown(record)); });
        return field;
    }

private:
    std::vector<std::function<void(const Record&)>> fills; // one for each field
};

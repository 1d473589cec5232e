/*
 * Builds a row of text fields and writes the numbers typed there into the dialog's public members.
 * Each `Field` refers to its member, and `Read` stores through that reference. wxWidgets calls
 * `TransferDataFromWindow` when the user presses OK, and a false result keeps the dialog open.
 */
#include "search/ClassifierFields.h"

#include <algorithm>

#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "app/ThemeColors.h"
#include "window/ListColours.h"
#include "window/WindowHelpers.h"

ClassifierFields::ClassifierFields(wxWindow* parent, const Texts& texts, Event asksForEvent)
    : wxDialog(parent, wxID_ANY, texts.title),
      messageTitle(texts.messageTitle), fields{{"Family", family}, {"Genus", genus}, {"Species", species}} {
    // Must come before the loops below, which give each field its control and key handler. When
    // the event isn't asked for, `event` stays -1.
    if (asksForEvent == Event::Optional) fields.push_back({"Event", event, true});

    auto* row = new wxBoxSizer(wxHORIZONTAL);
    for (Field& field : fields)
        AddField(*row, field);
    for (std::size_t index = 0; index < fields.size(); ++index)
        fields[index].control->Bind(wxEVT_CHAR, [this, index](wxKeyEvent& key) {
            // A space isn't passed on, so it never gets into the text; other keys need `Skip` to
            // reach the control.
            key.GetKeyCode() == WXK_SPACE ? OnSpace(index) : key.Skip();
        });

    auto* hint = new wxStaticText(this, wxID_ANY, texts.hint);

    const int border = FromDIP(10);
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(row, 0, wxEXPAND | wxALL, border);
    sizer->Add(hint, 0, wxLEFT | wxRIGHT | wxBOTTOM, border);
    sizer->Add(CreateStdDialogButtonSizer(wxOK | wxCANCEL), 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM,
               border);
    sizer->SetMinSize(GetTextExtent(texts.title).x + FromDIP(130), -1); // the title bar has buttons, too
    SetSizerAndFit(sizer);
    CentreOnParent();
    ApplyPanelColours(*this, CurrentThemeColors());
    hint->SetForegroundColour(wxSystemSettings::GetColour(wxSYS_COLOUR_GRAYTEXT));
    fields.front().control->SetFocus();
}

void ClassifierFields::AddField(wxBoxSizer& row, Field& field) {
    auto* column = new wxBoxSizer(wxVERTICAL);
    column->Add(new wxStaticText(this, wxID_ANY, field.name + ":"), 0, wxBOTTOM, FromDIP(3));
    field.control = new wxTextCtrl(this, wxID_ANY, "", wxDefaultPosition, wxSize(TextWidth(*this, 60), -1));
    column->Add(field.control, 0, wxEXPAND);
    row.Add(column, 0, wxRIGHT, FromDIP(10));
}

void ClassifierFields::OnSpace(std::size_t index) {
    // In the last field a space does nothing, and the check keeps `index + 1` within the list.
    if (index + 1 == fields.size()) return;
    fields[index + 1].control->SetFocus();
    // Typing then replaces what the field held.
    fields[index + 1].control->SelectAll();
}

bool ClassifierFields::TransferDataFromWindow() {
    // Stops at the first field that fails, so the user gets one message at a time. If the genus is
    // wrong, the family has already been stored and the species isn't read.
    return std::ranges::all_of(fields, [this](const Field& field) { return Read(field); });
}

// Takes the number of a field, or says what is wrong with it and leads back to it.
bool ClassifierFields::Read(const Field& field) {
    const wxString text = field.control->GetValue();
    // `Trim` changes the string it is called on, hence the copy.
    if (field.isOptional && wxString(text).Trim().empty()) {
        field.number = -1;
        return true;
    }
    int number = 0;
    // `ToInt` fails for an empty text and for one like "12x". "-1" does parse but is refused here,
    // so an event of -1 always means blank.
    if (text.ToInt(&number) && number >= 0) {
        field.number = number;
        return true;
    }
    wxMessageBox(field.name + " must be a non-negative integer" + (field.isOptional ? " or blank." : "."),
                 messageTitle, wxOK | wxICON_WARNING, this);
    field.control->SetFocus();
    return false;
}

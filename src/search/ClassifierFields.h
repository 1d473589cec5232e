#pragma once

#include <vector>

#include <wx/dialog.h>

class wxBoxSizer;
class wxTextCtrl;

// A dialog that asks for the numbers of a classifier. They can be typed as scripts write them: a space leads
// to the next field.
class ClassifierFields : public wxDialog {
public:
    bool TransferDataFromWindow() override;

    // Once the dialog has closed with OK, all of them are 0 or more, but for an event that was left blank.
    int family = 0;
    int genus = 0;
    int species = 0;
    int event = -1;

protected:
    enum class Event { NotAsked, Optional };
    struct Texts {
        wxString title;
        wxString messageTitle;
        wxString hint;
    };
    ClassifierFields(wxWindow* parent, const Texts& texts, Event asksForEvent);

private:
    struct Field {
        wxString name;
        int& number;
        bool isOptional = false;
        wxTextCtrl* control = nullptr;
    };

    void AddField(wxBoxSizer& row, Field& field);
    void OnSpace(std::size_t index);
    bool Read(const Field& field);

    const wxString messageTitle;
    std::vector<Field> fields;
};

/*
 * Declares the page for an agent's properties, which refers to its record by position and keeps
 * pointers to the controls whose state changes with the game or the expiration date.
 */
#pragma once

#include "cobeditor/CobFieldsPage.h"

class wxButton;
class wxCheckBox;
class wxStaticText;

// The properties of an agent.
class CobAgentPage : public CobFieldsPage<CobAgent> {
public:
    CobAgentPage(wxWindow* book, ICobEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    CobAgent* GetRecord() override;
    void RecordChanged() override;
    void BuildExpiration();
    void BuildLastInjection();
    void OnExpires();
    void ShowLastInjection();

    wxCheckBox* isSprinkled;
    wxSpinCtrl* reuseDelay;
    wxCheckBox* expires;
    wxSpinCtrl* day;
    wxSpinCtrl* month;
    wxSpinCtrl* year;
    wxStaticText* lastInjection;
    wxButton* reset;
    // Position in the document's agents, set by ShowItem; -1 until then.
    int agent = -1;
};

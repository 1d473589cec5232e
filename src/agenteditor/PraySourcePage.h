#pragma once

#include "agenteditor/AgentEditorPage.h"

class WrappedText;
class wxStaticText;
class wxTextCtrl;

// All agents of the document as one text to edit. Files and other chunks have no part in it.
class PraySourcePage : public AgentEditorPage {
public:
    PraySourcePage(wxWindow* book, IAgentEditor& editor);
    // The agents as they are now; drops what was typed here.
    void ShowItem(const NodeKey&) override { ShowSource(); }

private:
    void ShowSource();
    void OnApply(wxCommandEvent& event);
    bool ConfirmClosingTabs();
    bool StoreCatalogueTabs(wxString& error);
    void ReplaceAgents(std::vector<AgentBlock> agents);
    void SetStatus(const wxString& text, bool isError);

    wxTextCtrl* source;
    WrappedText* status;
    wxStaticText* note;
};

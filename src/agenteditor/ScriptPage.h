#pragma once

#include "agenteditor/AgentEditorPage.h"

class wxStaticText;
class wxTextCtrl;

// An install or remove script, for reading: it is edited in a tab.
class ScriptPage : public AgentEditorPage {
public:
    ScriptPage(wxWindow* book, IAgentEditor& editor);
    void ShowItem(const NodeKey& key) override;
    void RefreshItem() override { ShowItem(shown); }

private:
    void OnExport(wxCommandEvent& event);

    wxStaticText* title;
    wxTextCtrl* text;
    NodeKey shown{-1, -1, -1};
};

/*
 * Declares the page for one description, which remembers a key rather than a pointer;
 * GetDescription resolves it each time and can return null.
 */
#pragma once

#include "agenteditor/AgentEditorPage.h"

class wxChoice;
class wxTextCtrl;

// One description of an agent.
class DescriptionPage : public AgentEditorPage {
public:
    DescriptionPage(wxWindow* book, IAgentEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    AgentDescription* GetDescription();
    void OnLanguage(wxCommandEvent& event);
    void OnText(wxCommandEvent& event);
    void DescriptionChanged();

    wxChoice* language;
    wxTextCtrl* text;
    NodeKey shown{-1, -1, -1};
};

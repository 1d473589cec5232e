#pragma once

#include "agenteditor/AgentFieldsPage.h"

class wxChoice;

// The properties of an agent that is no egg layer.
class AgentPage : public AgentFieldsPage {
public:
    AgentPage(wxWindow* book, IAgentEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    wxChoice* blockType;
    std::vector<AgentType> blockTypes; // by their places in the choice
};

#pragma once

#include "agenteditor/AgentFieldsPage.h"

// The properties of an egg layer's eggs.
class EggPage : public AgentFieldsPage {
public:
    EggPage(wxWindow* book, IAgentEditor& editor);
};

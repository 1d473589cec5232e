#pragma once

#include "agenteditor/AgentEditorPage.h"

class wxStaticText;
class wxTextCtrl;

// A part of the file that the editor only keeps.
class ChunkPage : public AgentEditorPage {
public:
    ChunkPage(wxWindow* book, IAgentEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    wxStaticText* type;
    wxStaticText* name;
    wxStaticText* size;
    wxTextCtrl* dump;
};

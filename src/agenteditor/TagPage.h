#pragma once

#include "agenteditor/AgentEditorPage.h"

class WrappedText;
class wxSpinCtrl;
class wxStaticText;
class wxTextCtrl;

// A tag of an agent for which no other page has a field.
class TagPage : public AgentEditorPage {
public:
    TagPage(wxWindow* book, IAgentEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    IntTag* GetIntTag();
    StringTag* GetStringTag();
    void TagChanged();

    wxStaticText* heading;
    wxTextCtrl* name;
    wxTextCtrl* text;
    wxSpinCtrl* number;
    WrappedText* warning;
    NodeKey shown{-1, -1, -1};
};

#pragma once

#include "agenteditor/AgentEditorPage.h"

class ThemeColors;
class WrappedText;
class wxStyledTextCtrl;

// All agents of the document as one text to edit. Files and other chunks have no part in it.
class PraySourcePage : public AgentEditorPage {
public:
    PraySourcePage(wxWindow* book, IAgentEditor& editor);
    // The agents as they are now. What was typed here stays until it is applied or regenerated.
    void ShowItem(const NodeKey& key) override;
    void RefreshItem() override;
    void ApplyTheme(const ThemeColors& colours);
    bool IsEdited() const { return isEdited; } // and not applied
    void DropEdits();
    // What a recovery copy with these agents has to keep of the edits; empty when there are none.
    std::vector<wxString> KeepEdits(const std::vector<AgentBlock>& agents) const;
    bool RestoreEdits(const std::vector<wxString>& kept); // false when there are none
    void DocumentSaved(); // without what was not applied

private:
    bool IsOutdated(); // the agents are others than those that the text was made from
    bool ConfirmRegenerate();
    void ShowSource();
    void OnApply(wxCommandEvent& event);
    bool ConfirmApply();
    bool HasUnsavedScripts(); // in tabs
    void ShowMistake(std::size_t place);
    bool StoreCatalogueTabs(wxString& error);
    void ReplaceAgents(std::vector<AgentBlock> agents);
    void SetStatus(const wxString& text, bool isError);

    wxStyledTextCtrl* source;
    WrappedText* status;
    WrappedText* note;
    std::string madeSource; // when the text was last made from the agents
    bool isEdited = false;  // since then
};

#pragma once

#include "agenteditor/AgentEditorPage.h"

class FilePreview;
class WrappedText;
class wxButton;
class wxChoice;
class wxTextCtrl;

// A file that an agent needs, with what can be seen of it: in the document or in the connected game.
class DependencyPage : public AgentEditorPage {
public:
    DependencyPage(wxWindow* book, IAgentEditor& editor);
    void ShowItem(const NodeKey& key) override;
    void RefreshItem() override;

private:
    AgentDependency* GetDependency();
    int FindStoredFile(); // -1 when the document lacks it
    void DependencyChanged();
    void JumpToFile();

    void ShowPreview();
    bool ShowGameFile(const AgentDependency& dependency);

    wxButton* jumpToFile;
    wxTextCtrl* name;
    wxChoice* category;
    WrappedText* note;
    FilePreview* preview;
    NodeKey shown{-1, -1, -1};
    std::string gameFile; // the path of the game's file that the preview shows
};

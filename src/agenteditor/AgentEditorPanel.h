#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "agenteditor/AgentEditorPage.h"
#include "agenteditor/AgentNodes.h"
#include "editor/DocumentPanel.h"
#include "formats/AgentDocument.h"
#include "window/MenuRow.h"

class AgentRemoval;
class PraySourcePage;
class ShaderPanel;
class wxButton;
class wxContextMenuEvent;
class wxSimplebook;
class wxTreeEvent;
class wxTreeItemId;

// The editor of one agent file: a tree of what it holds, and a page for the selected row. Every change goes
// straight into the document.
class AgentEditorPanel : public DocumentPanel, private IAgentEditor {
public:
    // Holds a new document of one agent. `number` tells it from the other documents of this run.
    AgentEditorPanel(wxWindow* parent, IAppFrame& frame, int number);

    AgentDocument& GetDocument() override { return document; }
    // One of AgentCommand, as its menu runs it. `key` is the row for which the menu was made.
    void RunCommand(int command, const std::optional<NodeKey>& key);

    DocumentKind GetKind() const override { return DocumentKind::Agent; }
    wxString GetDocumentTitle() const override;
    void GameIsBack(const NamedGame& game) override { chosenGames.erase(NameOfGame(game)); }
    bool IsModified() const override;
    bool ConfirmClose() override;
    void ApplyPreferences(const ThemeColors& colours) override;
    void MarkModified() override { DocumentPanel::MarkModified(); }
    bool Recover(const AutosaveInfo& copy, wxString& error) override;

private:
    // Most of these sections have a file of their own, AgentEditorPanelDocument.cpp and so on.

    // Construction, tree and pages.
    wxWindow* BuildTreeSide(wxWindow* parent);
    void BindEvents();
    void RebuildTree() override;
    void UpdateRemoveButton();
    void OnSelectionChanged(wxTreeEvent& event);
    void OnItemActivated(wxTreeEvent& event);
    void OnTreeClick(wxMouseEvent& event);
    AgentEditorPage& GetPage(AgentPages::Index page);
    void ShowItem(const NodeKey& key);
    void RefreshPage() override;
    void ShowPraySource();

    // For the pages.
    IAppFrame& GetFrame() override { return frame; }
    ScriptTabs& GetTabs() override { return tabs; }
    const CAOSSyntax& GetSyntax(const NodeKey& text) const override;
    void AgentsReplaced(const std::vector<AgentBlock>& before) override;
    void SourceEdited() override;
    void RenewLabel(const NodeKey& key) override;
    void RenewRows() override;
    void SelectKey(const NodeKey& key) override;
    bool CanOpenInTab(const NodeKey& key) override;
    void OpenInTab(const NodeKey& key) override;

    // Document.
    void SetChanged(bool isChanged) override { document.modified = isChanged; }
    bool ReadFile(const wxString& path, wxString& error) override;
    bool Serialize(std::vector<std::uint8_t>& bytes, wxString& error) override;
    bool HasUnsavedChanges() const { return document.modified || tabs.HasUnsaved(); }
    NamedGame GetNamedGame(const NodeKey& text) const; // by the types of agents
    NamedGame GetGameOfText(const NodeKey& key) const override;
    bool MayTextBeFor(const NodeKey& key, GameVersion game) const override;
    void SetGameOfText(const NodeKey& key, const NamedGame& game) override;
    // What is typed there is no part of the document until it is applied.
    PraySourcePage& GetSourcePage() const;
    // False when the games cannot store one of the texts: in the copy it has question marks.
    bool CopyWithTabTexts(AgentDocument& copy, wxString& error);
    wxString WriteRecoveryCopy() override;

    // Saving.
    bool WriteFile(const wxString& requested, bool replacesOldFile, wxString& error) override;
    bool ChooseFileAndSave(bool isClosing) override;
    wxString GetCloseQuestion() const override;

    // Commands.
    void ShowItemMenu(const wxTreeItemId& row, const wxPoint& place);
    void OnContextMenu(wxContextMenuEvent& event);
    void ShowAddMenu();
    void ShowMenu(wxWindow& window, const MenuRows& rows, const std::optional<NodeKey>& key,
                  const wxPoint& position);
    void RunOnKey(int command, const NodeKey& key);
    void FinishChange(const NodeKey& selected);
    // After agents or items came or went: where each is now.
    void Renumber(const std::function<NodeKey(const NodeKey&)>& newKey);
    void AddNewAgent(AgentType type);
    void DuplicateAgent(int agent);
    void AddDescription(int agent);
    void AddDependency(int agent);
    void AddTag(int agent, bool isInt);
    void AddFileToDependencies(const NodeKey& file);
    void AddFiles(int scriptAgent, bool onlyScripts);
    void RefreshFiles();

    // Removal.
    void Remove(const std::vector<NodeKey>& keys);
    void RemoveSelection();
    bool CloseTabsOf(const AgentRemoval& removal);
    void OfferOtherGenome(); // for eggs that still name a removed one

    // Tabs.
    void OpenTab(const NodeKey& key) override;
    std::vector<NodeKey> ListScripts() const override { return ListAgentScripts(document); }
    wxString LayOutText(const NodeKey& key) const override;
    NodeKey NeedRemoveScript(int agent) override;
    // Shader packs open in documents of their own, which do not write back.
    wxString ShaderKey(int file) const;
    ShaderPanel* FindShaderEditor(int file); // null when the file has none
    void OpenShaderEditor(int file);
    wxString GetTabTitle(const NodeKey& key) const override;
    bool IsRemoveScript(const NodeKey& key) const override { return key.kind == AgentNode::RemoveScript; }
    bool StoreText(const NodeKey& key, const wxString& text, wxString& error) override;

    AgentDocument document;
    std::map<std::string, NamedGame> chosenGames; // by the names of those that they replace
    int scriptAgent = -1;                         // the last one with scripts of which a row was shown
    wxString refreshFolder;                       // from which files were refreshed last
    std::set<std::string> removedFiles;           // whose names eggs may still have as genomes

    wxButton* addButton = nullptr;
    wxButton* removeButton = nullptr;
    wxButton* refreshButton = nullptr;
    wxSimplebook* pageBook = nullptr;
};

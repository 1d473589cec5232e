#pragma once

#include <optional>
#include <vector>

#include <wx/panel.h>

#include "GameVersion.h"
#include "agenteditor/AgentEditorPage.h"
#include "editor/ScriptTabs.h"
#include "formats/AgentDocument.h"
#include "safety/FileState.h"
#include "safety/RecoveryCopy.h"
#include "window/IDocument.h"
#include "window/MenuRow.h"

class AgentRemoval;
class DocumentTree;
class ShaderPanel;
class wxButton;
class wxContextMenuEvent;
class wxSimplebook;
class wxTreeEvent;
struct AutosaveInfo;

// The editor of one agent file: a tree of what it holds, and a page for the selected row. Every change goes
// straight into the document.
class AgentEditorPanel : public wxPanel,
                         public IDocument,
                         private IAgentEditor,
                         private ScriptTabs::Document {
public:
    // Holds a new document of one agent. `number` tells it from the other documents of this run.
    AgentEditorPanel(wxWindow* parent, IAppFrame& frame, int number);

    // On failure the document stays as it was. False without an error text: the user said no.
    bool Save(wxString& error);
    bool SaveAs(const wxString& path, wxString& error);
    bool Reload(wxString& error);

    AgentDocument& GetDocument() override { return document; }
    // One of AgentCommand, as its menu runs it. `key` is the row for which the menu was made.
    void RunCommand(int command, const std::optional<NodeKey>& key);

    // IDocument.
    DocumentKind GetKind() const override { return DocumentKind::Agent; }
    wxWindow* GetPanel() override { return this; }
    wxString GetDocumentTitle() const override;
    bool LoadFile(const wxString& path, wxString& error) override;
    bool Recover(const AutosaveInfo& copy, wxString& error) override;
    GameVersion GetGameFor(GameVersion current) const override;
    wxString GetDocumentPath() const override { return filePath; }
    std::vector<DocumentFile> GetFiles() const override;
    bool IsModified() const override { return document.modified || tabs.HasUnsaved(); }
    int CountTabs() const override { return tabs.Count(); }
    void Save(bool mayAskForFile) override;
    void SaveAs() override;
    void Reload(bool ask) override;
    bool ConfirmClose() override;
    void CameToFront() override;
    void WindowWillClose() override { tabs.CloseAll(); }
    void GameChanged() override { RefreshPage(); }
    void MarkModified() override;
    void KeepUnsavedWork() override { recovery.Keep(); }

private:
    // Each of these sections has its file, AgentEditorPanelDocument.cpp and so on.

    // Construction, tree and pages.
    wxWindow* BuildTreeSide(wxWindow* parent);
    void BindEvents();
    void RebuildTree();
    void UpdateRemoveButton();
    void OnSelectionChanged(wxTreeEvent& event);
    void OnItemActivated(wxTreeEvent& event);
    AgentEditorPage& GetPage(AgentPages::Index page);
    void ShowItem(const NodeKey& key);
    void RefreshPage();
    void ShowPraySource();

    // For the pages.
    IAppFrame& GetFrame() override { return frame; }
    ScriptTabs& GetTabs() override { return tabs; }
    void AgentChanged(int agent) override;
    void AgentsReplaced() override;
    void RenewLabel(const NodeKey& key) override;
    void SelectKey(const NodeKey& key) override;
    bool CanOpenInTab(const NodeKey& key) override;
    void OpenInTab(const NodeKey& key) override;

    // Document.
    wxString GetName() const; // of the file; "Untitled Agent" without one
    void UpdateTitle();
    void UnsavedWorkChanged();
    // False when the games cannot store one of the texts; the copy has all others.
    bool CopyWithTabTexts(AgentDocument& copy, wxString& error);
    wxString WriteRecoveryCopy();

    // Saving.
    bool WriteFile(wxString requested, bool replacesOldFile, wxString& error); // filePath changes
    bool ReportSaved(bool saved, const wxString& error);
    bool SaveAsChosen(bool isClosing);

    // Commands.
    void OnItemMenu(wxTreeEvent& event);
    void OnContextMenu(wxContextMenuEvent& event);
    void ShowItemMenu(const NodeKey& clicked, const wxPoint& position);
    void ShowAddMenu();
    void ShowMenu(wxWindow& window, const MenuRows& rows, const std::optional<NodeKey>& key,
                  const wxPoint& position);
    void RunOnKey(int command, const NodeKey& key);
    void FinishChange(const NodeKey& selected);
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

    // Tabs.
    void OpenTab(const NodeKey& key);
    // Shader packs open in documents of their own, which do not write back. Null: this file has none.
    wxString ShaderKey(int file) const;
    ShaderPanel* FindShaderEditor(int file);
    void OpenShaderEditor(int file);
    wxString GetTabTitle(const NodeKey& key) const override;
    bool StoreText(const NodeKey& key, const wxString& text, wxString& error) override;
    void TabEdited() override { UnsavedWorkChanged(); }
    void TabClosed() override;

    IAppFrame& frame;
    AgentDocument document;
    wxString filePath;
    std::optional<FileState> fileState; // when it was last read or written
    const int number;                   // names the recovery copy of an untitled document
    ScriptTabs tabs;
    RecoveryCopy recovery;

    DocumentTree* tree = nullptr;
    wxButton* addButton = nullptr;
    wxButton* removeButton = nullptr;
    wxButton* refreshButton = nullptr;
    wxSimplebook* pageBook = nullptr;
};

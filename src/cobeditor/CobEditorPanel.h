#pragma once

#include <optional>

#include "cobeditor/CobEditorPage.h"
#include "cobeditor/CobNodes.h"
#include "cobeditor/CobScriptText.h"
#include "editor/DocumentPanel.h"
#include "window/MenuRow.h"

class wxButton;
class wxSimplebook;
class wxTreeEvent;
class wxTreeItemId;

// The editor of one COB or RCB file: a tree of what it holds, and a page for the selected row. Every change
// goes straight into the document.
class CobEditorPanel : public DocumentPanel, private ICobEditor {
public:
    // Holds a new Creatures 2 document. `number` tells it from the other documents of this run.
    CobEditorPanel(wxWindow* parent, IAppFrame& frame, int number);
    void NewDocument(CobGame game);

    CobDocument& GetDocument() override { return document; }
    // One of CobCommand, as its menu runs it. `key` is the row for which the menu was made.
    void RunCommand(int command, const std::optional<NodeKey>& key);

    DocumentKind GetKind() const override { return DocumentKind::Cob; }
    wxString GetDocumentTitle() const override;
    void GameIsBack(const NamedGame& game) override {
        if (game.version == GameVersion::C1) removerGame = game.version;
    }
    bool IsModified() const override { return document.modified || tabs.HasUnsaved(); }
    void MarkModified() override { DocumentPanel::MarkModified(); }

private:
    // Each of these sections has its file, CobEditorPanelDocument.cpp and so on.

    // Construction, tree and pages.
    wxWindow* BuildTreeSide(wxWindow* parent);
    void RebuildTree() override;
    void UpdateRemoveButton();
    void OnSelectionChanged(wxTreeEvent& event);
    void OnItemActivated(wxTreeEvent& event);
    void ShowItemMenu(const wxTreeItemId& row, const wxPoint& place);
    void ShowAddMenu();
    void ShowMenu(wxWindow& window, const MenuRows& rows, const std::optional<NodeKey>& key,
                  const wxPoint& position);
    void ShowItem(const NodeKey& key);
    void RefreshPage() override;

    // For the pages.
    wxString GetCobPath() const override { return file.path; }
    IAppFrame& GetFrame() override { return frame; }
    ScriptTabs& GetTabs() override { return tabs; }
    const CAOSSyntax& GetSyntax() const override;
    void RenewLabel(const NodeKey& key) override;

    // Document.
    void SetChanged(bool isChanged) override { document.modified = isChanged; }
    bool ReadFile(const wxString& path, wxString& error) override;
    bool Serialize(std::vector<std::uint8_t>& bytes, wxString& error) override;
    // False when the games cannot store one of the texts: in the copy it has question marks.
    bool CopyWithTabTexts(CobDocument& copy, wxString& error) const;
    bool WriteFile(const wxString& path, bool replacesOldFile, wxString& error) override;
    bool ChooseFileAndSave(bool isClosing) override;
    wxString GetCloseQuestion() const override;
    wxString WriteRecoveryCopy() override;
    NamedGame GetGameOfText(const NodeKey&) const override;
    bool MayTextBeFor(const NodeKey&, GameVersion game) const override;
    void SetGameOfText(const NodeKey&, const NamedGame& game) override;

    // Commands.
    void RunOnKey(int command, const NodeKey& key);
    void FinishChange(const NodeKey& selected);
    void RemoveAndSelectNext(const NodeKey& key);
    std::optional<NodeKey> Remove(const NodeKey& key) override;
    bool MayRemove(const NodeKey& key);
    void ExportRemover(int agent);
    void ImportRemover(int agent);

    // Files.
    std::optional<NodeKey> AskForRequiredFile(int agent) override;
    void ChooseEmbeddedFile() override;

    // Tabs.
    void OpenInTab(const NodeKey& key) override;
    void OpenTab(const NodeKey& key) override;
    std::vector<NodeKey> ListScripts() const override { return ListCobScripts(document); }
    wxString LayOutText(const NodeKey& key) const override;
    NodeKey NeedRemoveScript(int agent) override { return {CobNode::RemoveScript, agent}; }
    wxString GetTabTitle(const NodeKey& key) const override { return CobScriptTitle(document, key); }
    bool IsRemoveScript(const NodeKey& key) const override { return key.kind == CobNode::RemoveScript; }
    bool StoreText(const NodeKey& key, const wxString& text, wxString& error) override;

    GameVersion removerGame = GameVersion::C1; // as chosen for an RCB file
    CobDocument document;
    CobScripts fileScripts; // as last read or written, by their keys of now

    wxButton* addButton = nullptr;
    wxButton* removeButton = nullptr;
    wxSimplebook* pageBook = nullptr;
};

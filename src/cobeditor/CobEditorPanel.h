#pragma once

#include <optional>

#include <wx/panel.h>

#include "cobeditor/CobEditorPage.h"
#include "cobeditor/CobNodes.h"
#include "cobeditor/CobScriptText.h"
#include "editor/ScriptTabs.h"
#include "safety/FileState.h"
#include "safety/RecoveryCopy.h"
#include "window/IDocument.h"
#include "window/MenuRow.h"

class DocumentTree;
class wxButton;
class wxSimplebook;
class wxTreeEvent;

// The editor of one COB or RCB file: a tree of what it holds, and a page for the selected row. Every change
// goes straight into the document.
class CobEditorPanel : public wxPanel, public IDocument, private ICobEditor, private ScriptTabs::Document {
public:
    // Holds a new Creatures 2 document. `number` tells it from the other documents of this run.
    CobEditorPanel(wxWindow* parent, IAppFrame& frame, int number);
    void NewDocument(CobGame game);

    // On failure the document stays as it was. False without an error text: the user said no.
    bool Save(wxString& error);
    bool SaveAs(const wxString& path, wxString& error);
    bool Reload(wxString& error);

    CobDocument& GetDocument() override { return document; }
    // One of CobCommand, as its menu runs it. `key` is the row for which the menu was made.
    void RunCommand(int command, const std::optional<NodeKey>& key);

    // IDocument.
    DocumentKind GetKind() const override { return DocumentKind::Cob; }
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
    // Each of these sections has its file, CobEditorPanelDocument.cpp and so on.

    // Construction, tree and pages.
    wxWindow* BuildTreeSide(wxWindow* parent);
    void RebuildTree();
    void UpdateRemoveButton();
    void OnSelectionChanged(wxTreeEvent& event);
    void OnItemActivated(wxTreeEvent& event);
    void OnItemMenu(wxTreeEvent& event);
    void ShowAddMenu();
    void ShowMenu(wxWindow& window, const MenuRows& rows, const std::optional<NodeKey>& key,
                  const wxPoint& position);
    void ShowItem(const NodeKey& key);
    void RefreshPage();

    // For the pages.
    wxString GetCobPath() const override { return filePath; }
    IAppFrame& GetFrame() override { return frame; }
    ScriptTabs& GetTabs() override { return tabs; }
    void RenewLabel(const NodeKey& key) override;

    // Document.
    wxString GetName() const; // of the file; "Untitled COB" without one
    void TakeOver(CobDocument loaded);
    void UnsavedWorkChanged();
    // False when the games cannot store one of the texts; the copy has all others.
    bool CopyWithTabTexts(CobDocument& copy, wxString& error) const;
    bool WriteFile(const wxString& path, wxString& error);
    bool ReportSaved(bool saved, const wxString& error);
    bool ChooseFileAndSave(const wxString& title, const wxString& folder, const wxString& name);
    wxString WriteRecoveryCopy();

    // Commands.
    void RunOnKey(int command, const NodeKey& key);
    void StructureChanged();
    void FinishChange(const NodeKey& selected);
    void RemoveAndSelectNext(const NodeKey& key);
    std::optional<NodeKey> Remove(const NodeKey& key) override;
    void ExportRemover(int agent);
    void ImportRemover(int agent);

    // Files.
    std::optional<NodeKey> AskForRequiredFile(int agent) override;
    void ChooseEmbeddedFile() override;

    // Tabs.
    void OpenInTab(const NodeKey& key) override;
    void OpenTab(const NodeKey& key);
    wxString GetTabTitle(const NodeKey& key) const override { return CobScriptTitle(document, key); }
    bool StoreText(const NodeKey& key, const wxString& text, wxString& error) override;
    void TabEdited() override { UnsavedWorkChanged(); }
    void TabClosed() override;

    IAppFrame& frame;
    CobDocument document;
    CobScripts fileScripts; // as last read or written; none once scripts have come or gone
    wxString filePath;
    std::optional<FileState> fileState; // when it was last read or written
    const int number;                   // names the recovery copy of an untitled document
    ScriptTabs tabs;
    RecoveryCopy recovery;

    DocumentTree* tree = nullptr;
    wxButton* addButton = nullptr;
    wxButton* removeButton = nullptr;
    wxSimplebook* pageBook = nullptr;
};

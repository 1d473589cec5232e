#pragma once

#include <wx/panel.h>

#include "app/RecoveryCopy.h"
#include "editor/ScriptTabs.h"
#include "window/IDocument.h"
#include "window/LastFocus.h"
#include "window/OwnFile.h"

class DocumentTree;

// What the editors of agent and COB files do alike: the life of the file, of its recovery copy and of the
// tabs that edit its texts.
class DocumentPanel : public wxPanel, public IDocument, protected ScriptTabs::Document {
public:
    // On failure the document stays as it was. False without an error text: the user said no.
    bool Save(wxString& error);
    bool SaveAs(const wxString& path, wxString& error);
    bool Reload(wxString& error);

    void SetFocus() override; // where the user was, else the tree

    // IDocument.
    wxWindow* GetPanel() override { return this; }
    bool LoadFile(const wxString& path, wxString& error) override;
    bool Recover(const AutosaveInfo& copy, wxString& error) override;
    wxString GetDocumentPath() const override { return file.path; }
    std::vector<DocumentFile> GetFiles() const override { return file.List(); }
    TextOnDisk LookAtDisk(ReadOnce&) override;
    int CountTabs() const override { return tabs.Count(); }
    bool OwnsTab(const IDocument* tab) const override;
    NamedGame GetIntendedGame() const override { return GetGameOfText({}); }
    bool MayBeFor(GameVersion game) const override { return MayTextBeFor({}, game); }
    void SetGame(const NamedGame& game) override { SetGameOfText({}, game); }
    void Save(bool mayAskForFile) override;
    void SaveAs() override { ChooseFileAndSave(false); }
    void Reload(bool ask) override;
    bool ConfirmClose() override;
    void CameToFront() override;
    void WindowWillClose() override { tabs.CloseAll(); }
    void GameChanged() override { RefreshPage(); }
    void MarkModified() override;
    void KeepUnsavedWork() override { recovery.Keep(); }

protected:
    // `kind` names the document in messages. `number` tells it from the other documents of this run.
    DocumentPanel(wxWindow* parent, IAppFrame& frame, int number, const char* kind);

    // What each kind does in its own way.
    virtual void SetChanged(bool isChanged) = 0;                      // apart from its tabs
    virtual bool ReadFile(const wxString& path, wxString& error) = 0; // on failure the document stays
    virtual bool Serialize(std::vector<std::uint8_t>& bytes, wxString& error) = 0; // as it would be saved
    // Through `file`, and ends with WasSaved. `replacesOldFile`: the user did not choose the path.
    virtual bool WriteFile(const wxString& path, bool replacesOldFile, wxString& error) = 0;
    virtual bool ChooseFileAndSave(bool isClosing) = 0;
    virtual wxString GetCloseQuestion() const = 0;
    virtual wxString WriteRecoveryCopy() = 0; // gives its base path
    virtual void RebuildTree() = 0;
    virtual void RefreshPage() = 0; // a text that it shows can be another one

    void TabEdited() override { UnsavedWorkChanged(); }
    void TabClosed() override;
    wxString GetUnsavedName() const override;

    wxString GetFileName(const wxString& otherwise) const; // `otherwise`: for a document without a file
    void UnsavedWorkChanged();
    bool MayWriteTo(const wxString& path); // asks when somebody else has changed the document's file
    void WasSaved();
    bool ReportSaved(bool saved, const wxString& error);

    IAppFrame& frame;
    OwnFile file;
    const int number; // names the recovery copy of an untitled document
    ScriptTabs tabs;
    RecoveryCopy recovery;
    DocumentTree* tree = nullptr; // each kind makes its own

private:
    const char* const kind;
    const LastFocus lastFocus{*this};
};

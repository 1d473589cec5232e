#pragma once

#include <memory>
#include <string>
#include <vector>

#include <wx/panel.h>
#include <wx/scrolwin.h>

#include "app/RecoveryCopy.h"
#include "patch/PatchCheck.h"
#include "patch/PatchFile.h"
#include "patch/PatchOperationText.h"
#include "window/IDocument.h"
#include "window/LastFocus.h"
#include "window/OwnFile.h"
#include "window/TypingPlace.h"

class DiffView;
class IAppFrame;
class PatchCheckTexts;
class wxButton;
class wxCheckBox;
class wxInfoBar;
class wxListBox;
class wxListCtrl;
class wxSimplebook;
class wxSizer;
class wxSplitterWindow;
class wxStaticText;
class wxStyledTextCtrl;
class wxTextCtrl;

// The editor of one world patch: a form with what it does to the game, or its text. Every change goes through
// the text, of which all that was not edited keeps its bytes.
class PatchEditorPanel : public wxPanel, public IDocument {
public:
    // `number` tells it from the other documents of this run.
    PatchEditorPanel(wxWindow* parent, IAppFrame& frame, int number);

    // For changes that were made elsewhere.
    std::vector<WorldPatch::PatchOperation> FindOperations(const ScriptTuple& classifier) const;
    // Puts each operation in place of all others for its script, or behind the last one, up to the first that
    // fails. Returns how many are in the patch.
    std::size_t MergeOperations(const std::vector<WorldPatch::PatchChange>& changes, wxString& error);
    void ShowNotes(const wxString& notes);

    void SetFocus() override; // where the user was, else the operations: typing does not go over the title

    DocumentKind GetKind() const override { return DocumentKind::Patch; }
    wxWindow* GetPanel() override { return this; }
    wxString GetDocumentTitle() const override { return title + (modified ? " *" : ""); }
    bool LoadFile(const wxString& path, wxString& error) override;
    bool Recover(const AutosaveInfo& copy, wxString& error) override;
    wxString GetDocumentPath() const override { return file.path; }
    std::vector<DocumentFile> GetFiles() const override { return file.List(); }
    TextOnDisk LookAtDisk(ReadOnce&) override;
    bool IsModified() const override { return modified; }
    void Save(bool mayAskForFile) override;
    void SaveAs() override { ChooseFileAndSave(); }
    void Reload(bool ask) override;
    bool ConfirmClose() override;
    void ApplyPreferences(const ThemeColors& colours) override;
    void GameChanged() override { StartCheck(); }
    void MarkModified() override { SetModified(true); }
    void KeepUnsavedWork() override { recovery.Keep(); }

private:
    // One that the user wants to open.
    struct WaitingScript {
        int row;
        bool isBefore;
        bool didMatch; // its operation, when the game was read last
        TypingPlace typing;
    };

    // Each of these sections has its file, PatchEditorPanelLayout.cpp and so on.

    // Layout.
    void BuildUI();
    wxWindow* BuildFormPage(wxWindow* parent);
    void KeepUpperPaneHigh(wxSplitterWindow& splitter) const;
    void BuildForm(wxWindow* parent);
    void BuildOperationList(int minHeight);
    wxSizer* BuildHeaderFields(wxWindow* parent);
    void BuildPreview(wxWindow* parent);
    void AddBottomRows(wxSizer& column);
    void BindEvents();
    void ScrollToOperations();

    // Form and text page.
    void LoadText(const std::string& text); // the form follows
    void LoadTextPage();
    bool ShowsTextPage() const;
    void ShowPage(bool isText);
    void TogglePage();
    bool CommitPage(); // what the user has typed becomes the patch; false after a message
    bool CommitTextPage();
    bool ReportFieldProblems();
    void OnFormEdited();
    std::string EncodeField(const char* name, const wxString& value, const std::string& stored);
    std::vector<std::string> EncodeLines(const char* name, const wxString& value,
                                         const std::vector<std::string>& stored);
    void ShowProblems();
    void SetModified(bool isModified);

    // File.
    void NameAfterFile();
    bool SaveTo(const wxString& path);
    bool ChooseFileAndSave();
    wxString ProposeFileName(const wxString& folder) const;
    bool MaySaveAs(const wxString& path);
    bool AskToSaveAnyway(const wxString& heading, const std::vector<wxString>& reasons, const char* mark);
    wxString WriteRecoveryCopy();

    // Operations.
    void StartCheck();
    void CheckRunningGame();
    void ShowStatuses();
    void ShowSummary(const PatchCheck& summed);
    void SelectRow(int row);
    int GetSelectedRow() const;
    void ShowPreview();
    void ReadAndOpenScript(bool before);
    void OpenWaitingScripts();
    void ShowOperations(); // wherever the user is
    void OpenScript(int row, bool before, bool activate);
    PatchCheckTexts GetTexts() const;

    IAppFrame& frame;
    const int number; // names the recovery copy of an untitled patch
    const LastFocus lastFocus{*this};

    std::string patchText; // Windows-1252, as it is stored
    WorldPatch::PatchFile patch;
    std::vector<wxString> fieldProblems; // of fields whose text can't be stored
    OwnFile file;
    wxString title = "Untitled Patch";
    bool modified = false;
    bool updatingControls = false; // their events mean no edit
    bool hasMovedSash = false;     // between the form and the preview
    std::shared_ptr<PatchCheck> check;
    std::shared_ptr<PatchCheck> nextCheck; // reads the game's scripts again for those that wait
    std::vector<WaitingScript> waitingScripts;
    RecoveryCopy recovery;

    wxInfoBar* infoBar = nullptr;
    wxSimplebook* pageBook = nullptr;
    wxScrolledWindow* form = nullptr;
    wxTextCtrl* titleText = nullptr;
    wxTextCtrl* descriptionText = nullptr;
    wxTextCtrl* requiresText = nullptr;
    wxCheckBox* enabledByDefaultCheck = nullptr;
    wxListCtrl* operationList = nullptr;
    wxTextCtrl* detailsText = nullptr;
    wxStaticText* problemLabel = nullptr;
    wxListBox* problemList = nullptr;
    wxStaticText* previewMessage = nullptr;
    DiffView* diffView = nullptr;
    wxStyledTextCtrl* textEditor = nullptr;
    wxStaticText* summaryLabel = nullptr;
    wxButton* checkGameButton = nullptr;
    wxButton* openBeforeButton = nullptr;
    wxButton* openResultButton = nullptr;
    wxButton* editAsTextButton = nullptr;
};

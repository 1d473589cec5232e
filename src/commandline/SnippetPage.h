#pragma once

#include <functional>

#include <wx/panel.h>

#include "GameVersion.h"
#include "app/SnippetStore.h"

class CodeField;
class CommandLineSession;
class IAppFrame;
class ThemeColors;
class wxBoxSizer;
class wxButton;
class wxCheckBox;
class wxListCtrl;
class wxStaticText;
class wxTextCtrl;
struct SnippetKind;

// A page of the snippet manager: all snippets or all substitutions, and an editor for one of them.
class SnippetPage : public wxPanel {
public:
    SnippetPage(wxWindow* parent, IAppFrame& frame, CommandLineSession& session, const SnippetKind& kind);

    void ApplyTheme(const ThemeColors& colours);
    void OnStoreChanged();
    void OnSessionClosing();

    // False when the user wants to go on with the changes that are not saved.
    bool ConfirmDiscardChanges();
    void DropChanges(); // the text stays in view
    void BeginNewEntry(const wxString& text);
    void FocusStart(); // the list, or the name of the first entry; unless something is being edited
    void FocusName();

    std::function<void()> onAsking; // brings the page to the front before a question

private:
    wxPanel* MakeListPane(wxWindow* parent);
    wxPanel* MakeEditorPane(wxWindow* parent);
    wxSizer* MakeFields(wxWindow* parent);
    void AddBodyEditor(wxWindow* parent, wxBoxSizer& sizer);
    void AddHelp(wxWindow* parent, wxBoxSizer& sizer);
    wxListCtrl* MakeEntryList(wxWindow* parent, const wxString& bodyTitle, int bodyWidth);

    bool IsForSnippets() const;
    bool IsOfListedGame() const;
    SnippetStore& Store(); // of the game whose entry is edited

    wxString GetBody();
    void SetBody(const wxString& text);
    wxString EntryName() const;

    void ChooseNew();
    void ChooseDelete();
    void ChooseRevert();
    void OnEntrySelected(const wxString& name);
    void InsertSubstitution(const wxString& markedName);
    void LoadEntry(const wxString& name);
    void FollowLoadedEntry();
    bool StaysWithItsGame() const;
    bool SaveEntry();
    int Ask(const wxString& question, const wxString& caption, long buttons);
    bool IsLoaded(const SnippetEntry& entry) const; // its text is what the user has edited
    bool ConfirmReplacing(const wxString& name);
    void ShowStoreError(const wxString& error);

    void MarkModified();
    void UpdateControls();
    void ShowMessage(const wxString& text); // under the name
    void RefreshLists();
    void FillList(wxListCtrl& list, const SnippetKind& listKind, bool marksNames);
    void SelectInList(const wxString& name);

    IAppFrame& frame;
    CommandLineSession* session; // null once it has gone
    const SnippetKind& kind;
    GameVersion listedGame;
    GameVersion game;        // whose entry is edited
    SnippetStore otherStore; // of that game, while another one is listed
    wxString loadedName;     // of the stored entry that is edited; empty for a new one
    wxString loadedBody;     // as it is stored
    bool isModified = false;
    bool isLoading = false;   // the page itself changes its fields
    bool isSelecting = false; // and its list

    wxListCtrl* list = nullptr;
    wxButton* deleteButton = nullptr;
    wxTextCtrl* nameField = nullptr;
    wxCheckBox* allGames = nullptr;
    wxTextCtrl* replacement = nullptr; // of a substitution
    CodeField* bodyEditor = nullptr;   // of a snippet
    wxListCtrl* substitutions = nullptr;
    wxStaticText* message = nullptr;
    wxButton* revertButton = nullptr;
    wxButton* saveButton = nullptr;
};

#include "commandline/SnippetPage.h"

#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/listctrl.h>
#include <wx/msgdlg.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>
#include <wx/wupdlock.h>

#include "app/ThemeColors.h"
#include "commandline/CommandLineSession.h"
#include "commandline/SnippetKind.h"
#include "commandline/SnippetText.h"
#include "window/CodeField.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"

namespace {

wxString Trimmed(const wxString& text) {
    return wxString(text).Trim(true).Trim(false);
}

} // namespace

void SnippetPage::ApplyTheme(const ThemeColors& colours) {
    ApplyPanelColours(*this, colours);
    message->SetForegroundColour(colours.commandLineError);
    if (bodyEditor) bodyEditor->ApplyTheme(&frame.GetSyntax(), colours);
    RefreshLists();
}

wxString SnippetPage::GetBody() {
    return bodyEditor ? bodyEditor->GetCode() : replacement->GetValue();
}

void SnippetPage::SetBody(const wxString& text) {
    if (bodyEditor)
        bodyEditor->SetCode(text);
    else
        replacement->ChangeValue(text);
}

wxString SnippetPage::EntryName() const {
    return Trimmed(nameField->GetValue());
}

void SnippetPage::MarkModified() {
    if (isLoading) return;
    isModified = true;
    UpdateControls();
}

void SnippetPage::UpdateControls() {
    const wxString name = EntryName();
    wxString error;
    if (!name.empty() && session) {
        const bool isValid = IsForSnippets() ? session->Store().ValidateSnippetName(name, error)
                                             : ValidateSubstitutionName(name, error);
        if (isValid) error.clear();
    }
    if (message->GetLabel() != error || message->IsShown() == error.empty()) {
        message->SetLabelText(error);
        message->Show(!error.empty());
        message->GetParent()->Layout();
    }
    saveButton->Enable(!name.empty() && isModified && error.empty());
    revertButton->Enable(isModified);
    deleteButton->Enable(!loadedName.empty());
}

void SnippetPage::BeginNewEntry(const wxString& text) {
    isLoading = true;
    loadedName.clear();
    nameField->ChangeValue("");
    allGames->SetValue(false);
    SetBody(text);
    if (bodyEditor)
        bodyEditor->GotoPos(bodyEditor->GetLength());
    else
        replacement->SetInsertionPointEnd();
    isLoading = false;
    isModified = !text.empty();
    SelectInList("");
    UpdateControls();
}

void SnippetPage::LoadEntry(const wxString& name) {
    const SnippetEntry* entry = session && !name.empty() ? kind.Find(session->Store(), name) : nullptr;
    if (!entry) return BeginNewEntry("");
    isLoading = true;
    loadedName = entry->name;
    loadedBody = entry->body;
    nameField->ChangeValue(entry->name);
    allGames->SetValue(entry->common);
    SetBody(IsForSnippets() ? LayOutSnippet(entry->body, frame.GetSyntax()) : entry->body);
    if (bodyEditor)
        bodyEditor->GotoPos(0);
    else
        replacement->SetInsertionPoint(0);
    isLoading = false;
    isModified = false;
    SelectInList(loadedName);
    UpdateControls();
}

void SnippetPage::OnEntrySelected(const wxString& name) {
    if (name.IsSameAs(loadedName, false)) return;
    if (ConfirmDiscardChanges())
        LoadEntry(name);
    else
        SelectInList(loadedName);
}

bool SnippetPage::ConfirmDiscardChanges() {
    if (!isModified) return true;
    if (onAsking) onAsking();
    const wxString entry = loadedName.empty() ? wxString("this new ") + kind.word : "'" + loadedName + "'";
    switch (wxMessageBox("Save changes to " + entry + "?", "Unsaved Changes",
                         wxYES_NO | wxCANCEL | wxICON_QUESTION, wxGetTopLevelParent(this))) {
    case wxYES:
        return SaveEntry();
    case wxNO:
        isModified = false;
        UpdateControls();
        return true;
    }
    return false;
}

bool SnippetPage::ConfirmReplacing(const wxString& name) {
    if (name.IsSameAs(loadedName, false)) return true;
    const SnippetEntry* other = kind.Find(session->Store(), name);
    if (!other) return true;
    return wxMessageBox(wxString::Format("A %s named '%s' already exists. Do you want to replace it?",
                                         kind.word, other->name),
                        "Replace Existing Entry", wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION,
                        wxGetTopLevelParent(this)) == wxYES;
}

void SnippetPage::ShowStoreError(const wxString& error) {
    wxMessageBox(error, "Could Not Save", wxOK | wxICON_WARNING, wxGetTopLevelParent(this));
}

bool SnippetPage::SaveEntry() {
    if (!session) return false;
    const wxString name = EntryName();
    if (!ConfirmReplacing(name)) return false;
    SnippetStore& store = session->Store();
    const wxString body = kind.toOneLine(GetBody());
    wxString error;
    if (!(store.*kind.save)(name, body, allGames->GetValue(), error)) {
        ShowStoreError(error);
        return false;
    }
    const bool isRenamed = !loadedName.empty() && !loadedName.IsSameAs(name, false);
    if (isRenamed && !(store.*kind.remove)(loadedName, error) && !error.empty()) ShowStoreError(error);
    loadedName = name;
    loadedBody = body;
    isModified = false;
    UpdateControls();
    session->TellStoreChanged(); // this page, too
    return true;
}

void SnippetPage::ChooseNew() {
    if (!ConfirmDiscardChanges()) return;
    BeginNewEntry("");
    FocusName();
}

void SnippetPage::ChooseDelete() {
    if (!session || loadedName.empty()) return;
    const int answer = wxMessageBox("Delete '" + loadedName + "'?", "Confirm Delete",
                                    wxYES_NO | wxICON_QUESTION, wxGetTopLevelParent(this));
    if (answer != wxYES) return;
    wxString error;
    if (!(session->Store().*kind.remove)(loadedName, error) && !error.empty()) return ShowStoreError(error);
    BeginNewEntry("");
    session->TellStoreChanged();
}

void SnippetPage::ChooseRevert() {
    LoadEntry(loadedName);
}

void SnippetPage::FocusStart() {
    if (!loadedName.empty() || isModified) return;
    if (list->GetItemCount() > 0)
        list->SetFocus();
    else
        FocusName();
}

void SnippetPage::FocusName() {
    nameField->SetFocus();
}

void SnippetPage::InsertSubstitution(const wxString& markedName) {
    if (markedName.empty()) return;
    bodyEditor->ReplaceSelection(markedName);
    bodyEditor->SetFocus();
}

void SnippetPage::OnStoreChanged() {
    RefreshLists();
    if (session->Game() == game) return FollowLoadedEntry();
    game = session->Game();
    // Saving or deleting must not hit the entry that the other game has under the name.
    if (isModified) {
        loadedName.clear();
        SelectInList("");
        UpdateControls();
    } else {
        LoadEntry(loadedName);
    }
}

// A command can have saved another text under the name; editing the old one would bring that back.
void SnippetPage::FollowLoadedEntry() {
    const SnippetEntry* entry = kind.Find(session->Store(), loadedName);
    if (isModified || !entry) return;
    if (entry->body != loadedBody || entry->common != allGames->GetValue()) LoadEntry(loadedName);
}

void SnippetPage::OnSessionClosing() {
    session = nullptr;
    if (bodyEditor) bodyEditor->lexer.snippetStore = nullptr;
}

void SnippetPage::RefreshLists() {
    if (!session) return;
    FillList(*list, kind, false);
    SelectInList(loadedName);
    if (!bodyEditor) return UpdateControls();
    FillList(*substitutions, substitutionKind, true);
    bodyEditor->Recolour();
    UpdateControls();
}

void SnippetPage::FillList(wxListCtrl& entries, const SnippetKind& listKind, bool marksNames) {
    const SnippetStore& store = session->Store();
    const wxColour hiddenColour = CurrentThemeColors().commandLineError;
    const wxWindowUpdateLocker frozen(&entries);
    entries.DeleteAllItems();
    for (const SnippetEntry& entry : (store.*listKind.list)()) {
        const wxString name = (marksNames ? wxString(listKind.marker) : wxString()) + entry.name;
        const long item = entries.InsertItem(entries.GetItemCount(), name);
        entries.SetItem(item, 1, entry.common ? "All games" : GameShortName(session->Game()));
        entries.SetItem(item, 2, entry.body);
        if (&listKind == &snippetKind && IsHiddenByBuiltin(store, entry.name))
            entries.SetItemTextColour(item, hiddenColour);
    }
}

void SnippetPage::SelectInList(const wxString& name) {
    isSelecting = true;
    constexpr long states = wxLIST_STATE_SELECTED | wxLIST_STATE_FOCUSED;
    for (long item = 0; item < list->GetItemCount(); ++item) {
        const bool isWanted = !name.empty() && list->GetItemText(item).IsSameAs(name, false);
        list->SetItemState(item, isWanted ? states : 0, states);
        if (isWanted) list->EnsureVisible(item);
    }
    isSelecting = false;
}

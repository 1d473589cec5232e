/*
 * Edits one stored entry at a time and keeps the lists of the page in step with the store.
 * listedGame is the game of the session, while game is the one whose entry is edited; they part
 * when the session changes game during an edit that must stay behind. loadedName and loadedBody
 * remember the stored entry, and isModified says that there are unsaved changes. Saving and
 * deleting end in TellStoreChanged, which comes back through OnStoreChanged to refill the lists.
 * isLoading and isSelecting mark changes made by the page itself, so that they are not taken for
 * the user's.
 */
#include "commandline/SnippetPage.h"

#include <utility>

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

bool SnippetPage::IsOfListedGame() const {
    return game == listedGame;
}

// For another game, the session's store is copied, switched to that game and loaded afresh on each
// call, so entries from an earlier call must not be used after it. The session must not be null.
SnippetStore& SnippetPage::Store() {
    if (IsOfListedGame()) return session->Store();
    otherStore = session->Store();
    otherStore.game = game;
    otherStore.Load();
    return otherStore;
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
    const wxString body = GetBody();
    wxString note;
    // A replacement of one line is only trimmed when it is saved, so its comments stay and need no
    // note.
    if (!IsOfListedGame())
        note = wxString::Format("This %s is for %s.", kind.word, GameDisplayName(game));
    else if ((IsForSnippets() || !IsOneLine(body)) && HasComments(body))
        note = wxString::Format("Comments are not saved in a %s.", kind.word);
    ShowMessage(error.empty() ? note : error);
    saveButton->Enable(!name.empty() && isModified && error.empty());
    revertButton->Enable(isModified);
    // Delete works on the session's store, so it is off while another game's entry is edited.
    deleteButton->Enable(!loadedName.empty() && IsOfListedGame());
}

void SnippetPage::ShowMessage(const wxString& text) {
    if (message->GetLabel() == text && message->IsShown() != text.empty()) return;
    message->SetLabelText(text);
    message->Show(!text.empty());
    message->GetParent()->Layout();
}

void SnippetPage::BeginNewEntry(const wxString& text) {
    isLoading = true;
    game = listedGame;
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
    // An entry that is no longer there leaves the page empty for a new one.
    const SnippetEntry* entry = session && !name.empty() ? kind.Find(Store(), name) : nullptr;
    if (!entry) return BeginNewEntry("");
    isLoading = true;
    loadedName = entry->name;
    // The stored form is kept, not the laid-out one in the editor, because IsLoaded compares it
    // with the store.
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
    if (IsOfListedGame() && name.IsSameAs(loadedName, false)) return;
    // The list has already moved its selection, so a refusal moves it back.
    if (!ConfirmDiscardChanges()) return SelectInList(loadedName);
    game = listedGame;
    LoadEntry(name);
}

// The question was asked beside the list of the game from before: when another one has come meanwhile, the
// answer is "Cancel".
int SnippetPage::Ask(const wxString& question, const wxString& caption, long buttons) {
    const GameVersion asked = listedGame;
    const int answer = wxMessageBox(question, caption, buttons | wxICON_QUESTION, wxGetTopLevelParent(this));
    return listedGame == asked ? answer : wxCANCEL;
}

bool SnippetPage::ConfirmDiscardChanges() {
    if (!isModified) return true;
    if (onAsking) onAsking();
    wxString entry = loadedName.empty() ? wxString("this new ") + kind.word : "'" + loadedName + "'";
    if (!IsOfListedGame()) entry << " for " << GameDisplayName(game);
    const int answer = Ask("Save changes to " + entry + "?", "Unsaved Changes", wxYES_NO | wxCANCEL);
    // Yes goes on only when the save succeeds. No leaves isModified set, so the caller has to
    // replace or drop the text.
    return answer == wxYES ? SaveEntry() : answer == wxNO;
}

void SnippetPage::DropChanges() {
    isModified = false;
    UpdateControls();
}

bool SnippetPage::IsLoaded(const SnippetEntry& entry) const {
    return entry.name.IsSameAs(loadedName, false) && entry.body == loadedBody;
}

bool SnippetPage::ConfirmReplacing(const wxString& name) {
    // Nothing is asked when the other entry is the one being edited or already holds the same
    // text. The text in the page is first brought into the one-line form in which entries are
    // saved, or equal bodies would seem to differ.
    const auto mayReplace = [&, body = kind.toOneLine(GetBody())](const SnippetEntry& other,
                                                                  const char* where) {
        return IsLoaded(other) || other.body == body ||
               Ask(wxString::Format("A %s named '%s' already exists%s. Do you want to replace it?", kind.word,
                                    other.name, where),
                   "Replace Existing Entry", wxYES_NO | wxNO_DEFAULT) == wxYES;
    };
    const SnippetEntry* shown = kind.Find(Store(), name);
    // A game's own entry can hide one for all games. With the box ticked both are at stake, so
    // "hi" in both places can lead to two questions.
    const bool hidesAnother = shown && !shown->common && allGames->GetValue();
    if (shown && !mayReplace(*shown, "")) return false;
    const auto hidden = hidesAnother ? kind.FindCommon(session->Store(), name) : std::nullopt;
    return !hidden || mayReplace(*hidden, " for all games");
}

void SnippetPage::ShowStoreError(const wxString& error) {
    wxMessageBox(error, "Could Not Save", wxOK | wxICON_WARNING, wxGetTopLevelParent(this));
}

bool SnippetPage::SaveEntry() {
    if (!session) return false;
    const wxString name = EntryName();
    if (!ConfirmReplacing(name)) return false;
    SnippetStore& store = Store();
    const wxString body = kind.toOneLine(GetBody());
    wxString error;
    if (!(store.*kind.save)(name, body, allGames->GetValue(), error)) {
        ShowStoreError(error);
        return false;
    }
    // Saving under a new name leaves the old entry, which is removed here if it still holds the
    // loaded text. Names that differ only in case count as the same.
    const SnippetEntry* old = kind.Find(store, loadedName);
    const bool isRenamed = old && IsLoaded(*old) && !loadedName.IsSameAs(name, false);
    // If "hi" for all games is saved as "hello" for this game alone, "hi" stays for the other
    // games.
    const bool othersNeedIt = isRenamed && old->common && !allGames->GetValue();
    if (isRenamed && !othersNeedIt && !(store.*kind.remove)(loadedName, error)) ShowStoreError(error);
    // These must match the saved entry before the store change is told, or FollowLoadedEntry would
    // load it again.
    loadedName = name;
    loadedBody = body;
    isModified = false;
    UpdateControls();
    if (!IsOfListedGame()) session->Store().Load(); // the entry can be one for all games
    session->TellStoreChanged();                    // this page, too
    return true;
}

void SnippetPage::ChooseNew() {
    if (!ConfirmDiscardChanges()) return;
    BeginNewEntry("");
    FocusName();
}

void SnippetPage::ChooseDelete() {
    if (!session || loadedName.empty()) return;
    const SnippetEntry* entry = kind.Find(session->Store(), loadedName);
    const char* where = entry && entry->common ? " for all games" : "";
    if (Ask("Delete '" + loadedName + "'" + where + "?", "Confirm Delete", wxYES_NO) != wxYES) return;
    wxString error;
    if (!(session->Store().*kind.remove)(loadedName, error) && !error.empty()) return ShowStoreError(error);
    // Emptied first, so that OnStoreChanged does not look for the deleted entry and load one for
    // all games in its place.
    BeginNewEntry("");
    session->TellStoreChanged();
}

// The next undo brings the user's text back.
void SnippetPage::ChooseRevert() {
    const wxString typed = GetBody();
    // LoadEntry restores the name, the box and the flags. The typed text is then put back and the
    // stored one set over it as an edit, which the undo can take back. isLoading is set again
    // because LoadEntry clears it.
    LoadEntry(loadedName);
    const wxString stored = GetBody();
    isLoading = true;
    SetBody(typed);
    if (bodyEditor) {
        bodyEditor->SetFocus();
        SetCodeText(*bodyEditor, stored);
        bodyEditor->GotoPos(0);
    } else {
        replacement->SetFocus();
        replacement->SetValue(stored);
    }
    isLoading = false;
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
    // exchange returns the game listed until now, so this is true just when the session has
    // changed game.
    const bool hasOtherList = std::exchange(listedGame, session->Game()) != session->Game();
    // Set before the lists are refilled, because SelectInList selects nothing while the two games
    // differ.
    if (hasOtherList && !StaysWithItsGame()) game = listedGame;
    RefreshLists();
    // After a change of game, an untouched page shows the entry of the same name there, or an
    // empty one.
    hasOtherList && !isModified ? LoadEntry(loadedName) : FollowLoadedEntry();
}

// What the user changes in a game's own entry must not reach another game, nor the entry of that name there.
bool SnippetPage::StaysWithItsGame() const {
    // A new entry belongs to no game yet and moves to the one now listed.
    if (!isModified || loadedName.empty()) return false;
    const SnippetEntry* listed = kind.Find(session->Store(), loadedName);
    return !listed || !listed->common || !IsLoaded(*listed);
}

// A command can have saved another text under the name; editing the old one would bring that back.
void SnippetPage::FollowLoadedEntry() {
    if (isModified) return;
    const SnippetEntry* entry = kind.Find(Store(), loadedName);
    if (!entry) return;
    if (entry->body != loadedBody || entry->common != allGames->GetValue()) LoadEntry(loadedName);
}

void SnippetPage::OnSessionClosing() {
    session = nullptr;
    // The lexer holds a pointer to the session's store, which must not be used once the session
    // has gone.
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
        // The marked form, such as "$norn", is what InsertSubstitution later puts into the
        // snippet.
        const wxString name = (marksNames ? wxString(listKind.marker) : wxString()) + entry.name;
        const long item = entries.InsertItem(entries.GetItemCount(), name);
        entries.SetItem(item, 1, entry.common ? "All games" : GameShortName(session->Game()));
        entries.SetItem(item, 2, entry.body);
        if (&listKind == &snippetKind && IsHiddenByBuiltin(store, entry.name))
            entries.SetItemTextColour(item, hiddenColour);
    }
}

void SnippetPage::SelectInList(const wxString& name) {
    // Setting item states sends selection events, which must not load an entry.
    isSelecting = true;
    constexpr long states = wxLIST_STATE_SELECTED | wxLIST_STATE_FOCUSED;
    for (long item = 0; item < list->GetItemCount(); ++item) {
        // While another game's entry is edited, an entry of the same name in this list is a
        // different one.
        const bool isWanted =
            IsOfListedGame() && !name.empty() && list->GetItemText(item).IsSameAs(name, false);
        list->SetItemState(item, isWanted ? states : 0, states);
        if (isWanted) list->EnsureVisible(item);
    }
    isSelecting = false;
}

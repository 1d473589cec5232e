/*
 * Shows how a patch stands against the game's scripts and opens those scripts in editors.
 * StartCheck sets `check`, whose results fill the list, and the selected row decides the preview,
 * the details and the open buttons. Opening a script of a running game first starts a second
 * check, `nextCheck`, while the requests wait in `waitingScripts`; once it is done it may replace
 * `check`, and then the queue is opened. MergeOperations works the other way and writes changes
 * into `patchText`. Most methods dereference `check`, so a check must have been started before
 * them.
 */
#include <algorithm>
#include <utility>

#include <wx/button.h>
#include <wx/infobar.h>
#include <wx/listctrl.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "app/CreaturesText.h"
#include "compare/DiffView.h"
#include "connection/GameConnection.h"
#include "connection/GameProcess.h"
#include "editor/CaosEditorPanel.h"
#include "patch/PatchCheckTexts.h"
#include "patch/PatchEditorPanel.h"
#include "patch/PatchOperationText.h"
#include "patch/PatchParser.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

void PatchEditorPanel::StartCheck() {
    if (infoBar->IsShown()) infoBar->Dismiss(); // its notes tell of the game as it was
    nextCheck.reset();
    waitingScripts.clear();
    // The callback reads the member, not a captured pointer, so it has to run after this
    // assignment; until then `check` is still the earlier one.
    check = PatchCheck::Start(patch, frame.GetGameVersion(), frame.GetAsyncExecutor(), [this] {
        ShowStatuses();
        if (check->gameState == PatchCheck::GameState::Failed) frame.GetGameConnection().NoticeEnd();
    });
    // Fills the list at once from the unfinished check; the callback fills it again when the
    // answer is there.
    ShowStatuses();
}

// The user may have started the game since.
void PatchEditorPanel::CheckRunningGame() {
    frame.EnsureConnected();
    StartCheck();
}

// Built anew on each call, so the texts follow `check` when OpenWaitingScripts replaces it.
PatchCheckTexts PatchEditorPanel::GetTexts() const {
    return {patch, *check, frame.GetClassifierNames(), frame.GetSyntax()};
}

// Takes the check as a parameter because the summary can tell of `nextCheck` while the rows still
// belong to `check`.
void PatchEditorPanel::ShowSummary(const PatchCheck& summed) {
    const wxString summary =
        PatchCheckTexts(patch, summed, frame.GetClassifierNames(), frame.GetSyntax()).Summarise();
    summaryLabel->SetLabelText(summary);
    summaryLabel->SetToolTip(summary); // the row can be too narrow for it
    checkGameButton->Enable(summed.gameState != PatchCheck::GameState::OtherGame &&
                            summed.gameState != PatchCheck::GameState::Reading);
}

void PatchEditorPanel::ShowStatuses() {
    const PatchCheckTexts texts = GetTexts();
    // Must be read before the rows are deleted. No selection (-1) becomes row 0, and so does a row
    // that the new list no longer has: row 4 of a list that shrinks to 3 rows.
    const int selected = std::max(GetSelectedRow(), 0);
    operationList->Freeze();
    operationList->DeleteAllItems();
    for (const PatchRow& row : texts.ListRows()) {
        const long item = operationList->InsertItem(operationList->GetItemCount(), row.script);
        operationList->SetItem(item, 1, row.object);
        operationList->SetItem(item, 2, row.kind);
        operationList->SetItem(item, 3, row.status);
    }
    operationList->Thaw();
    // An empty list has no row to select and so sends no event; the preview must be cleared
    // directly.
    if (operationList->IsEmpty())
        ShowPreview();
    else
        SelectRow(selected < operationList->GetItemCount() ? selected : 0);
    ShowSummary(*check);
}

// The list's event shows the preview.
void PatchEditorPanel::SelectRow(int row) {
    constexpr long marks = wxLIST_STATE_SELECTED | wxLIST_STATE_FOCUSED;
    operationList->SetItemState(row, marks, marks);
    operationList->EnsureVisible(row);
}

int PatchEditorPanel::GetSelectedRow() const {
    // Gives -1 when no row is selected, which ShowPreview passes on to the texts as it is.
    return static_cast<int>(operationList->GetNextItem(-1, wxLIST_NEXT_ALL, wxLIST_STATE_SELECTED));
}

void PatchEditorPanel::ShowPreview() {
    const PatchCheckTexts texts = GetTexts();
    const int row = GetSelectedRow();
    const PatchPreview preview = texts.PreviewRow(row);
    previewMessage->SetLabelText(preview.message);
    previewMessage->Show(!preview.versions);
    diffView->Show(preview.versions.has_value());
    diffView->GetParent()->Layout();
    if (preview.versions) { // which the view scrolls to their first difference, in the room that it has now
        const auto& [before, after] = *preview.versions;
        diffView->SetTexts(before.text, before.title, after.text, after.title);
    }
    // ChangeValue sends no text event, which SetValue would.
    detailsText->ChangeValue(preview.details);
    openBeforeButton->Enable(texts.HasScript(row, true));
    openResultButton->Enable(texts.HasScript(row, false));
}

// These games can't tell that they have loaded another world, whose scripts may be others.
void PatchEditorPanel::ReadAndOpenScript(bool before) {
    const int row = GetSelectedRow();
    const bool isOfGame = row < std::ssize(patch.operations); // else of a COB file
    if (!isOfGame || !IsGameRunning(check->game)) return OpenScript(row, before, true);
    // What held at the click is kept here, but queued only after EnsureConnected: a StartCheck
    // begun there empties the queue, and an entry made earlier would be lost.
    const WaitingScript script{row, before, check->Matches(row), TypingPlace::Now()};
    frame.EnsureConnected(); // which can begin another check
    waitingScripts.push_back(script);
    // One reading serves all requests that arrive while it runs.
    if (nextCheck) return;
    nextCheck = PatchCheck::Start(patch, frame.GetGameVersion(), frame.GetAsyncExecutor(),
                                  [this] { OpenWaitingScripts(); });
    ShowSummary(*nextCheck); // the rest stays as it is until the game has answered
}

void PatchEditorPanel::OpenWaitingScripts() {
    // Emptied before any script opens, so that a request from then on starts a reading of its own
    // instead of joining this finished one.
    const std::shared_ptr<PatchCheck> done = std::exchange(nextCheck, nullptr);
    const bool hasFailed = done->gameState == PatchCheck::GameState::Failed;
    if (hasFailed) frame.GetGameConnection().NoticeEnd();
    // Of a game that has ended, what was read before is all that is left.
    const bool hasNews = !hasFailed || IsGameRunning(done->game);
    // With equal scripts the rows, the selection and the preview stay untouched; only the summary,
    // which told of the reading, is put back.
    if (hasNews && done->scripts != check->scripts) {
        check = done;
        ShowStatuses();
    } else {
        ShowSummary(*check);
    }
    for (const WaitingScript& script : std::exchange(waitingScripts, {})) {
        const bool isWaitedFor = script.typing.StillHolds();
        // A row that matched at the click must still match, or the editor would show something
        // else than the user chose. A row that didn't match then is opened regardless.
        const bool fits = !script.didMatch || check->Matches(script.row);
        if (fits && GetTexts().HasScript(script.row, script.isBefore))
            OpenScript(script.row, script.isBefore, isWaitedFor);
        else if (isWaitedFor)
            ShowOperations(); // which say why
    }
}

void PatchEditorPanel::ShowOperations() {
    // TogglePage switches either way, so it may be called only while the text page is up.
    if (ShowsTextPage()) TogglePage();
    ScrollToOperations();
}

void PatchEditorPanel::OpenScript(int row, bool before, bool activate) {
    const auto script = GetTexts().FindScript(row, before);
    if (!script) return;
    CaosEditorPanel* editor =
        frame.NewCaosScriptWithText(script->title, script->text, -1, -1, -1, -1, activate);
    if (!editor) return;
    editor->BindToGame(check->game);
    // Whoever undoes a change there does so on purpose.
    if (!before && row < std::ssize(patch.operations))
        editor->versions.Remember({check->game, patch.operations[row].classifier},
                                  script->text.utf8_string());
}

std::vector<WorldPatch::PatchOperation>
PatchEditorPanel::FindOperations(const ScriptTuple& classifier) const {
    // While the text page is up, its text is used, which may hold edits that `patchText` lacks.
    std::string text = patchText;
    if (ShowsTextPage()) EncodeCreaturesText(GetCodeText(*textEditor), text);
    std::vector<WorldPatch::PatchOperation> operations = WorldPatch::Parse(text).operations;
    std::erase_if(operations, [&](const auto& operation) { return operation.classifier != classifier; });
    return operations;
}

// Returns how many changes went in, counted from the front. If the second of three fails, the
// first stays merged, the result is 1 and `error` names changes[1]. `changes` must not be empty,
// since the early failures name its first entry.
std::size_t PatchEditorPanel::MergeOperations(const std::vector<WorldPatch::PatchChange>& changes,
                                              wxString& error) {
    const auto fail = [&](const WorldPatch::PatchChange& change, const wxString& reason) {
        error = "Couldn't add the change to script " + ClassifierText(change.operation.classifier) + ": " +
                reason;
        return 0;
    };
    if (ShowsTextPage()) {
        // Has to come before the merge, which works on `patchText` and would miss what was typed
        // on the text page.
        if (!CommitTextPage())
            return fail(changes.front(), "The patch text contains characters Creatures can't store.");
        ShowPage(false);
    }
    if (!fieldProblems.empty())
        return fail(changes.front(), "One of the patch fields contains characters Creatures can't store.");

    const WorldPatch::MergeResult merged = WorldPatch::MergeOperations(patchText, changes);
    if (merged.count > 0) {
        // Asked before LoadText, which brings the merged operations into the list.
        const bool isNew = operationList->IsEmpty(); // the user still has to see its title
        LoadText(merged.text);
        SetModified(true);
        if (merged.index) SelectRow(static_cast<int>(*merged.index));
        if (merged.index && !isNew) {
            operationList->SetFocus(); // first: a field with the keyboard would scroll back into view
            ScrollToOperations();
        }
    }
    if (!merged.error.empty()) fail(changes[merged.count], merged.error);
    return merged.count;
}

#include <algorithm>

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
#include "window/TypingPlace.h"

void PatchEditorPanel::StartCheck() {
    if (infoBar->IsShown()) infoBar->Dismiss(); // its notes tell of the game as it was
    ReadGame([] {});
    ShowStatuses();
}

void PatchEditorPanel::ReadGame(const std::function<void()>& whenShown) {
    check = PatchCheck::Start(patch, frame.GetGameVersion(), frame.GetAsyncExecutor(), [this, whenShown] {
        ShowStatuses();
        if (check->gameState == PatchCheck::GameState::Failed) frame.GetGameConnection().NoticeEnd();
        whenShown();
    });
}

// The user may have started the game since.
void PatchEditorPanel::CheckRunningGame() {
    frame.EnsureConnected();
    StartCheck();
}

PatchCheckTexts PatchEditorPanel::GetTexts() const {
    return {patch, *check, frame.GetClassifierNames(), frame.GetSyntax()};
}

void PatchEditorPanel::ShowStatuses() {
    const PatchCheckTexts texts = GetTexts();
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
    if (operationList->IsEmpty())
        ShowPreview();
    else
        SelectRow(selected < operationList->GetItemCount() ? selected : 0);
    ShowSummary();
}

void PatchEditorPanel::ShowSummary() {
    const wxString summary = GetTexts().Summarise();
    summaryLabel->SetLabelText(summary);
    summaryLabel->SetToolTip(summary); // the row can be too narrow for it
    const PatchCheck::GameState state = check->gameState;
    checkGameButton->Enable(state != PatchCheck::GameState::OtherGame &&
                            state != PatchCheck::GameState::Reading);
}

// The list's event shows the preview.
void PatchEditorPanel::SelectRow(int row) {
    constexpr long marks = wxLIST_STATE_SELECTED | wxLIST_STATE_FOCUSED;
    operationList->SetItemState(row, marks, marks);
    operationList->EnsureVisible(row);
}

int PatchEditorPanel::GetSelectedRow() const {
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
    if (preview.versions && preview.versions != shownVersions) {
        const auto& [before, after] = *preview.versions;
        // Scrolls to their first difference, in the room that it has now.
        diffView->SetTexts(before.text, before.title, after.text, after.title);
    }
    shownVersions = preview.versions;
    detailsText->ChangeValue(preview.details);
    openBeforeButton->Enable(texts.HasScript(row, true));
    openResultButton->Enable(texts.HasScript(row, false));
}

// These games can't tell that they have loaded another world, whose scripts may be others.
void PatchEditorPanel::ReadAndOpenScript(bool before) {
    const int row = GetSelectedRow();
    const bool isOfGame = row < std::ssize(patch.operations); // else of a COB file
    if (!isOfGame || !IsGameRunning(check->game)) return OpenScript(row, before, true);
    const bool didMatch = check->Matches(row);
    const TypingPlace typing = TypingPlace::Now();
    frame.EnsureConnected();
    ReadGame([=, this] {
        const bool isWaiting = typing.StillHolds();
        const bool fits = !didMatch || check->Matches(row);
        if (fits && GetTexts().HasScript(row, before))
            OpenScript(row, before, isWaiting);
        else if (isWaiting)
            ScrollToOperations(); // which say why
    });
    ShowSummary(); // the rest stays as it is until the game has answered
}

void PatchEditorPanel::OpenScript(int row, bool before, bool activate) {
    const auto script = GetTexts().FindScript(row, before);
    if (!script) return;
    CaosEditorPanel* editor =
        frame.NewCaosScriptWithText(script->title, script->text, -1, -1, -1, -1, activate);
    if (!editor) return;
    editor->SetOwnGame(check->game); // which has given it
    // Whoever undoes a change there does so on purpose.
    if (!before && row < std::ssize(patch.operations))
        editor->versions.Remember({check->game, patch.operations[row].classifier},
                                  script->text.utf8_string());
}

std::vector<WorldPatch::PatchOperation>
PatchEditorPanel::FindOperations(const ScriptTuple& classifier) const {
    std::string text = patchText;
    if (ShowsTextPage()) EncodeCreaturesText(GetCodeText(*textEditor), text);
    std::vector<WorldPatch::PatchOperation> operations = WorldPatch::Parse(text).operations;
    std::erase_if(operations, [&](const auto& operation) { return operation.classifier != classifier; });
    return operations;
}

std::size_t PatchEditorPanel::MergeOperations(const std::vector<WorldPatch::PatchChange>& changes,
                                              wxString& error) {
    const auto fail = [&](const WorldPatch::PatchChange& change, const wxString& reason) {
        error = "Couldn't add the change to script " + ClassifierText(change.operation.classifier) + ": " +
                reason;
        return 0;
    };
    if (ShowsTextPage()) {
        if (!CommitTextPage())
            return fail(changes.front(), "The patch text contains characters Creatures can't store.");
        ShowPage(false);
    }
    if (!fieldProblems.empty())
        return fail(changes.front(), "One of the patch fields contains characters Creatures can't store.");

    const WorldPatch::MergeResult merged = WorldPatch::MergeOperations(patchText, changes);
    if (merged.count > 0) {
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

/*
 * Runs a check in two parts: the COB files are read at once in Start, while the game's scripts are
 * asked for one after the other, each answer starting the next request. Finish ends the second
 * part, works out the statuses and calls back. Pending calls hold only weak pointers, so letting
 * go of the check ends the chain; the executor is held by reference and must outlive those calls.
 */
#include "patch/PatchCheck.h"

#include <algorithm>

#include <wx/app.h>

#include "caos/ScriptLayout.h"
#include "connection/AsyncGameExecutor.h"

std::shared_ptr<PatchCheck> PatchCheck::Start(const WorldPatch::PatchFile& patch, GameVersion game,
                                              AsyncGameExecutor& executor, std::function<void()> whenDone) {
    const auto check = std::make_shared<PatchCheck>();
    check->game = game;
    check->patch = patch;
    check->CheckCobFiles();
    if (game != GameVersion::C1 && game != GameVersion::C2) return check;

    check->unread = PatchStatus::ListTouchedScripts(patch);
    if (check->unread.empty()) {
        // `whenDone` isn't stored yet, so a check without scripts to read finishes without calling
        // back.
        check->Finish(GameState::Checked);
        return check;
    }
    std::ranges::reverse(check->unread); // they are taken from the end
    check->gameState = GameState::Reading;
    check->whenDone = std::move(whenDone);
    // Of several checks that start at once, only the last one asks the game.
    wxTheApp->CallAfter([weak = std::weak_ptr(check), &executor] {
        if (const auto current = weak.lock()) ReadNext(current, executor);
    });
    return check;
}

bool PatchCheck::Matches(std::size_t operation) const {
    // The statuses are filled only by a finished check, so the range test also gives false before
    // that and after a failure.
    return operation < statuses.size() && PatchStatus::Matches(statuses[operation]);
}

void PatchCheck::CheckCobFiles() {
    if (patch.cobEdits.empty()) return;
    // Each state is set ahead of the step that may fail, so an early return leaves the right one
    // behind.
    cobState = CobState::OtherGame;
    if (game != GameVersion::C2) return;
    cobState = CobState::NoFolder;
    objectsFolder = FindCreatures2Objects(objectsFolderError);
    if (objectsFolder.empty() ||
        !ReadCobRemoveScripts(objectsFolder, cobRemoveScripts, unreadableCobFiles, objectsFolderError))
        return;
    cobState = CobState::Checked;
    cobMatches = PatchStatus::CheckAgentRemoval(patch, cobRemoveScripts);
}

// One script at a time: nothing is left in the queue of a check that nobody needs any more.
void PatchCheck::ReadNext(const std::shared_ptr<PatchCheck>& check, AsyncGameExecutor& executor) {
    if (check->unread.empty()) return check->Finish(GameState::Checked);
    const ScriptTuple script = check->unread.back();
    check->unread.pop_back();
    const auto take = [script, weak = std::weak_ptr(check), &executor](bool answered,
                                                                       const std::string& reply) {
        // Holds the check until the answer is dealt with, even if the callback lets go of it.
        const auto current = weak.lock();
        if (!current) return;
        if (!answered) return current->Finish(GameState::Failed);
        current->scripts[script] = StoredScript(reply);
        ReadNext(current, executor);
    };
    executor.GetScriptAsync(script.family, script.genus, script.species, script.event, take);
}

void PatchCheck::Finish(GameState state) {
    gameState = state;
    if (state == GameState::Checked)
        statuses = PatchStatus::Check(patch, scripts);
    else
        scripts.clear();
    // Comes last, so that the callback finds the final state and the statuses.
    if (whenDone) whenDone();
}

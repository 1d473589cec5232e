#include "patch/PatchCheck.h"

#include "caos/ScriptLayout.h"
#include "connection/AsyncGameExecutor.h"

std::shared_ptr<PatchCheck> PatchCheck::Start(const WorldPatch::PatchFile& patch, GameVersion game,
                                              AsyncGameExecutor& executor, std::function<void()> whenDone) {
    const auto check = std::make_shared<PatchCheck>();
    check->game = game;
    check->patch = patch;
    check->CheckCobFiles();
    if (game != GameVersion::C1 && game != GameVersion::C2) return check;

    const std::vector<ScriptTuple> touched = PatchStatus::ListTouchedScripts(patch);
    check->gameState = GameState::Reading;
    check->pendingScripts = touched.size();
    if (touched.empty()) check->Finish();
    check->whenDone = std::move(whenDone);
    for (const ScriptTuple& script : touched)
        executor.GetScriptAsync(
            script.family, script.genus, script.species, script.event,
            [script, weak = std::weak_ptr(check)](bool answered, const std::string& reply) {
                if (const auto alive = weak.lock()) alive->TakeScript(script, answered, reply);
            });
    return check;
}

void PatchCheck::CheckCobFiles() {
    if (patch.cobEdits.empty()) return;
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

void PatchCheck::TakeScript(const ScriptTuple& script, bool answered, const std::string& reply) {
    if (answered) scripts[script] = StoredScript(reply);
    hasFailed = hasFailed || !answered;
    if (--pendingScripts == 0) Finish();
}

void PatchCheck::Finish() {
    if (hasFailed) {
        gameState = GameState::Failed;
        scripts.clear();
    } else {
        gameState = GameState::Checked;
        statuses = PatchStatus::Check(patch, scripts);
    }
    if (whenDone) whenDone();
}

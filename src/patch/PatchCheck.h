#pragma once

#include <functional>
#include <memory>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "patch/PatchStatus.h"

class AsyncGameExecutor;

// One check of a patch against the running game and, for its changes to remove scripts, against the COB files
// of Creatures 2. Whoever lets go of it hears no more of it.
class PatchCheck {
public:
    enum class GameState {
        OtherGame, // patches are for Creatures 1 and 2
        Reading,
        Failed,
        Checked,
    };
    enum class CobState {
        NoCobLines,
        OtherGame, // only Creatures 2 applies them
        NoFolder,
        Checked,
    };

    // `whenDone` comes once, unless the check is done on return.
    static std::shared_ptr<PatchCheck> Start(const WorldPatch::PatchFile& patch, GameVersion game,
                                             AsyncGameExecutor& executor, std::function<void()> whenDone);

    // Whether the operation would apply or has done so. False unless Checked.
    bool Matches(std::size_t operation) const;

    GameVersion game = GameVersion::None;
    GameState gameState = GameState::OtherGame;
    PatchStatus::GameScripts scripts;                   // Checked
    std::vector<PatchStatus::OperationStatus> statuses; // Checked: of each operation

    CobState cobState = CobState::NoCobLines;
    wxString objectsFolder;
    wxString objectsFolderError; // NoFolder
    std::vector<CobRemoveScript> cobRemoveScripts;
    std::vector<wxString> unreadableCobFiles;
    std::vector<std::vector<PatchStatus::CobMatch>> cobMatches; // Checked: of each change

private:
    void CheckCobFiles();
    static void ReadNext(const std::shared_ptr<PatchCheck>& check, AsyncGameExecutor& executor);
    void Finish(GameState state);

    WorldPatch::PatchFile patch;
    std::function<void()> whenDone;
    std::vector<ScriptTuple> unread;
};

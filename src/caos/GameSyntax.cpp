/*
 * Fills a game's dictionary from one file, then adds the tick data where the game is of the C3
 * era.
 */
#include "caos/GameSyntax.h"

#include "DataDirectoryManager.h"
#include "caos/CAOSSyntax.h"
#include "caos/TickBehavior.h"

bool LoadGameSyntax(CAOSSyntax& syntax, GameVersion version, const wxString& path) {
    if (!syntax.Load(path) || !syntax.HasWords()) return false;
    // Whether the tick data could be read does not change the result.
    if (IsC3Era(version))
        TickBehavior::Load(syntax, DataDirectoryManager::ResolveDataFile(version, "tick_behavior.txt"));
    return true;
}

std::vector<wxString> OwnDictionaries(GameVersion version) {
    return {DataDirectoryManager::ResolveDataFile(version, "caos.syntax"),
            DataDirectoryManager::ShippedDataPath(GameFolderName(version)) + "/caos.syntax"};
}

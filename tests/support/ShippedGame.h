/*
 * Loads syntax, reference and decoding data of a game from the files that DataDirectoryManager
 * finds. Of keeps one object for each game, made on first use; callers share it, so a change made
 * by one test is seen by later ones.
 */
#pragma once

#include <map>
#include <memory>

#include "DataDirectoryManager.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSSyntax.h"
#include "reference/ValueDecodeInfo.h"

// What the program's data files say of one game's language.
struct ShippedGame {
    explicit ShippedGame(GameVersion game) {
        // Must come first, since both ways of filling the reference need the syntax.
        syntax.Load(DataDirectoryManager::ResolveDataFile(game, "caos.syntax"));
        reference.Load(DataDirectoryManager::ResolveDataFile(game, "caos.reference"), syntax);
        if (!reference.loaded) reference.MergeSyntax(syntax);
        decodeInfo.Load(game, [game](const std::string& name) {
            return DataDirectoryManager::ResolveDataFile(game, name).utf8_string();
        });
    }

    // Loaded once per program.
    static ShippedGame& Of(GameVersion game) {
        static std::map<GameVersion, std::unique_ptr<ShippedGame>> games;
        std::unique_ptr<ShippedGame>& shipped = games[game];
        // The lookup above adds a null pointer for a new game, which is filled here.
        if (!shipped) shipped = std::make_unique<ShippedGame>(game);
        return *shipped;
    }

    CAOSSyntax syntax;
    CAOSReference reference;
    ValueDecodeInfo decodeInfo;
};

#pragma once

#include "GameVersion.h"
#include "caos/DirectiveReader.h"

// Checks the lines at the head of a Creatures 1 or 2 script that describe the COB file to build from it.
class CAOS2COBDirectives : private DirectiveReader {
public:
    CAOS2COBDirectives();

    std::vector<CAOSDiagnostic> Check(const std::string& text, GameVersion game);

private:
    void CheckTagName(const Piece& name) override;
    void CheckTagValue(const Piece& name, const Piece& value) override;
    void CheckCommand(const Piece& key, bool hasArguments) override;
    void CheckDateValue(const Piece& value);
    void CheckNamedGame(GameVersion game);
    // The finding for a directive that the other game knows.
    void CheckGame(const Piece& name, GameVersion onlyGame);

    GameVersion namedGame = GameVersion::None; // what the last name command says
    int cobFileLine = 0;                       // of the first one, 0 without
};

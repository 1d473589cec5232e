#pragma once

#include "GameVersion.h"
#include "caos/DirectiveReader.h"

// Checks the lines at the head of a Creatures 1 or 2 script that describe the COB file to build from it.
class CAOS2COBDirectives : private DirectiveReader {
public:
    CAOS2COBDirectives();

    std::vector<CAOSDiagnostic> Check(const std::string& text, GameVersion game);

private:
    void CheckTagName(const Tag& tag) override;
    void CheckTag(const Tag& tag) override;
    void CheckCommand(const Command& command) override;
    void CheckDateValue(const std::string& value, int line, int column);
    void CheckTagValue(const std::string& name, const std::string& value, int line, int column);

    GameVersion namedGame = GameVersion::None; // what the last name command says
    int nameLine = 0;                          // of the last name command
    int cobFileLine = 0;                       // of the first one, 0 without
};

#pragma once

#include <string>
#include <vector>

#include "GameVersion.h"

class CAOSSyntax;

// The language of the engine that gets the commands. Code is UTF-8.
struct GameLanguage {
    const CAOSSyntax& syntax;
    GameVersion game;
    bool isOrvaneEdition = false;

    bool Accepts(const std::string& code) const; // without a dictionary nothing
    std::string HotspotWord() const;             // names the agent under the pointer
};

// The texts that run a line of CAOS, or print the value of an expression, in the order in which to try them.
// What is no valid CAOS by itself counts as an expression.
std::vector<std::string> TextsToTry(const GameLanguage& language, const std::string& code, bool isExpression);

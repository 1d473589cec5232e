#pragma once

#include <string>

#include "GameVersion.h"

// The words of a game's CAOS that make it answer, each wanting a value behind it.
constexpr const char* NumberOutputWord(GameVersion game) {
    return IsC3Era(game) ? "outv" : "dde: putv";
}
constexpr const char* TextOutputWord(GameVersion game) {
    return IsC3Era(game) ? "outs" : "dde: puts";
}

// A text as the game's CAOS writes it. Nothing within it is escaped.
inline std::string QuoteCaosString(GameVersion game, const std::string& text) {
    return IsC3Era(game) ? '"' + text + '"' : '[' + text + ']';
}

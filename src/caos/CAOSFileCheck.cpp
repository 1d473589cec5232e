/*
 * Runs the code check and the directive check that suits the game over the same text, and merges
 * their findings into one sorted list.
 */
#include "caos/CAOSFileCheck.h"

#include <algorithm>

#include "caos/CAOS2COBDirectives.h"
#include "caos/CAOS2PRAYDirectives.h"
#include "caos/CAOSChecker.h"

namespace {

std::vector<CAOSDiagnostic> CheckDirectives(const std::string& text, GameVersion game) {
    if (IsC3Era(game)) return CAOS2PRAYDirectives().Check(text);
    if (game == GameVersion::C1 || game == GameVersion::C2) return CAOS2COBDirectives().Check(text, game);
    return {};
}

} // namespace

std::vector<CAOSDiagnostic> CheckCaosFile(const std::string& text, const CAOSSyntax& syntax,
                                          GameVersion game) {
    std::vector<CAOSDiagnostic> mistakes = CAOSChecker(syntax, game).Check(text);
    const std::vector<CAOSDiagnostic> directives = CheckDirectives(text, game);
    mistakes.insert(mistakes.end(), directives.begin(), directives.end());
    // Stable, so within a line the code's mistakes stay ahead of the directives'. Findings without
    // a line have 0 and come first.
    std::ranges::stable_sort(mistakes, {}, &CAOSDiagnostic::line);
    return mistakes;
}

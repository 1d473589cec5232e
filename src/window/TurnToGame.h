#pragma once

#include "window/IAppFrame.h"
#include "window/IDocument.h"

// Turns the main window to the game that the document is for.
inline void TurnToGameOf(IAppFrame& frame, const IDocument& document) {
    const NamedGame game = document.GetIntendedGame();
    const NamedGame shown = frame.GetGame();
    if (game.version == GameVersion::None) return;
    // A window without a name for its game would connect to any one of that version.
    if (!game.IsSameAs(shown) || (shown.name.empty() && !game.name.empty())) frame.SetGame(game);
}

// A script does that only when it goes to its game. One that is recovered at the start must not end the
// search for games. An agent that is opened ends no connection to Creatures 3 or a later game, unless it is
// for Sea-Monkeys.
inline void TurnToGameOfOpened(IAppFrame& frame, const IDocument& document) {
    if (document.GetKind() == DocumentKind::Caos) return;
    const GameVersion current = frame.GetGameVersion();
    const bool mayStay = document.GetKind() == DocumentKind::Agent && IsC3Era(current);
    if (!mayStay || document.GetVersionOr(current) == GameVersion::SM) TurnToGameOf(frame, document);
}

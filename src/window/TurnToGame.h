#pragma once

#include "window/IAppFrame.h"
#include "window/IDocument.h"

inline GameVersion GameOf(IAppFrame& frame, const IDocument& document) {
    return document.GetGameFor(frame.GetGameVersion());
}

// Turns the main window to the game that the document is for.
inline void TurnToGameOf(IAppFrame& frame, const IDocument& document) {
    const GameVersion game = GameOf(frame, document);
    if (game != frame.GetGameVersion()) frame.SetGameVersion(game);
}

// A script does that only when it goes to its game. One that is recovered at the start must not end the
// search for games.
inline void TurnToGameOfOpened(IAppFrame& frame, const IDocument& document) {
    if (document.GetKind() != DocumentKind::Caos) TurnToGameOf(frame, document);
}

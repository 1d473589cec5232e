#pragma once

#include "window/IAppFrame.h"
#include "window/IDocument.h"

// Turns the main window to the game that the document is for.
inline void TurnToGameOf(IAppFrame& frame, const IDocument& document) {
    const GameVersion game = document.GetGameFor(frame.GetGameVersion());
    if (game != frame.GetGameVersion()) frame.SetGameVersion(game);
}

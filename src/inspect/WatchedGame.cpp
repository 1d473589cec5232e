/*
 * Runs texts on the game over the window's connection and gives a reply only if it is open, the
 * call succeeds and the result code is 0.
 */
#include "inspect/WatchedGame.h"

#include "connection/GameConnection.h"
#include "window/IAppFrame.h"

bool CanInspectGame(IAppFrame& frame) {
    return frame.GetGameConnection().IsOpen() && HasScriptKinds(frame.GetGameVersion());
}

std::optional<std::string> AskGame(IAppFrame& frame, const std::string& text) {
    GameConnection& connection = frame.GetGameConnection();
    std::string reply;
    int resultCode = 0;
    if (!connection.IsOpen() || !connection.Execute(text, reply, resultCode) || resultCode != 0) return {};
    return reply;
}

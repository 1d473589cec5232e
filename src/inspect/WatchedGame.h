#pragma once

#include <optional>
#include <string>

class IAppFrame;

// What live inspection and the Debug menu ask the running game.

// Whether there is an engine that can tell of its agents.
bool CanInspectGame(IAppFrame& frame);

// Runs a short text over the window's own connection and waits for the reply. Nothing when there is no answer
// or an error.
std::optional<std::string> AskGame(IAppFrame& frame, const std::string& text);

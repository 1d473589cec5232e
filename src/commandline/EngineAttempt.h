#pragma once

#include <optional>
#include <string>
#include <vector>

#include "commandline/OutputForms.h"

// A command that had no target to work on.
bool IsInvalidTargReply(const std::string& reply);

// One text on its way to the engine, and what to send when its reply asks for something else. All is UTF-8.
struct EngineAttempt {
    std::string text;
    std::vector<std::string> fallbacks; // for a value of another type, in order
    bool mayTargetHotspot = true;       // when it has no target
    bool isEchoed = true;               // the user typed something else

    // None when the reply is for the user.
    std::optional<EngineAttempt> Next(const std::string& reply, const GameLanguage& language) const;

private:
    std::optional<EngineAttempt> OnHotspot(const GameLanguage& language) const;
};

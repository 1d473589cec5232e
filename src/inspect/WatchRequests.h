#pragma once

#include <optional>
#include <string>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "ScriptTuple.h"
#include "app/WatchSet.h"
#include "inspect/AgentList.h"

// What a watch window follows when its number is no agent's.
inline constexpr int globalWatch = -1;  // the world
inline constexpr int hotspotWatch = -2; // the agent under the pointer

// The texts that ask an engine for the values of a watch window.
struct WatchRequests {
    GameVersion game;
    AgentKey target;
    std::string hotspotWord; // names the agent under the pointer

    // Turns the engine to the target; empty when there is none.
    std::string TargetPrefix() const;
    // One expression alone.
    std::string Single(const WatchExpression& expression) const;
    // All at once; CutValues reads the reply.
    std::string Combined(const std::vector<WatchExpression>& expressions) const;
    // Which script the target runs, and where; ReadRunningScript reads the reply.
    std::string ScriptPosition() const;
    bool CanAskForScript() const { return HasScriptKinds(game) && !TargetPrefix().empty(); }

    // What a new window watches.
    std::vector<WatchExpression> DefaultExpressions() const;
};

// Of one game or of two later ones.
bool HaveSameLanguage(GameVersion one, GameVersion other);

std::vector<std::string> CutValues(const std::string& reply);
// Also what the engine says in place of a value; the result code only when it says nothing.
wxString ShownValue(GameVersion game, const AgentKey& target, const std::string& reply, int resultCode = 0);
// Why the expression cannot be sent; empty when it can.
wxString UnsupportedCharacters(const WatchExpression& expression);

struct RunningScript {
    bool hasTarget = false;
    ScriptTuple script{-1, -1, -1, -1};
    int position = -1;

    bool IsRunning() const; // else the target waits for its next event
};
// Nothing when the engine reports an error instead.
std::optional<RunningScript> ReadRunningScript(GameVersion game, const std::string& reply);

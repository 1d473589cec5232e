#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "caos/CosScripts.h"
#include "connection/EngineRecord.h"

class GameConnection;

// What became of a script in the game.
struct ScriptInjection {
    std::optional<std::string> before{}; // what the game had until then; empty: nothing. None: not asked for
    bool mayBeThere = false;             // the game has taken the script, or may still do so
};

// Sends the scripts of one document to the running game, one after the other, and keeps what came of it.
class ScriptInjector {
public:
    // Asked before a script of the game is replaced. Without it scripts are replaced unasked.
    using MayReplace = std::function<bool(const std::string& classifier)>;

    ScriptInjector(GameConnection& connection, const wxString& documentTitle, MayReplace mayReplace);

    // The older games give an event script before it is replaced, if that is wanted.
    ScriptInjection Inject(const CosScriptBlock& script, bool wantsOld = false);

    // Why the game gave no answer to a script; empty when it always did.
    const std::string& FailureReason() const { return failureReason; }
    // It ran, but no longer answers at all, or the program has turned to another one. Then it gets no more
    // scripts.
    bool GameIsLost() const { return gameIsLost && wasRunning; }
    // Whether the game may have other event scripts than before, also by what the others ran.
    bool HasChangedScripts() const { return hasChangedScripts; }
    wxString Summary() const;

    std::vector<wxString> errors;
    std::vector<wxString> replies; // what installation and removal scripts wrote

private:
    void Send(const CosScriptBlock& script, bool wantsOld, ScriptInjection& injection);
    int CountOf(CosScriptKind kind) const { return counts[static_cast<std::size_t>(kind)]; }
    bool ReportsError(const CosScriptBlock& script, int resultCode, const std::string& reply) const;
    // None when the game does not answer.
    std::optional<bool> HasScript(const CosScriptBlock& script);
    // False when the script must not be sent.
    bool RemoveOld(const CosScriptBlock& script);
    void TakeSilence(const CosScriptBlock& script, const std::string& lateEffect);
    void TakeFailure(const CosScriptBlock& script);
    wxString Message(const CosScriptBlock& script, const wxString& text) const;

    GameConnection& connection;
    const EngineRecord engine; // gets all scripts or none
    const GameVersion game;
    const bool wasRunning;
    const wxString documentTitle;
    const MayReplace mayReplace;
    std::array<int, 3> counts{}; // of the scripts that the game took, by kind
    std::string failureReason;
    bool gameIsLost = false;
    bool hasChangedScripts = false;
};

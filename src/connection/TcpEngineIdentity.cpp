/*
 * Ties a game's name to the listening socket on which an engine gave it, so that a change of
 * engine behind a port is noticed. GameName asks once and keeps the answer. Refusal, called before
 * a script is sent, compares sockets, follows the game to another port if needed and asks a new
 * listener for its name. HasDied makes the same comparison after a request.
 */
#include "connection/TcpEngineIdentity.h"

#include <chrono>
#include <thread>

#include "connection/ConnectionBase.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameInstallation.h"
#include "connection/MachineConfig.h"
#include "connection/ScriptQueries.h"
#include "platform/ListeningSocket.h"

using namespace CreatureConnection;

namespace {

std::uint64_t ListenerOf(const IConnection& connection) {
    return platform::ListeningSocket(connection.GetSettings().port);
}

void FollowEngine(IConnection& connection, const std::string& gameName) {
    auto settings = connection.GetSettings();
    settings.port = FindEnginePort(gameName.empty() ? settings.serverName : gameName);
    connection.SetSettings(settings);
}

// A failed request and an empty reply look the same to the caller.
std::string Ask(IConnection& connection, const std::string& question) {
    std::string reply;
    int resultCode = 0;
    return connection.Execute(question, reply, resultCode) ? reply : "";
}

// An engine that lacks the command answers an error text, without the last word. Then its machine.cfg tells
// the game.
std::string AskForGameName(IConnection& connection) {
    const ShortTimeout patience(connection);
    const std::string lastWord = "c3ds";
    // A reply of "Docking Stationc3ds" gives the name "Docking Station". Without the last word at
    // the end, a second question that sends only this word tells an engine lacking the command
    // from one that does not answer properly.
    const std::string reply = Ask(connection, "outs gnam\nouts \"" + lastWord + "\"");
    if (reply.ends_with(lastWord)) {
        const auto name = TrimReply(reply.substr(0, reply.size() - lastWord.size()));
        if (!name.empty()) return name;
    } else if (Ask(connection, "outs \"" + lastWord + "\"") != lastWord) {
        return {};
    }
    return IdentifyGameFromMachineConfig(FindEngineOnPort(connection.GetSettings().port).machineConfigPath);
}

} // namespace

const std::string& TcpEngineIdentity::GameName(IConnection& connection) {
    if (gameName.empty()) {
        // Read before asking: if the engine is replaced meanwhile, the name stays tied to the old
        // socket and Refusal sees the difference.
        const auto current = ListenerOf(connection);
        gameName = AskForGameName(connection);
        if (!gameName.empty()) listener = current;
    }
    return gameName;
}

std::string TcpEngineIdentity::Refusal(IConnection& connection, GameVersion version) {
    if (listener == 0 || ListenerOf(connection) != listener) FollowEngine(connection, gameName);
    // Read again, because FollowEngine may have changed the port.
    const auto current = ListenerOf(connection);
    if (current == 0) return {}; // nobody there, as the request will show
    const auto otherGame = [&connection](const std::string& name) {
        return "Port " + std::to_string(connection.GetSettings().port) + " now serves " + name;
    };
    if (current != listener) {
        if (SelectedGameInstallation() && !SelectedCopyIsRunning()) return "The selected game is not running";
        const auto found = AskForGameName(connection);
        if (found.empty()) return FailureOf(connection);
        // Returns without storing the new listener, so the next call checks it again.
        if (!gameName.empty() && found != gameName) return otherGame(found);
        gameName = found;
        listener = current;
    }
    return GameVersionFromGameName(gameName) == version ? "" : otherGame(gameName);
}

bool TcpEngineIdentity::HasDied(const IConnection& connection) const {
    // The sockets of a dying program are closed one after the other.
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    // Without a known listener no engine has given its name, and so none can have gone.
    return listener != 0 && ListenerOf(connection) != listener;
}

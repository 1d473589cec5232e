#include "connection/TcpEngineIdentity.h"

#include <utility>

#include "connection/ConnectionBase.h"
#include "connection/GameInstallation.h"
#include "connection/MachineConfig.h"
#include "connection/ScriptQueries.h"
#include "connection/SocketConnection.h"
#include "platform/ListeningSocket.h"

using namespace CreatureConnection;

namespace {

std::uint64_t ListenerOf(const IConnection& connection) {
    return platform::ListeningSocket(connection.GetSettings().port);
}

// An engine that was started again may listen on another port.
void FollowEngine(IConnection& connection) {
    auto settings = connection.GetSettings();
    settings.port = DefaultSocketPort();
    ApplySelectedInstallation(settings);
    connection.SetSettings(settings);
}

} // namespace

const std::string& TcpEngineIdentity::GameName(IConnection& connection) {
    if (!gameName.empty()) return gameName;
    const ShortTimeout patience(connection);
    listener = ListenerOf(connection);
    std::string reply;
    int resultCode = 0;
    if (!connection.Execute("outs gnam", reply, resultCode)) return gameName;
    gameName = TrimReply(reply);
    if (gameName.empty()) gameName = IdentifyGameFromMachineConfig(SelectedMachineConfigPath());
    return gameName;
}

bool TcpEngineIdentity::IsGame(IConnection& connection, GameVersion version) {
    if (ListenerOf(connection) == 0) FollowEngine(connection);
    const auto current = ListenerOf(connection);
    if (current == 0) return true; // nobody there, as the request will show
    if (current != listener && !MeetNewListener(connection)) return false;
    return GameVersionFromGameName(gameName) == version;
}

bool TcpEngineIdentity::MeetNewListener(IConnection& connection) {
    if (SelectedGameInstallation() && !SelectedCopyIsRunning()) return false;
    const auto known = std::exchange(gameName, {});
    if (!GameName(connection).empty() && (known.empty() || gameName == known)) return true;
    gameName = known;
    listener = 0;
    return false;
}

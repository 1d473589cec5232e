/*
 * Runs scripts in an engine that is found by its port; being connected means only that this port
 * is known, as no socket stays open between requests. Execute goes through FindEngine, which tries
 * the remembered port, then the one in the settings, then the whole range, and ends in UseEngine.
 * Send then makes one exchange with that port, and TakeAnswer turns the engine's status into a
 * result. The remembered port and game outlive Disconnect, so the next request can skip the
 * search. The mutex is recursive because Ping and Execute hold it while they reach other methods
 * that lock it again.
 */
#include "connection/C1C2SocketConnection.h"

#include <algorithm>
#include <cstdlib>

#include "connection/LocalSocket.h"

namespace CreatureConnection {

namespace {

constexpr char wrongGame[] = "WRONGGAME";

// Any program may listen on the ports and stay silent; an engine tells at once what it is.
constexpr int longestInfoTimeMs = 1000;

} // namespace

C1C2SocketConnection::C1C2SocketConnection(int firstPort, int lastPort)
    : ConnectionBase(SfcSocket, "dde: putv 1", Pauses::Exact), firstPort(firstPort), lastPort(lastPort) {}

bool C1C2SocketConnection::Connect() {
    const std::lock_guard lock(requestMutex);
    return FindEngine();
}

void C1C2SocketConnection::Disconnect() {
    const std::lock_guard lock(requestMutex);
    // enginePort and engineGame stay as they are, so that FindEngine can try the same port first.
    connected = false;
    status.state = Idle;
}

bool C1C2SocketConnection::Ping() {
    const std::lock_guard lock(requestMutex);
    // The lock spans the whole ping, so that no Execute of another thread runs under the shortened
    // time-outs.
    return ConnectionBase::Ping();
}

void C1C2SocketConnection::SetSettings(const ConnectionSettings& newSettings) {
    const std::lock_guard lock(requestMutex);
    if (connected) return;
    // Only a new port, fixed-port choice or game makes the remembered engine doubtful. New
    // time-outs alone keep it.
    if (newSettings.port != settings.port || newSettings.fixedPort != settings.fixedPort ||
        newSettings.gameVersion != settings.gameVersion)
        enginePort = 0;
    settings = newSettings;
}

bool C1C2SocketConnection::FindEngine() {
    if (connected) return true;
    status.state = Connecting;
    status.message.clear();
    if (enginePort != 0) {
        // An engine that serves the other game now says so when it gets a script.
        LocalSocket probe;
        if (probe.ConnectWithTimeout(enginePort, ConnectTimeout()) == LocalSocket::ConnectResult::Connected)
            return UseEngine(enginePort, engineGame);
        enginePort = 0;
    }
    // Any version but 1 and 2 becomes 0, which accepts either game.
    const int wanted = settings.gameVersion == 1 || settings.gameVersion == 2 ? settings.gameVersion : 0;
    if (settings.fixedPort) return AskPort(settings.port, wanted);
    // Where another connection has met the engine, there is no need to search.
    const bool isKnown = settings.port >= firstPort && settings.port <= lastPort;
    return (isKnown && AskPort(settings.port, wanted)) || SearchPorts(wanted);
}

bool C1C2SocketConnection::AskPort(int port, int wantedGame) {
    EngineInfo info;
    std::string error;
    // An engine gets the request time-out but at most a second: 5000 ms becomes 1000, while 300
    // stays 300.
    if (!QueryEngineInfo(port, std::min(RequestTimeout(), longestInfoTimeMs), info, error))
        return FailToConnect(error);
    if (wantedGame != 0 && info.game != wantedGame)
        return FailToConnect("Port " + std::to_string(port) + " serves " + LegacyGameName(info.game) +
                             ", not " + LegacyGameName(wantedGame));
    return UseEngine(info.port, info.game);
}

bool C1C2SocketConnection::SearchPorts(int wantedGame) {
    const auto engines = ScanEnginePorts(std::min(RequestTimeout(), longestInfoTimeMs), firstPort, lastPort);
    // When either game will do, Creatures 2 wins, even if a Creatures 1 engine was listed before
    // it.
    for (const int game : {2, 1}) {
        if (wantedGame != 0 && game != wantedGame) continue;
        const auto found = std::ranges::find(engines, game, &EngineInfo::game);
        if (found != engines.end()) return UseEngine(found->port, found->game);
    }
    return FailToConnect(std::string(LegacyGameName(wantedGame)) +
                         " is not serving its CAOS socket on ports " + std::to_string(firstPort) + " to " +
                         std::to_string(lastPort));
}

bool C1C2SocketConnection::UseEngine(int port, int game) {
    // The settings take the port too, so a later search asks there first. Their game version stays
    // as the caller set it.
    enginePort = settings.port = port;
    engineGame = game;
    connected = true;
    status.state = Connected;
    return true;
}

C1C2SocketConnection::Answer C1C2SocketConnection::Send(const std::string& script) const {
    Answer answer;
    answer.exchange = SendSfcRequest(enginePort, BuildSfcRequest("EXEC", script, engineGame),
                                     ConnectTimeout(), RequestTimeout());
    // A malformed reply puts its reason into exchange.error, where Execute looks for every kind of
    // failure.
    answer.good = answer.exchange.succeeded &&
                  ParseSfcReply(answer.exchange.reply, answer.reply, answer.exchange.error);
    return answer;
}

bool C1C2SocketConnection::Execute(const std::string& script, std::string& reply, int& resultCode) {
    const std::lock_guard lock(requestMutex);
    // Must be read before FindEngine, which sets `connected`; CloseUnlessKept needs the state from
    // before the request.
    const bool wasConnected = connected;
    if (!FindEngine()) return false;

    resultCode = -1;
    Answer answer = Send(script);
    const bool engineLeft = !answer.exchange.answered || (answer.good && answer.reply.status == wrongGame);
    // A fixed port is never left for another. Otherwise clearing enginePort makes FindEngine ask
    // for the game anew instead of merely probing the port, and the script is sent once more.
    // There is no third try.
    if (engineLeft && !settings.fixedPort) {
        connected = false;
        enginePort = 0;
        if (!FindEngine()) return false;
        answer = Send(script);
    }
    if (!answer.good) {
        // Whatever answers there without speaking the protocol is no engine: search again next time.
        if (!answer.exchange.answered || answer.exchange.succeeded) enginePort = 0;
        connected = false;
        FailToConnect(answer.exchange.error);
        // Has to follow FailToConnect, which resets this flag to false.
        status.mayStillRun = answer.exchange.timedOut;
        return false;
    }
    const bool ran = TakeAnswer(answer.reply, reply, resultCode);
    // Disconnect leaves status.message alone, so a reason that TakeAnswer stored can still be read
    // afterwards.
    CloseUnlessKept(wasConnected);
    return ran;
}

bool C1C2SocketConnection::TakeAnswer(const SfcReply& answer, std::string& reply, int& resultCode) {
    // FAIL is an answer as well: the method returns true and the result code -1 tells of the
    // failure. False means that the engine did not take the request.
    if (answer.status == "OK" || answer.status == "FAIL") {
        reply = answer.body;
        RememberReply(reply);
        resultCode = answer.status == "OK" ? 0 : -1;
        return true;
    }
    // The body names the game now served. Text that is no number gives 0, which reads as
    // "Creatures 1 or 2".
    if (answer.status == wrongGame)
        return Fail("Port " + std::to_string(enginePort) + " now serves " +
                    LegacyGameName(std::atoi(answer.body.c_str())));
    return Fail(answer.body.empty() ? "The engine refused the request (" + answer.status + ")" : answer.body);
}

} // namespace CreatureConnection

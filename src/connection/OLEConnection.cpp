/*
 * Runs scripts in Creatures 1 or 2 by handing jobs to a worker thread and waiting for each with a
 * time-out. Execute connects first when needed, runs RunScript as a job and turns its InvokeResult
 * into a reply and a result code. The worker is started by the first Connect and kept across
 * disconnects until the destructor shuts it down. Jobs own their inputs and share their result,
 * since a call that timed out can return before its job ends.
 */
#include "connection/OLEConnection.h"

#include "connection/OLEConnectionJobs.h"
#include "connection/OLEWorker.h"

namespace CreatureConnection {

namespace {

// `stillQueued` means that the job never began because an earlier one still held the thread, so
// the message blames that earlier request.
std::string FormatTimeoutMessage(bool stillQueued, int game, int timeoutMs) {
    const std::string name = LegacyGameName(game);
    if (stillQueued) return name + " has not answered an earlier request that timed out";
    return name + " did not respond within " + std::to_string(timeoutMs) + " ms";
}

} // namespace

OLEConnection::OLEConnection() : ConnectionBase(OleAutomation, "dde: putv 1", Pauses::Exact) {}

OLEConnection::~OLEConnection() {
    if (worker) worker->Shutdown(RequestTimeout());
}

bool OLEConnection::Connect() {
    if (connected) return true;
    status.state = Connecting;
    status.message.clear();
    if (!worker) worker = Worker::Start();
    if (!worker) return FailToConnect("Failed to start the COM worker thread");

    // The job shares its result: it may end after this call has given up.
    const auto result = std::make_shared<ConnectResult>();
    const int game = settings.gameVersion;
    const auto outcome = worker->Call(
        [result, game](ComSession& session) { ConnectToServer(session, game, *result); }, ConnectTimeout());
    if (outcome != CallOutcome::Completed)
        return FailToConnect(
            FormatTimeoutMessage(outcome == CallOutcome::TimedOutQueued, game, ConnectTimeout()));
    if (!result->ok) return FailToConnect(result->error);
    connectedGameVersion = result->gameVersion;
    connected = true;
    status.state = Connected;
    return true;
}

void OLEConnection::Disconnect() {
    if (worker) worker->Post(ReleaseServer);
    connected = false;
    status.state = Idle;
}

bool OLEConnection::Execute(const std::string& script, std::string& reply, int& resultCode) {
    // Must be read before Connect changes it: CloseUnlessKept needs to know whether this call
    // opened the connection.
    const bool wasConnected = connected;
    if (!Connect()) return false;

    const auto result = std::make_shared<InvokeResult>();
    const auto outcome = worker->Call(
        [result, script](ComSession& session) { RunScript(session, script, *result); }, RequestTimeout());
    if (outcome != CallOutcome::Completed) {
        resultCode = -1;
        // The release is queued behind a job that is still running, so it takes effect only once
        // that job is done with the server.
        Disconnect();
        const bool neverRan = outcome == CallOutcome::TimedOutQueued;
        // The flag tells Fail whether the script had begun, in which case it may still take effect
        // in the game.
        return Fail(FormatTimeoutMessage(neverRan, connectedGameVersion, RequestTimeout()), !neverRan);
    }
    const bool answered = TakeResult(*result, reply, resultCode);
    CloseUnlessKept(wasConnected);
    return answered;
}

bool OLEConnection::TakeResult(const InvokeResult& result, std::string& reply, int& resultCode) {
    if (!result.invoked) return Fail("No dispatch interface");
    resultCode = -1;
    if (result.code < 0) return Fail(AutomationFailure(result.operation, result.code));
    if (!result.error.empty()) return Fail(result.error);
    reply = result.reply;
    RememberReply(reply);
    // An engine that answers without reporting success gives true with -1 and its reply; false
    // means that no answer was obtained.
    if (result.succeeded) resultCode = 0;
    return true;
}

} // namespace CreatureConnection

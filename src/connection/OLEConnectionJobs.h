#pragma once

#include <string>

#include "connection/OLEWorker.h"

namespace CreatureConnection {

// The steps that a connection to a game's automation server runs on its worker thread.

struct ConnectResult {
    bool ok = false;
    int gameVersion = 0; // of the server reached
    std::string error;
};

struct InvokeResult {
    bool invoked = false; // there was a server to ask
    platform::AutomationCode code = platform::automationFailed;
    const char* operation = "Invoke"; // the step that `code` belongs to
    bool succeeded = false;           // the engine reported success
    std::string reply;                // UTF-8
    std::string error;                // a refusal without an error of the automation service
};

// "CreateMacro failed (HRESULT: 0x80004005)"; the name of a server may follow the operation.
std::string AutomationFailure(const std::string& operation, platform::AutomationCode code,
                              const std::string& server = "");

// Game 1 or 2 means that game alone, anything else Creatures 2 and then Creatures 1.
void ConnectToServer(ComSession& session, int gameVersion, ConnectResult& result);
void RunScript(ComSession& session, const std::string& script, InvokeResult& result);
void ReleaseServer(ComSession& session);

} // namespace CreatureConnection

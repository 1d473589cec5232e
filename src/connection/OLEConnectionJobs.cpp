/*
 * Carries out the jobs of the worker thread: reaching a game's automation server, running a script
 * on it and letting it go. ConnectToServer tries the wanted servers and leaves the one reached in
 * `session.dispatch`, with its method numbers in `session.table`. RunScript then picks one of two
 * ways by that table: a single FireCommand, or a macro that is created, loaded, requested and
 * destroyed. Failures travel as codes and texts in the result structures. ReleaseServer clears the
 * connection but keeps the cached table for the next one.
 */
#include "connection/OLEConnectionJobs.h"

#include <cstdio>

#include "app/CreaturesText.h"
#include "app/ProductInfo.h"
#include "connection/LegacyGameProcesses.h"

namespace CreatureConnection {

namespace {

using platform::AutomationArgument;
using platform::AutomationCode;
using platform::AutomationObject;
using platform::AutomationValue;

struct LegacyServer {
    int game;
    const char* className;
    const char* executable;
};

constexpr LegacyServer creatures1{1, "SFC.OLE", "Creatures.exe"};
constexpr LegacyServer creatures2{2, "SFC2.OLE", "Creatures2.exe"};

// The size of the buffer handed to RequestMacro for its reply.
constexpr std::size_t macroReplySize = 16384;

// Codes follow the HRESULT convention: negative is failure, while zero and positive codes count as
// success.
bool Failed(AutomationCode code) {
    return code < 0;
}

// A value of another type than bool counts as false, so a server that returns nothing has not
// reported success.
bool IsTrue(const AutomationValue& value) {
    const auto* truth = std::get_if<bool>(&value);
    return truth && *truth;
}

std::string ElevationAdvice(const std::string& gameName) {
    const std::string difference = ThisProgramIsElevated()
                                       ? "This program is running as administrator and " + gameName + " isn't"
                                       : gameName + " is running as administrator and this program isn't";
    return difference + ". Both must match. It's recommended to *not* run as administrator.";
}

// Starts the game's server, which finds the running game. Without a running game it would start one.
std::unique_ptr<AutomationObject> CreateServer(platform::Automation& service, const LegacyServer& server,
                                               GameProcessScan& process, std::string& error) {
    const std::string gameName = LegacyGameName(server.game);
    // The scan must come before CreateObject, so that connecting never launches a game that the
    // user has not started.
    process = ScanGameProcesses(server.executable);
    if (process.count == 0) {
        error = std::string(server.className) + " is not running";
        return nullptr;
    }
    // Gives up only when every process found differs in elevation. With two processes and one
    // mismatch the attempt goes on.
    if (process.count == process.elevationMismatches) {
        error = ElevationAdvice(gameName);
        return nullptr;
    }
    std::unique_ptr<AutomationObject> object;
    const auto code = service.CreateObject(server.className, object);
    if (!Failed(code)) return object;
    error = AutomationFailure("CoCreateInstance", code, server.className);
    if (code == platform::automationNeedsElevation)
        error += ". " + gameName +
                 " is set to run as administrator. Either run it as a normal user (recommended) or run " +
                 ProductInfo::title + " as administrator.";
    return nullptr;
}

// Fills in the numbers of either FireCommand or the four macro methods. `error` is set only when a
// macro method is missing; another failure to look up FireCommand comes back as a bare code, which
// PrepareTable treats more mildly.
AutomationCode LookUpMethods(AutomationObject& server, DispatchTable& table, std::string& error) {
    const auto code = server.FindMethod("FireCommand", table.fireCommandId);
    // Only an unknown name leads to the macros. Success and other failures both end the lookup
    // here.
    if (code != platform::automationUnknownName) return code;

    // Older Creatures 1 servers run a script as a macro.
    const std::pair<const char*, std::int32_t*> methods[] = {
        {"CreateMacro", &table.createMacroId},
        {"LoadMacro", &table.loadMacroId},
        {"RequestMacro", &table.requestMacroId},
        {"DestroyMacro", &table.destroyMacroId},
    };
    for (const auto& [name, id] : methods) {
        const auto found = server.FindMethod(name, *id);
        if (!Failed(found)) continue;
        error = AutomationFailure(std::string("Looking up ") + name, found, creatures1.className);
        return found;
    }
    table.useMacros = true;
    return platform::automationOk;
}

// Finds the methods of a Creatures 1 server; Creatures 2 has the usual ones.
bool PrepareTable(ComSession& session, const GameProcessScan& process, std::string& error) {
    // The start time is compared as well because the system can give the number of an ended
    // process to a new one.
    const auto isCached = [&session](const GameProcessScan& scan) {
        return scan.processId != 0 && scan.processId == session.cachedProcessId &&
               scan.startTime == session.cachedStartTime;
    };
    if (isCached(process)) {
        session.table = session.cachedTable;
        return true;
    }
    // The old entry is dropped before the lookup, so that a failure can't leave it paired with a
    // different process.
    session.cachedProcessId = 0;
    std::string refusal;
    const auto code = LookUpMethods(*session.dispatch, session.table, refusal);
    if (!refusal.empty()) {
        error = refusal;
        return false;
    }
    // The lookup failed for another reason than an unknown name. The default table, with
    // FireCommand as number 10, is used and the connection still counts as made.
    if (Failed(code)) {
        session.table = {};
        return true;
    }
    // The game may have been restarted during the lookup. The table is cached only if a second
    // scan finds the same process with the same start time.
    const auto now = ScanGameProcesses(creatures1.executable);
    if (process.processId != 0 && now.processId == process.processId && now.startTime == process.startTime) {
        session.cachedProcessId = now.processId;
        session.cachedStartTime = now.startTime;
        session.cachedTable = session.table;
    }
    return true;
}

// Goes from the class to a usable object: the class must be registered, then a running object is
// preferred to a created one, and it must run and offer its methods. Each failed step leaves its
// text in `error`. Only CreateServer fills `process`, so an object found running brings no process
// data for the cache.
bool ConnectToGame(ComSession& session, const LegacyServer& server, std::string& error) {
    const auto check = [&](const char* operation, AutomationCode code) {
        if (Failed(code)) error = AutomationFailure(operation, code, server.className);
        return !Failed(code);
    };
    // This also covers a missing service, which is reported as an unknown class, so
    // `session.service` can be used freely below.
    if (!check("CLSIDFromProgID", session.service ? session.service->FindClass(server.className)
                                                  : platform::automationUnknownClass))
        return false;
    GameProcessScan process;
    auto object = session.service->RunningObject(server.className);
    if (!object) object = CreateServer(*session.service, server, process, error);
    if (!object || !check("OleRun", object->Run()) ||
        !check("QueryInterface(IDispatch)", object->OpenMethods()))
        return false;
    // PrepareTable looks the methods up through `session.dispatch`, so the object has to be stored
    // first and released again if that fails.
    session.dispatch = std::move(object);
    // Creatures 2 needs no lookup: ConnectToServer has just reset the table to its defaults.
    if (server.game == 2 || PrepareTable(session, process, error)) return true;
    ReleaseServer(session);
    return false;
}

AutomationCode FireCommand(ComSession& session, const std::string& script, InvokeResult& result) {
    AutomationValue one = std::int16_t{1};
    // The script ends at its first zero byte; without one, `find` gives npos and the whole text is
    // taken.
    AutomationValue text = DecodeCreaturesText(script.substr(0, script.find('\0')));
    AutomationValue reply = wxString();
    AutomationValue returned;
    using Passing = AutomationArgument::Passing;
    const auto code = session.dispatch->Invoke(
        session.table.fireCommandId,
        {{&one, Passing::ByValue}, {&text, Passing::ByValue}, {&reply, Passing::TextReference}}, returned);
    if (Failed(code)) return code;
    result.succeeded = IsTrue(returned);
    // The server writes its reply through the reference. If it left a value of another type there,
    // the reply stays empty.
    if (const auto* written = std::get_if<wxString>(&reply)) result.reply = written->utf8_string();
    return code;
}

// The macro methods take two values that the server may change.
AutomationCode CallMacroMethod(AutomationObject& server, std::int32_t id, AutomationValue& first,
                               AutomationValue& second, bool& returnedTrue) {
    AutomationValue returned;
    using Passing = AutomationArgument::Passing;
    const auto code =
        server.Invoke(id, {{&first, Passing::ValueReference}, {&second, Passing::ValueReference}}, returned);
    // The flag is overwritten even on failure, so an earlier true can't survive a failed call.
    returnedTrue = !Failed(code) && IsTrue(returned);
    return code;
}

void LoadAndRequestMacro(ComSession& session, AutomationValue& handle, const std::string& script,
                         InvokeResult& result) {
    auto& server = *session.dispatch;
    // `operation` is set before each call, so that a failure code is reported under the step it
    // belongs to.
    result.operation = "LoadMacro";
    // The terminating zero is made part of the bytes passed, since a std::string value carries
    // only its counted characters.
    AutomationValue source = script + '\0';
    bool accepted = false;
    result.code = CallMacroMethod(server, session.table.loadMacroId, handle, source, accepted);
    if (Failed(result.code)) return;
    if (!accepted) {
        result.error = "Creatures 1 did not accept the script";
        return;
    }
    result.operation = "RequestMacro";
    // The buffer has its full size beforehand and is filled with zeros, so the text ends at the
    // first zero left: "12" followed by zeros gives "12".
    AutomationValue reply = std::string(macroReplySize, '\0');
    result.code = CallMacroMethod(server, session.table.requestMacroId, handle, reply, result.succeeded);
    const auto* bytes = std::get_if<std::string>(&reply);
    if (!Failed(result.code) && bytes)
        result.reply = DecodeCreaturesText(bytes->substr(0, bytes->find('\0'))).utf8_string();
}

// Creates a macro, runs the script through it and destroys it again. Nothing is left to destroy
// when creation fails, so those paths return early.
void RunMacro(ComSession& session, const std::string& script, InvokeResult& result) {
    auto& server = *session.dispatch;
    result.operation = "CreateMacro";
    AutomationValue one = std::int16_t{1};
    AutomationValue handle = std::int32_t{0};
    bool created = false;
    result.code = CallMacroMethod(server, session.table.createMacroId, one, handle, created);
    if (Failed(result.code)) return;
    const auto* number = std::get_if<std::int32_t>(&handle);
    // Creation must report true and also put a nonzero 32-bit number into `handle`; otherwise
    // there is no macro to work with.
    if (!created || !number || *number == 0) {
        result.error = "Creatures 1 could not create a macro to run the script";
        return;
    }
    LoadAndRequestMacro(session, handle, script, result);
    AutomationValue nothing;
    bool destroyed = false;
    // Runs even when loading or requesting failed, so that the macro doesn't stay behind in the
    // game. Its code is not stored, which keeps the code and operation of an earlier failure, but
    // success requires that this call returned true too.
    CallMacroMethod(server, session.table.destroyMacroId, handle, nothing, destroyed);
    result.succeeded = result.succeeded && destroyed;
}

} // namespace

std::string AutomationFailure(const std::string& operation, AutomationCode code, const std::string& server) {
    // Eight hexadecimal digits and the terminator. The cast shows a negative code by its bits:
    // -2147467259 becomes 80004005.
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08X", static_cast<unsigned>(code));
    return operation + " failed" + (server.empty() ? "" : " for " + server) + " (HRESULT: 0x" + digits + ")";
}

void ConnectToServer(ComSession& session, int gameVersion, ConnectResult& result) {
    if (Failed(session.initResult)) {
        result.error = AutomationFailure("COM initialization", session.initResult);
        return;
    }
    // Clears what an earlier connection left, including one whose caller stopped waiting before
    // the job ended.
    ReleaseServer(session);
    // For a version such as 0 both are tried. If both fail, `error` holds the text for Creatures
    // 1, the last one tried.
    for (const auto& server : {creatures2, creatures1}) {
        const bool isWanted = gameVersion == server.game || (gameVersion != 1 && gameVersion != 2);
        if (!isWanted || !ConnectToGame(session, server, result.error)) continue;
        result.ok = true;
        result.gameVersion = server.game;
        return;
    }
}

void RunScript(ComSession& session, const std::string& script, InvokeResult& result) {
    // `invoked` stays false here, by which the caller tells a missing server from a failed call.
    if (!session.dispatch) return;
    result.invoked = true;
    if (session.table.useMacros)
        RunMacro(session, script, result);
    else
        result.code = FireCommand(session, script, result);
}

// The cached table and process data stay, so connecting again to the same Creatures 1 process can
// skip the lookup.
void ReleaseServer(ComSession& session) {
    session.dispatch.reset();
    session.table = {};
}

} // namespace CreatureConnection

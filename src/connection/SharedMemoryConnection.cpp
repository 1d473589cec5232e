/*
 * Passes requests to an engine through a buffer that both sides map, and reads the reply from the
 * same place. Execute connects if needed, RunRequest holds the engine's lock, and Exchange writes
 * the text, signals the engine and waits for its result signal. A request that times out may still
 * be answered later, so such debts are kept for the whole program and settled before the next text
 * is written. Header, Text and Capacity need mapped memory, which OpenEngine provides.
 */
#include "connection/SharedMemoryConnection.h"

#include <chrono>
#include <cstring>
#include <map>
#include <mutex>

#include "connection/EngineDiscovery.h"
#include "platform/ProcessInfo.h"

namespace CreatureConnection {

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::int32_t usualCapacity = 0x100000;
constexpr char timeoutMessage[] = "Timeout waiting for response";

// Requests that ran out of time while an engine was at work on them. Their answers still come, and must not
// be taken for those of the next requests, whichever connection sends them.
class OwedAnswers {
public:
    // A newer entry for the same engine replaces the older one and restarts its time.
    void Remember(int engine, const std::string& request) {
        const std::lock_guard hold(lock);
        owed[engine] = {request, Clock::now()};
    }

    // The request that the engine still works on; empty when there is none.
    std::string RequestOf(int engine) {
        const std::lock_guard hold(lock);
        // Drops the overdue debts of all engines, not just this one. After more than 30 seconds a
        // late answer is no longer waited for.
        std::erase_if(owed, [](const auto& entry) { return Clock::now() - entry.second.since > patience; });
        const auto found = owed.find(engine);
        return found == owed.end() ? std::string() : found->second.request;
    }

    void Forget(int engine) {
        const std::lock_guard hold(lock);
        owed.erase(engine);
    }

private:
    static constexpr std::chrono::seconds patience{30};
    struct Debt {
        std::string request;
        Clock::time_point since;
    };

    std::mutex lock;
    std::map<int, Debt> owed; // by process id
};

// One for the whole program, because the debt belongs to the engine and the next request may come
// from another connection.
OwedAnswers owedAnswers;

} // namespace

const std::vector<std::string>& KnownGameNames() {
    static const std::vector<std::string> names{"Docking Station", "Creatures 3", "Creatures Village",
                                                "Sea-Monkeys"};
    return names;
}

// The configured name comes first and is not repeated: "Creatures 3" with detection on gives
// "Creatures 3", "Docking Station", "Creatures Village", "Sea-Monkeys". Without a name and without
// detection the list is empty, which Connect reports as a failure.
std::vector<std::string> GameNamesToTry(const ConnectionSettings& settings) {
    std::vector<std::string> names;
    if (!settings.serverName.empty()) names.push_back(settings.serverName);
    if (settings.autoDetectGame) {
        for (const auto& known : KnownGameNames())
            if (known != settings.serverName) names.push_back(known);
    }
    return names;
}

SharedMemoryConnection::SharedMemoryConnection()
    : ConnectionBase(Transport::SharedMemory, "outs \"ping\"", Pauses::Jittered) {}

SharedMemoryConnection::~SharedMemoryConnection() {
    Disconnect();
}

bool SharedMemoryConnection::Connect() {
    if (connected) return true;
    status.state = Connecting;
    // Must start empty: whether OpenEngine has left a message decides at the end which failure is
    // reported.
    status.message.clear();
    const auto names = GameNamesToTry(settings);
    if (names.empty())
        return FailToConnect("No game name configured (set serverName or enable autoDetectGame)");

    std::string tried;
    for (const auto& name : names) {
        tried += (tried.empty() ? "" : ", ") + name;
        if (OpenEngine(name)) {
            // Keeps the name that worked, so that the next connection tries it first.
            settings.serverName = name;
            connected = true;
            status.state = Connected;
            return true;
        }
        // Closes whatever the failed attempt had opened before the next name is tried.
        engine = {};
    }
    return FailToConnect(status.message.empty() ? "No running Creatures engine found (tried: " + tried + ")"
                                                : status.message);
}

// Leaves no message when there is no such engine at all.
bool SharedMemoryConnection::OpenEngine(const std::string& name) {
    const auto fail = [&](const char* reason) { return Fail(reason + (" '" + name + "'")); };

    // The lock is opened first because its absence means that there is no such engine. Once it
    // exists, any other missing object is an error with a message.
    engine.lock = platform::NamedMutex::Open(name + mutexSuffix);
    if (!engine.lock) return false;
    engine.request = platform::NamedEvent::Open(name + requestSuffix);
    if (!engine.request) return fail("Failed to open request event for");
    engine.result = platform::NamedEvent::Open(name + resultSuffix);
    if (!engine.result) return fail("Failed to open result event for");
    engine.memory =
        platform::SharedMemory::Open(name + memorySuffix, platform::SharedMemory::Access::ReadWrite);
    if (!engine.memory) return fail("Failed to open memory mapped file for");
    // Must come before the first use of Header(), and keeps the subtraction in Capacity() from
    // wrapping around.
    if (engine.memory->Size() < sizeof(SharedMemoryHeader)) return fail("Failed to map shared memory for");
    if (std::memcmp(Header().magic, sharedMemoryMagic, sizeof sharedMemoryMagic) != 0)
        return fail("Invalid shared memory magic cookie for");
    // Copies of a game share one game name and thus the same object names; the working directory
    // of the owning process tells them apart.
    if (!settings.engineDirectory.empty() &&
        ProcessWorkingDirectory(static_cast<int>(Header().processId)) != settings.engineDirectory)
        return fail("Another running copy already owns the game name");
    return true;
}

void SharedMemoryConnection::Disconnect() {
    if (!connected) return;
    engine = {};
    connected = false;
    status.state = Idle;
}

bool SharedMemoryConnection::Execute(const std::string& script, std::string& reply, int& resultCode) {
    if (busy) return Fail("Reentrant call to Execute() detected - nested calls are not allowed");
    busy = true;
    const bool wasConnected = connected;
    const bool answered =
        Connect() && RunRequest(settings.prefixExecute ? "execute\n" + script : script, reply, resultCode);
    CloseUnlessKept(wasConnected);
    busy = false;
    return answered;
}

bool SharedMemoryConnection::RunRequest(const std::string& text, std::string& reply, int& resultCode) {
    const auto start = Clock::now();
    if (!engine.lock->Lock(RequestTimeout())) return Fail("Failed to acquire mutex");
    // A last word has one time limit for the lock and the exchange together, other requests a
    // fresh one after the lock. With a limit of 5000 ms and 3000 ms spent on the lock, a last word
    // has 2000 ms left, another request 5000.
    const auto deadline =
        (settings.isLastWord ? start : Clock::now()) + std::chrono::milliseconds(RequestTimeout());
    // Strictly less, to leave a byte for the terminating zero: a capacity of 10 takes 9
    // characters.
    const bool fits = text.size() < Capacity();
    const bool answered = fits && Exchange(text, deadline, reply, resultCode);
    // Read while the memory is certainly open, since Disconnect below releases it together with
    // the lock.
    const auto processId = static_cast<int>(Header().processId);
    engine.lock->Unlock();

    if (answered) return true;
    if (!fits) return Fail("Script too large for buffer");
    if (platform::IsProcessRunning(processId)) return false;
    // Lets go of the dead engine's objects, so that the next request opens new ones.
    Disconnect();
    return Fail("Engine process has exited");
}

// One request and its reply, while this side holds the engine's lock. Says why there is none when the engine
// lives.
bool SharedMemoryConnection::Exchange(const std::string& text, Clock::time_point deadline, std::string& reply,
                                      int& resultCode) {
    // Another program, which shares the memory on behalf of the engine, could still answer.
    const auto processId = static_cast<int>(Header().processId);
    if (!platform::IsProcessRunning(processId)) return false;
    const auto waitForResult = [&] {
        // Rounded up, so that 0.4 ms left becomes 1 ms and not 0; a deadline already past gives 0.
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - Clock::now()).count();
        return platform::WaitForEventOrProcessExit(*engine.result, processId,
                                                   std::max(0, static_cast<int>(left)));
    };
    const std::string owed = owedAnswers.RequestOf(processId);
    // An engine that has answered has also overwritten the request.
    const bool isAtWork =
        !owed.empty() && owed.size() < Capacity() && std::memcmp(Text(), owed.c_str(), owed.size() + 1) == 0;
    // The old answer must arrive before the new text may replace the request, and waiting for it
    // uses up the same deadline.
    if (isAtWork && waitForResult() != platform::WaitEnd::EventSet) return Fail(timeoutMessage);
    owedAnswers.Forget(processId);

    std::memcpy(Text(), text.c_str(), text.size() + 1);
    Header().dataLength = static_cast<std::uint32_t>(text.size() + 1);
    // A result signal left from an earlier answer would end the wait at once, so it is cleared
    // first. Done after Set, this could wipe out the signal of the new answer. Text and length
    // must also be in place before Set.
    engine.result->Reset();
    engine.request->Set();

    if (waitForResult() != platform::WaitEnd::EventSet) {
        // If the request signal is still set, the engine has not picked it up; taking it back
        // leaves no debt. A last word is not taken back, so the engine may still carry it out, and
        // it counts as owed.
        const bool isTakenBack = !settings.isLastWord && engine.request->Wait(0);
        if (!isTakenBack) owedAnswers.Remember(processId, text);
        return Fail(timeoutMessage, !isTakenBack);
    }

    // The length is the engine's word; the buffer is what there is.
    std::size_t length = std::min<std::size_t>(Header().dataLength, Capacity());
    // "hello" with its zero has a length of 6 and yields 5 characters; a length of 0 yields an
    // empty reply.
    if (length > 0 && Text()[length - 1] == '\0') --length;
    reply.assign(Text(), length);
    resultCode = Header().resultCode;
    RememberReply(reply);
    return true;
}

std::int32_t SharedMemoryConnection::MaxScriptSize() const {
    if (!engine.memory) return usualCapacity;
    return static_cast<std::int32_t>(std::min<std::size_t>(Capacity(), INT32_MAX));
}

SharedMemoryHeader& SharedMemoryConnection::Header() const {
    return *reinterpret_cast<SharedMemoryHeader*>(engine.memory->Data());
}

char* SharedMemoryConnection::Text() const {
    return reinterpret_cast<char*>(engine.memory->Data()) + sizeof(SharedMemoryHeader);
}

// A mapping of 1024 bytes holds at most 1000 after the 24 bytes of the header, even if the header
// claims 4096.
std::size_t SharedMemoryConnection::Capacity() const {
    return std::min<std::size_t>(Header().capacity, engine.memory->Size() - sizeof(SharedMemoryHeader));
}

} // namespace CreatureConnection

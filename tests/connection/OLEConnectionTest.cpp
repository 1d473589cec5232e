/*
 * Exercises OLEConnection against a simulated automation platform, so no game has to run.
 * FakeAutomation makes itself the platform backend, and each FakeObject it hands out works on a
 * FakeGame whose fields a test sets beforehand and inspects afterwards. Scripts travel from
 * Execute into FakeObject::Invoke, which records them and writes a reply back through the argument
 * pointers. The later cases cover time-outs, where a call goes on sleeping inside the fake after
 * Execute has returned, and end with the worker that runs such jobs.
 */
#include "connection/OLEConnection.h"

#include <atomic>
#include <chrono>

#include "connection/OLEWorker.h"
#include "platform/Automation.h"

using namespace CreatureConnection;
using platform::AutomationArgument;
using platform::AutomationCode;
using platform::AutomationValue;

namespace {

// Creatures 2 as a server that answers "FireCommand" only by its usual number; Creatures 1 as told.
struct FakeGame {
    bool isRunning = false;
    std::map<std::string, std::int32_t> methods; // by name
    // What a name missing from methods is answered with. The code matters: an unknown name leads
    // the connection to macros, another failure to the usual number.
    AutomationCode lookupRefusal = platform::automationUnknownName;
    AutomationCode callResult = platform::automationOk;
    std::string reply = "reply";
    bool succeeds = true;
    // Atomic because the test changes it while a call may be running on the connection's worker
    // thread.
    std::atomic<int> delayMs = 0;

    std::vector<std::string> lookups;
    std::vector<std::pair<std::int32_t, std::string>> calls; // method and script
};

// Holds a reference to its game, so the FakeAutomation that owns the game must outlive it.
class FakeObject : public platform::AutomationObject {
public:
    explicit FakeObject(FakeGame& game) : game(game) {}
    AutomationCode Run() override { return platform::automationOk; }
    AutomationCode OpenMethods() override { return platform::automationOk; }
    AutomationCode FindMethod(const std::string& name, std::int32_t& id) override {
        game.lookups.push_back(name);
        const auto found = game.methods.find(name);
        if (found == game.methods.end()) return game.lookupRefusal;
        id = found->second;
        return platform::automationOk;
    }
    AutomationCode Invoke(std::int32_t id, const std::vector<AutomationArgument>& arguments,
                          AutomationValue& result) override {
        // The delay comes before the call is recorded, so a request still sleeping here does not
        // yet show in calls.
        std::this_thread::sleep_for(std::chrono::milliseconds(game.delayMs));
        std::string script;
        for (const auto& argument : arguments) {
            // Text arrives as wxString or as raw bytes, depending on the method called; both are
            // joined so that a test can compare one string.
            if (const auto* text = std::get_if<wxString>(argument.value)) script += text->utf8_string();
            if (const auto* bytes = std::get_if<std::string>(argument.value)) script += *bytes;
            // A text reference is an output parameter: the reply replaces what the caller's
            // variable held, after its old text has been added to the script.
            if (argument.passing == AutomationArgument::Passing::TextReference)
                *argument.value = wxString::FromUTF8(game.reply);
        }
        game.calls.emplace_back(id, script);
        // The macro methods return their result through the second argument, so a call with either
        // number must pass at least two.
        if (id == game.methods["CreateMacro"]) *arguments[1].value = std::int32_t{77};
        // The bytes after the zero must not reach the caller: the macro test expects plain
        // "reply", so the connection has to cut at the first zero.
        if (id == game.methods["RequestMacro"]) *arguments[1].value = game.reply + '\0' + "rest";
        result = game.succeeds;
        return game.callResult;
    }

private:
    FakeGame& game;
};

// Registers itself for its lifetime. Declare it before the connections that use it, so that they
// are destroyed while the backend is still set.
class FakeAutomation : public platform::Automation {
public:
    FakeAutomation() { platform::SetAutomationBackend(this); }
    ~FakeAutomation() override { platform::SetAutomationBackend(nullptr); }
    AutomationCode EnterThread() override { return enterResult; }
    void LeaveThread() override {}
    AutomationCode FindClass(const std::string&) override { return platform::automationOk; }
    std::unique_ptr<platform::AutomationObject> RunningObject(const std::string& name) override {
        auto& game = name == "SFC.OLE" ? creatures1 : creatures2;
        // A null pointer is how the platform says that no such object is running.
        return game.isRunning ? std::make_unique<FakeObject>(game) : nullptr;
    }
    AutomationCode CreateObject(const std::string&, std::unique_ptr<platform::AutomationObject>&) override {
        return platform::automationFailed;
    }

    FakeGame creatures1, creatures2;
    AutomationCode enterResult = platform::automationOk;
};

// Changes a copy of the settings and hands it back, which keeps the remaining ones. Connecting and
// answering get the same limit.
void AskFor(IConnection& connection, int game, int timeoutMs = 5000) {
    auto settings = connection.GetSettings();
    settings.gameVersion = game;
    settings.timeoutMs = settings.connectTimeoutMs = timeoutMs;
    connection.SetSettings(settings);
}

} // namespace

TEST(ConnectionOLE, SaysWhyThereIsNoGame) {
    // This connection is tried before the fake backend exists, so the failure comes from looking
    // up the class. With the fake in place that lookup succeeds, and the message becomes "not
    // running".
    OLEConnection connection;
    EXPECT_FALSE(connection.Connect());
    EXPECT_EQ(connection.GetStatus().message, "CLSIDFromProgID failed for SFC.OLE (HRESULT: 0x800401F3)");
    EXPECT_EQ(connection.GetStatus().state, ConnectFailed);

    FakeAutomation automation;
    OLEConnection second;
    EXPECT_FALSE(second.Connect());
    EXPECT_EQ(second.GetStatus().message, "SFC.OLE is not running");
    AskFor(second, 2);
    EXPECT_FALSE(second.Connect());
    EXPECT_EQ(second.GetStatus().message, "SFC2.OLE is not running");

    automation.enterResult = platform::automationFailed;
    OLEConnection third;
    EXPECT_FALSE(third.Connect());
    EXPECT_EQ(third.GetStatus().message, "COM initialization failed (HRESULT: 0x80004005)");
}

TEST(ConnectionOLE, RunsScriptsWithFireCommand) {
    FakeAutomation automation;
    automation.creatures1.isRunning = automation.creatures2.isRunning = true;
    automation.creatures2.reply = "gr\u00fcn";
    OLEConnection connection;
    std::string reply;
    // Starts at a value that no answer here produces, so the later 0 proves that Execute wrote it.
    int code = 5;
    // The script goes in with the single byte FC and reaches the game as the letter u with two
    // dots, which the fake records as UTF-8. The reply comes back as UTF-8 too.
    ASSERT_TRUE(connection.Execute("dde: puts [\xFC]", reply, code));
    EXPECT_EQ(connection.ConnectedGameVersion(), 2) << "Creatures 2 comes first";
    EXPECT_EQ(code, 0);
    EXPECT_EQ(reply, "gr\u00fcn");
    EXPECT_FALSE(connection.IsConnected());
    // Creatures 2 is called by number 10 straight away, without asking for the name first.
    EXPECT_TRUE(automation.creatures2.lookups.empty());
    ASSERT_EQ(automation.creatures2.calls.size(), 1u);
    EXPECT_EQ(automation.creatures2.calls[0].first, 10);
    EXPECT_EQ(automation.creatures2.calls[0].second, "dde: puts [\u00fc]");

    // A command the game rejects still counts as answered: Execute returns true and the code
    // becomes -1. A failed call, as tested below, makes Execute itself return false.
    automation.creatures2.succeeds = false;
    EXPECT_TRUE(connection.Execute("no such command", reply, code));
    EXPECT_EQ(code, -1);

    automation.creatures2.callResult = platform::automationFailed;
    EXPECT_FALSE(connection.Execute("dde: putv 1", reply, code));
    EXPECT_EQ(connection.GetStatus().message, "Invoke failed (HRESULT: 0x80004005)");
}

TEST(ConnectionOLE, OlderCreatures1ServersRunMacros) {
    FakeAutomation automation;
    auto& game = automation.creatures1;
    game.isRunning = true;
    // RequestMacro is left out on purpose: connecting must fail on the missing method and name it,
    // before any script is sent.
    game.methods = {{"CreateMacro", 21}, {"LoadMacro", 22}, {"DestroyMacro", 24}};
    OLEConnection connection;
    AskFor(connection, 1);
    EXPECT_FALSE(connection.Connect());
    EXPECT_EQ(connection.GetStatus().message,
              "Looking up RequestMacro failed for SFC.OLE (HRESULT: 0x80020006)");

    game.methods["RequestMacro"] = 23;
    std::string reply;
    int code = 5;
    ASSERT_TRUE(connection.Execute("dde: putv 1", reply, code)) << connection.GetStatus().message;
    EXPECT_EQ(reply, "reply");
    EXPECT_EQ(code, 0);
    // One script takes four calls. The second loads the text, 11 characters and a closing zero,
    // hence the length 12; the fourth, number 24, destroys the macro again.
    ASSERT_EQ(game.calls.size(), 4u);
    EXPECT_EQ(game.calls[1], std::pair(std::int32_t{22}, std::string("dde: putv 1\0", 12)));
    EXPECT_EQ(game.calls[3].first, 24);

    // The calls themselves still work, but the game now answers false. For a macro that is a
    // failure of the request, unlike the false answer to FireCommand above.
    game.succeeds = false;
    EXPECT_FALSE(connection.Execute("dde: putv 1", reply, code));
    EXPECT_EQ(connection.GetStatus().message, "Creatures 1 could not create a macro to run the script");

    // A server that will not tell its methods is asked by the usual number.
    game.lookupRefusal = platform::automationFailed;
    game.methods.clear();
    game.succeeds = true;
    EXPECT_TRUE(connection.Execute("dde: putv 1", reply, code));
    EXPECT_EQ(game.calls.back().first, 10);
}

TEST(ConnectionOLE, AHangingGameCostsNoMoreThanTheTimeout) {
    FakeAutomation automation;
    automation.creatures2.isRunning = true;
    // Only Invoke sleeps, so Connect stays quick while each script takes 400 ms against a limit of
    // 50 ms.
    automation.creatures2.delayMs = 400;
    OLEConnection connection;
    AskFor(connection, 2, 50);
    connection.SetKeepConnected(true);
    ASSERT_TRUE(connection.Connect());
    std::string reply;
    int code = 0;
    EXPECT_FALSE(connection.Execute("dde: putv 1", reply, code));
    EXPECT_EQ(code, -1);
    EXPECT_EQ(connection.GetStatus().message, "Creatures 2 did not respond within 50 ms");
    EXPECT_FALSE(connection.IsConnected());

    // The first request still occupies the worker, so this one waits in the queue until its own 50
    // ms are over and is then withdrawn.
    EXPECT_FALSE(connection.Execute("dde: putv 2", reply, code));
    EXPECT_EQ(connection.GetStatus().message,
              "Creatures 2 has not answered an earlier request that timed out");
    // Two time-outs and this pause make about 550 ms, enough for the first call's 400 ms to end.
    // The calls recorded are then "putv 1" and "putv 3".
    std::this_thread::sleep_for(std::chrono::milliseconds(450));
    automation.creatures2.delayMs = 0;
    EXPECT_TRUE(connection.Execute("dde: putv 3", reply, code)) << "the game has come back";
    EXPECT_EQ(automation.creatures2.calls.size(), 2u) << "the request that timed out in the queue never ran";
}

TEST(ConnectionOLE, WorkerEndsByItselfWhenItsJobHangs) {
    const auto worker = OLEConnection::Worker::Start();
    // The flags are shared pointers that the job copies, because the job goes on running after
    // Shutdown has given up on it.
    const auto hangs = std::make_shared<std::atomic<bool>>(true);
    const auto ended = std::make_shared<std::atomic<int>>(0);
    const auto slowJob = [hangs, ended](ComSession&) {
        while (*hangs)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        ++*ended;
    };
    worker->Post(slowJob);
    // The first job blocks the worker, so the second never starts and the outcome is a time-out in
    // the queue rather than in a running job.
    EXPECT_EQ(worker->Call(slowJob, 20), CallOutcome::TimedOutQueued);
    worker->Post(slowJob);
    // Must return although the first job still hangs; ended is still 0 right after it.
    worker->Shutdown(20);
    EXPECT_EQ(*ended, 0);
    *hangs = false;
    // The job looks at its flag every 10 ms, so half a second is ample for it to finish and for a
    // wrongly kept job to show up as a higher count.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    EXPECT_EQ(*ended, 1) << "waiting jobs are dropped";
}

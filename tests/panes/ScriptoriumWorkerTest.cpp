/*
 * Checks the order, cancelling and connections of jobs that the worker runs on a thread of its
 * own. A job gets a connection and a stop token and returns a function, which is run later when
 * the main thread handles its pending events. Those functions add to one string, so the string
 * shows which results arrived and in what order. Promises hold a job at a known point where a test
 * depends on timing.
 */
#include "panes/ScriptoriumWorker.h"

#include <chrono>
#include <future>

#include <wx/app.h>

#include "connection/GameConnection.h"
#include "support/FakeEngine.h"

using namespace std::chrono_literals;

namespace {

class PanesScriptoriumWorker : public testing::Test {
protected:
    // A job that notes its name, and whether it met an engine, once its result arrives.
    ScriptoriumWorker::Task Job(const std::string& name) {
        // The outer part runs in the worker and must not touch the results. The inner one runs on
        // the main thread, so the string needs no lock.
        return [this, name](GameConnection&, bool connected, const std::stop_token&) {
            return [this, name, connected] { results += name + (connected ? "+ " : "- "); };
        };
    }
    // Asks an engine for its name.
    ScriptoriumWorker::Task Ask() {
        return [this](GameConnection& connection, bool, const std::stop_token&) {
            std::string reply;
            int code = 0;
            connection.Execute("who", reply, code);
            // The reply is copied, since the job's local variables are gone by the time this runs.
            return [this, reply] { results += reply + " "; };
        };
    }
    // Results arrive only while pending events are handled, so a plain sleep would never see them.
    // It gives up after ten seconds.
    bool WaitForResults(const std::string& expected) {
        const auto end = std::chrono::steady_clock::now() + 10s;
        while (results != expected && std::chrono::steady_clock::now() < end) {
            wxTheApp->ProcessPendingEvents();
            std::this_thread::sleep_for(1ms);
        }
        return results == expected;
    }

    std::string results;
    const EngineRecord none; // no engine can be met
};

} // namespace

TEST_F(PanesScriptoriumWorker, AResetLeavesOnlyLastingJobsWhichGoFirst) {
    // Declared before the worker, so they outlive it and the job that refers to them.
    std::promise<void> begun, resume;
    ScriptoriumWorker worker;
    worker.Submit(none, [&](GameConnection&, bool, const std::stop_token& stop) {
        begun.set_value();
        resume.get_future().wait();
        // The reset cannot interrupt a running job; it requests a stop and discards the result, so
        // "void" never appears.
        EXPECT_TRUE(stop.stop_requested());
        return [this] { results += "void "; };
    });
    worker.Submit(none, Job("dropped"));
    worker.SubmitLasting(none, Job("lasting"));
    // The reset has to meet the first job running, not still waiting in the queue.
    begun.get_future().wait();
    worker.Reset();
    worker.Submit(none, Job("next"));
    worker.SubmitLasting(none, Job("urgent"));
    resume.set_value();
    // "dropped" went with the reset while "lasting" stayed. "urgent" was submitted after "next"
    // but goes first, as lasting jobs pass the others.
    EXPECT_TRUE(WaitForResults("lasting- urgent- next- ")) << results;
}

TEST_F(PanesScriptoriumWorker, NothingHappensAfterItsEnd) {
    auto worker = std::make_unique<ScriptoriumWorker>();
    std::promise<void> begun;
    worker->SubmitLasting(none, [&](GameConnection&, bool, const std::stop_token& stop) {
        begun.set_value();
        // The loop ends only on a stop request, so destroying the worker has to make one before it
        // waits for the thread.
        while (!stop.stop_requested())
            std::this_thread::yield();
        return [this] { results += "late "; };
    });
    worker->SubmitLasting(none, Job("queued"));
    begun.get_future().wait();
    worker.reset();
    // Would deliver any result still pending. Even lasting jobs, whether running or queued, must
    // leave none behind.
    wxTheApp->ProcessPendingEvents();
    EXPECT_EQ(results, "");
}

TEST_F(PanesScriptoriumWorker, EachJobMeetsItsOwnEngine) {
    // The connection closes on return, and the record alone has to be enough for the worker to
    // find that engine again.
    const auto meetEngine = [] {
        GameConnection connection;
        EXPECT_TRUE(connection.Connect(GameVersion::C3));
        return connection.GetEngine();
    };
    FakeEngine other({.gameName = "Creatures 3"});
    other.Answer("who", "other");
    // Taken while this engine is the only one, since the station would be met first once it runs.
    const EngineRecord second = meetEngine();
    FakeEngine station; // which is met before its relative
    station.Answer("who", "station");
    const EngineRecord first = meetEngine();
    ScriptoriumWorker worker;
    // The engines alternate, so a worker that kept its first connection for later jobs would give
    // "station" three times.
    worker.Submit(first, Ask());
    worker.Submit(second, Ask());
    worker.Submit(first, Ask());
    EXPECT_TRUE(WaitForResults("station other station ")) << results;
}

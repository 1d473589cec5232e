/*
 * Posts scripts to an executor and checks which completions run, in what order and with what
 * outcome. Requests are worked off in the background, and their completions wait as pending events
 * until the test pumps them with WaitForResults. FakeEngine plays the game, with prepared answers,
 * delays and faults. Several tests first wait until the engine has received a request, so that it
 * is known to be under way before the game is switched or the executor destroyed.
 */
#include "connection/AsyncGameExecutor.h"

#include <chrono>

#include <wx/app.h>

#include "support/FakeEngine.h"

using namespace std::chrono_literals;

namespace {

// Holds all that one completion was told, so comparing two vectors checks the order of the
// completions as well as their values.
struct Result {
    std::string request;
    bool answered;
    std::string reply;
    int code;
    bool operator==(const Result&) const = default;
};

// GoogleTest uses this to print the results when a comparison fails.
std::ostream& operator<<(std::ostream& out, const Result& result) {
    return out << result.request << ": " << result.answered << " \"" << result.reply << "\" " << result.code;
}

class ConnectionExecutor : public testing::Test {
protected:
    // The completion keeps its own copy of the script, which tells the results apart.
    void Post(const std::string& script) {
        executor->Post(script, [this, script](bool answered, const std::string& reply, int code) {
            results.push_back({script, answered, reply, code});
        });
    }

    // Runs the completions that come within the time, until there are `count` results.
    void WaitForResults(std::size_t count, std::chrono::milliseconds time = 10s) {
        // If completions fail to come, the loop ends at the deadline and the checks after it
        // report what is lacking.
        const auto end = std::chrono::steady_clock::now() + time;
        while (results.size() < count && std::chrono::steady_clock::now() < end) {
            wxTheApp->ProcessPendingEvents();
            std::this_thread::sleep_for(1ms);
        }
    }

    std::unique_ptr<AsyncGameExecutor> executor = std::make_unique<AsyncGameExecutor>();
    std::vector<Result> results;
};

// The code tells a cancelled request, -1, from one that found no engine, which ends with 0.
Result Cancelled(const std::string& request) {
    return {request, false, "", -1};
}

} // namespace

TEST_F(ConnectionExecutor, AnswersComeInOrder) {
    FakeEngine engine;
    engine.Answer("outv 1", "1");
    engine.Answer("outv 2", "bad", 7);
    // No game is configured yet, so this request fails. Its result is awaited first, because
    // configuring a game cancels what is still waiting.
    Post("outv 0");
    WaitForResults(1);
    executor->ConfigureForGame({GameVersion::C3});
    Post("outv 1");
    Post("outv 2");
    WaitForResults(3);
    // A code of 7 still counts as answered: the flag says that the engine replied, not that the
    // script succeeded.
    EXPECT_EQ(results, (std::vector<Result>{
                           {"outv 0", false, "", 0}, {"outv 1", true, "1", 0}, {"outv 2", true, "bad", 7}}));
}

TEST_F(ConnectionExecutor, TellsACompletionWhyItsRequestFailed) {
    std::vector<std::string> reasons;
    const auto note = [&](bool, const std::string&, int) {
        // The reason is read inside the completion, while it still belongs to this request.
        reasons.push_back(executor->FailureReason());
        results.push_back({});
    };
    executor->ConfigureForGame({GameVersion::C3});
    executor->Post("outv 1", note);
    WaitForResults(1);
    // The engine starts only after the first request has failed, so the second one gets an answer
    // and an empty reason.
    FakeEngine engine;
    executor->ConfigureForGame({GameVersion::C3});
    executor->Post("outv 1", note);
    WaitForResults(2);
    EXPECT_TRUE(reasons.front().starts_with("Failed to connect")) << reasons.front();
    EXPECT_EQ(reasons.back(), "");
    EXPECT_EQ(executor->FailureReason(), "");
}

TEST_F(ConnectionExecutor, AGameSwitchCancelsWhatWasAskedBefore) {
    FakeEngine engine;
    engine.AnswerWith("slow", {.text = "late", .delayMs = 200});
    executor->ConfigureForGame({GameVersion::C3});
    Post("slow");
    // From here on "slow" is with the engine for 200 ms, while the two posted next are still
    // waiting.
    ASSERT_TRUE(engine.WaitForRequest("execute\nslow"));
    Post("second");
    Post("third");
    executor->ConfigureForGame({GameVersion::C3});
    Post("outv 1");
    WaitForResults(4);
    // The waiting requests are cancelled at the switch and come first. The running one follows
    // when it ends, and its reply "late" is dropped.
    EXPECT_EQ(results,
              (std::vector<Result>{
                  Cancelled("second"), Cancelled("third"), Cancelled("slow"), {"outv 1", true, "", 0}}));
    EXPECT_EQ(engine.Requests().back(), "execute\noutv 1");
}

TEST_F(ConnectionExecutor, NoScriptReachesAnotherGame) {
    FakeEngine engine;
    // This engine serves C3 in the other tests, so a request meant for CV has to fail without the
    // script being sent.
    executor->ConfigureForGame({GameVersion::CV});
    Post("outv 1");
    WaitForResults(1);
    EXPECT_EQ(results, (std::vector<Result>{{"outv 1", false, "", 0}}));
    for (const auto& request : engine.Requests())
        EXPECT_NE(request, "execute\noutv 1");
}

TEST_F(ConnectionExecutor, WaitingRequestsLookOnceForAGameThatIsNotThere) {
    FakeEngine::TakeTurn();
    executor->ConfigureForGame({GameVersion::C3});
    const auto start = std::chrono::steady_clock::now();
    for (const char* script : {"outv 1", "outv 2", "outv 3", "outv 4"})
        Post(script);
    WaitForResults(4);
    // The limit covers all four requests together, so the later ones must not each wait through a
    // search of their own.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 3s);
    EXPECT_EQ(results.back(), (Result{"outv 4", false, "", 0}));
}

TEST_F(ConnectionExecutor, OfTwoCopiesOnlyTheOneThatWasMetGetsScripts) {
    const FakeEngine station;
    const FakeEngine creatures({.gameName = "Creatures 3"});
    // Both engines run, and the folder and process ID single out the second. The first must not
    // receive any request at all.
    executor->ConfigureForGame({GameVersion::C3, "Creatures 3", creatures.Folder(), creatures.ProcessId()});
    Post("scrx 1 2 3 4");
    WaitForResults(1);
    EXPECT_TRUE(creatures.WaitForRequest("execute\nscrx 1 2 3 4"));
    EXPECT_TRUE(station.Requests().empty());
}

TEST_F(ConnectionExecutor, DestructionWaitsForNoEngine) {
    // Of its own game: the worker still holds on to it for a moment.
    FakeEngine engine({.gameName = "Sea-Monkeys"});
    engine.AnswerWith("stall", {.fault = FakeEngine::Fault::Stall});
    executor->ConfigureForGame({GameVersion::SM});
    Post("outv 1");
    ASSERT_TRUE(engine.WaitForRequest("execute\noutv 1"));
    Post("stall");
    // Requests go out one after the other, so by now "outv 1" has its reply, but its completion
    // has not been pumped.
    ASSERT_TRUE(engine.WaitForRequest("execute\nstall"));
    // Each copy of the completion holds a reference to the token, so a count of 1 later shows that
    // they have all been destroyed.
    const auto token = std::make_shared<int>();
    executor->Post("never",
                   [this, token](bool, const std::string&, int) { results.push_back(Cancelled("never")); });

    const auto start = std::chrono::steady_clock::now();
    executor.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - start, 1s);
    EXPECT_EQ(token.use_count(), 1) << "what a waiting request held is gone";
    EXPECT_TRUE(results.empty());
    // It asks for three results where two are expected, so the full 100 ms pass and an unwanted
    // third would show up.
    WaitForResults(3, 100ms);
    // Both requests that had reached the engine are reported as cancelled, even the answered one.
    // The waiting one is dropped without a call.
    EXPECT_EQ(results, (std::vector<Result>{Cancelled("outv 1"), Cancelled("stall")}));
}

TEST_F(ConnectionExecutor, FetchesScriptsAndLists) {
    FakeEngine engine;
    // The number at the start of the reply is not passed on: "4 inst" arrives as "inst".
    engine.AnswerStarting("sets va00 sorc 1 2 3 4", {.text = "4 inst"});
    // With a result code other than 0, the completion gets false and an empty source, not the
    // engine's text.
    engine.AnswerStarting("sets va00 sorc 1 2 3 5", {.text = "no script", .resultCode = 3});
    engine.Answer("gids spcs 1 2 3", "9 4");
    executor->ConfigureForGame({GameVersion::C3});
    std::vector<std::string> log;
    const auto logScript = [&](bool good, std::string source) {
        log.push_back((good ? "script " : "none ") + source);
    };
    const auto logList = [&](bool good, std::vector<int> list) {
        std::string line = good ? "list" : "failed";
        for (int number : list)
            line += " " + std::to_string(number);
        log.push_back(line);
    };
    executor->GetScriptAsync(1, 2, 3, 4, logScript);
    executor->GetScriptAsync(1, 2, 3, 5, logScript);
    executor->GetEventsAsync(1, 2, 3, logList);
    executor->GetSpeciesAsync(1, 2, logList);
    // Completions run in order, so once "end" has its result the four fetches before it have been
    // logged.
    Post("end");
    WaitForResults(1);
    // The events "9 4" arrive sorted. The species request has no prepared answer, and its empty
    // reply counts as a good but empty list.
    EXPECT_EQ(log, (std::vector<std::string>{"script inst", "none ", "list 4 9", "list"}));
    executor->GetSpeciesAsync(1, 2, logList);
    // Disconnecting cancels the fetch, which reports false and so differs from an empty list.
    executor->Disconnect();
    Post("end");
    WaitForResults(2);
    EXPECT_EQ(log.back(), "failed");
}

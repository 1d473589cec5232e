/*
 * Checks how the scripts of a running game are listed and their sources fetched, against a made-up
 * game that answers from a function. ListScripts first asks for a whole dump and, without a usable
 * one, walks down families, genera, species and events; older games are asked for one node at a
 * time. BuildCache reduces such a listing to its species. FetchScripts reads the sources in
 * batches and reports through callbacks, which a log turns into a short text. Since a Game records
 * each request it was sent, the tests can also check how much was asked.
 */
#include "search/ScriptCacheBuilder.h"

#include <functional>

#include "connection/GameConnection.h"
#include "connection/RecordingConnection.h"

using namespace ScriptCacheBuilder;
using Scripts = std::vector<ScriptTuple>;
using Species = std::vector<SpeciesKey>;

namespace {

// A game whose answers a test makes up one by one; none for an empty optional.
class MadeUpGame : public RecordingConnection {
public:
    using Answers = std::function<std::optional<std::string>(const std::string& request)>;
    explicit MadeUpGame(Answers answers) : answersTo(std::move(answers)) {}

    // Requests with "c3ds" and "dde: putv 1" bypass the test's answers and succeed as long as the
    // game is not gone, so they show whether it still runs. They are recorded in sent like the
    // others.
    bool Execute(const std::string& script, std::string& reply, int& resultCode) override {
        sent.push_back(script);
        resultCode = 0;
        if (script.find("c3ds") == std::string::npos && script != "dde: putv 1") {
            const auto answer = answersTo(script);
            // Once an answer is missing, the game stays gone and later requests fail too, even if
            // the function has an answer for them. With comesBack, only the unanswered request
            // fails.
            isGone = !comesBack && (isGone || !answer);
            if (!answer) return false;
            reply = answer.value_or("");
        } else {
            reply = "c3ds";
        }
        return !isGone;
    }

    bool comesBack = false; // after a request that gets no answer

private:
    Answers answersTo;
    bool isGone = false;
};

// The connection takes ownership of the transport; the raw pointer only keeps it within reach of
// the tests. It must be declared first, because the connection is built from it.
struct Game {
    explicit Game(MadeUpGame::Answers answers, GameVersion version = GameVersion::C3)
        : transport(new MadeUpGame(std::move(answers))),
          connection(std::unique_ptr<CreatureConnection::IConnection>(transport), version) {}

    MadeUpGame* transport;
    GameConnection connection;
};

constexpr const char* separator = "\nouts \"\\n\"\n";

// Answers the questions of the walk for the scripts 1 2 3 9, 4 5 6 1 and 4 5 7 2, but fails with one of them.
MadeUpGame::Answers WalkAnswers(const std::string& failing = "-") {
    const std::string between = separator;
    // Each level is asked in one request, with one answer per node. Families 1 and 4 lead to
    // genera 1 2 and 4 5, then to species 1 2 3, 4 5 6 and 4 5 7, and last to events 9, 1 and 2.
    // The answers mix line ends and come partly unsorted on purpose, as in "4 1" and "7 6".
    const std::map<std::string, std::string> answers = {
        {"gids root", "4 1"},
        {"gids fmly 1" + between + "gids fmly 4", "2\n5\n"},
        {"gids gnus 1 2" + between + "gids gnus 4 5", "3\r\n7 6"},
        {"gids spcs 1 2 3" + between + "gids spcs 4 5 6" + between + "gids spcs 4 5 7", "9\n1\n2"},
    };
    return [=](const std::string& request) -> std::optional<std::string> {
        if (request.find(failing) != std::string::npos) return std::nullopt;
        for (const auto& [question, answer] : answers)
            if (request == "execute\n" + question) return answer;
        // An unknown question gets an empty answer, not a failure. That includes the dump, so the
        // walk starts.
        return "";
    };
}

} // namespace

TEST(SearchScriptCacheBuilder, ListsAWholeDump) {
    struct Case {
        std::string reply;
        Scripts scripts;
        std::string error;
    };
    // The header may have a trailing blank, empty lines and text after the fourth number are
    // skipped, and the result is sorted. A header alone is a valid dump without scripts, so it
    // gives an error but no walk.
    const Case cases[] = {
        {"GIDS1 \r\n\r\n2 1 1 9\r\n1 1 1 2 and more\r\n-1 0 0 1",
         {{-1, 0, 0, 1}, {1, 1, 1, 2}, {2, 1, 1, 9}},
         ""},
        {"GIDS1\n", {}, "No scripts found in scriptorium."},
    };
    for (const auto& [reply, scripts, error] : cases) {
        Game game([&](const std::string&) { return reply; });
        std::string message;
        EXPECT_EQ(ListScripts(game.connection, {}, message), scripts) << reply;
        EXPECT_EQ(message, error);
        EXPECT_EQ(game.transport->sent.size(), 1u) << "no walk after an answer";
    }

    Game game([](const std::string&) { return "GIDS1\n1 2 3 4\n1 2 3 5\n1 2 1 1"; });
    std::string message;
    EXPECT_EQ(BuildCache(game.connection, {}, message), (Species{{1, 2, 1}, {1, 2, 3}}));
}

TEST(SearchScriptCacheBuilder, WalksLevelByLevelWithoutADump) {
    // None of these counts as a dump: no text, a header in lower case, and a line with three
    // numbers instead of four.
    for (const char* dump : {"", "gids1\n1 1 1 1", "GIDS1\n1 1 1"}) {
        Game game([=, walk = WalkAnswers()](const std::string& request) {
            return request == "execute\ngids dump" ? dump : walk(request);
        });
        std::string message;
        EXPECT_EQ(ListScripts(game.connection, {}, message),
                  (Scripts{{1, 2, 3, 9}, {4, 5, 6, 1}, {4, 5, 7, 2}}));
        // One request for the dump and one for each of the four levels. This has to be counted
        // before BuildCache asks again.
        EXPECT_EQ(game.transport->sent.size(), 5u);
        EXPECT_EQ(BuildCache(game.connection, {}, message), (Species{{1, 2, 3}, {4, 5, 6}, {4, 5, 7}}));
        EXPECT_EQ(message, "");
    }
}

TEST(SearchScriptCacheBuilder, AnEngineThatEndsIsNoEmptyScriptorium) {
    // A failing dump ends with the message about families, just like a failing root.
    const std::pair<const char*, const char*> cases[] = {
        {"gids dump", "Failed to enumerate families."}, {"gids root", "Failed to enumerate families."},
        {"gids fmly", "Failed to enumerate genera."},   {"gids gnus", "Failed to enumerate species."},
        {"gids spcs", "Failed to enumerate events."},
    };
    for (const auto& [failing, error] : cases) {
        Game game(WalkAnswers(failing));
        std::string message;
        EXPECT_TRUE(ListScripts(game.connection, {}, message).empty());
        EXPECT_EQ(message, error) << failing;
    }
}

TEST(SearchScriptCacheBuilder, OlderGamesAreAskedNodeByNode) {
    // The answers hold this by reference, so setting it later makes a game fail that has worked so
    // far.
    std::string failing = "-";
    const auto answers = [&](const std::string& request) -> std::optional<std::string> {
        if (request == failing) return std::nullopt;
        if (request == "dde: gids root") return "4";
        if (request == "dde: gids fmly 4") return "1";
        if (request == "dde: gids gnus 4 1") return "3 2";
        return "9 8";
    };
    std::string message;
    Game game(answers, GameVersion::C1);
    EXPECT_EQ(ListScripts(game.connection, {}, message),
              (Scripts{{4, 1, 2, 8}, {4, 1, 2, 9}, {4, 1, 3, 8}, {4, 1, 3, 9}}));
    EXPECT_EQ(BuildCache(game.connection, {}, message), (Species{{4, 1, 2}, {4, 1, 3}}));
    EXPECT_EQ(message, "");

    failing = "dde: gids spcs 4 1 3";
    EXPECT_TRUE(ListScripts(game.connection, {}, message).empty()) << "a part is not the whole";
    EXPECT_EQ(message, "Failed to enumerate events.");

    // The first game is gone for good after its failure, so this needs a new one. It stays alive
    // and leaves just one request unanswered, which must still fail the listing.
    Game busy(answers, GameVersion::C1);
    busy.transport->comesBack = true;
    failing = "dde: gids gnus 4 1";
    EXPECT_TRUE(ListScripts(busy.connection, {}, message).empty());
    EXPECT_EQ(message, "Failed to enumerate species.");
}

TEST(SearchScriptCacheBuilder, AStopEndsAListingWithoutAWord) {
    std::stop_source source;
    Game game([&](const std::string& request) {
        // Stopping from inside an answer fixes the moment without a second thread: the dump and
        // the root are sent, the families' genera are not.
        if (request.ends_with("gids root")) source.request_stop();
        return WalkAnswers()(request);
    });
    std::string message = "before";
    EXPECT_TRUE(ListScripts(game.connection, source.get_token(), message).empty());
    EXPECT_EQ(message, "before");
    EXPECT_EQ(game.transport->sent.size(), 2u);
}

namespace {

Scripts ManyScripts(int count) {
    Scripts scripts;
    for (int event = 0; event < count; ++event)
        scripts.push_back({1, 2, 3, event});
    return scripts;
}

// What a fetch reported, in short: "p21" for progress, "." for a script, "_" for an empty one, "|" for a
// batch.
struct FetchLog {
    std::string text;
    FetchCallbacks callbacks{
        .onProgress = [this](int position, int) { text += "p" + std::to_string(position); },
        .onScript = [this](const ScriptTuple&,
                           const std::string& script) { text += script.empty() ? "_" : "."; },
        .onBatchDone = [this] { text += "|"; },
    };
};

// The sources of all scripts that a request asks for.
std::string Sources(const std::string& request) {
    std::string reply;
    // Every source is preceded by its length and nothing separates them: two scripts give "4 inst4
    // inst". Only the length tells where the next one starts.
    for (auto at = request.find("sorc"); at != std::string::npos; at = request.find("sorc", at + 1))
        reply += "4 inst";
    return reply;
}

} // namespace

TEST(SearchScriptCacheBuilder, FetchesTwentyScriptsWithARequest) {
    Game game(Sources);
    FetchLog log;
    const auto result = FetchScripts(game.connection, ManyScripts(45), {}, log.callbacks);
    const std::string twenty(20, '.');
    // 45 scripts make batches of 20, 20 and 5, and positions count from 1, hence 1, 21 and 41.
    EXPECT_EQ(log.text, "p1" + twenty + "|p21" + twenty + "|p41.....|");
    EXPECT_FALSE(result.wasStopped);
    EXPECT_EQ(result.unreadScripts, 0);
    EXPECT_EQ(game.transport->sent.size(), 3u);

    // Here a reply is the bare source without a length. Progress comes every five scripts in the
    // full batch, but for each script in the last batch of two.
    Game older([](const std::string&) { return "inst"; }, GameVersion::C2);
    log.text.clear();
    FetchScripts(older.connection, ManyScripts(22), {}, log.callbacks);
    EXPECT_EQ(log.text, "p1.....p6.....p11.....p16.....|p21.p22.|");
    EXPECT_FALSE(FetchScripts(older.connection, {}, {}, {}).wasStopped);
}

TEST(SearchScriptCacheBuilder, ScriptsOfADamagedReplyAreFetchedAlone) {
    Game game([](const std::string& request) -> std::string {
        // Two different places for "sorc" mean more than one script. Such a reply claims 9
        // characters where 4 follow, so the batch is dropped and each script is asked for again.
        // The second one, 1 2 3 1, is damaged even alone and is reported as empty.
        const bool isBatch = request.find("sorc") != request.rfind("sorc");
        return isBatch || request.find("1 2 3 1\n") != std::string::npos ? "9 inst" : "4 inst";
    });
    FetchLog log;
    EXPECT_EQ(FetchScripts(game.connection, ManyScripts(3), {}, log.callbacks).unreadScripts, 1);
    EXPECT_EQ(log.text, "p1._.|");
}

TEST(SearchScriptCacheBuilder, AStopLetsTheBatchFinish) {
    std::stop_source source;
    Game game([&](const std::string& request) {
        source.request_stop();
        return Sources(request);
    });
    FetchLog log;
    EXPECT_TRUE(FetchScripts(game.connection, ManyScripts(45), source.get_token(), log.callbacks).wasStopped);
    // The stop arrives during the first request, yet its 20 scripts and the end of the batch are
    // still reported. Nothing of the second batch is.
    EXPECT_EQ(log.text, "p1" + std::string(20, '.') + "|");
}

TEST(SearchScriptCacheBuilder, AnEngineThatIsGoneIsAskedNoMore) {
    int requests = 0;
    Game game([&](const std::string& request) -> std::optional<std::string> {
        // The first batch delivers 20 scripts and the second gets no answer. The other 980 are
        // still reported, as empty ones, but without asking for them: that would take dozens of
        // requests. A game that is gone does not count as a stop.
        if (++requests == 2) return std::nullopt;
        return Sources(request);
    });
    FetchLog log;
    const auto result = FetchScripts(game.connection, ManyScripts(1000), {}, log.callbacks);
    EXPECT_FALSE(result.wasStopped);
    EXPECT_EQ(result.unreadScripts, 980);
    EXPECT_EQ(std::ranges::count(log.text, '_'), 980);
    EXPECT_LT(game.transport->sent.size(), 5u);
}

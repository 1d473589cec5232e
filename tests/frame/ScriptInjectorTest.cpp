/*
 * Checks how scripts get into each game, against a recording connection that keeps the requests in
 * order and gives prepared answers. ScriptsToInject splits a text into blocks, and a
 * ScriptInjector takes them one by one and gathers errors, replies and a summary over all of them.
 * The fixture holds both ends: the connection that the injector uses and a pointer to the recorder
 * inside it. Connect has to come first, because the injector works on the connection it makes.
 * Later tests cover refusals, silence and a connection that goes away in between.
 */
#include "frame/ScriptInjector.h"

#include "connection/GameConnection.h"
#include "connection/RecordingConnection.h"
#include "frame/InjectText.h"

using namespace CreatureConnection;

namespace {

// A file with two event scripts, of which the game has the first already.
const std::string file = "* Ball\n"
                         "inst\n"
                         "outv 1 * one\n"
                         "scrp 2 15 1000 9\n"
                         "\tinst\n"
                         "\t* kick\n"
                         "\tstop\n"
                         "endm\n"
                         "* nothing but a comment\n"
                         "scrp 2 15 1000 1\n"
                         "endm\n"
                         "rscr\n"
                         "scrx 2 15 1000 9\n";

// Off passes an empty callback, so nobody is asked, while No passes one that refuses.
enum class Confirm { Off, Yes, No };

class FrameInjection : public testing::Test {
protected:
    // The recorder belongs to the connection after the move, so the plain pointer is taken before
    // it and holds only until the next Connect. The game lists events 9 and 12: the file's script
    // 9 meets an old one, its script 1 does not.
    void Connect(GameVersion version, Transport transport) {
        auto recording = std::make_unique<RecordingConnection>(transport);
        engine = recording.get();
        engine->specialAnswers["gids spcs 2 15 1000"] = {"9 12"};
        engine->specialAnswers["c3ds"] = {"c3ds"};
        connection = std::make_unique<GameConnection>(std::move(recording), version);
    }

    // All blocks go through one injector, so its errors and its summary cover the whole file.
    ScriptInjector Inject(Confirm confirm) {
        ScriptInjector::MayReplace mayReplace;
        if (confirm != Confirm::Off)
            mayReplace = [=, this](const std::string& classifier) {
                asked.push_back(classifier);
                return confirm == Confirm::Yes;
            };
        ScriptInjector injector(*connection, "ball.cos", mayReplace);
        for (const CosScriptBlock& script : ScriptsToInject(file))
            injector.Inject(script);
        return injector;
    }

    RecordingConnection* engine = nullptr;
    std::unique_ptr<GameConnection> connection;
    std::vector<std::string> asked;
};

} // namespace

TEST_F(FrameInjection, EachGameGetsTheScriptsInItsOwnWords) {
    using Texts = std::vector<std::string>;
    struct Case {
        GameVersion version;
        Transport transport;
        Confirm confirm;
        Texts sent;
        const char* summary;
    };
    // C3 gets the lines as they are, comments included. The older games get one line with commas
    // and without comments, as in kick and push below.
    const std::string install = "execute\n* Ball\ninst\noutv 1 * one";
    const std::string remove = "execute\n\nscrx 2 15 1000 9";
    const std::string look = "dde: gids spcs 2 15 1000";
    const std::string kick = "scrp 2 15 1000 9 inst,stop,endm";
    const std::string push = "scrp 2 15 1000 1 endm";
    const char* all = "Injected 1 install script, 2 event scripts, 1 remove script.";
    // Event scripts go first, then install, then remove, though the install script opens the file.
    // C3 gets its scripts straight away. C1 and C2 are asked for their events before each event
    // script, and the 9 that they have is removed before the new one is sent; 1 is not among 9 and
    // 12, so nothing is removed for it. After a No the old 9 stays and the rest goes on.
    const Case cases[] = {
        {GameVersion::C3,
         SharedMemory,
         Confirm::Off,
         {"scrp 2 15 1000 9\ninst\n\t* kick\n\tstop", "scrp 2 15 1000 1\n", install, remove},
         all},
        {GameVersion::C2,
         SfcSocket,
         Confirm::Off,
         {look, "scrx 2 15 1000 9", kick, look, push, "inst,outv 1", "scrx 2 15 1000 9"},
         all},
        {GameVersion::C1,
         OleAutomation,
         Confirm::Yes,
         {look, "scrx 2 15 1000 9", kick, look, push, "inst,outv 1", "scrx 2 15 1000 9"},
         all},
        {GameVersion::C2,
         SfcSocket,
         Confirm::No,
         {look, look, push, "inst,outv 1", "scrx 2 15 1000 9"},
         "Injected 1 install script, 1 event script, 1 remove script."},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(GameDisplayName(each.version));
        asked.clear();
        Connect(each.version, each.transport);
        const ScriptInjector injector = Inject(each.confirm);
        EXPECT_EQ(engine->sent, each.sent);
        EXPECT_EQ(injector.errors, std::vector<wxString>());
        EXPECT_EQ(injector.Summary(), each.summary);
        // Only script 9 would replace something, so it alone is asked about.
        EXPECT_EQ(asked, each.confirm == Confirm::Off ? Texts() : Texts{"2 15 1000 9"});
    }
}

TEST_F(FrameInjection, TellsWhatTheGameHadAndWhetherItHasTheNewScript) {
    struct Case {
        const char* request;
        RecordingConnection::Answer answer;
        std::optional<std::string> before;
        bool mayBeThere;
    };
    // The first request matches nothing, so the usual answers stand: the old script is read and
    // then replaced. A list without 9 means that there was none, which gives an empty text. A read
    // that fails with an error leaves the old script unknown but does not stop the injection,
    // whereas a read without an answer does. In the last case the game refuses the new script
    // itself, so it can't be there.
    const Case cases[] = {
        {"none", {}, "inst,endm", true},
        {"gids spcs 2 15 1000", {"12"}, "", true},
        {"dde: scrp", {"", 1}, {}, true},
        {"dde: scrp", {"", 0, false}, {}, false},
        {"scrp 2 15 1000 9 inst", {"", 1}, "inst,endm", false},
    };
    for (const auto& [request, answer, before, mayBeThere] : cases) {
        Connect(GameVersion::C2, SfcSocket);
        engine->specialAnswers["dde: scrp"] = {"inst,endm"};
        // Set after the usual answer, since some cases replace it under the same key.
        engine->specialAnswers[request] = answer;
        ScriptInjector injector(*connection, "ball.cos", {});
        const ScriptInjection injection = injector.Inject(ScriptsToInject(file)[0], true);
        EXPECT_EQ(injection.before, before) << request;
        EXPECT_EQ(injection.mayBeThere, mayBeThere) << request;
        // Counts the reads from the removal onwards. Once scrx is out the old script can't be read
        // any more, so it has to be known by then.
        const auto removed = std::ranges::find(engine->sent, "scrx 2 15 1000 9");
        EXPECT_EQ(std::count(removed, engine->sent.end(), "dde: scrp 2 15 1000 9"), 0) << "it was gone";
    }
}

TEST_F(FrameInjection, ErrorsNameTheirScriptAndLaterScriptsAreStillSent) {
    Connect(GameVersion::C3, SharedMemory);
    // The keys are parts of requests: stop is in script 9, outv 1 in the install script. The
    // number in an answer is the error code, and false means that no answer came.
    engine->specialAnswers["stop"] = {"", 1};
    engine->specialAnswers["scrp 2 15 1000 1"] = {"", 0, false};
    engine->specialAnswers["outv 1"] = {"1\xE9 "};
    engine->specialAnswers["scrx"] = {" no such script\n", 7};
    const ScriptInjector injector = Inject(Confirm::Off);
    // An error without a text shows its code, and one with a text loses the blanks and the line
    // break around it. The reply below keeps its blank at the end.
    EXPECT_EQ(injector.errors,
              (std::vector<wxString>{"[ball.cos] Event 2 15 1000 9: Error 1",
                                     "[ball.cos] Event 2 15 1000 1: Communication error with game engine.",
                                     "[ball.cos] Remove: no such script"}));
    EXPECT_EQ(injector.replies, std::vector<wxString>{wxString::FromUTF8("[ball.cos] Install: 1é ")});
    EXPECT_EQ(injector.Summary(), "Injected 1 install script.");
    EXPECT_FALSE(injector.GameIsLost());
}

// The text alone doesn't tell here whether a script failed, so the script decides. The install
// script has outv, so its 1 is a reply; scrx writes nothing, so a text after it must be an error.
TEST_F(FrameInjection, OverTcpATextIsAnErrorUnlessTheScriptWritesSome) {
    Connect(GameVersion::C3, TcpSocket);
    engine->specialAnswers["outv 1"] = {"1"};
    engine->specialAnswers["scrx"] = {"no such script"};
    const ScriptInjector injector = Inject(Confirm::Off);
    EXPECT_EQ(injector.replies, std::vector<wxString>{"[ball.cos] Install: 1"});
    EXPECT_EQ(injector.errors, std::vector<wxString>{"[ball.cos] Remove: no such script"});
}

TEST_F(FrameInjection, TellsCommandsThatWriteFromOthers) {
    Connect(GameVersion::C3, TcpSocket);
    engine->reply = std::string("a\0b", 3);
    // Commands count anywhere in the script and in upper or lower case, so DBG: Poll is found
    // after a setv. The inside of a string does not count: outv in quotes writes nothing.
    const std::pair<const char*, bool> cases[] = {
        {"mann \"inst\"", true},    {"setv va00 1 DBG: Poll", true},
        {"gids root", true},        {"brn: dmpl 1", true},
        {"dbg: outv 1", false},     {"dbg: outs \"outv\"", false},
        {"brn: setl 1 2 3", false}, {"gsub help", false},
    };
    for (const auto& [text, writes] : cases) {
        ScriptInjector injector(*connection, "ball.cos", {});
        injector.Inject(ScriptsToInject(text).front());
        const auto& answers = writes ? injector.replies : injector.errors;
        // The answer has a zero byte in it, which would end a plain literal, so the length is
        // given: 20 characters of prefix and 3 of answer make 23.
        EXPECT_EQ(answers, std::vector{wxString("[ball.cos] Install: a\0b", 23)}) << text;
    }
}

// The older games would keep the old script beside the new one.
TEST_F(FrameInjection, AScriptThatTheGameDoesNotRemoveIsNotReplaced) {
    const auto countSent = [this] {
        return std::ranges::count(engine->sent, "scrp 2 15 1000 9 inst,stop,endm");
    };
    Connect(GameVersion::C2, SfcSocket);
    // The game still lists 9 but refuses to remove it, so the new script must not be sent.
    engine->specialAnswers["scrx 2 15 1000 9"] = {"Script is in use\n", 1};
    ScriptInjector injector(*connection, "ball.cos", {});
    const ScriptInjection injection = injector.Inject(ScriptsToInject(file)[0]);
    EXPECT_EQ(injector.errors, std::vector<wxString>{"[ball.cos] Event 2 15 1000 9: Script is in use"});
    EXPECT_EQ(countSent(), 0);
    EXPECT_FALSE(injection.mayBeThere);

    // Somebody else has removed it.
    ScriptInjector later(*connection, "ball.cos", [this](const std::string&) {
        // Script 9 leaves the list while the question is open. The injector has to look again
        // after the answer: by the old list it would try the removal, which is still refused, and
        // the new script would not be sent.
        engine->specialAnswers["gids spcs 2 15 1000"] = {"12"};
        return true;
    });
    later.Inject(ScriptsToInject(file)[0]);
    EXPECT_EQ(later.Summary(), "Injected 1 event script.");
    EXPECT_EQ(countSent(), 1);
}

TEST_F(FrameInjection, AGameThatHangsIsNotWaitedForWithEachScript) {
    Connect(GameVersion::C2, SfcSocket);
    engine->specialAnswers.clear();
    engine->answers = false;
    const ScriptInjector injector = Inject(Confirm::Yes);
    EXPECT_TRUE(injector.GameIsLost());
    EXPECT_EQ(injector.errors.size(), 4u);
    // Each of the four scripts gets an error, but apart from the putv 1 probes only one request
    // goes out. Otherwise every script would cost another wait.
    EXPECT_EQ(std::ranges::count_if(engine->sent, [](auto& text) { return text != "dde: putv 1"; }), 1);
}

TEST_F(FrameInjection, NothingReachesAGameThatTookOverDuringAQuestion) {
    Connect(GameVersion::C2, SfcSocket);
    ScriptInjector injector(*connection, "ball.cos", [this](const std::string&) {
        // The question comes with script 9, the first in the order. The connection is gone after
        // it, so that script fails in spite of the Yes, and the other three fail with it.
        connection->Disconnect();
        return true;
    });
    for (const CosScriptBlock& script : ScriptsToInject(file))
        injector.Inject(script);
    EXPECT_EQ(injector.errors.size(), 4u);
    EXPECT_EQ(injector.Summary(), "Nothing was injected.");
}

TEST_F(FrameInjection, AScriptIsNotSentWhenTheGameHadNoTimeToSayWhetherItHasIt) {
    for (const char* unanswered : {"gids spcs 2 15 1000", "scrx 2 15 1000 9"}) {
        Connect(GameVersion::C2, SfcSocket);
        // The probe gets its answer, so the game counts as slow and not as lost. Either the list
        // of events or the reply to the removal stays out. In both cases the old script may still
        // be in the game, so the new one is held back.
        engine->specialAnswers["dde: putv 1"] = {"1"};
        engine->specialAnswers[unanswered] = {"", 0, false};
        const ScriptInjector injector = Inject(Confirm::Yes);
        EXPECT_EQ(std::ranges::count(engine->sent, "scrp 2 15 1000 9 inst,stop,endm"), 0) << unanswered;
        ASSERT_FALSE(injector.errors.empty());
        EXPECT_EQ(injector.errors[0], "[ball.cos] Event 2 15 1000 9: Communication error with game engine.");
        EXPECT_FALSE(injector.GameIsLost());
    }
}

/*
 * Drives the command line as a user would, by submitting lines and reading the transcript that
 * results. A frame with real connection and executor objects stands behind the session, and tests
 * that need a game put a fake engine in its place. Answers come back as pending events of the
 * application, so the tests must pump events before they look. The order of submitted lines
 * matters within a test, since history, snippets and the named game build up in one session.
 */
#include "commandline/CommandLineSession.h"

#include <wx/app.h>

#include "caos/ClassifierNames.h"
#include "commandline/SlashCommands.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "reference/ValueDecodeInfo.h"
#include "support/AppFrameStub.h"
#include "support/FakeEngine.h"
#include "support/SmallSyntax.h"
#include "support/TemporaryHome.h"

namespace {

class ConnectingFrame : public AppFrameStub {
public:
    // The stub's pointers are aimed at members of this class, so code that gets the frame uses
    // these objects for as long as the frame lives.
    ConnectingFrame() {
        gameConnection = &connection;
        asyncExecutor = &executor;
        AppFrameStub::syntax = &words;
        classifierNames = &names;
        decodeInfo = &tables;
    }
    // An open connection is reused, but the executor is configured each time. That lets a test
    // disconnect the executor alone and bring it back with this call.
    bool EnsureConnected() override {
        if (!connection.IsOpen() && !connection.Connect(gameVersion)) return false;
        executor.ConfigureForGame(connection.GetEngine());
        return true;
    }

    GameConnection connection;
    AsyncGameExecutor executor;
    CAOSSyntax words = SmallSyntax();
    ClassifierNames names;
    ValueDecodeInfo tables;
};

class CommandlineSession : public testing::Test, public CommandLineObserver {
protected:
    void OnStoreChanged() override { ++storeChanges; }
    void OnSessionClosing() override {}

    // What the command line says to a line, its echo apart.
    std::string Said(const wxString& line, std::size_t lines = 1) {
        const std::size_t before = session->Transcript().size() + 1;
        session->Submit(line);
        for (int i = 0; i < 1000 && session->Transcript().size() < before + lines; ++i) {
            wxTheApp->ProcessPendingEvents();
            wxMilliSleep(5);
        }
        std::string said;
        for (std::size_t i = before; i < session->Transcript().size(); ++i)
            said += (said.empty() ? "" : "|") + session->Transcript()[i].text.utf8_string();
        return said;
    }

    // The home folder is made before the session and removed after it, because members are built
    // in this order and destroyed in reverse.
    TemporaryHome home;
    ConnectingFrame frame;
    std::unique_ptr<CommandLineSession> session = std::make_unique<CommandLineSession>(frame);
    int storeChanges = 0;
};

} // namespace

TEST_F(CommandlineSession, AnswersWithoutAGame) {
    // A blank line gives false and adds nothing to the one line the transcript starts with. Both
    // forms of exit give true, with or without the slash and in either case.
    EXPECT_FALSE(session->Submit(" \t\n"));
    EXPECT_EQ(session->Transcript().size(), 1u);
    EXPECT_TRUE(session->Submit("EXIT"));
    EXPECT_TRUE(session->Submit("/exit"));

    EXPECT_EQ(Said("? "), "Nothing to evaluate. Usage: ?<expression>");
    EXPECT_EQ(Said("/ help"), "Expected a command name after '/'.");
    EXPECT_EQ(Said("/nosuch"), "Unknown command '/nosuch'. Type /help for the list.");
    EXPECT_EQ(Said("* only a comment"), "Nothing to send.");
    EXPECT_EQ(Said("/HELP /exit"), "/exit\n      Close the command line. A bare \"exit\" does the same.");
    EXPECT_EQ(Said("/whatis 2 15"), "Usage: /whatis <family> <genus> <species>");
    EXPECT_EQ(Said("/decode stim 0 12"), "Usage: /decode <command> [parameter] <value>");
    EXPECT_EQ(Said("/game c4"), "Usage: /game [c1|c2|c3|cv|sm]");
    EXPECT_EQ(Said("/game"), "Targeting Creatures 3 / Docking Station (not connected).");
    // The command is in the history before it runs, so it lists itself first.
    EXPECT_EQ(Said("/history 2"), "Last 2 command(s), most recent first:\n  /history 2\n  /game\n");
    // The count is fixed here, so adding or removing a built-in command means changing this
    // number.
    EXPECT_EQ(SlashCommands().size(), 21u);
}

TEST_F(CommandlineSession, TellsWhenCommandsNoLongerGoToTheGameThatItNamed) {
    session->SetGame(GameVersion::CV);
    // A switch is announced only if the transcript has named a game that is now wrong. "/game"
    // names one below, and clearing the transcript takes that away again, so the last switch is
    // silent.
    EXPECT_EQ(session->Transcript().size(), 1u) << "it named none";
    Said("/game");
    session->SetGame(GameVersion::C2);
    EXPECT_EQ(session->Transcript().back().text, "Now targeting Creatures 2.");
    session->ClearTranscript();
    session->SetGame(GameVersion::C3);
    EXPECT_EQ(session->Transcript().size(), 1u);
}

TEST_F(CommandlineSession, SavesWhatTheUserTyped) {
    session->AddObserver(this);
    // The comment is cut and the line break becomes a space, but the two blanks inside the quotes
    // must survive.
    EXPECT_EQ(Said("/add hi outs \"x  y\" * greets\noutv 1"), "Saved snippet 'hi' for C3/DS.");
    EXPECT_EQ(session->Store().Snippets().front().body, "outs \"x  y\" outv 1");
    EXPECT_EQ(Said("/sub add norn 4  1 0"), "Saved substitution 'norn' for C3/DS.");
    EXPECT_EQ(Said("/sub"), "Saved substitutions:\n  $norn\n      4  1 0\n");
    // Two saves have counted so far, and the listing has not. Further down the refused commands
    // add nothing and the deletion makes it 3.
    EXPECT_EQ(storeChanges, 2);
    EXPECT_EQ(Said("/add help outv 1"), "/help is a built-in command. Choose another name.");
    EXPECT_EQ(Said("/add"), "Usage: /snip add <name> <caos>");
    EXPECT_EQ(Said("/del nosuch"), "No snippet named 'nosuch'.");
    EXPECT_EQ(Said("/DEL HI"), "Deleted snippet 'HI'.\nIt was: outs \"x  y\" outv 1");
    EXPECT_EQ(storeChanges, 3);

    wxString error;
    // The flag saves the snippet for all games. One saved for C3/DS then hides it, so the first
    // "/del" uncovers it and the second removes it.
    session->Store().SaveSnippet("heal", "outv 1", true, error);
    EXPECT_EQ(Said("/add heal outv 2"), "Saved snippet 'heal' for C3/DS.\nIt was: outv 1");
    // Saving the same body again loses nothing, so the old text is not shown.
    EXPECT_EQ(Said("/add heal outv 2"), "Saved snippet 'heal' for C3/DS.");
    EXPECT_EQ(Said("/del heal"),
              "Deleted snippet 'heal'. The one for all games is used again.\nIt was: outv 2");
    EXPECT_EQ(Said("/del heal"), "Deleted snippet 'heal'.\nIt was: outv 1");
    // A line with a slash, even after a blank, starts a new command, while other lines continue
    // the one before. Three commands give three answers to wait for.
    EXPECT_EQ(Said("/add a outv 1\noutv 2\n /add b outv 3\n/nosuch", 3),
              "Saved snippet 'a' for C3/DS.|Saved snippet 'b' for C3/DS.|"
              "Unknown command '/nosuch'. Type /help for the list.");
    EXPECT_EQ(session->Store().Snippets().front().body, "outv 1 outv 2");
    session->RemoveObserver(this);
}

TEST_F(CommandlineSession, PrintsWhatTheGameAnswers) {
    FakeEngine engine;
    engine.Answer("outv 3", "3");
    // This reply makes the session go on to "outs va00", so the user sees just the form that
    // worked.
    engine.Answer("outv va00", "Incompatible type: decimal expected");
    engine.Answer("outs va00", "text");
    engine.Answer("setv va00 1", "broken", 5);
    // The engine ends on this script, so it has to be the last one sent.
    engine.AnswerWith("setv va00 2", {.fault = FakeEngine::Fault::Die});

    // The first of the two lines shows what was really sent, as it differs from what was typed. A
    // command sent unchanged gives its answer alone.
    EXPECT_EQ(Said("?3", 2), "outv 3|3");
    EXPECT_EQ(Said("va00", 2), "outs va00|text");
    EXPECT_EQ(Said("setv va00 1"), "Error 5: broken");
    Said("/add twice outv %1 outv %2", 1);
    engine.Answer("outv 1 outv 2", "12");
    EXPECT_EQ(Said("/twice 1 2", 2), "outv 1 outv 2|12");
    Said("/add three ?3");
    EXPECT_EQ(Said("/three", 2), "outv 3|3");
    // The snowman cannot be sent to the game. Just the first nine characters are compared, the
    // length of "Not sent.".
    EXPECT_EQ(Said(wxString::FromUTF8("outs \"\xE2\x98\x83\"")).substr(0, 9), "Not sent.");
    EXPECT_EQ(Said("/game"), "Targeting Creatures 3 / Docking Station (connected).");
    EXPECT_EQ(Said("setv va00 2"),
              "Communication error with the game engine.\nReason: Engine process has exited");
}

TEST_F(CommandlineSession, KnowsWhenTheGameHasEnded) {
    FakeEngine engine;
    engine.Answer("outv 3", "3");
    // This opens the connection, without which the last check would pass for the wrong reason.
    Said("outv 3");
    engine.Kill();
    EXPECT_EQ(Said("/game"), "Targeting Creatures 3 / Docking Station (not connected).");
}

TEST_F(CommandlineSession, SendsOneScriptAtATime) {
    FakeEngine engine;
    const char* refusal = "Not sent. These are several scripts. Inject them from a script window.";
    for (const char* scripts : {"scrp 2 13 4 9\nkill ownr\nendm\nscrp 2 13 4 10\nkill ownr\nendm",
                                "new: simp 2 13 4 \"ball\" 1 0 0\nrscr\nkill ownr"})
        EXPECT_EQ(Said(scripts), refusal) << scripts;
    // Here "rscr" is quoted text and starts no second script, so the line goes to the engine.
    engine.Answer("iscr outs \"rscr\" endm", "rscr");
    EXPECT_EQ(Said("iscr outs \"rscr\" endm"), "rscr");
}

TEST_F(CommandlineSession, TellsWhichCommandsAGameSwitchLeftWithoutAnswer) {
    FakeEngine engine;
    // The delay keeps the answer outstanding while the executor is disconnected.
    engine.AnswerWith("setv va00 1", {.text = "late", .delayMs = 200});
    session->Submit("setv va00 1");
    frame.executor.Disconnect();
    const std::size_t lines = session->Transcript().size();
    // Sixty rounds of 10 ms outlast the delay of 200 ms, so a late answer that still got through
    // would show up as a third line.
    for (int i = 0; i < 60; ++i) {
        wxTheApp->ProcessPendingEvents();
        wxMilliSleep(10);
    }
    ASSERT_EQ(session->Transcript().size(), lines + 2);
    EXPECT_EQ(session->Transcript()[lines].text, "setv va00 1");
    EXPECT_EQ(session->Transcript()[lines + 1].text,
              "Creatures 3 / Docking Station had not answered yet. The script may not have run.");

    // The executor must be set up again after the disconnect before another script can be left
    // waiting.
    frame.EnsureConnected();
    session->Submit("setv va00 1");
    session.reset(); // its answer finds nobody
    // The wait goes on past the delay so that the answer arrives while the test still runs, with
    // the session already gone.
    for (int i = 0; i < 60; ++i) {
        wxTheApp->ProcessPendingEvents();
        wxMilliSleep(10);
    }
}

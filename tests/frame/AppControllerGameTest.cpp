/*
 * Drives the main window against fake engines and temporary game folders, to check which game it
 * connects to and whose data it uses. A test starts engines, chooses menu commands or calls the
 * frame, and then looks at the status bar, the title, the dictionary, the transcript and the
 * requests that each engine received. Engines held by pointer can be ended in the middle of a
 * test. Connections and searches may finish later, so many checks wait for their result.
 */
#include <algorithm>
#include <csignal>
#include <filesystem>

#include "DataDirectoryManager.h"
#include "app/CommandIds.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSSyntax.h"
#include "caos/ClassifierNames.h"
#include "commandline/CommandLineSession.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/EngineChoice.h"
#include "connection/GameConnection.h"
#include "connection/LoadedWorld.h"
#include "reference/ValueDecodeInfo.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

namespace {

class FrameGame : public MainWindowTest {
protected:
    // Runs after the test body, so engines that are local to it have ended. The kept data must go,
    // or the next test would find this one's dictionary. One test turns the folder into a link;
    // remove_all then removes the link and does not follow it.
    ~FrameGame() override {
        ClearGameInstallation();
        std::filesystem::remove_all((GetUserDataDir() + "/data").utf8_string());
    }

    // Four words that the dictionaries here have in common, and one that tells them apart.
    static std::string DictionaryWith(const std::string& word) {
        std::string lines;
        for (const char* name : {"doif", "setv", "targ", "wait", word.c_str()})
            lines += std::string("command|") + name + "|i|Own|same|Own word of this game.\n";
        return lines;
    }

    // A folder of a game whose language has a word of its own.
    static void WriteGame(const TestFolder& folder, const std::string& name, const std::string& word) {
        // The two directories are relative to the game's folder. Each source adds something
        // recognisable: the dictionary a word, the classifier list a name for 2 8 2, and the
        // catalogue one for 2 77 5.
        folder.Write("machine.cfg", "\"Game Name\" \"" + name +
                                        "\"\n\"Main Directory\" \"Main\"\n"
                                        "\"Catalogue Directory\" \"Catalogue\"\n");
        folder.Write("Main/CAOS.syntax", DictionaryWith(word));
        folder.Write("Main/ClassifierNames.txt", "2|8|2|golden apple\n");
        folder.Write("Catalogue/Own.catalogue", "TAG \"Agent Help 2 77 5\"\n\"Honey jar\"\n\"Sweet\"\n");
    }

    // What the transcript says about a game that takes another one's place.
    std::string News() {
        // Gives the first such line, so a second replacement in the same window would not be seen.
        // An empty result means that no game was replaced.
        for (const TranscriptLine& line : frame->GetCommandLineSession()->Transcript())
            if (line.text.Contains(" instead.")) return line.text.utf8_string();
        return {};
    }

    bool Knows(const char* word) { return frame->GetSyntax().FindCommand(word) != nullptr; }
    std::string Title() { return frame->GetTitle().utf8_string(); }
    static bool HasOwnCopy(const wxString& name) {
        return wxFileExists(GetUserDataDir() + "/data/c3/" + name);
    }
    static std::unique_ptr<FakeEngine> Start(const std::string& name, const TestFolder& folder) {
        return std::make_unique<FakeEngine>(FakeEngine::Setup{.gameName = name, .folder = folder.path});
    }
};

} // namespace

TEST_F(FrameGame, TheDataOfTheGameThatRunsIsUsedAndKept) {
    const TestFolder folder;
    WriteGame(folder, "Docking Station", "jamm");
    folder.Write("Main/caos.oe", "1\n");
    auto engine = Start("Docking Station", folder);
    Choose(CommandId::FileGameC3DS);
    EXPECT_EQ(Title(), "Naro DOVO Diro - Docking Station");
    EXPECT_TRUE(Knows("jamm"));
    EXPECT_TRUE(frame->GetReference().Find("jamm"));
    EXPECT_EQ(frame->GetClassifierNames().SpeciesName(2, 8, 2), "golden apple");
    // The game's own list has no entry for 2 7, so its names add to the others and do not displace
    // them.
    EXPECT_EQ(frame->GetClassifierNames().GenusName(2, 7), "flower");
    EXPECT_EQ(frame->GetClassifierNames().SpeciesName(2, 77, 5), "Honey jar");
    EXPECT_TRUE(HasOwnCopy("caos.syntax") && HasOwnCopy("caos.oe"));

    // Another game has its own language, even while this one runs.
    Choose(CommandId::FileGameCV);
    EXPECT_FALSE(Knows("jamm"));
    // The running engine is a Docking Station, so its dictionary must not be kept as that of
    // Creatures Village.
    EXPECT_FALSE(wxFileExists(GetUserDataDir() + "/data/cv/caos.syntax"));
    EXPECT_NE(frame->GetClassifierNames().SpeciesName(2, 77, 5), "Honey jar");
    Choose(CommandId::FileGameC2);
    EXPECT_FALSE(Knows("jamm"));
    EXPECT_TRUE(frame->GetReference().loaded);
    EXPECT_EQ(Title(), "Naro DOVO Diro - Creatures 2");
    EXPECT_EQ(Status(ConnectionField), "Disconnected");

    // With the engine gone there is no game to ask, which is the case for which the copy under
    // data/c3 is kept.
    engine.reset();
    Choose(CommandId::FileGameC3DS);
    EXPECT_TRUE(Knows("jamm"));
}

TEST_F(FrameGame, ADictionaryOfTheUsersOwnStays) {
    const TestFolder folder, elsewhere;
    WriteGame(folder, "Docking Station", "jamm");
    const auto engine = Start("Docking Station", folder);
    const std::filesystem::path data = (GetUserDataDir() + "/data/c3").utf8_string();
    // Makes the whole data folder a link to elsewhere, so what the test writes to elsewhere/c3 is
    // what the program finds as the user's copy.
    std::filesystem::create_directory_symlink(elsewhere.path, data.parent_path());
    elsewhere.Write("c3/caos.oe", "1\n");
    const std::string damaged(10, '\0');
    // Puts a dictionary in the user's place, chooses the game and returns what the file holds
    // afterwards. The running game's own word must be known each time, whatever becomes of the
    // file.
    const auto afterChoice = [&](const std::string& content) {
        elsewhere.Write("c3/caos.syntax", content);
        Choose(CommandId::FileGameC3DS);
        EXPECT_TRUE(Knows("jamm"));
        return elsewhere.Read("c3/caos.syntax");
    };
    // Both texts stay, even the one that is no proper dictionary. Ten NULs, in contrast, are
    // replaced by the game's dictionary, and caos.oe goes with the old file, because this game has
    // none.
    for (const std::string& own : {DictionaryWith("mine"), std::string("half-written")})
        EXPECT_EQ(afterChoice(own), own);
    EXPECT_TRUE(HasOwnCopy("caos.oe"));
    EXPECT_EQ(afterChoice(damaged), DictionaryWith("jamm"));
    EXPECT_FALSE(HasOwnCopy("caos.oe"));

    elsewhere.Write("archive", damaged);
    // The file has to go first, since create_symlink fails if the name is taken. The link leads to
    // damaged content, which would be replaced in a plain file but must stay untouched here.
    std::filesystem::remove(data / "caos.syntax");
    std::filesystem::create_symlink(elsewhere.path / "archive", data / "caos.syntax");
    Choose(CommandId::FileGameC3DS);
    EXPECT_EQ(elsewhere.Read("archive"), damaged) << "what a link leads to";
}

TEST_F(FrameGame, ADamagedDictionaryIsPassedOver) {
    const TestFolder folder;
    WriteGame(folder, "Docking Station", "jamm");
    folder.Write("Main/CAOS.syntax", "not a dictionary\n");
    const wxString kept = GetUserDataDir() + "/data/c3/caos.syntax";
    const auto engine = Start("Docking Station", folder);
    Choose(CommandId::FileGameC3DS);
    EXPECT_TRUE(Knows("setv")) << "from the shipped one";
    EXPECT_FALSE(wxFileExists(kept));
    // No copy was kept, so the folder may not exist yet.
    wxFileName::Mkdir(wxPathOnly(kept), wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL);
    wxFile(kept, wxFile::write).Write("damaged, too");
    Choose(CommandId::FileGameC3DS);
    EXPECT_TRUE(Knows("setv"));
    frame->ShowErrorOutput();
    Settle();
    // The game's dictionary is passed over at both choices but reported once. The kept copy is
    // reported at the second choice, when it is damaged as well.
    EXPECT_EQ(ErrorOutput(),
              "Another dictionary is used, since this one is damaged: " +
                  (folder.path / "Main/CAOS.syntax").string() +
                  "\nAnother dictionary is used, since this one is damaged: " + kept.utf8_string());
}

TEST_F(FrameGame, RefreshSyntaxReadsTheEnginesDictionaryAgain) {
    Choose(CommandId::FileGameC1);
    Choose(CommandId::FileRefreshSyntax);
    Choose(CommandId::FileGameC3DS);
    // One answer is for the refresh without an engine, the other for the refresh after the
    // dictionary was removed. The refreshes between them succeed and need none.
    ModalAnswers answers{wxID_OK, wxID_OK};
    Choose(CommandId::FileRefreshSyntax);
    const TestFolder folder;
    WriteGame(folder, "Docking Station", "jamm");
    const auto engine = Start("Docking Station", folder);
    Choose(CommandId::FileRefreshSyntax);
    EXPECT_TRUE(Knows("jamm"));
    folder.Write("Main/CAOS.syntax", DictionaryWith("jell"));
    Choose(CommandId::FileRefreshSyntax);
    EXPECT_TRUE(Knows("jell"));
    std::filesystem::remove(folder.path / "Main/CAOS.syntax");
    Choose(CommandId::FileRefreshSyntax);
    // A failed refresh leaves the words that were loaded before.
    EXPECT_TRUE(Knows("jell"));
    EXPECT_EQ(answers.messages.front(), "Could not find the engine's Main Directory.");
    EXPECT_TRUE(answers.messages.back().StartsWith("Failed to load syntax from:\n"));
}

TEST_F(FrameGame, TheWindowFollowsTheGameThatItReaches) {
    Choose(CommandId::FileGameC3DS);
    EXPECT_EQ(Status(ConnectionField), "Disconnected");
    const TestFolder folder;
    WriteGame(folder, "Creatures Village", "jamm");
    auto village = Start("Creatures Village", folder);
    // Set before the connection is made, since the window asks for the edition while connecting.
    village->Answer("outv eame \"engine_orvane_edition\"", "7");
    ASSERT_TRUE(frame->EnsureConnected());
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::CV);
    EXPECT_EQ(Status(ConnectionField), "Connected: Creatures Village");
    EXPECT_TRUE(Knows("jamm"));
    EXPECT_TRUE(frame->HasExtendedDebugSupport());

    // Refresh finds what runs now.
    village.reset();
    const FakeEngine engine;
    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3);
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station");
    // The answer of the engine before must not be carried over to this one.
    EXPECT_FALSE(frame->IsOrvaneEdition());
}

TEST_F(FrameGame, RefreshDoesNotWaitLongForAGameThatHangs) {
    const FakeEngine engine;
    Choose(CommandId::FileGameC3DS);
    const auto timeOf = [](const auto& wait) {
        const auto start = std::chrono::steady_clock::now();
        wait();
        return std::chrono::steady_clock::now() - start;
    };
    // A busy machine can make any answer late.
    EXPECT_TRUE(WaitUntil([&] {
        return timeOf([&] { frame->GetGameConnection().IsAnswering(); }) < std::chrono::milliseconds(100);
    }));
    // A stopped process still exists but answers nothing, which is how a hanging game looks from
    // outside.
    kill(engine.ProcessId(), SIGSTOP);
    // The second round shows that a refresh is just as short when the one before has already
    // failed. The checks do not end the test, so the process is continued in any case.
    for (int i = 0; i < 2; ++i) {
        EXPECT_LT(timeOf([&] { Choose(CommandId::ScriptoriumRefresh); }), std::chrono::seconds(4));
        EXPECT_EQ(Status(ConnectionField), "Disconnected");
        EXPECT_TRUE(ErrorOutput().starts_with("Cannot connect to game engine.\nReason: ")) << ErrorOutput();
    }
    kill(engine.ProcessId(), SIGCONT);
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField) == "Connected: Docking Station"; }))
        << "once the Scriptorium has its answer";
}

TEST_F(FrameGame, ACommandIsAnsweredWhileTheQuestionForTheWorldWaits) {
    FakeEngine engine({.transport = FakeEngine::Transport::Tcp});
    engine.AnnouncePort();
    ASSERT_TRUE(frame->EnsureConnected());
    // The question for the world never gets its answer. If it held up the queue, the command
    // posted after it would miss the limit of four seconds.
    engine.AnswerWith(worldQuery, {.fault = FakeEngine::Fault::Stall});
    frame->LookForOtherWorld({});
    bool isAnswered = false;
    const auto start = std::chrono::steady_clock::now();
    frame->GetAsyncExecutor().Post("outv 1",
                                   [&](bool answered, const std::string&, int) { isAnswered = answered; });
    EXPECT_TRUE(WaitUntil([&] { return isAnswered; }));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

TEST_F(FrameGame, QueuedRequestsReachTheEngineThatTheWindowShows) {
    const FakeEngine creatures({.gameName = "Creatures 3"});
    Choose(CommandId::FileGameC3DS);
    // Starts after the window has connected, so it must be left alone although it is a game of the
    // same version.
    const FakeEngine station;
    EXPECT_EQ(Status(ConnectionField), "Connected: Creatures 3");
    frame->GetAsyncExecutor().Post("outv 1", {});
    EXPECT_TRUE(creatures.WaitForRequest("execute\noutv 1"));

    frame->EndConnection();
    EXPECT_EQ(Status(ConnectionField), "Disconnected");
    // What remains is the name of the game without a particular copy, so a request in the queue
    // has no engine to go to.
    EXPECT_TRUE(frame->GetEngine().NamesOnlyGame());
    EXPECT_EQ(frame->GetEngine().gameName, "Creatures 3");
    // Starts as true, because the callback is expected to report false; otherwise a callback that
    // never came would look like success.
    bool answered = true;
    frame->GetAsyncExecutor().Post("outv 2", [&](bool done, const std::string&, int) { answered = done; });
    EXPECT_TRUE(WaitUntil([&] { return !answered; }));
    EXPECT_TRUE(station.Requests().empty());
}

TEST_F(FrameGame, AChosenCopyStaysChosenWhenItEnds) {
    const TestFolder folder;
    WriteGame(folder, "My Village", "jamm");
    auto village = Start("My Village", folder);
    const FakeEngine dockingStation;
    // The engines in the menu have consecutive ids. Here 0 is Docking Station and 1 is My Village.
    const auto item = [&](int index) {
        return frame->GetMenuBar()->FindItem(CommandId::FirstEngine + index);
    };
    Choose(CommandId::FileConnectRescan);
    // This search may find either game, and its result must not override the choice made right
    // after it.
    frame->StartGameDetection(); // looks for any game
    Choose(CommandId::FirstEngine + 1);
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField) == "Connected: My Village"; }))
        << Status(ConnectionField);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::CV);
    EXPECT_TRUE(item(1)->IsChecked());

    village.reset();
    Choose(CommandId::FileConnectRescan);
    // The copy no longer runs but stays in the menu with its mark, since the user's choice still
    // stands.
    EXPECT_TRUE(item(1) && item(1)->IsChecked());
    ModalAnswers answers{wxID_OK};
    Choose(CommandId::FirstEngine + 1);
    EXPECT_EQ(answers.messages.back(), "This copy is not running.");
    // No engine has this place in the list. The one prepared answer is used up, so no second
    // dialog may appear.
    Choose(CommandId::FirstEngine + 20);

    Choose(CommandId::FileConnectAuto);
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField) == "Connected: Docking Station"; }))
        << Status(ConnectionField);
    // The automatic choice gives up the copy, and with a single running engine nothing has the
    // second place any more.
    EXPECT_FALSE(item(1));
}

TEST_F(FrameGame, TheWindowKeepsToItsCopyWhileThatRuns) {
    const auto start = [] {
        auto engine =
            std::make_unique<FakeEngine>(FakeEngine::Setup{.transport = FakeEngine::Transport::Tcp});
        engine->AnnouncePort();
        return engine;
    };
    auto first = start();
    ASSERT_TRUE(frame->EnsureConnected());
    // Announces its port after the first, so a program that simply followed the latest
    // announcement would go to this one.
    const auto second = start();
    frame->NewCaosScriptWithText("ball.cos", "scrp 2 15 1000 9\ninst\nendm\n", -1, -1, -1, -1, true);
    preferences.confirmReplaceScript = false;
    // Counts equal requests before and after, since the same script is sent several times; exactly
    // one more must have arrived at this engine.
    const auto injectInto = [&](const FakeEngine& engine) {
        const std::string script = "scrp 2 15 1000 9\ninst\nendm";
        const auto before = std::ranges::count(engine.Requests(), script);
        Choose(CommandId::InjectEvent);
        return std::ranges::count(engine.Requests(), script) == before + 1;
    };
    // A delay of two seconds makes the engine seem gone during the refresh. The quick answer is
    // restored before the injection, which must still reach the same copy.
    first->AnswerWith("outs \"c3ds\"", {.text = "c3ds", .delayMs = 2000});
    Choose(CommandId::ScriptoriumRefresh);
    first->Answer("outs \"c3ds\"", "c3ds");
    EXPECT_TRUE(injectInto(*first)) << "it was only busy";
    frame->StartGameDetection();
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField).starts_with("Connected: "); }));
    EXPECT_TRUE(injectInto(*first));
    // Going to another game and back must not lose the copy that the window had.
    frame->SetGameVersion(GameVersion::C2); // as a document does
    frame->SetGameVersion(GameVersion::C3);
    EXPECT_TRUE(injectInto(*first));
    EXPECT_EQ(News(), "");

    // Taken now, because the news names the folder after the engine object is gone.
    const std::string folder = first->Folder().string();
    first.reset();
    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_TRUE(injectInto(*second));
    EXPECT_EQ(News(), "Docking Station in " + folder + " is not running. Connected to Docking Station in " +
                          second->Folder().string() + " instead.");
}

TEST_F(FrameGame, OfSeveralGamesTheProgramBeginsWithTheUsersOwn) {
    const auto start = [](const std::string& name) {
        return std::make_unique<FakeEngine>(
            FakeEngine::Setup{.transport = FakeEngine::Transport::Tcp, .gameName = name});
    };
    const auto others = start("Docking Station");
    auto own = start("Sea-Monkeys");
    preferences.defaultGameVersion = GameVersion::SM;
    // Closes the window and opens a new one, as at a new start of the program. Destroy leaves the
    // deletion of a frame to the event loop, so Settle has to come before Open.
    const auto beginsWith = [&](const std::string& name) {
        frame->Destroy();
        Settle();
        Open();
        return WaitUntil([&] { return Status(ConnectionField) == "Connected: " + name; });
    };
    EXPECT_TRUE(beginsWith("Sea-Monkeys")) << Status(ConnectionField);
    // Without the preferred game the program takes the one that runs. This is no replacement to
    // report, as the empty news shows.
    own.reset();
    EXPECT_TRUE(beginsWith("Docking Station")) << Status(ConnectionField);
    EXPECT_EQ(News(), "") << "nobody has asked for the other one";
}

TEST_F(FrameGame, OfSeveralCopiesTheProgramBeginsWithTheOneThatWasUsedLast) {
    const auto start = [](const std::string& name) {
        return std::make_unique<FakeEngine>(
            FakeEngine::Setup{.transport = FakeEngine::Transport::Tcp, .gameName = name});
    };
    const auto connectsTo = [this](const std::string& name) {
        return WaitUntil([&] { return Status(ConnectionField) == "Connected: " + name; });
    };
    auto used = start("Creatures 3");
    // This connection makes Creatures 3 the game used last, which the new windows below have to
    // remember.
    frame->StartGameDetection();
    EXPECT_TRUE(connectsTo("Creatures 3")) << Status(ConnectionField);
    const auto usual = start("Docking Station");
    const auto startProgramAgain = [this] {
        frame->Destroy();
        Settle();
        Open();
    };
    startProgramAgain();
    EXPECT_TRUE(connectsTo("Creatures 3")) << Status(ConnectionField);
    // The remembered game has ended, so the new window must accept the other one and not wait for
    // it.
    used.reset();
    startProgramAgain();
    EXPECT_TRUE(connectsTo("Docking Station")) << Status(ConnectionField);
    EXPECT_EQ(News(), "") << "nobody has asked for the other one";
}

TEST_F(FrameGame, WhoeverHasSeveralCopiesSeesWhichOneItIs) {
    const TestFolder games;
    const auto start = [&](const std::string& folder) {
        games.Write(folder + "/machine.cfg", "\"Game Name\" \"Docking Station\"\n");
        FakeEngine::Setup setup{.transport = FakeEngine::Transport::Tcp, .folder = games.path / folder};
        return std::make_unique<FakeEngine>(setup);
    };
    // The & would mark a shortcut letter in a wxWidgets label, so this name also shows whether it
    // comes through unchanged.
    auto first = start("Games/Tom & Jo");
    first->AnnouncePort();
    ASSERT_TRUE(frame->EnsureConnected());
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station");

    const auto second = start("Games/ds-2");
    Choose(CommandId::FileConnectRescan); // as when the user comes back from the game
    // A second copy of the same name makes the name ambiguous, so the last two parts of the folder
    // are added. With one copy they were left out.
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station - Games/Tom & Jo");
    EXPECT_EQ(Title(), "Naro DOVO Diro - Docking Station - Games/Tom & Jo");

    first.reset();
    // Connects to the second copy, so that the program knows both before the window is closed.
    Choose(CommandId::ScriptoriumRefresh);
    frame->Destroy(); // on the next day only one runs
    Settle();
    Open();
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField).starts_with("Connected: "); }));
    // One copy runs, but the folder of the other still exists, so the user still has two and needs
    // to see which one this is.
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station - Games/ds-2");

    // Once that folder is gone a single copy is left, and the short name is enough again.
    std::filesystem::remove_all(games.path / "Games/Tom & Jo");
    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station");
}

TEST_F(FrameGame, AnotherCopyGetsNothingUntilTheUserAsksForAConnection) {
    auto first = std::make_unique<FakeEngine>(FakeEngine::Setup{.transport = FakeEngine::Transport::Tcp});
    first->AnnouncePort();
    ASSERT_TRUE(frame->EnsureConnected());
    frame->ShowScriptorium();
    FakeEngine second({.transport = FakeEngine::Transport::Tcp});
    second.AnnouncePort();
    frame->NewCaosScriptWithText("ball.cos", "scrp 2 15 1000 9\ninst\nendm\n", -1, -1, -1, -1, true);
    // Taken while the first engine still exists, since its folder is part of the message.
    const std::string ended = "Docking Station in " + first->Folder().string() + " is not running";

    // The first copy ends while the window is at another game, so the change back has to notice
    // that it is gone and must not take the second in its place.
    frame->SetGameVersion(GameVersion::C2); // as a document does
    first.reset();
    frame->SetGameVersion(GameVersion::C3);
    Wait(500); // the Scriptorium looks for its scripts
    Choose(CommandId::InjectEvent);
    frame->GetCommandLineSession()->Submit("outv 42");
    // A request that should not come cannot be waited for, so the test gives it time to arrive.
    // The text after the check is evaluated on failure alone, when there is a first request to
    // show.
    Wait(500);
    EXPECT_TRUE(second.Requests().empty()) << second.Requests().front();
    EXPECT_NE(ErrorOutput().find("Reason: " + ended), std::string::npos) << ErrorOutput();

    // Refresh is the user's own wish for a connection, so it may go on to the other copy; it has
    // to say so, and then the script is sent there.
    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station");
    EXPECT_NE(ErrorOutput().find(ended + ". Connected to Docking Station in " + second.Folder().string()),
              std::string::npos)
        << ErrorOutput();
    Choose(CommandId::InjectEvent);
    EXPECT_TRUE(second.WaitForRequest("scrp 2 15 1000 9\ninst\nendm"));
}

TEST_F(FrameGame, RefreshGoesOnToAnotherGame) {
    frame->SetGameVersion(GameVersion::C2); // as a document does
    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_TRUE(ErrorOutput().starts_with("Cannot connect to game engine.\nReason: Creatures 2 is not"))
        << ErrorOutput();
    auto station = std::make_unique<FakeEngine>();
    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station");
    EXPECT_EQ(News(), "Creatures 2 is not running. Connected to Creatures 3 / Docking Station instead.");
    station.reset();
    // Reached in another way than the engine before, so the window has to change the transport as
    // well as the game.
    const FakeEngine creatures({.transport = FakeEngine::Transport::SfcCaos,
                                .legacyGame = 1,
                                .port = 20101,
                                .executableName = "creatures"});
    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_EQ(Status(ConnectionField), "Connected: Creatures 1");
}

TEST_F(FrameGame, AChosenCopyTurnsTheWindowAtOnceAndGivesWayToAGameThatIsNamed) {
    const FakeEngine station, seaMonkeys({.gameName = "Sea-Monkeys"});
    ASSERT_TRUE(frame->EnsureConnected());
    Choose(CommandId::FileConnectRescan);
    frame->StartGameDetection(); // for the game before
    // The event is sent directly and the version checked right after it: the window has to turn at
    // once, while the connection may come later. The search started above is for the old game and
    // must not turn it back.
    wxCommandEvent choice(wxEVT_MENU, CommandId::FirstEngine + 1);
    frame->ProcessWindowEvent(choice);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::SM);
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField) == "Connected: Sea-Monkeys"; }));

    // Naming a game replaces the chosen copy, so the command goes to Docking Station. The user
    // asked for that, so there is no news.
    frame->GetCommandLineSession()->Submit("/game c3");
    frame->GetCommandLineSession()->Submit("outv 42");
    EXPECT_TRUE(station.WaitForRequest("execute\noutv 42"));
    EXPECT_EQ(News(), "");
}

TEST_F(FrameGame, OnlyTheAnswerOfTheLastSearchCounts) {
    FakeEngine station;
    // The first search gets its answer after 300 ms and the second after 700 ms. If the early one
    // counted, the window would show Docking Station although Creatures 1 was asked for last.
    station.AnswerWith("outs \"c3ds\"", {.text = "c3ds", .delayMs = 300});
    FakeEngine creatures({.transport = FakeEngine::Transport::SfcCaos,
                          .legacyGame = 1,
                          .port = 20101,
                          .executableName = "creatures"});
    creatures.AnswerWith("dde: putv 1", {.text = "1", .delayMs = 700});
    preferences.scriptoriumAutoLoad = false; // it would connect the window, too
    frame->StartGameDetection();
    frame->SetGameVersion(GameVersion::C1);
    frame->StartGameDetection();
    // Waits for the first result of any kind and then checks which one it is, so a wrong early
    // answer is caught and not overwritten by the right one.
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField) != "Detecting game..."; }));
    EXPECT_EQ(Status(ConnectionField), "Connected: Creatures 1");
}

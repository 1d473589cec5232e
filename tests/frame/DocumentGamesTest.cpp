/*
 * Plays short lists of user actions against fake games and checks which game gets each script, and
 * whether the user is asked first. A case is a title with a text of steps; Begin clears away the
 * previous case, and Do passes each line to Step, which finds its verb in a table of lambdas.
 * Injecting compares how many scripts every running engine has received before and after, so a
 * script that goes to the wrong game fails just like one that goes nowhere. The window, the
 * preferences and the engines carry their state from step to step, so the order of the steps is
 * part of the case.
 */
#include <csignal>
#include <map>
#include <memory>
#include <sstream>

#include <gmock/gmock.h>

#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/AgentMenus.h"
#include "agenteditor/AgentNodes.h"
#include "app/CommandIds.h"
#include "connection/EngineChoice.h"
#include "connection/EngineDiscovery.h"
#include "connection/SfcProtocol.h"
#include "formats/SampleCobs.h"
#include "support/MainWindowTest.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"

namespace {

// What somebody does with his games and scripts, a step a line, and where his scripts go.
class FrameDocumentGames : public MainWindowTest {
protected:
    // The known installation lives outside the fixture, so it is cleared here to keep it from
    // reaching the next test.
    ~FrameDocumentGames() override { ClearGameInstallation(); }

    // Reads up to three words a line; missing ones stay empty. "inject ds yes" gives the verb
    // inject, the object ds and the answer yes. Extraction skips the indentation of the raw
    // strings, and a blank line leaves the verb empty and is passed over. The trace names the step
    // in a failure message.
    void Do(const char* steps) {
        std::istringstream lines(steps);
        for (std::string line; std::getline(lines, line);) {
            SCOPED_TRACE(line);
            std::istringstream words(line);
            std::string verb, object, answer;
            words >> verb >> object >> answer;
            if (!verb.empty()) Step(verb, object, answer);
        }
    }

    // As on a new machine.
    void Begin() {
        // The engines go first, so that the detection in StartAgain finds none of them running.
        engines.clear();
        preferences.scriptGames.clear();
        preferences.gameFolders.clear();
        // Both files hold the same script. They are written anew because a case may have saved
        // over them, as those with "save toy.cos" and "save plain.cos" do.
        for (const char* name : {"plain.cos", "toy.cos"})
            folder.Write(name, script);
        folder.Write("old.cob", C1Cob());
        folder.Write("pump.cob", "cob2" + CobAgentBlock("Pump"));
        // Comes last, since the new window has to start with the emptied preferences.
        StartAgain();
    }

    TestFolder folder;

private:
    // Has install commands and an event script, so that both kinds of injection have something to
    // send. Scripts() recognizes them by `inst` and by the `scrp` line, so a change here needs one
    // there.
    static constexpr char script[] = "inst\nscrp 2 15 1000 9\nstop\nendm\n";

    // By the names of their windows. The folders tell one copy from another.
    static const std::map<std::string, FakeEngine::Setup>& Games() {
        // Each of the two old games gets a port of its own, the first engine port plus its number:
        // + 1 for c1 and + 2 for c2. Several cases run both side by side.
        static const auto legacy = [](int number) {
            return FakeEngine::Setup{.transport = FakeEngine::Transport::SfcCaos,
                                     .legacyGame = number,
                                     .port = CreatureConnection::firstEnginePort + number,
                                     .executableName = "creatures"};
        };
        // The default Setup plays Docking Station, so `ds` sets nothing. The names here are what
        // the steps use, and `at` throws for any other.
        static const std::map<std::string, FakeEngine::Setup> games{
            {"ds", {}},
            {"c3", {.gameName = "Creatures 3"}},
            {"nameless", {.transport = FakeEngine::Transport::Tcp}}, // Docking Station, as only it can tell
            {"cv", {.gameName = "Creatures Village"}},
            {"c2", legacy(2)},
            {"c1", legacy(1)},
        };
        return games;
    }

    void Step(const std::string& verb, const std::string& object, const std::string& answer) {
        // The lambdas capture the words of this step by reference, so the table is built anew for
        // each one. `hang` stops the engine's process with SIGSTOP: it still exists but answers
        // nothing until `wake`. `program` restarts the window, not the games. `syntax` counts from
        // 1, so "syntax 2" chooses FileGameC1 + 1, while `/game` turns its number into a
        // GameVersion as it is. `shows` joins its two words again and compares the beginning of
        // the status field, so "shows Docking Station" accepts further text behind the name.
        const std::map<std::string, std::function<void()>> verbs{
            {"start", [&] { Start(object); }},
            {"end", [&] { engines.erase(object); }},
            {"hang", [&] { kill(engines.at(object)->ProcessId(), SIGSTOP); }},
            {"wake", [&] { kill(engines.at(object)->ProcessId(), SIGCONT); }},
            {"program", [&] { StartAgain(); }},
            {"F5", [&] { Choose(CommandId::ScriptoriumRefresh); }},
            {"rescan", [&] { Choose(CommandId::FileConnectRescan); }},
            {"new", [&] { SetCodeText(*frame->NewCaosScript(object, true)->control, script); }},
            {"agent", [&] { BeginAgents({AgentType::AGNT}); }},
            {"agents",
             [&] {
                 BeginAgents({AgentType::AGNT, AgentType::DSAG});
             }},
            {"open", [&] { frame->OpenFile(folder.Path(object)); }},
            {"show", [&] { Show(object); }},
            {"save", [&] { Save(object); }},
            {"close", [&] { frame->CloseDocument(frame->GetFrontDocument()); }},
            {"syntax", [&] { Choose(std::stoi(object) - 1 + CommandId::FileGameC1); }},
            {"connect", [&] { ConnectTo(object); }},
            {"/game", [&] { frame->ChooseGame(static_cast<GameVersion>(std::stoi(object))); }},
            {"commands", [&] { Inject(CommandId::InjectInstall, object, answer); }},
            {"inject", [&] { Inject(CommandId::InjectEvent, object, answer); }},
            {"shows", [&] { EXPECT_THAT(Status(GameField), testing::StartsWith(object + " " + answer)); }},
        };
        // An unknown verb throws, so a misspelt step fails the test instead of being skipped.
        verbs.at(verb)();
    }

    void Start(const std::string& game) {
        // A copy, because the folder of `nameless` is known only while the test runs.
        FakeEngine::Setup setup = Games().at(game);
        if (game == "nameless") {
            // The main directory is the engine's own folder, which holds this file and no sign of
            // which game it is.
            folder.Write("nameless/machine.cfg", "\"Main Directory\" \".\"\n");
            setup.folder = folder.path / "nameless";
        }
        engines[game] = std::make_unique<FakeEngine>(setup);
    }

    // One file, with the script of each agent in a tab.
    void BeginAgents(const std::vector<AgentType>& types) {
        AgentEditorPanel& file = *frame->NewAgentEditor("");
        // Drops what a new agent file starts with, so that the index below is also the index of
        // the agent.
        file.GetDocument().agents.clear();
        // The tabs open in the order of `types`, so the last agent ends up in front. That is why
        // the case with "agents" expects Docking Station before it shows any tab: DSAG comes
        // second.
        for (int i = 0; i < static_cast<int>(types.size()); ++i) {
            const AgentType type = types[static_cast<std::size_t>(i)];
            AgentBlock& agent = file.GetDocument().agents.emplace_back();
            agent.type = type;
            // The type code becomes the agent's name, which is how "show AGNT" finds its tab.
            agent.chunkName = AgentTypeCode(type);
            agent.scripts = {script};
            file.RunCommand(AgentCommand::OpenScript, NodeKey{AgentNode::InstallScript, i, 0});
            // Lets the tab finish opening before the next agent is added to the file.
            Settle();
        }
    }

    // An agent's script by the type of the agent.
    void Show(const std::string& title) {
        // Accepts a plain title or that of an agent's install script, and activates the first tab
        // that fits. If none does, the failure lists the open titles and the case goes on.
        for (int i = 0; i < frame->GetDocumentCount(); ++i) {
            const wxString caption = frame->GetDocument(i)->GetCaption();
            if (caption == title || caption == title + " - Install Script") return frame->ActivateDocument(i);
        }
        ADD_FAILURE() << OpenTitles();
    }

    // Writes directly to the file, without the file dialog, so a step can replace an existing file
    // without preparing an answer.
    void Save(const std::string& name) {
        wxString error;
        EXPECT_TRUE(frame->GetFrontCaosEditor()->SaveToFile(folder.Path(name), error)) << error;
    }

    // Plays quitting the program and starting it again. Window and known installation are dropped,
    // while preferences, files and running engines stay, so a case sees what outlasts a restart.
    void StartAgain() {
        frame->Destroy();
        // wxWidgets deletes a destroyed frame later, from the event loop. Events have to run here,
        // or the old window would still be around when the new one opens.
        Settle();
        ClearGameInstallation();
        Open();
        // The detection at the start goes on in the background. Without the wait, the first steps
        // would race against it.
        EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField) != "Detecting game..."; }));
    }

    // Chooses a game as the user does under Connect To. The rescan comes first, so that the menu
    // and the list read here agree.
    void ConnectTo(const std::string& game) {
        Choose(CommandId::FileConnectRescan);
        const auto running = EnumerateRunningEngines();
        // The process id tells the engines apart, whatever names they report.
        const auto copy =
            std::ranges::find(running, engines.at(game)->ProcessId(), &GameInstallation::processId);
        // Menu commands follow the order of the list: the second running engine is FirstEngine +
        // 1.
        Choose(CommandId::FirstEngine + static_cast<int>(copy - running.begin()));
        // Connecting takes a while, and the next step may already depend on it.
        EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField).starts_with("Connected: "); }));
    }

    // Counts the scripts that each running engine has received since it started. An ended engine
    // has no entry, and one that is started again begins at zero.
    std::map<std::string, std::size_t> Scripts() {
        std::map<std::string, std::size_t> scripts;
        for (const auto& [name, engine] : engines)
            scripts[name] = std::ranges::count_if(engine->Requests(), [](const std::string& request) {
                // An event script begins with its header, and the install commands end in `inst`.
                // Requests that fit neither aren't counted.
                return request.starts_with("scrp 2 15 1000 9") || request.ends_with("inst");
            });
        return scripts;
    }

    // `game` gets it, or "none" does. Without an answer there must be no question.
    void Inject(int command, const std::string& game, const std::string& answer) {
        // "no" and "other" press the same button. "other" is for questions where that button sends
        // the script to the second game offered, so a step with it still names a receiver.
        const std::map<std::string, int> buttons{
            {"yes", wxID_YES}, {"no", wxID_NO}, {"other", wxID_NO}, {"cancel", wxID_CANCEL}};
        // Taken before the command. With counts of c2 0 and ds 1, "inject c2 yes" expects c2 1 and
        // ds 1, so a second copy or a wrong receiver fails too. "none" expects the counts
        // unchanged.
        std::map<std::string, std::size_t> expected = Scripts();
        // `at` throws if the step names a game that isn't running, instead of quietly adding an
        // entry for it.
        if (game != "none") ++expected.at(game);
        if (answer.empty()) {
            Choose(command);
        } else {
            // The answer holds for this one command and can't leak into a later step.
            ModalAnswers answers{buttons.at(answer)};
            Choose(command);
            questions.insert(questions.end(), answers.messages.begin(), answers.messages.end());
        }
        // The maps are compared whole, and the Error Output is added because it may say why a
        // script wasn't sent.
        EXPECT_EQ(Scripts(), expected) << ErrorOutput();
    }

    // Engines by their names in Games(). Removing an entry ends its game, which is how the `end`
    // step works.
    std::map<std::string, std::unique_ptr<FakeEngine>> engines;
    std::vector<wxString> questions;
};

} // namespace

// "inject ds yes": the question is answered so, and Docking Station gets the script. Without an answer nobody
// asks.
TEST_F(FrameDocumentGames, EachScriptGoesToItsGameOrTheUserIsAsked) {
    // Take the second case. scratch and toy are sent to ds, second is not. Once ds has ended and
    // c2 runs, "commands none no" refuses the change and nobody gets the script. "commands c2 yes"
    // accepts it, and the repeated command must not ask again. second then shows Creatures 2 and
    // goes there without a question, covered by the same answer. toy, which ds has already had, is
    // asked about separately. When ds is back in place of c2, scratch and toy each ask once more.
    const std::pair<const char*, const char*> cases[] = {
        {"whoever has one game is never asked", R"(
            open plain.cos
            start c1
            commands c1
            new scratch
            inject c1
            end c1
            start c1
            inject c1
            program
            open plain.cos
            commands c1
            shows Creatures 1)"},
        {"one question for each change of the game, and an add-on asks for itself", R"(
            start ds
            F5
            new scratch
            commands ds
            new second
            new toy
            inject ds
            end ds
            start c2
            show scratch
            commands none no
            commands c2 yes
            commands c2
            show second
            shows Creatures 2
            inject c2
            show toy
            inject none no
            inject c2 yes
            end c2
            start ds
            show scratch
            commands ds yes
            show toy
            inject ds yes)"},
        {"the answer holds until the missing game has run", R"(
            start ds
            F5
            new first
            new second
            end ds
            start c2
            inject c2 yes
            start ds
            rescan
            show first
            shows Docking Station
            end ds
            inject none no)"},
        {"or until the user names that game again", R"(
            start ds
            F5
            new first
            new second
            end ds
            start c2
            inject c2 yes
            show first
            shows Creatures 2
            syntax 3
            inject none no)"},
        {"nor does it last because a script is saved meanwhile", R"(
            start ds
            F5
            new first
            new second
            new third
            end ds
            start c2
            show first
            inject c2 yes
            show second
            save second.cos
            end c2
            start c1
            show first
            inject none no
            commands c1 yes
            show third
            commands c1
            end c1
            start ds
            show second.cos
            F5
            inject ds)"},
        {"a new script is for the game that runs", R"(
            start c3
            F5
            end c3
            start ds
            new
            inject ds)"},
        {"both games are open, and each has its scripts", R"(
            start ds
            start c2
            F5
            new a.cos
            inject ds
            save a.cos
            new b.cos
            syntax 2
            inject c2
            save b.cos
            open old.cob
            show a.cos
            inject ds
            open pump.cob
            show b.cos
            inject c2
            program
            open a.cos
            inject ds
            open b.cos
            inject c2)"},
        {"a script is carried over to the game under Connect To", R"(
            start c3
            start ds
            connect c3
            new lamp.cos
            inject c3
            save lamp-ds.cos
            connect ds
            inject none cancel
            inject ds other
            inject ds
            new lamp2
            connect c3
            inject c3
            connect ds
            inject c3 yes
            inject c3)"},
        {"the game may have yet to start", R"(
            start ds
            F5
            syntax 2
            new
            shows Creatures 2
            inject none no
            start c2
            inject c2)"},
        {"the marked game can be chosen for a script of its relative", R"(
            start c3
            F5
            new
            inject c3
            start ds
            connect ds
            shows Creatures 3
            syntax 3
            shows Docking Station
            inject ds)"},
        {"a look at other words changes nothing for the next time", R"(
            start ds
            F5
            new
            inject ds
            save chime.cos
            syntax 2
            close
            open chime.cos
            shows Docking Station
            inject ds)"},
        {"nor do two looks", R"(
            start ds
            F5
            new
            inject ds
            save chime.cos
            syntax 2
            syntax 1
            close
            open chime.cos
            shows Docking Station)"},
        {"a script for either relative stays with the one that got it", R"(
            start c2
            F5
            syntax 3
            new first
            start c3
            commands c3
            shows Creatures 3
            start ds
            new second
            connect ds
            show first
            commands none cancel
            end c3
            commands none no)"},
        {"the marked game, chosen while none runs, changes nothing", R"(
            start c3
            F5
            new
            inject c3
            save lamp.cos
            end c3
            program
            open lamp.cos
            syntax 3
            start ds
            inject none no)"},
        {"a script for either relative goes to the one that runs, whichever was chosen before", R"(
            start c3
            connect c3
            end c3
            syntax 1
            syntax 3
            new
            start ds
            inject ds)"},
        {"the game of a text counts, not that of the file that it replaces", R"(
            start ds
            start c2
            F5
            new
            inject ds
            save toy.cos
            syntax 2
            new
            save toy.cos
            close
            open toy.cos
            inject c2)"},
        {"a copy that was chosen yesterday leads to no dead end", R"(
            start ds
            connect ds
            new
            end ds
            start c2
            inject c2 yes)"},
        {"a busy game is no missing game", R"(
            start ds
            start c2
            F5
            new toy
            inject ds
            new other
            syntax 2
            hang ds
            show toy
            inject none
            wake ds
            inject ds)"},
        {"a window that has met no game yet turns to the right one", R"(
            start c3
            F5
            new
            inject c3
            save plain.cos
            end c3
            program
            start c3
            start ds
            open plain.cos
            inject c3)"},
        {"a new script follows the game that was found for a document", R"(
            start ds
            F5
            end ds
            open pump.cob
            start c2
            F5
            end c2
            new
            start c2
            inject c2)"},
        {"the name of the game outlasts its own command", R"(
            start ds
            F5
            /game 3
            new first
            start c3
            new second
            connect c3
            show first
            inject ds yes)"},
        {"an agent for Creatures 3 serves in Docking Station, but doesn't go there by itself when its game "
         "ends",
         R"(
            start ds
            agent
            inject ds
            start c3
            inject c3 yes
            inject c3
            end c3
            inject none no
            rescan
            shows Creatures 3
            inject none no
            inject ds yes
            inject ds)"},
        {"each agent of a file goes to its own game, or the user is asked", R"(
            start c3
            F5
            start ds
            agents
            shows Docking Station
            inject ds
            show AGNT
            shows Creatures 3
            inject c3
            end ds
            rescan
            show DSAG
            shows Docking Station
            inject none no
            inject c3 yes
            inject c3
            start ds
            rescan
            shows Docking Station)"},
        {"a text goes where the status line said when the missing game comes back unnoticed", R"(
            start ds
            F5
            new first
            new second
            end ds
            start c2
            inject c2 yes
            show first
            shows Creatures 2
            start ds
            inject c2 other
            inject c2)"},
        {"so does that of an agent, whatever the window is turned to", R"(
            start ds
            agent
            inject ds
            start c2
            open pump.cob
            F5
            show AGNT
            start c3
            inject ds other
            inject ds)"},
        {"before any game has run, a script is for that of the settings", R"(
            open plain.cos
            open pump.cob
            open toy.cos
            syntax 2
            show plain.cos
            shows Creatures 3
            start c2
            start ds
            show toy.cos
            inject c2
            show plain.cos
            shows Docking Station
            end ds
            inject none no)"},
        {"also when another one runs first", R"(
            open plain.cos
            open toy.cos
            open pump.cob
            start c2
            F5
            show toy.cos
            shows Creatures 2
            commands c2
            start ds
            rescan
            shows Creatures 2
            show plain.cos
            shows Docking Station
            inject ds
            end ds
            inject none no)"},
        {"it stays with one that was found for it", R"(
            open plain.cos
            start c2
            F5
            start ds
            rescan
            shows Creatures 2
            inject c2)"},
        {"not with one that was found for another script", R"(
            open plain.cos
            open toy.cos
            start c2
            syntax 2
            start ds
            rescan
            show plain.cos
            shows Docking Station
            inject ds)"},
        {"of two relatives it goes to the one that F5 would find", R"(
            open plain.cos
            start c3
            start ds
            inject ds)"},
        {"or for the only one that runs", R"(
            open plain.cos
            open toy.cos
            syntax 1
            show plain.cos
            shows Creatures 3
            start c1
            hang c1
            rescan
            wake c1
            inject c1
            shows Creatures 1
            inject c1
            show toy.cos
            inject c1)"},
        {"and nobody guesses among several", R"(
            open plain.cos
            start c1
            start c2
            inject none no)"},
        {"a copy whose folder doesn't tell its game is any one of its version until it does", R"(
            start c3
            F5
            new first
            start nameless
            connect nameless
            commands nameless
            new second
            inject nameless
            inject nameless
            connect c3
            inject nameless yes
            show first
            connect nameless
            commands nameless)"},
        {"what turns the window takes no script along", R"(
            start ds
            start c2
            F5
            new toy
            /game 2
            shows Docking Station
            F5
            inject ds
            open pump.cob
            show toy
            inject ds)"},
    };
    for (const auto& [name, steps] : cases) {
        // Together with the trace in Do, a failure names both the case and the step.
        SCOPED_TRACE(name);
        // All cases share one fixture, so games, preferences or files left by the one before would
        // influence where the next sends its scripts.
        Begin();
        Do(steps);
    }
}

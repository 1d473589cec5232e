/*
 * Starts fake engine processes with chosen names, transports and folders, then checks what the
 * discovery functions report about them. A fake runs as long as its variable lives, so the order
 * of declarations in a test decides which engines exist at each check. Expected ids, ports and
 * folders are read back from the fakes. The last test needs no engine, only a machine.cfg in a
 * temporary folder.
 */
#include "connection/EngineDiscovery.h"

#include <thread>

#include "connection/GameProcess.h"
#include "connection/MachineConfig.h"
#include "support/FakeEngine.h"

using Transport = FakeEngine::Transport;

class ConnectionDiscovery : public testing::Test {
protected:
    // Keeps the order of the search, so one comparison checks count, order and names together.
    static std::vector<std::string> Names(const std::vector<GameInstallation>& copies) {
        std::vector<std::string> names;
        for (const auto& copy : copies)
            names.push_back(copy.gameName);
        return names;
    }
};

TEST_F(ConnectionDiscovery, FindsRunningEnginesByProcessAndByGameName) {
    // Asked before the first fake starts: with nothing running the results are empty, not an
    // error.
    EXPECT_EQ(EnumerateRunningEngines().size(), 0u);
    EXPECT_EQ(FindRunningEngineDirectory(), "");
    EXPECT_EQ(MachineConfigPath(""), "");

    FakeEngine station({.executableName = "C:\\Games\\DockingStation.EXE"});
    FakeEngine creatures({.gameName = "Creatures 3", .executableName = "renamed"});
    FakeEngine unknown({.gameName = "My Game", .executableName = "engine2"});
    FakeEngine homeless({.transport = Transport::None, .folder = "/"});

    const auto copies = EnumerateRunningEngines();
    // Four fakes run, but two are expected: "My Game" in "engine2" is known by neither name, and
    // the one without a transport in "/" is left out too. Creatures 3 comes first although it was
    // started second.
    ASSERT_EQ(Names(copies), (std::vector<std::string>{"Creatures 3", "Docking Station"}));
    EXPECT_EQ(copies[1].processId, station.ProcessId());
    EXPECT_EQ(copies[1].directory, station.Folder());
    EXPECT_EQ(copies[1].machineConfigPath, station.Folder() / "machine.cfg");
    EXPECT_TRUE(copies[0].connectable);
    EXPECT_TRUE(copies[1].connectable);
    // Docking Station is preferred here even though Creatures 3 heads the list.
    EXPECT_EQ(FindRunningEngineDirectory(), station.Folder());
    EXPECT_EQ(IdentifyGameFromMachineConfig(""), unknownGame) << "no file is not that of the running engine";
}

TEST_F(ConnectionDiscovery, SaysWhyACopyCannotBeConnectedTo) {
    FakeEngine first;
    FakeEngine second({.transport = Transport::None});
    FakeEngine mute({.transport = Transport::None, .gameName = "Sea-Monkeys"});

    const auto copies = EnumerateRunningEngines();
    ASSERT_EQ(copies.size(), 3u);
    for (const auto& copy : copies) {
        // An empty text stands for a copy that can be connected to, so this one string gives the
        // expected value of both fields below.
        const std::string expected =
            copy.processId == first.ProcessId() ? ""
            : copy.processId == second.ProcessId()
                ? "Another running copy already owns the game name 'Docking Station'. Give this copy a "
                  "different \"Game Name\" in machine.cfg to connect to it."
                : "This copy has no CAOS interface (no shared memory for game name 'Sea-Monkeys').";
        EXPECT_EQ(copy.statusMessage, expected);
        EXPECT_EQ(copy.connectable, expected.empty());
    }
}

TEST_F(ConnectionDiscovery, FindsEveryEngineOnThePortWhereItListens) {
    FakeEngine first({.transport = Transport::Tcp});
    first.AnnouncePort();
    const GameInstallation copy = EnumerateRunningEngines().at(0);
    EXPECT_TRUE(copy.connectable);
    EXPECT_EQ(copy.port, first.Port());

    FakeEngine second(
        {.transport = Transport::Tcp, .gameName = "Creatures 3", .executableName = "my engine"});
    second.AnnouncePort();
    // The later announcement decides the directory, yet both copies below keep their own ports.
    EXPECT_EQ(FindRunningEngineDirectory(), second.Folder());
    auto copies = EnumerateRunningEngines();
    ASSERT_EQ(copies.size(), 2u);
    EXPECT_EQ(copies[0].port, second.Port());
    EXPECT_EQ(copies[1].port, first.Port());
}

TEST_F(ConnectionDiscovery, TellsTheOldGamesApart) {
    const auto becomes = [](GameVersion game, bool runs) {
        // On a busy machine an answer can be late, and the engine is asked again after a while.
        for (int tries = 0; tries < 50 && IsGameRunning(game) != runs; ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        // Asks once more after up to 50 pauses of 100 ms, so a wrong state is reported only after
        // about five seconds.
        return IsGameRunning(game) == runs;
    };
    const FakeEngine creatures({.transport = Transport::SfcCaos, .legacyGame = 2, .port = 20104});
    EXPECT_TRUE(becomes(GameVersion::C1, false));
    EXPECT_TRUE(becomes(GameVersion::C2, true));
    // Speaks another protocol on an old game's port, so the search cannot rule that game out.
    const FakeEngine silent({.transport = Transport::Tcp, .port = 20105});
    EXPECT_TRUE(becomes(GameVersion::C1, true)) << "it may be that game, and busy";
}

TEST_F(ConnectionDiscovery, NamesAGameByItsMachineConfig) {
    // A game name wins over the directories. An empty one counts as absent, and then "Creatures 3
    // in Docking Station" yields Docking Station. Lower case "docking station" is not recognised
    // and ends in the general name.
    const struct {
        const char* text;
        const char* gameName;
    } cases[] = {
        {"\"Game Name\" Mine\n\"Main Directory\" \"Docking Station\"", "Mine"},
        {"\"Main Directory\" \"C:\\Creatures Adventures\\\"", "Creatures Village"},
        {"\"Main Directory\" \"x\"\n\"Game Directory\" \"Sea Monkeys\"", "Sea-Monkeys"},
        {"\"Game Name\" \"\"\n\"Game Directory\" \"Creatures 3 in Docking Station\"", "Docking Station"},
        {"\"Main Directory\" \"docking station\"", "Creatures Evolution Engine"},
    };
    const TestFolder folder;
    for (const auto& [text, gameName] : cases) {
        const wxString file = folder.Write("machine.cfg", text);
        EXPECT_EQ(IdentifyGameFromMachineConfig(file.utf8_string()), gameName) << text;
    }
    EXPECT_EQ(IdentifyGameFromMachineConfig(folder.path / "missing"), "Creatures Evolution Engine");
}

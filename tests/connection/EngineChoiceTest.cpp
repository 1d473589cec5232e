/*
 * Starts several fake engines at once and checks which of them ChooseEngine takes for a wanted
 * game. The outcome depends on the selected copy, the copy last used and the announced port, and
 * the tests change these one after another. They also check that the choice stays empty when the
 * copy that was meant has stopped, even if another one runs.
 */
#include "connection/EngineChoice.h"

#include "connection/EngineDiscovery.h"
#include "support/FakeEngine.h"

class ConnectionChoice : public testing::Test {
protected:
    // The selection and the remembered engines outlast a test, so they are cleared here or they
    // would sway the next one.
    ~ConnectionChoice() override {
        ClearGameInstallation();
        ForgetEngines();
    }
};

TEST_F(ConnectionChoice, TheEngineOfTheWantedGameOrTheAnnouncedOneIsTaken) {
    FakeEngine first({.transport = FakeEngine::Transport::Tcp});
    first.AnnouncePort();
    // This is read while one engine runs, so the first entry is that engine.
    const GameInstallation copy = EnumerateRunningEngines().at(0);
    FakeEngine second({.transport = FakeEngine::Transport::Tcp, .gameName = "Creatures 3"});
    // The second engine announces its port last and so becomes the announced one.
    second.AnnouncePort();
    EXPECT_EQ(ChooseEngine(GameVersion::C3)->port, first.Port());
    EXPECT_EQ(ChooseEngine(GameVersion::CV)->port, second.Port()) << "the announced one";

    SelectGameInstallation(copy);
    EXPECT_TRUE(SelectedCopyIsRunning());
    EXPECT_EQ(ChooseEngine(GameVersion::CV)->port, first.Port());
    first.Kill();
    EXPECT_FALSE(SelectedCopyIsRunning());
    // The second engine still runs, but it does not replace the selected copy.
    EXPECT_FALSE(ChooseEngine(GameVersion::C3));
}

TEST_F(ConnectionChoice, SelectedCopyIsNeverTakenForAnother) {
    auto engine = std::make_unique<FakeEngine>();
    SelectGameInstallation(EnumerateRunningEngines().at(0));
    EXPECT_TRUE(SelectedCopyIsRunning());
    EXPECT_EQ(ChooseEngine(GameVersion::CV)->processId, engine->ProcessId());

    // The selected engine is stopped before another copy starts, so the two cannot be mistaken for
    // each other by running together.
    engine.reset();
    const FakeEngine otherCopy;
    EXPECT_FALSE(SelectedCopyIsRunning());
    EXPECT_FALSE(ChooseEngine(GameVersion::C3));

    // Refreshing keeps the selection and marks it as not running, with its process ID set to 0.
    RefreshSelectedInstallation(EnumerateRunningEngines());
    const auto selected = SelectedGameInstallation();
    ASSERT_TRUE(selected);
    EXPECT_FALSE(selected->connectable);
    EXPECT_EQ(selected->processId, 0);
    EXPECT_EQ(selected->statusMessage, "This copy is not running.");
}

TEST_F(ConnectionChoice, TheCopyLastUsedStandsForItsGame) {
    const FakeEngine::Setup station{.transport = FakeEngine::Transport::Tcp};
    const auto used = std::make_unique<FakeEngine>(station);
    used->AnnouncePort();
    RememberEngine(*ChooseEngine(GameVersion::C3));
    FakeEngine other(station);
    other.AnnouncePort();
    // The other copy announced its port later, yet the remembered one comes first.
    EXPECT_EQ(ChooseEngine(GameVersion::C3)->port, used->Port());
    EXPECT_EQ(ChooseEngine(GameVersion::CV)->port, used->Port()) << "it stands in for a game that is missing";

    // The selected copy gives way to another game as long as that one runs.
    const FakeEngine seaMonkeys({.gameName = "Sea-Monkeys"});
    for (const auto& copy : EnumerateRunningEngines())
        if (copy.gameName == "Sea-Monkeys") SelectGameInstallation(copy);
    EXPECT_EQ(ChooseEngine(GameVersion::C3)->port, used->Port());
    EXPECT_TRUE(IsMeantCopyRunning(GameVersion::C3));
    used->Kill();
    EXPECT_FALSE(IsMeantCopyRunning(GameVersion::C3));
    EXPECT_FALSE(ChooseEngine(GameVersion::C3)) << "nobody has chosen the other copy";
    EXPECT_TRUE(WhyNobodyIsChosen(GameVersion::C3)
                    .starts_with("Docking Station in " + used->Folder().string() + " is not running"));
    // Copies::Any lifts the tie to the remembered copy, so the other one may be taken.
    EXPECT_EQ(ChooseEngine(GameVersion::C3, Copies::Any)->port, other.Port());
    other.Kill();
    // With both copies stopped, the selected engine serves for C3 as well as for its own game.
    for (const auto game : {GameVersion::C3, GameVersion::SM})
        EXPECT_EQ(ChooseEngine(game)->processId, seaMonkeys.ProcessId());
}

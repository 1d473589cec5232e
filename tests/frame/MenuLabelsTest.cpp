/*
 * Checks the texts that menus show for engines, recent files and open documents. Equal names are
 * told apart by adding more of the path, and a document's digit key is shown only while no command
 * has it.
 */
#include "frame/MenuLabels.h"

#include <gtest/gtest.h>

#include "app/MenuCommands.h"

namespace {

GameInstallation Engine(const char* name, const char* folder, int processId = 1) {
    GameInstallation engine;
    engine.gameName = name;
    engine.directory = folder;
    engine.processId = processId;
    return engine;
}

} // namespace

TEST(FrameMenuLabels, EnginesAreToldApart) {
    const std::vector<GameInstallation> engines{
        Engine("Docking Station", R"(C:\Games\DS)"),
        Engine("Docking Station", R"(D:\Games\DS)"),
        Engine("Docking Station", "/games/a/DS", 7),
        Engine("Docking Station", "/games/a/DS", 8),
        Engine("", "/Tom & Jo/"),
        Engine("Creatures 3", R"(C:\C3\)"),
    };
    // C:\Games\DS and D:\Games\DS both shorten to Games/DS; the later one keeps the short form and
    // the earlier one gets its whole path. Processes 7 and 8 share even the whole path, so the
    // earlier one gets its number as well.
    EXPECT_EQ(EngineNames(engines), (std::vector<wxString>{
                                        R"(Docking Station - C:\Games\DS)",
                                        "Docking Station - Games/DS",
                                        "Docking Station - /games/a/DS (pid 7)",
                                        "Docking Station - a/DS",
                                        "Creatures Evolution Engine - Tom & Jo",
                                        "Creatures 3 - C3",
                                    }));
    GameInstallation stopped = engines[5];
    stopped.connectable = false;
    EXPECT_EQ(EngineDisplayName(stopped, true), R"(Creatures 3 - C:\C3\ (unavailable))");
}

TEST(FrameMenuLabels, FilesAndDocumentsKeepTheirNames) {
    // The same file name in /scripts and /old needs its folder in the label, while toy.cos is
    // unique and goes without. Ampersands are doubled lest wx take them for mnemonics, and a tab
    // becomes a space because wx reads what follows a tab as the shortcut.
    std::vector<wxString> recent(10, "/scripts/cats & dogs.cos");
    recent[1] = "/old/cats & dogs.cos";
    recent[8] = "/scripts/toy.cos";
    recent[9] = "/scripts/a\tb.cos";
    const std::vector<wxString> labels = RecentFileLabels(recent);
    EXPECT_EQ(labels[0], "&1  cats && dogs.cos - /scripts");
    EXPECT_EQ(labels[1], "&2  cats && dogs.cos - /old");
    EXPECT_EQ(labels[8], "&9  toy.cos");
    EXPECT_EQ(labels[9], "1&0  a b.cos");
    EXPECT_EQ(DocumentMenuLabel(0, "toy.cos"), "toy.cos\tCtrl+1");
    // Index 9 would be the tenth document, for which there is no single digit.
    EXPECT_EQ(DocumentMenuLabel(9, "toy.cos"), "toy.cos");
}

TEST(FrameMenuLabels, ACommandKeepsItsKey) {
    EXPECT_EQ(DocumentMenuLabel(7, "toy.cos"), "toy.cos"); // Block Comment has Ctrl+8
    // An empty override frees Ctrl+8 for document 7, and Find now takes Ctrl+1 from document 0,
    // although it is written in lower case.
    ActiveShortcutOverrides() = {{"edit.blockComment", ""}, {"edit.find", "ctrl+1"}};
    EXPECT_EQ(DocumentMenuLabel(7, "toy.cos"), "toy.cos\tCtrl+8");
    EXPECT_EQ(DocumentMenuLabel(0, "toy.cos"), "toy.cos");
    // The overrides outlive the test, so they are emptied for the next one.
    ActiveShortcutOverrides().clear();
}

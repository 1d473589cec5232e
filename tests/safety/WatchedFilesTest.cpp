/*
 * Checks how a WatchedFiles tells changes by others from the program's own writes, and how the
 * question about reloading is worded. Show sets which paths count, TakeOwnWrite records a state
 * the program wrote, and Notice compares a new state with what is known and queues the path if
 * somebody else changed it. TakeChange then empties that queue. The path test works on real files
 * and links.
 */
#include "safety/WatchedFiles.h"

#include "safety/ReloadQuestion.h"
#include "support/TestFolder.h"

namespace {

constexpr FileState first{true, 10, 1}, second{true, 12, 2}, missing{};

} // namespace

TEST(SafetyWatchedFiles, OnlyChangesByOthersAreTold) {
    WatchedFiles files;
    files.TakeOwnWrite("/game/new.cos", first); // before any document shows it
    files.Show({"/game/new.cos", "/game/toy.cos"});
    EXPECT_FALSE(files.Notice("/game/new.cos", first)) << "the program's own write";
    EXPECT_TRUE(files.Notice("/game/new.cos", second)) << "right after it, by somebody else";
    EXPECT_FALSE(files.Notice("/game/new.cos", second)) << "one change in several steps";
    EXPECT_FALSE(files.Notice("/game/other.cos", second));
    EXPECT_TRUE(files.Notice("/game/toy.cos", missing));
    EXPECT_TRUE(files.Notice("/game/toy.cos", first)) << "made again";

    EXPECT_EQ(files.TakeChange(), "/game/new.cos");
    // toy.cos was noticed twice, gone and made again, yet it waits only once: after two takes
    // nothing is left.
    EXPECT_EQ(files.TakeChange(), "/game/toy.cos");
    EXPECT_FALSE(files.HasChanges());

    files.Notice("/game/toy.cos", second);
    files.Show({"/game/new.cos"});
    EXPECT_FALSE(files.HasChanges()) << "its document was closed";
}

TEST(SafetyWatchedFiles, AnOwnWriteHidesNoEarlierChange) {
    WatchedFiles files;
    files.Show({"/game/toy.cos"});
    files.TakeOwnWrite("/game/toy.cos", first);
    EXPECT_TRUE(files.IsOwnWrite("/game/toy.cos", first));
    EXPECT_FALSE(files.IsOwnWrite("/game/toy.cos", second));
    files.AddChange("/game/toy.cos");
    files.TakeOwnWrite("/game/toy.cos", second);
    EXPECT_TRUE(files.IsOwnWrite("/game/toy.cos", second)) << "the question is about an own one, too";
    // The file goes missing and returns in exactly the state of the own write, so that state alone
    // would look like ours. The two notices must keep the next own write from covering this up.
    files.Notice("/game/toy.cos", missing);
    files.Notice("/game/toy.cos", second);
    files.TakeOwnWrite("/game/toy.cos", first);
    EXPECT_FALSE(files.IsOwnWrite("/game/toy.cos", first)) << "the question about the other one is to come";
}

TEST(SafetyWatchedFiles, AFileHasOnePath) {
    TestFolder folder;
    const wxString real = wxString::FromUTF8(std::filesystem::canonical(folder.path).string());
    folder.Write("Real/Toy.cos", "inst");
    std::filesystem::create_symlink("Real/Toy.cos", folder.path / "link.cos");
    WatchedFiles files;
    const wxString link = real + "/link.cos", spelled = real + "/Real/../Real/Toy.cos";
    files.Show({link, spelled});
    EXPECT_EQ(files.Folders(), std::set<wxString>{real + "/Real"});
    // With file and link both gone, the disk cannot resolve the path any more, so the answer has
    // to come from what was learned before.
    std::filesystem::remove(folder.path / "Real/Toy.cos");
    std::filesystem::remove(folder.path / "link.cos");
    EXPECT_EQ(files.RealPath(link), real + "/Real/Toy.cos") << "also when the file is gone";

    folder.Write("M\xfchlen/Toy.cos", "");
    std::filesystem::create_directory_symlink(folder.path / "M\xfchlen", folder.path / "Old");
    // The byte fc is not valid UTF-8 here, so the expected name goes through wxConvFileName
    // instead of FromUTF8.
    const wxString old((folder.path / "M\xfchlen/Toy.cos").c_str(), *wxConvFileName);
    EXPECT_EQ(files.RealPath(folder.Path("Old/Toy.cos")), old) << "a name in Latin-1";
    EXPECT_EQ(files.FilesIn(real + "/Real"), std::set<wxString>{real + "/Real/Toy.cos"});
}

TEST(SafetyReloadQuestion, NamesWhatGetsLost) {
    // The values are, in order, open tabs, unsaved changes and related tabs; a true fourth one
    // drops "outside the editor".
    EXPECT_EQ(ReloadQuestion("toy.cos", {1}),
              "'toy.cos' was modified outside the editor.\n\nReload the file?");
    EXPECT_EQ(ReloadQuestion("toy.agents", {1, true, 2}),
              "'toy.agents' was modified outside the editor.\nYour unsaved changes will be lost.\n"
              "Reloading will also close 2 related editor tabs.\n\nReload the file?");
    EXPECT_EQ(ReloadQuestion("toy.agents", {2, false, 1}),
              "'toy.agents' was modified outside the editor and is open in 2 tabs.\n"
              "Reloading will also close 1 related editor tab.\n\nReload all of them?");
    EXPECT_EQ(ReloadQuestion("toy.cob", {1, true, 0, true}),
              "'toy.cob' was modified.\nYour unsaved changes will be lost.\n\nReload the file?");
}

#include "platform/SoundPlayer.h"

#include <csignal>

#include <wx/utils.h>

#include "support/TestFolder.h"
#include "support/Waiting.h"

namespace {

// A player that writes down its process and its file, and plays until it is stopped or until the file "end"
// is there.
struct PlatformSoundPlayer : testing::Test {
    PlatformSoundPlayer() {
        wxGetEnv("PATH", &path);
        // The script moves to its own folder, keeps a copy of the sound and reports its process id
        // and the file's path. The report is written under another name and then renamed, so that
        // a reader never finds half a line.
        AddPlayer("aplay", "cd \"${0%/*}\"\ncp \"$1\" played\necho $$ $1 > started.new\n"
                           "mv started.new started\nwhile [ ! -e end ]; do sleep 0.02; done\n");
        // Without the folders in which a real player could lie.
        for (const char* tool : {"sh", "cp", "mv", "sleep"})
            std::filesystem::create_symlink(std::string("/bin/") + tool, folder.path / "bin" / tool);
        wxSetEnv("PATH", folder.Path("bin"));
    }
    // The PATH belongs to the whole process, so later tests need the old one back.
    ~PlatformSoundPlayer() override { wxSetEnv("PATH", path); }

    void AddPlayer(const std::string& name, const std::string& script) const {
        folder.Write("bin/" + name, "#!/bin/sh\n" + script);
        std::filesystem::permissions(folder.path / "bin" / name, std::filesystem::perms::owner_all);
    }
    bool Play(const std::string& bytes) {
        return player.Play({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()}, error);
    }
    bool WaitForStart() {
        if (!WaitUntil([&] { return !folder.Read("bin/started").empty(); })) return false;
        std::istringstream(folder.Read("bin/started")) >> process >> file;
        // Removing the report lets the next call wait for the next player instead of reading this
        // one again.
        std::filesystem::remove(folder.path / "bin/started");
        return true;
    }
    // Signal 0 sends nothing and just asks whether the process exists. A zombie still exists, so
    // the player has to be reaped as well.
    bool IsOver() const { return !std::filesystem::exists(file) && kill(process, 0) != 0; }

    // The length is given because the text contains zero bytes, at which it would otherwise end:
    // four groups of 4 bytes make 16.
    const std::string wav = std::string("RIFF\0\0\0\0WAVEdata", 16);
    TestFolder folder;
    wxString path;
    // Declared after `folder`, so it is destroyed first, while the scripts and files are still
    // there.
    SoundPlayer player;
    wxString error;
    int process = 0;
    std::string file;
};

} // namespace

TEST_F(PlatformSoundPlayer, PlaysUntilItIsStoppedOrAtItsEnd) {
    ASSERT_TRUE(Play(wav));
    ASSERT_TRUE(WaitForStart());
    EXPECT_EQ(folder.Read("bin/played"), wav);
    EXPECT_TRUE(std::filesystem::exists(file));
    player.Stop();
    EXPECT_TRUE(WaitUntil([&] { return IsOver(); }));

    ASSERT_TRUE(Play(wav));
    ASSERT_TRUE(WaitForStart());
    // The script's loop sees this file and ends by itself, and the sound file has to vanish
    // without a call of Stop.
    folder.Write("bin/end", "");
    EXPECT_TRUE(WaitUntil([&] { return IsOver(); }));
}

TEST_F(PlatformSoundPlayer, ANewSoundOrTheEndOfThePlayerStopsTheLastOne) {
    ASSERT_TRUE(Play(wav));
    ASSERT_TRUE(WaitForStart());
    // Bytes that are no sound are refused, but the sound that was playing is stopped all the same.
    EXPECT_FALSE(Play("no sound at all"));
    EXPECT_TRUE(WaitUntil([&] { return IsOver(); }));
    {
        SoundPlayer other;
        ASSERT_TRUE(other.Play({reinterpret_cast<const std::uint8_t*>(wav.data()), wav.size()}, error));
        ASSERT_TRUE(WaitForStart());
    }
    // `other` has left its scope, so its destructor has to end the player.
    EXPECT_TRUE(WaitUntil([&] { return IsOver(); }));
}

TEST_F(PlatformSoundPlayer, TheNextPlayerTriesWhenOneFailsButNotAfterStop) {
    AddPlayer("pw-play", "exit 1\n");
    // With pw-play failing at once, this working copy is the next to be tried.
    std::filesystem::copy_file(folder.path / "bin/aplay", folder.path / "bin/paplay");
    ASSERT_TRUE(Play(wav));
    ASSERT_TRUE(WaitForStart());
    EXPECT_EQ(folder.Read("bin/played"), wav);
    player.Stop();
    EXPECT_TRUE(WaitUntil([&] { return IsOver(); }));
    // The stopped paplay ends like a failed one, but aplay must not take over. Its report would
    // show that it did.
    EXPECT_FALSE(WaitUntil([&] { return std::filesystem::exists(folder.path / "bin/started"); }, 200));
}

TEST_F(PlatformSoundPlayer, SaysWhenNothingCanPlay) {
    std::filesystem::remove(folder.path / "bin/aplay");
    EXPECT_FALSE(Play("no sound"));
    // Bytes that are no sound fail without a message, even when no player is there. The advice to
    // install one comes for a proper sound.
    EXPECT_EQ(error, "");
    EXPECT_FALSE(Play(wav));
    EXPECT_EQ(error, "To play sounds, install one of the programs pw-play, paplay and aplay.");
}

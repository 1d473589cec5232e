/*
 * Reads registry values and translates Windows paths against a small Wine prefix built in a
 * scratch folder. The fixture writes the registry files and the drive link, then points WINEPREFIX
 * at them, which is how the functions under test find the prefix.
 */
#include "platform/Registry.h"

#include "support/TestFolder.h"

using namespace platform;

namespace fs = std::filesystem;

// A Wine prefix as its registry files describe one.
class PlatformRegistry : public testing::Test {
protected:
    PlatformRegistry() {
        fs::create_directories(prefix / "dosdevices");
        fs::create_directories(prefix / "drive_c/Games/Albia");
        fs::create_directory_symlink("../drive_c", prefix / "dosdevices/c:");
        setenv("WINEPREFIX", prefix.c_str(), 1);
        // The sample mixes what a reader has to cope with: comment lines, an unnamed value, binary
        // data continued on a second line, escaped quotes and characters given as hexadecimal
        // codes.
        folder.Write("user.reg", R"(WINE REGISTRY Version 2
;; All keys relative to \\User\\S-1-5-21-0-0-0-1000

[Software\\Maker\\Game \x263a] 1700000000
#time=1d9a0b0c0d0e0f0
@="unnamed"
"Data"=hex:01,02,\
  03
"Main Directory"="C:\\Games\\Alb\xefa \"1\"\n\x263a"
"Size"=dword:00000001
"Wide"=str(2):"%TEMP%\\x"

[Software\\Maker\\Other] 1700000000
"Main Directory"="other"
)");
        folder.Write("system.reg", R"(WINE REGISTRY Version 2

[Software\\Maker\\Game] 1
"Bits"="64"

[Software\\Wow6432Node\\Maker\\Game] 1
"Bits"="32"

[System\\CodePage] 1
"ACP"="1252"
)");
    }
    // The environment outlives the fixture, so a later test would otherwise look into a deleted
    // folder.
    ~PlatformRegistry() override { unsetenv("WINEPREFIX"); }

    const TestFolder folder;
    // Refers into `folder`, which therefore has to be declared first.
    const fs::path& prefix = folder.path;
};

TEST_F(PlatformRegistry, ReadsTextsOfAKey) {
    const auto read = [](const char* key, const char* value) {
        return ReadRegistryString(RegistryRoot::CurrentUser, key, value).value_or("(none)");
    };
    const char* game = "software\\MAKER\\game \u263a";
    // Keys and value names match in any case. The escape \xefa takes three hexadecimal digits and
    // gives U+0EFA, and \n becomes a real line break.
    EXPECT_EQ(read(game, "main directory"), "C:\\Games\\Alb\u0efa \"1\"\n\u263a");
    EXPECT_EQ(read(game, "Wide"), "%TEMP%\\x");
    // Binary and dword values are not texts, so they count as missing.
    EXPECT_EQ(read(game, "Data"), "(none)");
    EXPECT_EQ(read(game, "Size"), "(none)");
    EXPECT_EQ(read("Software\\Maker\\Other", "Main Directory"), "other");
    for (const char* missing : {"Software\\Maker", "Software\\Maker\\Missing"})
        EXPECT_EQ(read(missing, "Main Directory"), "(none)") << missing;
}

TEST_F(PlatformRegistry, MachineWideSettingsAreThoseOf32BitPrograms) {
    // Both views hold "Bits", and the one below Wow6432Node wins.
    EXPECT_EQ(ReadRegistryString(RegistryRoot::LocalMachine, "SOFTWARE\\Maker\\Game", "Bits"), "32");
    // This key has no Wow6432Node counterpart, so the plain one answers.
    EXPECT_EQ(ReadRegistryString(RegistryRoot::LocalMachine, "SYSTEM\\CodePage", "ACP"), "1252");
}

TEST_F(PlatformRegistry, WindowsPathsLeadIntoThePrefix) {
    const std::string drive = fs::canonical(prefix / "drive_c");
    EXPECT_EQ(LocalPathFromWindows("c:\\games\\ALBIA"), drive + "/Games/Albia");
    // "New" does not exist, so its spelling is kept, as is the slash at the end.
    EXPECT_EQ(LocalPathFromWindows("C:\\Games\\New\\"), drive + "/Games/New/");
    // The prefix has no link for drive Z, so just the slashes are turned.
    EXPECT_EQ(LocalPathFromWindows("Z:\\elsewhere"), "Z:/elsewhere");
    EXPECT_EQ(LocalPathFromWindows("..\\Data"), "../Data");
}

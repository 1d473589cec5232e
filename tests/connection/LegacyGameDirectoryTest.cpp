/*
 * Writes a Wine user.reg into a temporary prefix and checks which of several competing keys
 * supplies each directory.
 */
#include "connection/LegacyGameDirectory.h"

#include "support/TestFolder.h"

TEST(ConnectionLegacyGameDirectory, PrefersTheCurrentWorldAndTheNewerPublisher) {
    const TestFolder prefix;
    // Points at an empty prefix, so the first check covers a missing registry file.
    setenv("WINEPREFIX", prefix.path.c_str(), 1);
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Main Directory"), "");

    const std::string tooLong(512, 'x');
    prefix.Write("user.reg", R"(
[Software\\Gameware Development\\Creatures 1\\Current World] 1
"Name"="Albia"

[Software\\Gameware Development\\World Switcher\\Albia\\1.0] 1
"Main Directory"="/world"

[Software\\Gameware Development\\Creatures 1\\1.0] 1
"Main Directory"="/game"
"Sounds Directory"="/game/sounds/"
"Images Directory"=""

[Software\\Cyberlife Technology\\Creatures 2\\1.0] 1
"Main Directory"="/second"

[Software\\Cyberlife Technology\\Creatures\\1.0] 1
"Images Directory"="/old/images"
"Genetics Directory"=")" + tooLong +
                                 "\"\n");
    // Albia is the current world, so its "/world" beats "/game". It has no sounds entry, so the
    // game's key supplies that. The empty images entry is passed over for the older publisher. A
    // closing slash is added only where it is missing.
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Main Directory"), "/world/");
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Sounds Directory"), "/game/sounds/");
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Images Directory"), "/old/images/");
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Genetics Directory"), "") << "longer than a path can be";
    EXPECT_EQ(ReadLegacyGameDirectory(2, "Main Directory"), "/second/");
    EXPECT_EQ(ReadLegacyGameDirectory(2, "Sounds Directory"), "");
    unsetenv("WINEPREFIX");
}

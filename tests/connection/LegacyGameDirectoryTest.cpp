#include "connection/LegacyGameDirectory.h"

#include <fstream>

namespace fs = std::filesystem;

TEST(ConnectionLegacyGameDirectory, PrefersTheCurrentWorldAndTheNewerPublisher) {
    const fs::path prefix = fs::path(std::getenv("HOME")) / "prefix";
    fs::create_directories(prefix);
    setenv("WINEPREFIX", prefix.c_str(), 1);
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Main Directory"), "");

    std::ofstream(prefix / "user.reg") << R"(
[Software\\Gameware Development\\Creatures 1\\Current World] 1
"Name"="Albia"

[Software\\Gameware Development\\World Switcher\\Albia\\1.0] 1
"Main Directory"="/world"

[Software\\Gameware Development\\Creatures 1\\1.0] 1
"Main Directory"="/game"
"Sounds Directory"="/game/sounds/"
"Images Directory"=""

[Software\\Cyberlife Technology\\Creatures\\1.0] 1
"Images Directory"="/old/images"
"Genetics Directory"=")" << std::string(512, 'x')
                                       << R"("

[Software\\Cyberlife Technology\\Creatures 2\\1.0] 1
"Main Directory"="/second"
)";
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Main Directory"), "/world/");
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Sounds Directory"), "/game/sounds/");
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Images Directory"), "/old/images/");
    EXPECT_EQ(ReadLegacyGameDirectory(1, "Genetics Directory"), "") << "longer than a path can be";
    EXPECT_EQ(ReadLegacyGameDirectory(2, "Main Directory"), "/second/");
    EXPECT_EQ(ReadLegacyGameDirectory(2, "Sounds Directory"), "");
    unsetenv("WINEPREFIX");
}

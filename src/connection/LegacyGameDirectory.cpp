/*
 * Looks up a folder of Creatures 1 or 2 in the current user's registry. Publishers are tried in
 * turn, each with the game's possible names, and the first value found is converted to a local
 * path and ends the search.
 */
#include "connection/LegacyGameDirectory.h"

#include "platform/Registry.h"

namespace {

constexpr std::size_t longestWorldName = 255;
constexpr std::size_t longestFolder = 511;

std::string ReadText(const std::string& key, const std::string& valueName, std::size_t longest) {
    const auto text = platform::ReadRegistryString(platform::RegistryRoot::CurrentUser, key, valueName);
    // A text that is too long counts as missing; cut short, it would name another folder.
    return text && text->size() <= longest ? *text : "";
}

// The folder of the world that is played now, else that of the game itself.
std::string ReadFolder(const std::string& publisher, const std::string& game, const std::string& valueName) {
    const std::string gameKey = publisher + "\\" + game;
    const std::string world = ReadText(gameKey + "\\Current World", "Name", longestWorldName);
    if (!world.empty()) {
        // For a world "Albia" the key ends in "\World Switcher\Albia\1.0". A world without this
        // value falls through to the game's own key.
        const std::string worldKey = publisher + "\\World Switcher\\" + world + "\\1.0";
        if (const auto folder = ReadText(worldKey, valueName, longestFolder); !folder.empty()) return folder;
    }
    return ReadText(gameKey + "\\1.0", valueName, longestFolder);
}

} // namespace

std::string ReadLegacyGameDirectory(int game, const std::string& valueName) {
    const std::vector<std::string> gameNames = game == 1
                                                   ? std::vector<std::string>{"Creatures 1", "Creatures"}
                                                   : std::vector<std::string>{"Creatures 2"};
    // The publisher outranks the name: "Creatures" under the first goes before "Creatures 1" under
    // the second.
    for (const std::string publisher : {"Software\\Gameware Development", "Software\\Cyberlife Technology"}) {
        for (const auto& gameName : gameNames) {
            std::string folder = ReadFolder(publisher, gameName, valueName);
            if (folder.empty()) continue;
            folder = platform::LocalPathFromWindows(folder);
            return folder.back() == '/' ? folder : folder + "/";
        }
    }
    return {};
}

/*
 * Works out where the connected game keeps its files and finds one of them by its bare name.
 * C3-era games are looked up through the machine.cfg in the engine's folder, older ones through
 * the folders recorded in the registry. FindGameFile ties this together: it checks the name, takes
 * the folders of the kind from folderCache or fills that through FoldersOfKind, and then tries the
 * candidate names in each folder.
 */
#include "connection/GameConnection.h"

#include <array>
#include <filesystem>

#include "app/CreaturesText.h"
#include "connection/GameInstallation.h"
#include "connection/LegacyGameDirectory.h"
#include "connection/MachineConfig.h"
#include "platform/FileLookup.h"

namespace {

// By directory kind.
constexpr std::array<const char*, 10> directoryKeys{
    "Images Directory",         "Sounds Directory",
    "Backgrounds Directory",    "Genetics Directory",
    "Body Data Directory",      "Overlay Data Directory",
    "Catalogue Directory",      "Exported Creatures Directory",
    "Resource Files Directory", "Shaders Directory",
};

// The overload with an error code does not throw: a path that cannot be examined counts as no
// folder.
bool IsFolder(const std::string& path) {
    std::error_code ignored;
    return std::filesystem::is_directory(path, ignored);
}

bool IsRegularFile(const std::string& path) {
    std::error_code ignored;
    return std::filesystem::is_regular_file(path, ignored);
}

// Games for Windows name their folders in any case: the folder as it is spelled on the disk. When only its
// parent exists, it keeps its own name there.
std::string AsOnDisk(const std::string& folder) {
    // Searches from the root, so the leading "/" is taken off the path first. An empty result
    // stays empty when normalized, which the checks below rely on.
    const auto find = [](const std::filesystem::path& path) {
        const auto found =
            FindPathIgnoringCase("/", wxString::FromUTF8(path.relative_path().string())).utf8_string();
        return std::filesystem::path(found).lexically_normal();
    };
    std::filesystem::path path(folder);
    if (!path.has_filename()) path = path.parent_path(); // it ended with a separator
    if (const auto existing = find(path); !existing.empty()) return existing;
    // When "/Games/C3" is on the disk and "/games/c3/Shaders" is wanted but absent, the result is
    // "/Games/C3/Shaders". Without a parent the path comes back as it was given.
    const auto parent = find(path.parent_path());
    return parent.empty() ? path.string() : (parent / path.filename()).string();
}

std::string WithExtension(const std::string& name, const char* extension) {
    return std::filesystem::path(name).replace_extension(extension).string();
}

// C3-era engines read a better picture format where there is one.
std::vector<std::string> NamesToTry(const std::string& name, GameDirectoryKind kind, GameVersion version) {
    if (IsC3Era(version) && kind == GameDirectoryKind::Backgrounds)
        return {WithExtension(name, ".blk32"), name};
    // The order is the preference: "cat.s16" is tried as "cat.s32", "cat.s16" and "cat.c16".
    if (IsC3Era(version) && kind == GameDirectoryKind::Images)
        return {WithExtension(name, ".s32"), name, WithExtension(name, ".c16")};
    return {name};
}

} // namespace

std::string GameConnection::MachineConfigFile() const {
    return MachineConfigPath(engine.directory);
}

std::vector<std::string> GameConnection::CatalogueDirectories() const {
    if (!IsC3Era(engine.version)) return {};
    return GameInstallation::Directories("Catalogue Directory", MachineConfigFile());
}

std::vector<std::string> GameConnection::BootstrapDirectories() const {
    if (!IsC3Era(engine.version)) return {};
    return GameInstallation::Directories("Bootstrap Directory", MachineConfigFile());
}

std::string GameConnection::ShadersDirectory() const {
    const auto config = MachineConfigFile();
    if (config.empty()) return {};
    // The folder named in the configuration wins over "Shaders" below the main directory. Neither
    // is checked here, so FoldersOfKind tests the result itself.
    const auto shaders = ResolveGameDirectory("Shaders Directory", config);
    if (!shaders.empty()) return AsOnDisk(shaders);
    const auto main = ResolveGameDirectory("Main Directory", config);
    return main.empty() ? main : AsOnDisk(main + "/Shaders");
}

std::vector<std::string> GameConnection::FoldersOfKind(GameDirectoryKind kind) const {
    const auto number = static_cast<std::size_t>(kind);
    // The enum's numbers index directoryKeys, so both must keep the same order; a number beyond
    // the table yields no folders.
    if (number >= directoryKeys.size()) return {};
    const std::string key = directoryKeys[number];
    if (!IsC3Era(engine.version)) {
        const auto folder = ReadLegacyGameDirectory(static_cast<int>(engine.version), key);
        return IsFolder(folder) ? std::vector{folder} : std::vector<std::string>();
    }
    auto folders = GameInstallation::Directories(key, MachineConfigFile());
    if (folders.empty() && kind == GameDirectoryKind::Shaders)
        if (const auto shaders = ShadersDirectory(); IsFolder(shaders)) folders.push_back(shaders);
    return folders;
}

bool GameConnection::FindGameFile(const std::string& fileName, GameDirectoryKind kind, std::string& path) {
    const std::string name = DecodeCreaturesText(fileName).utf8_string();
    // Names come out of add-ons: they must not lead out of the game's folder.
    if (!IsOpen() || !IsBareFileName(name)) return false;
    // Folders are looked up once per kind. An empty list is kept too, so a folder made later goes
    // unnoticed while the entry stays.
    const auto [cached, isNew] = folderCache.try_emplace(kind);
    if (isNew) cached->second = FoldersOfKind(kind);
    // The order of folders outranks the format: any candidate in the first folder wins over a
    // better one in the second.
    for (const auto& folder : cached->second) {
        for (const auto& candidate : NamesToTry(name, kind, engine.version)) {
            const auto found =
                FindPathIgnoringCase(wxString::FromUTF8(folder), wxString::FromUTF8(candidate));
            // A folder that bears the wanted name is passed over; `path` is written only on
            // success.
            if (found.empty() || !IsRegularFile(found.utf8_string())) continue;
            path = found.utf8_string();
            return true;
        }
    }
    return false;
}

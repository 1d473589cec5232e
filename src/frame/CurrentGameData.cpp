/*
 * Loads what the window knows about a game, namely its dictionary, reference, classifier names and
 * decoding data, and asks the connected engine for its edition. The data of the game that is shown
 * lies in `data`; that of other games is read on first demand and kept in a map. For games of the
 * C3 era the files in the game's own folder come first, and the program's own dictionaries step in
 * when that one cannot be loaded. A good dictionary is copied to the user's data folder, unless
 * the user has put an own one there.
 */
#include <cstdlib>
#include <filesystem>

#include <wx/filename.h>
#include <wx/msgdlg.h>

#include "DataDirectoryManager.h"
#include "app/ProductInfo.h"
#include "caos/DataFile.h"
#include "caos/GameSyntax.h"
#include "connection/EngineChoice.h"
#include "connection/EngineDiscovery.h"
#include "connection/LegacyGameDirectory.h"
#include "connection/MachineConfig.h"
#include "connection/ScriptQueries.h"
#include "frame/AppController.h"
#include "frame/AppFrameBase.h"
#include "frame/CommandLineWindows.h"
#include "frame/CurrentGame.h"
#include "frame/ReferenceCommands.h"
#include "platform/FileLookup.h"
#include "reference/CatalogueNames.h"

namespace {

// Where the game is installed; empty when nothing tells. The engine that runs may be that of another game,
// whose language would be the wrong one.
std::string MainDirectory(const GameConnection& connection, GameVersion version) {
    if (!IsC3Era(version))
        return ReadLegacyGameDirectory(version == GameVersion::C1 ? 1 : 2, "Main Directory");
    // Sources are tried in order: the open connection if it serves this version, the engine chosen
    // for it, the selected copy, then an engine that runs. The first config that is found decides.
    // If it names another game, the result is empty and no later source is tried.
    std::string config = connection.GetGameVersion() == version ? connection.MachineConfigFile() : "";
    if (const auto engine = ChooseEngine(version); config.empty() && engine && !engine->directory.empty())
        config = MachineConfigPath(engine->directory);
    if (config.empty()) config = SelectedMachineConfigPath();
    if (config.empty()) config = MachineConfigPath(FindRunningEngineDirectory());
    if (GameVersionFromGameName(IdentifyGameFromMachineConfig(config)) != version) return {};
    return ResolveGameDirectory("Main Directory", config);
}

// A file of a game's folder; it need not exist.
wxString GameFile(const std::string& folder, const wxString& name) {
    const wxString path = wxString::FromUTF8(folder);
    const wxString found = FindPathIgnoringCase(path, name);
    return found.empty() ? wxFileName(path, name).GetFullPath() : found;
}

// A text is a dictionary that the user has written, and what a link leads to is the user's, too. A copy of an
// engine's archive has zero bytes, also when it is damaged.
bool IsUsersDictionary(const wxString& path) {
    // Asks about the link itself, so it counts as the user's even if its target is gone.
    if (wxFileName::Exists(path, wxFILE_EXISTS_SYMLINK)) return true;
    std::string content;
    // An unreadable or empty file is not taken for the user's and may be replaced.
    return ReadDataFile(path, content) && !content.empty() && content.find('\0') == content.npos;
}

// Keeps the game's dictionary for when the game cannot be found.
void SyncGameSyntaxFiles(GameVersion version, const std::string& mainDirectory) {
    // A dictionary of the user's protects both files, so that caos.oe is not exchanged beside it.
    if (IsUsersDictionary(DataDirectoryManager::UserDataFile(version, "caos.syntax"))) return;
    for (const char* name : {"caos.syntax", "caos.oe"})
        DataDirectoryManager::SyncUserDataFile(version, name, GameFile(mainDirectory, name));
}

} // namespace

GameData& CurrentGame::GetData(GameVersion wanted) {
    if (wanted == GameVersion::None || wanted == data.version) return data;
    GameData& other = otherData[wanted];
    // A new entry does not carry the wanted version yet and is read now. Later calls find the
    // version set and return the stored data.
    if (other.version != wanted) ReadGameData(other, wanted);
    return other;
}

void CurrentGame::LoadGameData() {
    // Going from C2 to C3, for example, moves the C2 data into the map, where GetData finds it
    // without reading the files again. The data of the game now shown is always read anew.
    if (data.version != game.version) otherData[data.version] = std::move(data);
    ReadGameData(data, game.version);
    window.controller->CommandLine().OnGameDataLoaded(game.version);
    LoadCatalogueNames();
    window.controller->Reference().OnGameDataLoaded(game.version);
}

void CurrentGame::ReadGameData(GameData& read, GameVersion version) {
    // Set first, because LoadSyntax takes the version from here.
    read.version = version;
    const auto dataFile = [&](const wxString& name) {
        return DataDirectoryManager::ResolveDataFile(version, name);
    };
    const std::string mainDirectory = MainDirectory(connection, version);
    // Files are copied only after the game's dictionary has loaded, so a damaged one does not
    // replace the kept copy. In both branches the syntax comes before the reference, which is
    // built with it.
    if (IsC3Era(version)) {
        // The engine's own dictionary knows best.
        if (!mainDirectory.empty() && LoadSyntax(read, {GameFile(mainDirectory, "caos.syntax")}))
            SyncGameSyntaxFiles(version, mainDirectory);
        else
            LoadSyntax(read, OwnDictionaries(version));
        read.reference.MergeSyntax(read.syntax);
    } else {
        LoadSyntax(read, OwnDictionaries(version));
        read.reference.Load(dataFile("caos.reference"), read.syntax);
    }

    // Emptied first, as up to two files are loaded into it: the one from the data folders, then
    // the one from the game's folder.
    read.classifierNames = {};
    read.classifierNames.gameVersion = version;
    read.classifierNames.Load(dataFile("ClassifierNames.txt"));
    if (!mainDirectory.empty()) read.classifierNames.Load(GameFile(mainDirectory, "ClassifierNames.txt"));

    read.decodeInfo.Load(version, [&](const std::string& name) {
        return std::filesystem::path(dataFile(wxString::FromUTF8(name)).utf8_string());
    });
}

// Takes the first dictionary that knows words.
bool CurrentGame::LoadSyntax(GameData& read, const std::vector<wxString>& paths) {
    for (const wxString& path : paths) {
        if (LoadGameSyntax(read.syntax, read.version, path)) return true;
        // insert().second is true only the first time, so each damaged file is reported once. A
        // missing file is passed over silently.
        if (wxFileExists(path) && damagedDictionaries.insert(path).second)
            window.AppendError("Another dictionary is used, since this one is damaged: " + path);
    }
    // Leaves no words behind from a dictionary that failed halfway or from an earlier game.
    read.syntax = {};
    return false;
}

void CurrentGame::LoadCatalogueNames() {
    // The folders come from the connection, so without one the names stay as the files gave them.
    if (!IsC3Era(game.version) || !connection.IsOpen()) return;
    std::vector<wxString> folders;
    for (const std::string& folder : connection.CatalogueDirectories())
        folders.push_back(wxString::FromUTF8(folder));
    AddCatalogueNames(folders, data.classifierNames, data.decodeInfo);
}

void CurrentGame::RefreshSyntax() {
    if (!IsC3Era(game.version)) return;
    const auto warn = [&](const wxString& text) {
        wxMessageBox(text, ProductInfo::title, wxOK | wxICON_WARNING, &window);
    };
    const std::string mainDirectory = MainDirectory(connection, game.version);
    if (mainDirectory.empty()) return warn("Could not find the engine's Main Directory.");
    const wxString path = GameFile(mainDirectory, "caos.syntax");
    // Read into a local first, so that a failure leaves the syntax in use untouched.
    CAOSSyntax read;
    if (!LoadGameSyntax(read, game.version, path)) return warn("Failed to load syntax from:\n" + path);

    data.syntax = std::move(read);
    SyncGameSyntaxFiles(game.version, mainDirectory);
    window.ApplyThemeToEditors();
    data.reference.MergeSyntax(data.syntax);
    window.ReloadReferenceWindow();
}

void CurrentGame::QueryEngineEdition() {
    // Both are cleared before anything can fail, so that no number of an earlier engine remains.
    // Zero then means that no edition is known.
    legacyEngineVersion = editionVersion = 0;
    if (!connection.IsOpen()) return;
    const bool isC3Era = IsC3Era(connection.GetGameVersion());
    std::string reply;
    int resultCode = 0;
    const char* question = isC3Era ? "outv eame \"engine_orvane_edition\"" : "dde: putv vrsn";
    // A refused question leaves both at 0. A reply that does not start with a number does so as
    // well, since atoi gives 0 for it.
    if (!connection.Execute(question, reply, resultCode) || resultCode != 0) return;
    (isC3Era ? editionVersion : legacyEngineVersion) = std::atoi(StripPipeCharacters(reply).c_str());
}

bool CurrentGame::HasExtendedDebugSupport() const {
    // Edition 7 passes and 6 does not. For C2 the engine version has to be 44 or higher, and C1
    // never has this support.
    if (IsC3Era(game.version)) return editionVersion > 6;
    return game.version == GameVersion::C2 && legacyEngineVersion > 43;
}

bool CurrentGame::IsOrvaneEdition() const {
    return IsC3Era(game.version) && editionVersion > 0;
}

/*
 * Turns the lists of the settings record into numbered or named entries of the configuration and
 * back, and edits them in memory. Reading clears a list and refills it with the entries that pass
 * its checks. Writing deletes the list's group and, where entries are numbered, counts them afresh
 * from 0, so the key's number carries the order. The editing methods do not touch the file; their
 * changes reach it with a later save.
 */
#include <algorithm>
#include <cstdlib>

#include <wx/fileconf.h>

#include "app/Preferences.h"
#include "app/SameFile.h"

namespace {

// These limits hold for reading as well as for editing: with 10, File0 to File9 are read and a
// File10 is ignored.
constexpr std::size_t mostRecentFiles = 10;
constexpr std::size_t mostScriptGames = 200;
constexpr std::size_t mostGameFolders = 10;

using NextName = bool (wxFileConfig::*)(wxString&, long&) const;

// Gathers the names before any value is read, because the enumeration works on the current group.
// The path is put back afterwards.
std::vector<wxString> Names(wxFileConfig& config, const wxString& group, NextName first, NextName next) {
    std::vector<wxString> names;
    // SetPath would create a group that is missing, so an absent one is left before that.
    if (!config.HasGroup(group)) return names;
    const wxString before = config.GetPath();
    config.SetPath(group);
    wxString name;
    long at = 0;
    for (bool found = (config.*first)(name, at); found; found = (config.*next)(name, at))
        names.push_back(name);
    config.SetPath(before);
    return names;
}

std::vector<wxString> EntryNames(wxFileConfig& config, const wxString& group) {
    return Names(config, group, &wxFileConfig::GetFirstEntry, &wxFileConfig::GetNextEntry);
}

std::vector<wxString> GroupNames(wxFileConfig& config, const wxString& group) {
    return Names(config, group, &wxFileConfig::GetFirstGroup, &wxFileConfig::GetNextGroup);
}

// The numbers below `count` that stand between prefix and suffix in one of the names. Counting them up
// instead would never end when the file holds a nonsensical count.
std::set<long> NumbersIn(const std::vector<wxString>& names, const char* prefix, const char* suffix,
                         long count) {
    // The set puts the numbers in ascending order, so Set10 follows Set2 whatever order the names
    // come in, and Set1 and Set01 count once. With a count of 3, Expr2_CAOS gives 2, while
    // Expr2_Name fails on the suffix and Expr7_CAOS on the count.
    std::set<long> numbers;
    for (const wxString& name : names) {
        wxString rest;
        long number = 0;
        if (name.StartsWith(prefix, &rest) && rest.EndsWith(suffix, &rest) && rest.ToLong(&number) &&
            number >= 0 && number < count)
            numbers.insert(number);
    }
    return numbers;
}

wxString RecentFileKey(std::size_t index) {
    return wxString::Format("/RecentFiles/File%zu", index);
}

wxString ScriptGameKey(std::size_t index) {
    return wxString::Format("/ScriptGames/Script%zu", index);
}

wxString GameFolderKey(std::size_t index) {
    return wxString::Format("/GameFolders/Folder%zu", index);
}

// ReadLists repeats "Set", and ReadExpressions "Expr" and "_CAOS", when they search the names.
// These texts must change together with the formats here and in ExpressionKey.
wxString WatchSetGroup(long index) {
    return wxString::Format("/WatchSets/Set%ld", index);
}

void ReadColourOverrides(wxFileConfig& config, const wxString& group, std::map<wxString, wxColour>& colours) {
    colours.clear();
    for (const wxString& key : EntryNames(config, group)) {
        // Text that wxColour cannot parse gives an invalid colour, and the entry is dropped.
        const wxColour colour(config.Read(group + "/" + key));
        if (colour.IsOk()) colours[key] = colour;
    }
}

void WriteColourOverrides(wxFileConfig& config, const wxString& group,
                          const std::map<wxString, wxColour>& colours) {
    // Removes the entries of colours that are no longer overridden.
    config.DeleteGroup(group);
    for (const auto& [key, colour] : colours)
        if (colour.IsOk()) config.Write(group + "/" + key, colour.GetAsString(wxC2S_HTML_SYNTAX));
}

// `part` is "Name" or "CAOS".
wxString ExpressionKey(const wxString& group, long index, const char* part) {
    return wxString::Format("%s/Expr%ld_%s", group, index, part);
}

std::vector<WatchExpression> ReadExpressions(wxFileConfig& config, const wxString& group) {
    std::vector<WatchExpression> expressions;
    const long count = config.ReadLong(group + "/Count", 0);
    // The CAOS entry decides whether an expression exists; a missing name merely reads as empty. A
    // gap does no harm: Expr0 and Expr2 with a count of 3 give two expressions, which the next
    // save numbers 0 and 1.
    for (const long index : NumbersIn(EntryNames(config, group), "Expr", "_CAOS", count)) {
        const WatchExpression expression{config.Read(ExpressionKey(group, index, "Name")),
                                         config.Read(ExpressionKey(group, index, "CAOS"))};
        if (!expression.caos.empty()) expressions.push_back(expression);
    }
    return expressions;
}

// Expects an empty group, since it does not remove higher numbers left by a longer set. WriteLists
// deletes all sets beforehand.
void WriteWatchSet(wxFileConfig& config, const wxString& group, const WatchSet& set) {
    config.Write(group + "/Name", set.name);
    config.Write(group + "/Count", static_cast<long>(set.expressions.size()));
    long index = 0;
    for (const WatchExpression& expression : set.expressions) {
        config.Write(ExpressionKey(group, index, "Name"), expression.name);
        config.Write(ExpressionKey(group, index, "CAOS"), expression.caos);
        ++index;
    }
}

// Erasing first moves a known entry to the front instead of listing it twice. A new entry in a
// full list pushes out the last one. `entry` must not refer to an element of `list`, because the
// erase shifts them.
void PutFirst(std::vector<wxString>& list, const wxString& entry, std::size_t most) {
    std::erase(list, entry);
    list.insert(list.begin(), entry);
    if (list.size() > most) list.resize(most);
}

} // namespace

void Preferences::ReadLists(wxFileConfig& config) {
    recentFiles.clear();
    for (std::size_t index = 0; index < mostRecentFiles; ++index) {
        // A missing key reads as empty text, so gaps close up and the order stays.
        const wxString path = config.Read(RecentFileKey(index));
        if (!path.empty()) recentFiles.push_back(path);
    }

    // The game's number and the path. Earlier settings have negative numbers for files that no game has had.
    scriptGames.clear();
    for (std::size_t index = 0; index < mostScriptGames; ++index) {
        // BeforeFirst returns the number and puts all that follows the first blank into `path`, so
        // blanks within the path survive: "3 /my scripts/a.cos" gives 3 and "/my scripts/a.cos".
        // Text without a number from 1 to 5 in front is passed over.
        wxString path;
        long game = 0;
        if (config.Read(ScriptGameKey(index)).BeforeFirst(' ', &path).ToLong(&game) && game >= 1 && game <= 5)
            scriptGames.push_back(
                {path,
                 {static_cast<GameVersion>(game), config.Read(ScriptGameKey(index) + "In").utf8_string()}});
    }

    gameFolders.clear();
    for (std::size_t index = 0; index < mostGameFolders; ++index) {
        const wxString folder = config.Read(GameFolderKey(index));
        if (!folder.empty()) gameFolders.push_back(folder);
    }

    ReadColourOverrides(config, "/Colors.Light", lightColourOverrides);
    ReadColourOverrides(config, "/Colors.Dark", darkColourOverrides);

    // Unlike in the lists above, an empty text is kept: dropping it would give a removed shortcut
    // its default back.
    shortcuts.clear();
    for (const wxString& command : EntryNames(config, "/Shortcuts"))
        shortcuts[command] = config.Read("/Shortcuts/" + command);

    watchSets.clear();
    const long count = config.ReadLong("/WatchSets/Count", 0);
    for (const long index : NumbersIn(GroupNames(config, "/WatchSets"), "Set", "", count)) {
        const wxString group = WatchSetGroup(index);
        // Sets are found and replaced by name, so one without a name is dropped together with its
        // expressions.
        const wxString name = config.Read(group + "/Name");
        if (!name.empty()) watchSets.push_back({name, ReadExpressions(config, group)});
    }
}

void Preferences::WriteLists(wxFileConfig& config) const {
    // Save passes in a configuration that still holds the old file's entries. Without the
    // deletion, a list cut from eight to five would leave File5 to File7 to be read back.
    config.DeleteGroup("/RecentFiles");
    for (std::size_t index = 0; index < recentFiles.size(); ++index)
        config.Write(RecentFileKey(index), recentFiles[index]);

    config.DeleteGroup("/ScriptGames");
    for (std::size_t index = 0; index < scriptGames.size(); ++index) {
        const auto& [path, game] = scriptGames[index];
        config.Write(ScriptGameKey(index), wxString::Format("%d %s", static_cast<int>(game.version), path));
        // Left out for a game without a name; ReadLists then gets an empty name.
        if (!game.name.empty()) config.Write(ScriptGameKey(index) + "In", wxString::FromUTF8(game.name));
    }

    config.DeleteGroup("/GameFolders");
    for (std::size_t index = 0; index < gameFolders.size(); ++index)
        config.Write(GameFolderKey(index), gameFolders[index]);

    WriteColourOverrides(config, "/Colors.Light", lightColourOverrides);
    WriteColourOverrides(config, "/Colors.Dark", darkColourOverrides);

    config.DeleteGroup("/Shortcuts");
    for (const auto& [command, shortcut] : shortcuts)
        config.Write("/Shortcuts/" + command, shortcut);

    config.DeleteGroup("/WatchSets");
    // ReadLists ignores sets numbered at or above this count, so it must match the sets written
    // below.
    config.Write("/WatchSets/Count", static_cast<long>(watchSets.size()));
    long index = 0;
    for (const WatchSet& set : watchSets)
        WriteWatchSet(config, WatchSetGroup(index++), set);
}

void Preferences::AddRecentFile(const wxString& path) {
    PutFirst(recentFiles, path, mostRecentFiles);
}

// Stored paths have gone through FindRealPath in SetGameOfScript, so the one looked up must do so
// too. An unknown file yields a default NamedGame.
NamedGame Preferences::GetGameOfScript(const wxString& path) const {
    const auto known = std::ranges::find(scriptGames, FindRealPath(path), &ScriptFileGame::path);
    return known == scriptGames.end() ? NamedGame() : known->game;
}

void Preferences::SetGameOfScript(const wxString& shownPath, const NamedGame& game) {
    const wxString path = FindRealPath(shownPath);
    std::erase_if(scriptGames, [&](const ScriptFileGame& script) { return script.path == path; });
    // A game of version None just forgets the file, as its old entry is already gone.
    if (game.version != GameVersion::None) scriptGames.insert(scriptGames.begin(), {path, game});
    if (scriptGames.size() > mostScriptGames) scriptGames.resize(mostScriptGames);
}

// When it returns false, the list is unchanged.
bool Preferences::UseGameFolder(const wxString& folder) {
    if (!gameFolders.empty() && gameFolders.front() == folder) return false;
    PutFirst(gameFolders, folder, mostGameFolders);
    return true;
}

// A known set keeps its place in the list and only its expressions are replaced; a new one goes to
// the end.
void Preferences::SetWatchSet(const WatchSet& set) {
    for (WatchSet& known : watchSets)
        if (known.name == set.name) {
            known.expressions = set.expressions;
            return;
        }
    watchSets.push_back(set);
}

void Preferences::RemoveWatchSet(const wxString& name) {
    std::erase_if(watchSets, [&](const WatchSet& set) { return set.name == name; });
}

/*
 * Keeps the event scripts of one script file, or of the .cos files of a bootstrap folder, in a map
 * by classifier and edits the bootstrap files on disk. Loading fills a second object and moves it
 * over this one once it holds scripts. Adding and removing read the file, change its text, check
 * the result, write it and touch the map last, so a refusal leaves both as they were. Where
 * several files hold the same script, the last one in the order of CollectCosFiles wins; that is
 * why a lost script calls for a fresh look at the folder.
 */
#include "panes/OfflineScripts.h"

#include <algorithm>
#include <filesystem>
#include <ranges>
#include <set>

#include <wx/dir.h>
#include <wx/filename.h>
#include <wx/log.h>

#include "app/AsciiText.h"
#include "app/Fail.h"
#include "app/SameFile.h"
#include "caos/CAOSFormatter.h"
#include "caos/CosScripts.h"
#include "caos/StatementHeads.h"
#include "panes/BootstrapFile.h"
#include "panes/BootstrapFileEdits.h"
#include "panes/ScriptBlocks.h"

namespace {

// Sorting makes the order the same on every file system, and the order decides which of two equal
// scripts wins. A folder that cannot be opened gives an empty list.
std::vector<wxString> ListFolder(const wxString& folder, int kind) {
    std::vector<wxString> names;
    const wxDir listing(folder);
    wxString name;
    for (bool found = listing.IsOpened() && listing.GetFirst(&name, "", kind); found;
         found = listing.GetNext(&name))
        names.push_back(name);
    std::ranges::sort(names);
    return names;
}

wxString Inside(const wxString& folder, const wxString& name) {
    return folder + (folder.EndsWith("/") ? "" : "/") + name;
}

// Games under Wine hold links to the root of the whole system.
void CollectCosFiles(const wxString& folder, std::set<std::filesystem::path>& visited,
                     std::vector<wxString>& files) {
    std::error_code error;
    // The canonical path has its links resolved, so a link back to an outer folder gives a path
    // that is already in the set and the recursion ends there.
    const auto realFolder = std::filesystem::canonical(folder.fn_str().data(), error);
    if (error || !visited.insert(realFolder).second) return;
    for (const wxString& inner : ListFolder(folder, wxDIR_DIRS))
        CollectCosFiles(Inside(folder, inner), visited, files);
    // A folder's own files come behind those of its inner folders. With "a/x.cos" and "x.cos"
    // holding the same script, "x.cos" is read later and wins.
    for (const wxString& name : ListFolder(folder, wxDIR_FILES))
        if (name.Lower().EndsWith(".cos")) files.push_back(Inside(folder, name));
}

const char noLongerInBootstrap[] = "The Scriptorium's bootstrap files no longer contain this script.";

bool EndsOrBeginsScript(std::string_view line) {
    for (StatementHeads statements(line); statements.Next();)
        if (statements.Word() == closingWord || IsScriptHeader(statements.Word())) return true;
    return false;
}

// A script without an "endm" at the end of a line ends only where a later one does.
bool HoldsOtherScripts(const ScriptBlock& script) {
    return std::ranges::any_of(SplitLines(script.body), EndsOrBeginsScript);
}

// The script that another one has become a part of.
std::string FindScriptAround(const std::string& text, const ScriptTuple& inner) {
    // Looks for the "scrp" line of the inner script among the body lines of the blocks, since a
    // swallowed script no longer has a block of its own.
    for (const ScriptBlock& block : ReadScriptBlocks(text))
        for (const std::string_view line : SplitLines(block.body))
            if (ReadScrpLine(line) == inner) return ClassifierText(block.script);
    return {};
}

} // namespace

std::vector<wxString> CollectCosFiles(const wxString& folder) {
    // Keeps wxWidgets from reporting folders that it cannot open; they are passed over.
    const wxLogNull silent;
    std::set<std::filesystem::path> visited;
    std::vector<wxString> files;
    CollectCosFiles(folder, visited, files);
    return files;
}

OfflineScripts::Outcome OfflineScripts::LoadFile(const wxString& file) {
    std::string text;
    if (!TryReadTextFile(file, text)) return Outcome::NoFile;
    OfflineScripts loaded;
    for (const ScriptBlock& block : ReadScriptBlocks(text)) {
        // Only the text is set here. The empty file name is what makes FindBootstrapFile give
        // nothing for a script file's scripts.
        const wxString code = CAOSFormatter::ToSingleLine(wxString::FromUTF8(block.body));
        loaded.scripts[block.script].text = code.utf8_string();
    }
    if (loaded.scripts.empty()) return Outcome::NoScripts;
    loaded.source = ScriptoriumSource::File;
    loaded.path = file;
    *this = std::move(loaded);
    return Outcome::Loaded;
}

OfflineScripts::Outcome OfflineScripts::LoadFolder(const wxString& folder) {
    const std::vector<wxString> files = CollectCosFiles(folder);
    if (files.empty()) return Outcome::NoFile;
    OfflineScripts loaded;
    // A file that cannot be read is skipped and the others still count.
    for (const wxString& file : files)
        if (std::string text; TryReadTextFile(file, text)) loaded.ReadScripts(file, text);
    if (loaded.scripts.empty()) return Outcome::NoScripts;
    loaded.source = ScriptoriumSource::Bootstrap;
    loaded.path = folder;
    *this = std::move(loaded);
    return Outcome::Loaded;
}

// Replaces the whole entry when the classifier is already there, so the last script wins, also
// within one file.
void OfflineScripts::ReadScripts(const wxString& file, const std::string& text) {
    for (ScriptBlock& block : ReadScriptBlocks(text))
        scripts[block.script] = {std::move(block.body), std::move(block.header), file};
}

bool OfflineScripts::ReadFileAgain(const wxString& file) {
    if (source == ScriptoriumSource::File) return IsSameFile(file, path) && ReadScriptFileAgain();
    // The scripts that the map ascribes to this file. It runs before and after the new reading,
    // and the two sets are compared.
    const auto listScripts = [&] {
        std::set<ScriptTuple> held;
        for (const auto& [key, each] : scripts)
            if (each.file == file) held.insert(key);
        return held;
    };
    const std::set<ScriptTuple> before = listScripts();
    std::string text;
    // A file without scripts in the map matters only if it lies in the folder. One that cannot be
    // read leaves the map as it is.
    if ((before.empty() && !IsInFolder(file)) || !TryReadTextFile(file, text)) return false;
    for (const ScriptTuple& each : before)
        scripts.erase(each);
    OfflineScripts now;
    now.ReadScripts(file, text);
    scripts.merge(now.scripts); // one that another file holds, too, stays with that file
    // Compares classifiers, not texts: new code under the same numbers is in the map by now, but
    // gives false. If the file held scripts 1 and 2 and now holds 2 and 3, the sets differ and the
    // folder is loaded anew.
    if (listScripts() == before) return false;
    LoadFolder(path); // another file can hold those that have gone
    return true;
}

bool OfflineScripts::ReadScriptFileAgain() {
    // Unlike LoadFile on this object, this also takes over an empty result: a file that is still
    // there but has lost its scripts empties the map.
    OfflineScripts now;
    if (now.LoadFile(path) == Outcome::NoFile) return false;
    scripts.swap(now.scripts);
    // After the swap "now" holds the former scripts. Both maps are sorted, so comparing their keys
    // pair by pair is enough.
    return !std::ranges::equal(std::views::keys(scripts), std::views::keys(now.scripts));
}

bool OfflineScripts::IsInFolder(const wxString& file) const {
    // The full path of a DirName ends in a separator, so a file in "/games/boot2" does not pass as
    // one inside "/games/boot".
    return source == ScriptoriumSource::Bootstrap &&
           file.StartsWith(wxFileName::DirName(path).GetFullPath()) && file.Lower().EndsWith(".cos");
}

std::string OfflineScripts::TextWithHeader(const ScriptTuple& key) const {
    // The key must be in the map; at() throws otherwise.
    const Script& script = scripts.at(key);
    return ScriptWithHeader(key, script.header, script.text);
}

wxString OfflineScripts::FindBootstrapFile(const ScriptTuple& script) const {
    const auto found = scripts.find(script);
    return found == scripts.end() ? wxString() : found->second.file;
}

bool OfflineScripts::AddScript(const ScriptBlock& script, const wxString& file, wxString& error) {
    if (scripts.contains(script.script)) return Fail(error, "The bootstrap already has this script.");
    std::string text;
    // A file that does not exist yet starts out as an empty text.
    if (wxFileExists(file) && !ReadBootstrapFile(file, text, error)) return false;
    // The map can lag behind the disk, so the file's own text is asked, too.
    const auto changed = AppendScript(text, script);
    if (!changed) return Fail(error, file + " already has this script.");
    // Looks for the new script in the changed text before anything is written. Behind a script
    // that lacks its "endm" the appended lines would have become part of that script's body.
    if (!FindShownBlock(*changed, script.script))
        return Fail(error, "Script " + FindScriptAround(*changed, script.script) + " of " + file +
                               " does not end in a line \"endm\", so the new one would become a part of it.");
    if (!WriteBootstrapFile(file, *changed, error)) return false;
    scripts[script.script] = {script.body, script.header, file};
    return true;
}

bool OfflineScripts::RemoveScript(const ScriptTuple& script, wxString& error) {
    const wxString file = FindBootstrapFile(script);
    if (file.empty()) return Fail(error, noLongerInBootstrap);
    std::string text;
    if (!ReadBootstrapFile(file, text, error)) return false;
    const auto changed = CutScript(text, script);
    if (!changed) return Fail(error, file + " no longer contains this script.");
    // Relies on CutScript having found the script in this same text. Has to come before the write,
    // as the cut takes the whole block with all that its body swallowed.
    if (HoldsOtherScripts(*FindShownBlock(text, script)))
        return Fail(error, "It does not end in a line \"endm\", so what follows it would go, too.");
    if (!WriteBootstrapFile(file, *changed, error)) return false;
    scripts.erase(script);
    // The folder can hold it once more.
    OfflineScripts left;
    left.LoadFolder(path);
    // Takes just this one entry from the fresh load, from whichever file now provides it. Without
    // one the node is empty and the script stays gone.
    if (auto other = left.scripts.extract(script)) scripts.insert(std::move(other));
    return true;
}

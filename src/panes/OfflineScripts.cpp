#include "panes/OfflineScripts.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include <wx/dir.h>
#include <wx/log.h>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/LogCollector.h"
#include "caos/CAOSFormatter.h"
#include "panes/BootstrapFileEdits.h"
#include "panes/ScriptBlocks.h"

namespace {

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
    const auto realFolder = std::filesystem::canonical(folder.fn_str().data(), error);
    if (error || !visited.insert(realFolder).second) return;
    for (const wxString& inner : ListFolder(folder, wxDIR_DIRS))
        CollectCosFiles(Inside(folder, inner), visited, files);
    for (const wxString& name : ListFolder(folder, wxDIR_FILES))
        if (name.Lower().EndsWith(".cos")) files.push_back(Inside(folder, name));
}

bool WriteFile(const wxString& path, const std::string& text, wxString& error) {
    const LogCollector log;
    return WriteCreaturesTextFile(path, wxString::FromUTF8(text), error) || Fail(error, error + log.messages);
}

bool FailToRead(const wxString& path, wxString& error) {
    return Fail(error, "Couldn't read " + path + ".");
}

bool HasScrpLine(const std::string& text) {
    return std::ranges::any_of(SplitLines(text),
                               [](std::string_view line) { return ReadScrpLine(line).has_value(); });
}

const char noLongerInBootstrap[] = "The Scriptorium's bootstrap files no longer contain this script.";

} // namespace

std::vector<wxString> CollectCosFiles(const wxString& folder) {
    const wxLogNull silent;
    std::set<std::filesystem::path> visited;
    std::vector<wxString> files;
    CollectCosFiles(folder, visited, files);
    return files;
}

bool TryReadTextFile(const wxString& path, std::string& text) {
    const wxLogNull silent;
    wxString read, error;
    if (!ReadTextFile(path, read, error)) return false;
    text = read.utf8_string();
    return true;
}

OfflineScripts::Outcome OfflineScripts::LoadFile(const wxString& file) {
    std::string text;
    if (!TryReadTextFile(file, text)) return Outcome::NoFile;
    OfflineScripts loaded;
    for (const ScriptBlock& block : ReadScriptBlocks(text)) {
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
    for (const wxString& file : files)
        if (std::string text; TryReadTextFile(file, text)) loaded.ReadBootstrapFile(file, text);
    if (loaded.scripts.empty()) return Outcome::NoScripts;
    loaded.source = ScriptoriumSource::Bootstrap;
    loaded.path = folder;
    *this = std::move(loaded);
    return Outcome::Loaded;
}

void OfflineScripts::ReadBootstrapFile(const wxString& file, const std::string& text) {
    for (ScriptBlock& block : ReadScriptBlocks(text))
        scripts[block.script] = {std::move(block.body), std::move(block.header), file};
}

bool OfflineScripts::ReadFileAgain(const ScriptTuple& script) {
    const wxString file = FindBootstrapFile(script);
    std::string text;
    if (file.empty() || !TryReadTextFile(file, text)) return false;
    const auto listScripts = [&] {
        std::set<ScriptTuple> held;
        for (const auto& [key, each] : scripts)
            if (each.file == file) held.insert(key);
        return held;
    };
    const std::set<ScriptTuple> before = listScripts();
    for (const ScriptTuple& each : before)
        scripts.erase(each);
    OfflineScripts now;
    now.ReadBootstrapFile(file, text);
    scripts.merge(now.scripts); // one that another file holds, too, stays with that file
    return listScripts() != before;
}

std::string OfflineScripts::TextWithHeader(const ScriptTuple& key) const {
    const Script& script = scripts.at(key);
    return (script.header.empty() ? "" : script.header + "\n") + "scrp " + ClassifierText(key) + "\n" +
           script.text + "\nendm\n";
}

std::string OfflineScripts::ReadTextNow(const ScriptTuple& script) const {
    OfflineScripts now;
    const wxString file = FindBootstrapFile(script);
    std::string text;
    if (TryReadTextFile(file, text)) now.ReadBootstrapFile(file, text);
    return now.scripts.contains(script) ? now.TextWithHeader(script) : "";
}

wxString OfflineScripts::FindBootstrapFile(const ScriptTuple& script) const {
    const auto found = scripts.find(script);
    return found == scripts.end() ? wxString() : found->second.file;
}

bool OfflineScripts::SaveScript(const ScriptTuple& script, const wxString& file, const std::string& text,
                                wxString& error) {
    // Another folder can be shown by now.
    if (file.empty() || FindBootstrapFile(script) != file) return Fail(error, noLongerInBootstrap);
    const auto edited = ReadOnlyScript(text);
    if (!edited)
        return Fail(error, HasScrpLine(text)
                               ? "The text must hold this one script, with nothing but comments above it."
                               : "The script has no scrp line.");
    if (edited->script != script)
        return Fail(error, "The scrp line no longer names script " + ClassifierText(script) + ".");

    std::string fileText;
    if (!TryReadTextFile(file, fileText)) return FailToRead(file, error);
    const auto changed = ReplaceScript(fileText, *edited);
    if (!changed) return Fail(error, file + " no longer contains this script.");
    if (!WriteFile(file, *changed, error)) return false;
    scripts[script] = {edited->body, edited->header, file};
    return true;
}

bool OfflineScripts::AddScript(const ScriptBlock& script, const wxString& file, wxString& error) {
    if (scripts.contains(script.script)) return Fail(error, "The bootstrap already has this script.");
    std::string fileText;
    if (wxFileExists(file) && !TryReadTextFile(file, fileText)) return FailToRead(file, error);
    const auto changed = AppendScript(fileText, script);
    if (!changed) return Fail(error, file + " already has this script.");
    if (!WriteFile(file, *changed, error)) return false;
    scripts[script.script] = {script.body, script.header, file};
    return true;
}

bool OfflineScripts::RemoveScript(const ScriptTuple& script, wxString& error) {
    const wxString file = FindBootstrapFile(script);
    if (file.empty()) return Fail(error, noLongerInBootstrap);
    std::string fileText;
    if (!TryReadTextFile(file, fileText)) return FailToRead(file, error);
    const auto changed = CutScript(fileText, script);
    if (!changed) return Fail(error, file + " no longer contains this script.");
    if (!WriteFile(file, *changed, error)) return false;
    scripts.erase(script);
    return true;
}

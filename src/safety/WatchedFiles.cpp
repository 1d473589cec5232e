/*
 * Compares states of the shown files to tell the program's own writes from changes by others.
 * `shown` leads from document paths to real paths, by which the other containers are keyed.
 * `TakeOwnWrite` stores the new state as known, so a later `Notice` with that same state finds
 * nothing new; a different state is queued in `changes` until it is taken or forgotten.
 */
#include "safety/WatchedFiles.h"

#include <algorithm>
#include <filesystem>

#include "app/SameFile.h"

namespace fs = std::filesystem;

namespace {

wxString FolderOf(const wxString& file) {
    return wxString::FromUTF8(fs::path(file.utf8_string()).parent_path().string());
}

} // namespace

wxString WatchedFiles::RealPath(const wxString& path) const {
    const auto found = shown.find(path);
    return found == shown.end() ? FindRealPath(path) : found->second;
}

void WatchedFiles::Show(const std::vector<wxString>& paths) {
    std::map<wxString, wxString> now;
    std::set<wxString> files;
    for (const wxString& path : paths)
        files.insert(now[path] = RealPath(path));
    // Replaced only now, because `RealPath` above still looks into the old map, which keeps the
    // real path of a file that may have gone since.
    shown = std::move(now);
    for (std::map<wxString, FileState>* states : {&known, &written})
        std::erase_if(*states, [&](const auto& entry) { return !files.contains(entry.first); });
    std::erase_if(changes, [&](const auto& file) { return !files.contains(file); });
}

std::set<wxString> WatchedFiles::Folders() const {
    std::set<wxString> folders;
    for (const auto& [path, file] : shown)
        folders.insert(FolderOf(file));
    return folders;
}

std::set<wxString> WatchedFiles::FilesIn(const wxString& folder) const {
    std::set<wxString> files;
    for (const auto& [path, file] : shown)
        if (FolderOf(file) == folder) files.insert(file);
    return files;
}

bool WatchedFiles::IsShown(const wxString& file) const {
    return std::ranges::any_of(shown, [&](const auto& entry) { return entry.second == file; });
}

void WatchedFiles::TakeOwnWrite(const wxString& path, const FileState& now) {
    const wxString file = RealPath(path);
    known[file] = now;
    // While a change by somebody else waits, the write isn't recorded as an own one, so
    // `IsOwnWrite` stays false and the change isn't hidden.
    if (!changes.contains(file) || written.contains(file)) written[file] = now;
}

bool WatchedFiles::IsOwnWrite(const wxString& file, const FileState& now) const {
    const auto last = written.find(file);
    return last != written.end() && last->second == now;
}

bool WatchedFiles::Notice(const wxString& file, const FileState& now) {
    if (!IsShown(file)) return false;
    const auto last = known.find(file);
    // A shown file with no known state yet counts as changed.
    if (last != known.end() && last->second == now) return false;
    known[file] = now;
    written.erase(file);
    changes.insert(file);
    return true;
}

wxString WatchedFiles::TakeChange() {
    // Needs a waiting change, since an empty set has no first element to extract; check
    // `HasChanges` first.
    return changes.extract(changes.begin()).value();
}

std::set<wxString> WatchedFiles::TakeLostFiles() {
    std::set<wxString> lost = changes;
    // Looks at the disk again now, so a file that has come back stays among the changes.
    std::erase_if(lost, [](const wxString& file) { return ReadFileState(file).exists; });
    std::erase_if(changes, [&](const wxString& file) { return lost.contains(file); });
    return lost;
}

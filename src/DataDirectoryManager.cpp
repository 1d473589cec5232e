/*
 * Decides where a game's data file is read from: a copy in the user's folder goes before the one
 * shipped beside the program. A copy that equals the shipped file would hide later changes to it,
 * so the first Initialize removes such copies and then the folders left empty. Both sides use the
 * same layout, the game's folder and then the file name, which lets a copy be matched with its
 * original.
 */
#include "DataDirectoryManager.h"

#include <wx/dir.h>
#include <wx/log.h>
#include <wx/stdpaths.h>

#include "app/FileBytes.h"
#include "app/ProductInfo.h"
#include "app/Sha256.h"

namespace {

// Also fine when the folder is there already.
bool MakeFolder(const wxString& path) {
    return wxFileName::Mkdir(path, wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL);
}

wxString UserFolderOf(GameVersion version) {
    return GetUserDataDir() + "/data/" + GameFolderName(version);
}

// Whether a file below the user's data folder, `root`, equals the shipped one of its game. Files directly in
// the root belong to no game.
bool IsStale(const wxString& path, const wxString& root) {
    wxString name;
    // With the root "/u/data", "/u/data/c3/caos.syntax" gives the game "c3" and the name
    // "caos.syntax". For "/u/data/notes.txt" the name stays empty.
    const wxString game = path.Mid(root.length() + 1).BeforeFirst('/', &name);
    const wxString shippedFolder = DataDirectoryManager::ShippedDataPath(game);
    if (name.empty() || shippedFolder.empty()) return false;

    const wxString shipped = shippedFolder + "/" + name;
    // A link to the shipped file is no copy of it.
    if (!wxFileExists(shipped) || wxFileName(path).SameAs(wxFileName(shipped))) return false;
    // An empty digest matches nothing, or two files without a digest would count as equal.
    const std::string digest = FileSha256(path);
    return !digest.empty() && digest == FileSha256(shipped);
}

void RemoveStaleFile(const wxString& path) {
    bool removed = false;
    {
        // Silences only the toolkit's own message; the block ends before the warning below, which
        // must be heard.
        const wxLogNull silent;
        removed = wxRemoveFile(path);
    }
    if (!removed) wxLogWarning("Could not remove stale data file: %s", path);
}

// Inner folders go first, since their removal may leave this one empty. The names are gathered and
// the listing closed before anything is removed. Links to folders are not entered.
void RemoveEmptyFolders(const wxString& folder) {
    wxArrayString inner;
    {
        const wxDir listing(folder);
        wxString name;
        constexpr int flags = wxDIR_DIRS | wxDIR_NO_FOLLOW;
        for (bool found = listing.IsOpened() && listing.GetFirst(&name, "", flags); found;
             found = listing.GetNext(&name))
            inner.Add(folder + "/" + name);
    }
    for (const wxString& each : inner)
        RemoveEmptyFolders(each);
    // Fails for a folder that still holds something.
    wxFileName::Rmdir(folder);
}

} // namespace

wxString GetUserConfigDir() {
    const wxLogNull silent;
    wxStandardPaths& paths = wxStandardPaths::Get();
    // This layout gives ~/.config or the folder in XDG_CONFIG_HOME, not the home folder itself.
    paths.SetFileLayout(wxStandardPaths::FileLayout_XDG);
    const wxString folder = paths.GetUserConfigDir() + "/" + ProductInfo::name;
    MakeFolder(folder);
    return folder;
}

wxString GetUserDataDir() {
    return GetUserConfigDir();
}

void DataDirectoryManager::Initialize() {
    static bool initialized = false;
    // Sets the mark and tests its old value in one step, so a second call does nothing.
    if (std::exchange(initialized, true)) return;
    CleanupShippedFiles(GetUserDataDir());
}

wxString DataDirectoryManager::ResolveDataFile(GameVersion version, const wxString& name) {
    const wxString user = UserDataFile(version, name);
    if (wxFileExists(user)) return user;
    const wxString shipped = ShippedDataPath(GameFolderName(version));
    return shipped.empty() ? user : shipped + "/" + name;
}

wxString DataDirectoryManager::UserDataFile(GameVersion version, const wxString& name) {
    return UserFolderOf(version) + "/" + name;
}

bool DataDirectoryManager::SyncUserDataFile(GameVersion version, const wxString& name,
                                            const wxString& source) {
    const wxLogNull silent;
    const wxString folder = UserFolderOf(version);
    const wxString target = folder + "/" + name;
    // Without a source, success means that no copy is left, also when there was none.
    if (!wxFileExists(source)) return !wxFileExists(target) || wxRemoveFile(target);

    std::vector<std::uint8_t> bytes;
    wxString error;
    // The source is read in full before the copy is touched, so one that cannot be read leaves the
    // old copy as it was.
    return MakeFolder(folder) && ReadFileBytes(source, bytes, error) && AtomicWriteFile(target, bytes, error);
}

wxString DataDirectoryManager::ShippedDataPath(const wxString& folder) {
    const wxString program = wxFileName(wxStandardPaths::Get().GetExecutablePath()).GetPath();
    const wxString path = program + "/data/" + folder;
    return wxDirExists(path) ? path : wxString();
}

void DataDirectoryManager::CleanupShippedFiles(const wxString& userDataFolder) {
    const wxString root = userDataFolder + "/data";
    // Without following links, or files outside the folder would be removed.
    if (!wxDirExists(root) || wxFileName::Exists(root, wxFILE_EXISTS_SYMLINK)) return;

    wxArrayString files;
    // The flag for folders makes the search go down into them; without it only files directly in
    // the root would be found.
    wxDir::GetAllFiles(root, &files, "", wxDIR_FILES | wxDIR_DIRS | wxDIR_NO_FOLLOW);
    for (const wxString& file : files)
        if (IsStale(file, root)) RemoveStaleFile(file);

    // Silent only from here on: folders that still hold files would each raise a message, while
    // the warnings above should be seen.
    const wxLogNull silent;
    RemoveEmptyFolders(root);
}

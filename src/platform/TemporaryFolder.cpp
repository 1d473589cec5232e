/*
 * Makes folders that only the current user can open, and checks the owner and the mode of one that
 * exists already. TemporaryFolder prefers a fixed name for each user and falls back to a unique
 * one, which a static keeps for later calls.
 */
#include "platform/TemporaryFolder.h"

#include <sys/stat.h>
#include <unistd.h>

#include <wx/log.h>

wxString MakeUniqueFolder(const wxString& prefix) {
    std::string name = prefix.utf8_string() + "-XXXXXX";
    return mkdtemp(name.data()) ? wxString::FromUTF8(name) : wxString();
}

bool MakePrivateFolder(const wxString& path) {
    const wxLogNull silent;
    if (!wxFileName::Mkdir(path, S_IRWXU, wxPATH_MKDIR_FULL)) return false;
    struct stat folder {};
    // A link could lead to a folder that its maker watches.
    if (lstat(path.fn_str(), &folder) != 0 || !S_ISDIR(folder.st_mode) || folder.st_uid != geteuid())
        return false;
    // A folder of mode 0755 has bits for group and others, so it is narrowed to 0700; one without
    // such bits stays untouched.
    return (folder.st_mode & (S_IRWXG | S_IRWXO)) == 0 || chmod(path.fn_str(), S_IRWXU) == 0;
}

wxString TemporaryFolder() {
    const wxString usual =
        wxFileName::GetTempDir() + wxString::Format("/naro-%u", static_cast<unsigned>(geteuid()));
    if (MakePrivateFolder(usual)) return usual;
    static wxString other;
    // Somebody else holds the usual name.
    if (other.empty() || !MakePrivateFolder(other)) other = MakeUniqueFolder(usual);
    return other;
}

/*
 * Looks up a file by its bare name in three places, where the first match wins. Files embedded in
 * the document come first and are returned without a path; then FindNearby searches the disk
 * around the document, and FindInGame asks the connected game. Both give an empty path for "not
 * found", so FindRequiredFile can read the bytes in one place at the end.
 */
#include "cobeditor/RequiredFileLookup.h"

#include <wx/log.h>

#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "connection/GameConnection.h"
#include "formats/StoredFileName.h"
#include "platform/FileLookup.h"

namespace {

// COBs lie in the game's folder, or one or two folders below it.
wxString FindNearby(const wxString& documentPath, const wxString& name, const wxString& kind) {
    wxFileName folder = wxFileName::DirName(wxFileName(documentPath).GetPath());
    const wxString beside = FindPathIgnoringCase(folder.GetPath(), name);
    if (wxFileExists(beside)) return beside;
    for (int level = 0; level < 3; ++level) {
        // For an image of "/g/Agents/new/a.cob" this tries "Images" in /g/Agents/new, then in
        // /g/Agents, then in /g. It stops early at the root.
        const wxString found = FindPathIgnoringCase(folder.GetPath(), kind + "/" + name);
        if (wxFileExists(found)) return found;
        if (folder.GetDirCount() == 0) break;
        folder.RemoveLastDir();
    }
    return "";
}

wxString FindInGame(GameConnection& game, const wxString& name, GameDirectoryKind kind) {
    const GameVersion version = game.GetGameVersion();
    std::string bytes;
    std::string path;
    // Only an open connection to C1 or C2 is asked, and only for a name that can be encoded, since
    // FindGameFile takes the encoded bytes.
    if (!game.IsOpen() || (version != GameVersion::C1 && version != GameVersion::C2) ||
        !EncodeCreaturesText(name, bytes) || !game.FindGameFile(bytes, kind, path))
        return "";
    return wxString::FromUTF8(path);
}

} // namespace

std::optional<FoundFile> FindRequiredFile(const std::string& storedName, const CobDocument& document,
                                          const wxString& documentPath, GameConnection& game) {
    // A COB from anywhere must not make the program open any other file of the user.
    const wxString name = BareStoredName(storedName);
    if (!IsBareFileName(name.utf8_string())) return std::nullopt;
    for (const CobEmbeddedFile& file : document.embeddedFiles)
        if (BareStoredName(file.name).IsSameAs(name, false)) return FoundFile{file.data, ""};

    const wxLogNull silent;
    const bool isSound = StoredFileExtension(storedName) == "wav";
    wxString path =
        documentPath.empty() ? wxString() : FindNearby(documentPath, name, isSound ? "Sounds" : "Images");
    if (path.empty())
        path = FindInGame(game, name, isSound ? GameDirectoryKind::Sounds : GameDirectoryKind::Images);
    FoundFile found{{}, path};
    wxString error;
    // A file that was found but can't be read ends the search; no further place is tried.
    if (path.empty() || !ReadFileBytes(path, found.data, error)) return std::nullopt;
    return found;
}

#pragma once

#include <optional>
#include <string>
#include <vector>

#include <wx/string.h>

#include "patch/PatchStatus.h"

// A "World Patches" folder: the launcher applies its files one after the other, in the order of their names.

// The names of a folder's files, hidden ones included, in the order of their UTF-16. None when there is no
// such folder.
std::optional<std::vector<wxString>> ListFileNames(const wxString& folder);

namespace WorldPatch {

struct FolderFile {
    std::string name; // UTF-8
    std::string contents;
};

bool IsWorldPatchesFolder(const wxString& folder);
// Its patches and CAOS files in the launcher's order. Those that can't be read are left out.
std::vector<FolderFile> ListPatchFolder(const wxString& folder);

// Whether the launcher takes the first name before the second: numbered names by their number, then the
// others.
bool PatchNameLess(const std::string& a, const std::string& b);
// The number for a new file, such as "08".
std::string NextPatchNumber(const std::vector<FolderFile>& files);
// Lower-case letters, digits and underscores of a title; may be empty.
wxString PatchFileNameBase(const wxString& text);

} // namespace WorldPatch

namespace PatchStatus {

// What to know before a patch is saved under this name: files that have the same number, later ones that
// change the same scripts, and ones whose changes the game has already. The messages are UTF-8.
std::vector<std::string> CheckOrder(const std::string& name, const WorldPatch::PatchFile& patch,
                                    const std::vector<WorldPatch::FolderFile>& files,
                                    const GameScripts& scripts);

} // namespace PatchStatus

/*
 * Finds the folders that hold a game's catalogues, looking in the given folder first and then in
 * its parent. The first "machine.cfg" found decides, and a folder named "Catalogue" is only the
 * fallback when no directory came from it.
 */
#include "caos/CatalogueReader.h"

#include <filesystem>

#include "app/MachineConfigFile.h"
#include "platform/FileLookup.h"

std::vector<wxString> CatalogueReader::CatalogueDirectories(const wxString& folder) {
    std::filesystem::path inner = folder.utf8_string();
    // "Game/" has no file name, and its parent is "Game" itself; without this step both candidates
    // would be the same folder.
    if (!inner.has_filename()) inner = inner.parent_path();
    std::vector<wxString> candidates;
    for (const std::filesystem::path& candidate : {inner, inner.parent_path()})
        if (!candidate.empty()) candidates.push_back(wxString::FromUTF8(candidate.string()));

    std::vector<wxString> directories;
    for (const wxString& main : candidates) {
        const wxString configuration = FindPathIgnoringCase(main, "machine.cfg");
        if (!wxFileName::FileExists(configuration)) continue;
        MachineConfigValues values;
        ReadMachineConfigFile(configuration.utf8_string(), values);
        for (const std::string& each :
             MachineConfigFolders(values, "Catalogue Directory", main.utf8_string()))
            directories.push_back(wxString::FromUTF8(each));
        break;
    }
    for (const wxString& parent : candidates) {
        const wxString catalogue = FindPathIgnoringCase(parent, "Catalogue");
        // Being empty is also what stops the search after the first hit.
        if (directories.empty() && wxFileName::DirExists(catalogue)) directories.push_back(catalogue);
    }
    return directories;
}

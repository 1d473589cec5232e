#include "platform/FileLookup.h"

#include <wx/dir.h>
#include <wx/log.h>

namespace {

// The names in a folder that equal `name` but for their case: the exact one first, the others by alphabet, so
// that every machine chooses the same.
std::vector<wxString> SpellingsOf(const wxString& name, const wxString& folder) {
    std::vector<wxString> spellings;
    const wxDir listing(folder);
    wxString each;
    constexpr int flags = wxDIR_FILES | wxDIR_DIRS | wxDIR_HIDDEN;
    for (bool found = listing.IsOpened() && listing.GetFirst(&each, "", flags); found;
         found = listing.GetNext(&each))
        if (each != name && each.IsSameAs(name, false)) spellings.push_back(each);
    std::sort(spellings.begin(), spellings.end());
    if (wxFileName::Exists(folder + "/" + name)) spellings.insert(spellings.begin(), name);
    return spellings;
}

// Looks into each spelling of a folder, as two of them may stand side by side.
wxString FindBelow(const wxString& folder, const wxString& relative) {
    wxString rest;
    const wxString name = relative.BeforeFirst('/', &rest);
    if (name.empty()) return rest.empty() ? folder : FindBelow(folder, rest);
    for (const wxString& spelling : SpellingsOf(name, folder)) {
        const wxString found = FindBelow(folder + "/" + spelling, rest);
        if (!found.empty()) return found;
    }
    return wxString();
}

} // namespace

wxString FindPathIgnoringCase(const wxString& folder, const wxString& relative) {
    const wxLogNull silent;
    wxString path = relative;
    path.Replace("\\", "/");
    const wxString exact = folder + "/" + path;
    return wxFileName::Exists(exact) ? exact : FindBelow(folder, path);
}

bool IsBareFileName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." && name.find_first_of("/\\") == std::string::npos;
}

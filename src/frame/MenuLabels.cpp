/*
 * Builds the texts that tell similar engines, files and documents apart in menus. The functions
 * work from the values passed in and keep no state; DocumentMenuLabel also asks which commands use
 * a key. Recent files and document titles are escaped here, while engine names are returned
 * unescaped.
 */
#include "frame/MenuLabels.h"

#include <algorithm>

#include <wx/filename.h>
#include <wx/tokenzr.h>

#include "app/MenuCommands.h"
#include "window/MenuText.h"

namespace {

// "Games/Docking Station" of "C:\Games\Docking Station\".
wxString ShortFolderName(const wxString& folder) {
    // Empty parts are dropped, so a trailing separator does not count as a last part.
    const wxArrayString parts = wxStringTokenize(folder, "/\\", wxTOKEN_STRTOK);
    if (parts.empty()) return folder;
    const wxString parent = parts.size() > 1 ? parts[parts.size() - 2] : wxString();
    // A drive says little as a parent, so "C:\Games" gives "Games" alone.
    const bool isDrive = parent.EndsWith(":");
    return parent.empty() || isDrive ? parts.back() : parent + "/" + parts.back();
}

} // namespace

wxString EngineDisplayName(const GameInstallation& engine, bool full) {
    const wxString folder = wxString::FromUTF8(engine.directory);
    wxString text =
        engine.gameName.empty() ? "Creatures Evolution Engine" : wxString::FromUTF8(engine.gameName);
    text += " - " + (full ? folder : ShortFolderName(folder));
    if (!engine.connectable) text += " (unavailable)";
    return text;
}

std::vector<wxString> EngineNames(const std::vector<GameInstallation>& engines) {
    std::vector<wxString> names;
    std::vector<wxString> fullNames;
    for (const GameInstallation& engine : engines) {
        names.push_back(EngineDisplayName(engine, false));
        fullNames.push_back(EngineDisplayName(engine, true));
    }
    for (std::size_t i = 0; i < engines.size(); ++i)
        if (std::ranges::count(names, names[i]) > 1) names[i] = fullNames[i];
    // Engines that run in the same folder.
    for (std::size_t i = 0; i < engines.size(); ++i)
        if (std::ranges::count(fullNames.begin() + i + 1, fullNames.end(), fullNames[i]) > 0)
            names[i] += wxString::Format(" (pid %d)", engines[i].processId);
    return names;
}

wxString FolderToTellApart(const wxString& path, const std::vector<wxString>& paths) {
    const wxFileName file(path);
    const auto hasName = [&](const wxString& other) {
        return wxFileName(other).GetFullName() == file.GetFullName();
    };
    // The path is expected to be one of the paths, so a single match is the file itself and only a
    // second one is a namesake.
    return !path.empty() && std::ranges::count_if(paths, hasName) > 1 ? " - " + file.GetPath() : wxString();
}

std::vector<wxString> RecentFileLabels(const std::vector<wxString>& paths) {
    std::vector<wxString> labels;
    for (const wxString& path : paths) {
        const wxString name = wxFileName(path).GetFullName() + FolderToTellApart(path, paths);
        // The first nine entries have their digit as access key. The tenth has 0, from "1&0", and
        // so would any after it.
        const wxString prefix = labels.size() < 9 ? wxString::Format("&%zu", labels.size() + 1) : "1&0";
        labels.push_back(prefix + "  " + EscapeMenuText(name));
    }
    return labels;
}

wxString DocumentMenuLabel(int index, const wxString& title) {
    const wxString shortcut = wxString::Format("Ctrl+%d", index + 1);
    const wxString label = EscapeMenuText(title);
    // The index counts from 0, so index 0 gets Ctrl+1. The tab is what makes the menu take the
    // rest as a shortcut; without it the label is only text.
    return index < 9 && CommandsWithShortcut(shortcut).empty() ? label + "\t" + shortcut : label;
}

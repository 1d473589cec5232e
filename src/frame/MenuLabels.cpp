#include "frame/MenuLabels.h"

#include <algorithm>

#include <wx/filename.h>
#include <wx/tokenzr.h>

#include "preferences/MenuCommands.h"
#include "window/MenuText.h"

namespace {

// "Games/Docking Station" of "C:\Games\Docking Station\".
wxString ShortFolderName(const wxString& folder) {
    const wxArrayString parts = wxStringTokenize(folder, "/\\", wxTOKEN_STRTOK);
    if (parts.empty()) return folder;
    const wxString parent = parts.size() > 1 ? parts[parts.size() - 2] : wxString();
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
    return EscapeMenuText(text);
}

std::vector<wxString> EngineMenuLabels(const std::vector<GameInstallation>& engines) {
    std::vector<wxString> labels;
    std::vector<wxString> fullLabels;
    for (const GameInstallation& engine : engines) {
        labels.push_back(EngineDisplayName(engine, false));
        fullLabels.push_back(EngineDisplayName(engine, true));
    }
    for (std::size_t i = 0; i < engines.size(); ++i)
        if (std::ranges::count(labels, labels[i]) > 1) labels[i] = fullLabels[i];
    // Engines that run in the same folder.
    for (std::size_t i = 0; i < engines.size(); ++i)
        if (std::ranges::count(fullLabels.begin() + i + 1, fullLabels.end(), fullLabels[i]) > 0)
            labels[i] += wxString::Format(" (pid %d)", engines[i].processId);
    return labels;
}

wxString RecentFileMenuLabel(int index, const wxString& path) {
    const wxString prefix = index < 9 ? wxString::Format("&%d", index + 1) : wxString("1&0");
    return prefix + "  " + EscapeMenuText(wxFileName(path).GetFullName());
}

wxString DocumentMenuLabel(int index, const wxString& title) {
    const wxString shortcut = wxString::Format("Ctrl+%d", index + 1);
    const wxString label = EscapeMenuText(title);
    return index < 9 && CommandsWithShortcut(shortcut).empty() ? label + "\t" + shortcut : label;
}

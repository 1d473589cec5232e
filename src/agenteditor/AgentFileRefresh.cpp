/*
 * Brings bundled files up to date with files of the same name in a folder. RefreshAgentFiles goes
 * through the document once, replaces data that differs and sorts the names into the lists of an
 * AgentFileRefresh, from which Report makes the text for the user. One file that can't be read
 * doesn't keep the others from being updated.
 */
#include "agenteditor/AgentFileRefresh.h"

#include <wx/log.h>

#include "app/BulletList.h"
#include "app/CreaturesText.h"
#include "app/FileBytes.h"
#include "platform/FileLookup.h"

namespace {

// Names come from strangers: one that is a path could pull any file of the user into the document.
wxString FindInFolder(const wxString& folder, const std::string& name) {
    if (!IsBareFileName(name)) return "";
    const wxString path = FindPathIgnoringCase(folder, DecodeCreaturesText(name));
    // The check also turns down a folder that has the file's name.
    return wxFileExists(path) ? path : wxString();
}

// The text needs %zu and then %s: 1 gives "1 file", 3 gives "3 files".
wxString CountedFiles(const char* text, std::size_t count) {
    return wxString::Format(text, count, count == 1 ? "" : "s");
}

} // namespace

AgentFileRefresh RefreshAgentFiles(AgentDocument& document, const wxString& folder,
                                   const std::function<bool(int file)>& isOpen) {
    const wxLogNull silent; // the report tells what failed
    AgentFileRefresh refresh;
    for (std::size_t i = 0; i < document.files.size(); ++i) {
        // The reference holds only while the list of files keeps its size, so isOpen must not add
        // or remove any.
        BundledFile& file = document.files[i];
        const wxString path = FindInFolder(folder, file.name);
        if (path.empty()) continue;

        const wxString name = DecodeCreaturesText(file.name);
        std::vector<std::uint8_t> bytes;
        wxString error;
        // Asked before the file is read, so an open one is listed even when the folder has the
        // same bytes.
        if (isOpen(static_cast<int>(i))) {
            refresh.open.push_back(name);
        } else if (!ReadFileBytes(path, bytes, error)) {
            refresh.unreadable.push_back(name + ": " + error);
        } else if (bytes != file.data) {
            // Only reached when the bytes differ, so the updated list tells whether the document
            // changed.
            file.data = std::move(bytes);
            refresh.updated.push_back(name);
        }
    }
    return refresh;
}

wxString AgentFileRefresh::Report() const {
    wxString report = updated.empty() ? wxString("No bundled files were updated.\n")
                                      : CountedFiles("Updated %zu file%s from the folder:\n", updated.size());
    report += BulletList(updated);
    if (!open.empty())
        report += CountedFiles(
            "\nSkipped %zu file%s open in an editor tab (close the tab and refresh again):\n", open.size());
    report += BulletList(open);
    if (!unreadable.empty()) report += "\nCould not read:\n";
    return report + BulletList(unreadable);
}

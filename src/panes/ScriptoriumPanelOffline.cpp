/*
 * Fills the Scriptorium tree from a script file or a bootstrap folder, without asking the engine
 * for scripts. A load goes into a separate OfflineScripts object first, and one that fails shows a
 * message and leaves the present store and tree alone. A successful one passes through
 * ShowOfflineScripts, which replaces the store and builds the whole tree at once, so no branch has
 * to be loaded later. Rereading a file or adding a script changes the store in place and then
 * rebuilds the tree with its old view.
 */
#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/wupdlock.h>

#include "caos/CatalogueReader.h"
#include "connection/GameConnection.h"
#include "panes/ScriptoriumPanel.h"
#include "platform/FileDialogs.h"
#include "reference/CatalogueNames.h"
#include "window/IAppFrame.h"

using Outcome = OfflineScripts::Outcome;

void ScriptoriumPanel::LoadFromFile() {
    const char types[] = "Script Files (*.txt;*.cos)|*.txt;*.cos|Text Files (*.txt)|*.txt"
                         "|COS Files (*.cos)|*.cos|All Files (*.*)|*.*";
    const wxString path =
        ChooseFileToOpen(appFrame->GetFrameWindow(), {"Load Scriptorium from File", types, "", ""});
    if (!path.empty()) LoadOfflineFile(path);
}

void ScriptoriumPanel::LoadBootstrapDirectory() {
    const std::vector<std::string> folders = appFrame->GetGameConnection().BootstrapDirectories();
    // Without a connection, nobody knows the game's folder.
    const wxString start = folders.empty() ? lastBootstrap : wxString::FromUTF8(folders.front());
    const wxString path = ChooseFolder(appFrame->GetFrameWindow(), "Select Bootstrap Directory", start);
    if (!path.empty()) LoadBootstrap(path);
}

void ScriptoriumPanel::LoadOfflineFile(const wxString& path) {
    const auto tell = [&](const wxString& message, long icon) {
        wxMessageBox(message, "Load From File", wxOK | icon, appFrame->GetFrameWindow());
    };
    OfflineScripts loaded;
    switch (loaded.LoadFile(path)) {
    case Outcome::NoFile:
        return tell("Failed to open file:\n" + path, wxICON_ERROR);
    case Outcome::NoScripts:
        return tell("No scripts found in file.\n\nExpected format: scrp F G S E ... endm blocks.",
                    wxICON_WARNING);
    case Outcome::Loaded:
        ShowOfflineScripts(std::move(loaded));
    }
}

void ScriptoriumPanel::LoadBootstrap(const wxString& path) {
    const auto warn = [&](const wxString& message) {
        wxMessageBox(message, "Load Bootstrap", wxOK | wxICON_WARNING, appFrame->GetFrameWindow());
    };
    OfflineScripts loaded;
    switch (loaded.LoadFolder(path)) {
    case Outcome::NoFile:
        return warn("No .cos files found in:\n" + path);
    case Outcome::NoScripts:
        return warn("No event scripts (scrp blocks) found in the bootstrap directory.\n\n"
                    "Only files containing 'scrp F G S E ... endm' blocks are shown.\n"
                    "Install scripts (iscr) and remove scripts (rscr) are not listed.");
    case Outcome::Loaded:
        // The catalogue names must be in place before the tree is built, because LabelOf reads
        // them when a node is appended and the labels are not renewed here.
        AddCatalogueNames(CatalogueReader::CatalogueDirectories(path), appFrame->GetClassifierNames(),
                          appFrame->GetDecodeInfo());
        lastBootstrap = path;
        ShowOfflineScripts(std::move(loaded));
    }
}

void ScriptoriumPanel::ShowOfflineScripts(OfflineScripts loaded) {
    // A new source begins with a tree of its own.
    const bool isSame = loaded.source == store.source && loaded.path == store.path;
    const View view = isSame ? CaptureView() : View();
    DropPendingWork();
    store = std::move(loaded);
    UpdateSourceLabel();
    ShowOfflineTree(view);
}

void ScriptoriumPanel::ShowOfflineTree(const View& view) {
    const wxFileName path(store.path);
    // A path that ends in a separator has no last part, so the root then shows the whole path.
    const wxString name = path.GetFullName().empty() ? store.path : path.GetFullName();
    const bool isFile = store.source == ScriptoriumSource::File;
    {
        const wxWindowUpdateLocker freeze(tree);
        tree->DeleteAllItems();
        std::map<NodeKey, wxTreeItemId> nodes;
        nodes[{}] =
            tree->AddRoot(wxString::Format(isFile ? "Scriptorium (offline: %s)" : "Bootstrap (%s)", name));
        for (const auto& [script, unused] : store.scripts) {
            NodeKey parent;
            // Walks down from the root and creates the levels that are missing. Script 2 13 5 9 in
            // an empty tree makes four nodes; 2 13 5 10 after it finds 2, 13 and 5 in the map and
            // adds just the event.
            for (const int number : {script.family, script.genus, script.species, script.event}) {
                const NodeKey key = parent.Child(number);
                if (!nodes.contains(key)) nodes[key] = AppendNode(nodes[parent], key, true);
                parent = key;
            }
        }
        tree->Expand(tree->GetRootItem());
        // Keys of scripts that are gone from the source are passed over.
        for (const NodeKey& key : view.expanded) // parents stand before their children
            if (const auto node = nodes.find(key); node != nodes.end()) tree->Expand(node->second);
        // The root's key means that no script node was selected, and the map always holds it, so
        // it has to be ruled out.
        if (const auto node = nodes.find(view.selected); view.selected != NodeKey() && node != nodes.end())
            tree->SelectItem(node->second);
    }
    // Stands outside the block so that the tree is no longer frozen when it scrolls.
    ScrollTo(view);
}

void ScriptoriumPanel::ReadFileAgain(const wxString& file) {
    // The view is captured from the old items before ShowOfflineTree deletes them.
    if (store.ReadFileAgain(file)) ShowOfflineTree(CaptureView());
}

bool ScriptoriumPanel::AddScriptToBootstrap(const ScriptBlock& script, const wxString& file,
                                            wxString& error) {
    // The store goes first: if it refuses the script, the file is not watched and the tree stays
    // as it is.
    if (!store.AddScript(script, file, error)) return false;
    appFrame->WatchFile(file);
    ShowOfflineTree(CaptureView());
    return true;
}

#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include <wx/timer.h>

#include "editor/ScriptOrigin.h"
#include "panes/OfflineScripts.h"
#include "panes/ScriptoriumNodes.h"
#include "panes/ScriptoriumWorker.h"
#include "window/ToolPanel.h"

class CaosEditorPanel;
class IAppFrame;
struct ScriptCollection;
struct ScriptEntry;
class wxMenu;
class wxStaticText;

// The Scriptorium: the event scripts of the running game, of a script file or of a bootstrap folder, as a
// tree of families, genera, species and events.
class ScriptoriumPanel : public ToolPanel {
public:
    // The text as the editor shows it, empty when the script was not found; and the bytes of the engine that
    // gave it, if one did.
    using ScriptReceiver =
        std::function<void(const wxString& text, bool found, const std::string& engineBytes)>;

    ScriptoriumPanel(wxWindow* parent, IAppFrame* appFrame);

    ScriptoriumSource GetSource() const { return store.source; }
    // Empty while it shows the running game.
    const OfflineScripts& GetOfflineScripts() const { return store; }
    // A species or a script.
    std::optional<ScriptoriumNodeKey> GetSelectedNode() const;

    // Reads the scripts again from where they come from. Keeps what is open, selected and in view.
    void RefreshTree();
    void ShowNotLoaded();
    void FollowOtherWorld(); // that the game has loaded
    void ConnectionEnded();  // scripts of a file or a folder stay
    // Back to the running game, whose scripts are loaded at once or when the user asks.
    void ResetForGameChange(bool reload);
    void UpdateSourceLabel();
    void ApplyTheme(const ThemeColors& colours) override;

    // Selects the script, or the species with an event of -1, as soon as the tree holds it.
    void SelectScript(int family, int genus, int species, int event);
    void ExpandAll();      // below the selected node
    void CollapseBranch(); // the selected node with all below it

    // Other sources. The first two ask for the path.
    void LoadFromFile();
    void LoadBootstrapDirectory();
    void LoadOfflineFile(const wxString& path);
    void LoadBootstrap(const wxString& path);

    // What the user does with the selected node.
    void FetchSelectedScript();
    void DeleteSelectedScript();
    std::unique_ptr<wxMenu> BuildContextMenu(const wxTreeItemId& item); // none when it would be empty

    // What ties a script that is shown here to its editor.
    ScriptOrigin OriginOf(const ScriptTuple& script) const;
    // The editor that shows the script from the present source; null when there is none.
    CaosEditorPanel* FindOpenEditor(const ScriptTuple& script, bool activate) const;
    // One of the offline scripts, as it opens in an editor.
    wxString OfflineText(const ScriptTuple& script) const;
    // Gives the script as its source has it now. Scripts of files come before this returns; those of a game
    // come later, also when the Scriptorium has turned to something else meanwhile.
    void FetchFormattedScriptAsync(const ScriptTuple& script, ScriptReceiver receive);

    // After a change to a bootstrap or script file, which need not be one of those that are shown.
    void ReadFileAgain(const wxString& file);
    bool AddScriptToBootstrap(const ScriptBlock& script, const wxString& file, wxString& error);

    void WriteToFile(); // all scripts of the running game
    void ExportSpeciesScripts(const ScriptTuple& species);

    wxTreeCtrl* tree;

private:
    using NodeKey = ScriptoriumNodeKey;

    // What to bring back after a rebuild of the tree.
    struct View {
        std::set<NodeKey> expanded;
        NodeKey selected;                                // the root means none
        std::optional<NodeKey> firstVisible = NodeKey(); // none once the user has scrolled
    };

    // ScriptoriumPanel.cpp
    void BindEvents();
    void LeaveViewToUser(wxEvent& event);
    void DropPendingWork();
    bool WasStartedAgain() const;
    bool ShowsGame() const;
    bool OwesScripts() const;
    bool HasBeenSilent() const;
    void FollowRestart();
    void FollowDeletions();

    // ScriptoriumPanelTree.cpp
    void ShowMessage(const wxString& rootText, const wxString& hint = "");
    void ShowDisconnected();
    void ShowFamilies(const std::vector<int>& families);
    void ScrollTo(const View& view);
    void ShowChildren(const wxTreeItemId& parent, const std::vector<int>& numbers);
    void ShowLoadFailed(const wxTreeItemId& item);
    wxTreeItemId AppendNode(const wxTreeItemId& parent, const NodeKey& key, bool loaded);
    wxString LabelOf(const NodeKey& key) const;
    ScriptoriumNodeData* DataOf(const wxTreeItemId& item) const;
    NodeKey KeyOf(const wxTreeItemId& item) const;
    wxTreeItemId FindChild(const wxTreeItemId& parent, const NodeKey& key) const;
    wxTreeItemId FindItem(const NodeKey& key) const; // the root for its own key
    View CaptureView() const;
    void RestoreView(const wxTreeItemId& parent);
    void ReopenBelow(const wxTreeItemId& parent);
    void ApplyPendingSelection();
    void OnItemActivated(wxTreeEvent& event);
    void OnTreeKeyDown(wxTreeEvent& event);
    void OnItemCollapsed(wxTreeEvent& event);

    // ScriptoriumPanelExpand.cpp
    void OnItemExpanding(wxTreeEvent& event);
    void LoadChildren(const wxTreeItemId& item);
    static std::optional<std::vector<int>> ListChildren(GameConnection& game, const NodeKey& key);
    void TakeChildren(const NodeKey& key, const std::optional<std::vector<int>>& numbers);
    static ScriptoriumChildren ListAllScripts(GameConnection& game, const std::stop_token& stop);
    void ExpandListed(const NodeKey& start, const ScriptoriumChildren& children);
    void ExpandSubtree(const wxTreeItemId& item, bool loadsMissing);

    // ScriptoriumPanelOffline.cpp
    void ShowOfflineScripts(OfflineScripts loaded);
    void ShowOfflineTree(const View& view);

    // ScriptoriumPanelFetch.cpp
    void FetchFromEngine(const ScriptTuple& script, bool wasOpen);
    void FetchSpecies(const ScriptTuple& species);
    bool CollectSpeciesScripts(const ScriptTuple& species, const wxString& title, const EngineRecord& engine,
                               ScriptCollection& collection, wxString& error);
    wxString LayOut(const ScriptEntry& entry, GameVersion game) const;
    wxString BuildSpeciesText(const std::vector<ScriptEntry>& entries, GameVersion game) const;

    // ScriptoriumPanelDelete.cpp
    void DeleteFromEngine(const ScriptTuple& script);
    void DeleteFromBootstrap(const ScriptTuple& script);
    void ReportNotDeleted(const ScriptTuple& script, const std::string& error);
    void RemoveScriptItem(const ScriptTuple& script);

    // ScriptoriumPanelExport.cpp
    void RevealInBootstrap(const ScriptTuple& script); // with the event -1: any of the species

    IAppFrame* const appFrame;
    wxStaticText* headerLabel;
    OfflineScripts store;
    wxString lastBootstrap;   // the folder, also once the store holds other scripts
    EngineRecord shownEngine; // whose scripts the tree shows, when they are those of a game

    bool loading = false;       // the families of the running game are on their way
    bool notLoaded = false;     // the tree tells how to load them
    bool listingFailed = false; // the game gave no families when it was asked
    std::optional<ScriptTuple> pendingSelection;
    std::optional<View> pendingView; // while branches arrive from the engine
    std::set<NodeKey> expansionsInFlight;
    bool expandAllActive = false;       // branches that arrive open by themselves
    ScriptoriumChildren childListCache; // while it is used to fill the tree
    bool asksWhetherReady = false;      // a game that was started again
    // The game was too busy to say whether it has deleted them.
    std::set<ScriptTuple> unsureDeletions;
    wxTimer restartTimer;

    ScriptoriumWorker worker; // goes first: its results use all of the above
};

/*
 * Deletes one event script from the running game or from its bootstrap file and takes its row out
 * of the tree. A game can confirm, refuse or leave the outcome open. Open cases wait in
 * unsureDeletions, and the panel's timer has FollowDeletions list their species until the game
 * answers or has ended. A bootstrap file is changed at once, without the worker.
 */
#include <algorithm>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "app/Utf8Text.h"
#include "caos/ClassifierNames.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "panes/ScriptoriumPanel.h"
#include "window/IAppFrame.h"

namespace {

const char noConnection[] = "Communication error with game engine.";
const char mayStillHappen[] = "The game did not answer in time. It may still delete the script.";
const char startedAgain[] = "The game was started again since its scripts were listed. Refresh them first.";

bool Confirm(IAppFrame& frame, const wxString& question) {
    return wxMessageBox(question, "Delete Script", wxYES_NO | wxICON_QUESTION, frame.GetFrameWindow()) ==
           wxYES;
}

} // namespace

void ScriptoriumPanel::DeleteSelectedScript() {
    const auto node = GetSelectedNode();
    if (!node || node->level != NodeKey::Event) return;
    tree->SetFocus(); // the keys that follow, such as Delete or Ctrl+Z, mean no text
    // Scripts that come from a single script file match neither case, so nothing is deleted for
    // them.
    if (store.source == ScriptoriumSource::Engine) DeleteFromEngine(node->script);
    if (store.source == ScriptoriumSource::Bootstrap) DeleteFromBootstrap(node->script);
}

void ScriptoriumPanel::DeleteFromEngine(const ScriptTuple& script) {
    // The user answers for the game whose scripts are shown now.
    const EngineRecord engine = shownEngine;
    // The scripts of a game are listed before the window connects to it.
    if (!appFrame->GetGameConnection().IsOpen()) appFrame->EnsureConnected();
    if (!Confirm(*appFrame, "Delete script " + appFrame->GetClassifierNames().ScriptTitle(script) + "?"))
        return;
    // Events go on while the question is open, so the window may have turned to another run or
    // game. The record is read again and compared with the copy from before.
    const EngineRecord now = appFrame->GetEngine();
    // The same copy in a new run gets its own message, because a refresh helps there. The row was
    // listed from the earlier run.
    if (now != engine && now.IsSameCopyAs(engine)) return ReportNotDeleted(script, startedAgain);
    // Without a connection, another game that has been started since would do.
    if (!appFrame->GetGameConnection().IsOpen() || now != engine)
        return ReportNotDeleted(script, noConnection);
    // The capture by value copies script, which refers to a node in DeleteSelectedScript that may
    // be gone when the job or its result runs.
    worker.SubmitLasting(engine, [=, this](GameConnection& game, bool, const std::stop_token&) {
        std::string error;
        const bool isDeleted =
            game.RemoveScript(script.family, script.genus, script.species, script.event, &error);
        // A failed call to a game that may still be running proves nothing, as the request may yet
        // be carried out.
        const bool isUnsure = !isDeleted && game.MayStillRun();
        return [=, this] {
            if (!isDeleted) ReportNotDeleted(script, isUnsure ? mayStillHappen : error);
            // A plain refusal has changed nothing, so the report is all. An open outcome goes on
            // as if scripts had changed.
            if (!isDeleted && !isUnsure) return;
            // Comes before the test below, so that the frame also hears of the change when the
            // panel has turned to a file or another run meanwhile.
            appFrame->GameScriptsChanged();
            if (store.source != ScriptoriumSource::Engine || shownEngine != engine) return;
            if (isDeleted)
                RemoveScriptItem(script);
            else
                unsureDeletions.insert(script);
        };
    });
}

// Lists their species again until the game answers.
void ScriptoriumPanel::FollowDeletions() {
    // The set is emptied before the jobs go out, so the next tick does not ask again for a script
    // whose answer is pending. The result puts it back if need be.
    for (const ScriptTuple& script : std::exchange(unsureDeletions, {})) {
        // The key keeps the event number, but ListChildren cuts the numbers to the level. For the
        // script 2 13 1 9 it lists the events of 2 13 1.
        const NodeKey species = {NodeKey::Species, script};
        worker.Submit(shownEngine, [=, this](GameConnection& game, bool, const std::stop_token&) {
            const auto events = ListChildren(game, species);
            return [=, this] {
                // No answer from a game that still runs means another try at the next tick. If the
                // game has ended, the script is dropped from the watch.
                if (!events && StillRuns(shownEngine)) unsureDeletions.insert(script);
                // The row goes only when a real answer lacks the event. An answer that still has
                // it keeps the row and ends the watch.
                if (events && std::ranges::count(*events, script.event) == 0) RemoveScriptItem(script);
            };
        });
    }
}

void ScriptoriumPanel::ReportNotDeleted(const ScriptTuple& script, const std::string& error) {
    // Trimmed at both ends, so an error of mere blanks adds no empty reason after a colon.
    const wxString reason = DecodeUtf8Text(error).Trim().Trim(false);
    appFrame->ReportError("Failed to delete script " + ClassifierText(script) +
                          (reason.empty() ? "" : ": " + reason));
}

void ScriptoriumPanel::DeleteFromBootstrap(const ScriptTuple& script) {
    // Looked up before the removal, since the file is still needed afterwards, when the store no
    // longer holds this script.
    const wxString file = store.FindBootstrapFile(script);
    const wxString title = appFrame->GetClassifierNames().ScriptTitle(script);
    if (!Confirm(*appFrame,
                 wxString::Format("Delete script %s from %s?", title, wxFileName(file).GetFullName())))
        return;
    wxString error;
    if (!store.RemoveScript(script, error))
        return appFrame->ReportError("Failed to remove script " + ClassifierText(script) +
                                     " from file: " + error);
    appFrame->WatchFile(file);
    RemoveScriptItem(script);
    // The row is already gone, though a script with the same numbers remains in the store. The
    // tree is built again to show it, with the present view kept.
    if (store.scripts.contains(script)) ShowOfflineTree(CaptureView()); // another one with its numbers
    appFrame->FollowScriptFile(file);
}

// The branches that it leaves empty go, too. The selection moves to the nearest node that stays.
void ScriptoriumPanel::RemoveScriptItem(const ScriptTuple& script) {
    wxTreeItemId item = FindItem({NodeKey::Event, script});
    if (!item.IsOk()) return;
    // Taken before anything is deleted. It is invalid when the script was the only one of its
    // species.
    wxTreeItemId next = tree->GetPrevSibling(item);
    if (!next.IsOk()) next = tree->GetNextSibling(item);
    // Climbs while the item has become empty and stops at one without node data. If 1 2 3 4 was
    // the only script of its species, the rows of event 4 and species 3 go. Genus 2 stays if it
    // has another species, and is then selected for lack of a sibling.
    while (DataOf(item) && !tree->ItemHasChildren(item)) {
        const wxTreeItemId parent = tree->GetItemParent(item);
        tree->Delete(item);
        item = parent;
    }
    tree->SelectItem(next.IsOk() ? next : item);
}

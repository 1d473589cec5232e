#include "frame/ScriptoriumCommands.h"

#include <algorithm>

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "app/Utf8Text.h"
#include "caos/ClassifierNames.h"
#include "caos/ScriptDefinitions.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "editor/FetchedScript.h"
#include "panes/ScriptoriumPanel.h"
#include "search/FindClassifierByNameDialog.h"
#include "search/GoToClassifierDialog.h"
#include "search/ScriptCacheBuilder.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/ProgressTask.h"

namespace {

const char runningEngineHint[] = "\n\nTo inject scripts again, choose Scriptorium > Source > Running Engine.";

// The document in which the user types: they are left alone there.
CaosEditorPanel* TypedIn() {
    return CaosEditorPanel::Around(wxWindow::FindFocus());
}

// `typedIn` as it was before the editor came to the front.
void RevealLine(CaosEditorPanel& editor, int line, const CaosEditorPanel* typedIn) {
    if (line < 0) return;
    if (!typedIn) return CaosEditorPanel::GoToLine(&editor, line);
    if (typedIn == &editor) return;
    const int start = editor.control->PositionFromLine(line);
    ShowRange(*editor.control, start, start);
    editor.HighlightLine(line);
}

// Every species that has scripts; empty with the reason.
std::set<SpeciesKey> ListClassifiers(const EngineRecord& engine, const std::stop_token& stop,
                                     std::string& error) {
    GameConnection game;
    if (!game.Connect(engine)) {
        error = "Failed to connect to game.";
        return {};
    }
    const std::vector<SpeciesKey> species = ScriptCacheBuilder::BuildCache(game, stop, error);
    return {species.begin(), species.end()};
}

} // namespace

void ScriptoriumCommands::UseFile() {
    const bool wasOffline = frame.IsScriptoriumDetached();
    frame.ScriptoriumLoadFromFile();
    if (wasOffline || !frame.IsScriptoriumDetached()) return;
    GoOffline("Offline", "Loaded the scriptorium from a file.");
}

void ScriptoriumCommands::UseBootstrapFolder() {
    const bool wasOffline = frame.IsScriptoriumDetached();
    frame.ScriptoriumLoadBootstrapDir();
    if (wasOffline || !frame.IsScriptoriumBootstrapMode()) return;
    GoOffline("Bootstrap Mode",
              "Loaded scripts from the bootstrap folder. Edits save to the original .cos files.");
}

void ScriptoriumCommands::GoOffline(const wxString& status, const wxString& message) {
    frame.EndConnection();
    frame.SetConnectionStatus(status);
    wxMessageBox(message + runningEngineHint, status == "Offline" ? wxString("Offline Mode") : status,
                 wxOK | wxICON_INFORMATION, frame.GetFrameWindow());
}

void ScriptoriumCommands::UseRunningEngine() {
    ScriptoriumPanel* panel = frame.ShowScriptorium();
    if (!panel) return;
    const bool isConnected = frame.GetGameConnection().IsOpen();
    if (isConnected && panel->GetSource() == ScriptoriumSource::Engine) return frame.RefreshConnection();
    frame.InvalidateScriptCaches();
    panel->ResetForGameChange(isConnected);
    if (isConnected) return;
    if (!frame.EnsureConnected()) return frame.StartGameDetection();
    if (!CurrentPreferences().scriptoriumAutoLoad) panel->RefreshTree(); // the user has asked for it
}

void ScriptoriumCommands::GoToClassifier() {
    GoToClassifierDialog dialog(frame.GetFrameWindow());
    if (dialog.ShowModal() != wxID_OK) return;
    const ScriptTuple script{dialog.family, dialog.genus, dialog.species, dialog.event};
    if (frame.IsScriptoriumDetached())
        GoToOfflineScript(script);
    else
        GoToLiveScript(script);
}

void ScriptoriumCommands::GoToOfflineScript(const ScriptTuple& script) {
    ScriptoriumPanel& panel = *frame.ShowScriptorium();
    const auto isMeant = [&](const auto& stored) {
        ScriptTuple key = stored.first;
        if (script.event < 0) key.event = script.event;
        return key == script;
    };
    if (!std::ranges::any_of(panel.GetOfflineScripts().scripts, isMeant)) return TellNotFound(script);
    panel.SelectScript(script.family, script.genus, script.species, script.event);
    if (script.event >= 0) panel.FetchSelectedScript();
}

void ScriptoriumCommands::GoToLiveScript(const ScriptTuple& script) {
    // The controller tells why there is no connection.
    if (!connect()) return;
    frame.ShowScriptorium();
    const auto [family, genus, species, event] = script;
    const auto show = [=, this, token = std::weak_ptr(alive)](int wanted) {
        return [=, this](bool answered, const std::vector<int>& numbers) {
            if (token.expired()) return;
            if (!answered || !std::ranges::binary_search(numbers, wanted)) return TellNotFound(script);
            frame.ShowScriptInScriptorium(family, genus, species, event);
            if (event >= 0) frame.OpenLiveScriptAsync(family, genus, species, event, -1);
        };
    };
    if (event < 0)
        frame.GetAsyncExecutor().GetSpeciesAsync(family, genus, show(species));
    else
        frame.GetAsyncExecutor().GetEventsAsync(family, genus, species, show(event));
}

void ScriptoriumCommands::TellNotFound(const ScriptTuple& script) {
    const wxString kind = script.event < 0 ? "Species" : "Script";
    wxMessageBox(kind + " " + DefinitionKey(script) + " not found in scriptorium.", "Go To Classifier",
                 wxOK | wxICON_WARNING, frame.GetFrameWindow());
}

void ScriptoriumCommands::FindClassifierByName() {
    const ScriptoriumPanel* panel = frame.GetScriptoriumPanel();
    if (panel && panel->GetSource() != ScriptoriumSource::Engine) {
        std::set<SpeciesKey> present;
        for (const auto& [script, unused] : panel->GetOfflineScripts().scripts)
            present.insert({script.family, script.genus, script.species});
        return ChooseClassifier(present);
    }
    if (!classifiers) {
        if (!connect()) return;
        std::set<SpeciesKey> found;
        std::string error;
        const char title[] = "Find Classifier by Name";
        const EngineRecord engine = frame.GetEngine();
        if (!RunWithProgress(frame.GetFrameWindow(), {title, "Listing scripts...", ""},
                             [&](TaskProgress& task) { found = ListClassifiers(engine, task.stop, error); }))
            return;
        if (found.empty()) {
            wxMessageBox(error.empty() ? wxString("No scripts found in scriptorium.")
                                       : DecodeUtf8Text(error.data(), error.size()),
                         title, wxOK | wxICON_INFORMATION, frame.GetFrameWindow());
            return;
        }
        classifiers = std::move(found);
    }
    ChooseClassifier(*classifiers);
}

void ScriptoriumCommands::ChooseClassifier(const std::set<SpeciesKey>& present) {
    FindClassifierByNameDialog dialog(frame.GetFrameWindow(), frame.GetClassifierNames(), present);
    if (dialog.ShowModal() != wxID_OK) return;
    const ClassifierMatch& chosen = dialog.chosen;
    frame.ShowScriptorium();
    frame.ShowScriptInScriptorium(chosen.family, chosen.genus, chosen.species, -1);
}

bool ScriptoriumCommands::RevealOpenScript(const ScriptTuple& script, int line) {
    const auto [family, genus, species, event] = script;
    const CaosEditorPanel* typedIn = TypedIn();
    CaosEditorPanel* editor = frame.FindCaosEditorByClassifier(
        family, genus, species, event, static_cast<int>(ScriptoriumSource::Engine), !typedIn);
    if (editor) RevealLine(*editor, line, typedIn);
    return editor;
}

void ScriptoriumCommands::OpenLiveScript(const ScriptTuple& script, int line) {
    if (RevealOpenScript(script, line)) return;
    frame.GetAsyncExecutor().GetScriptAsync(
        script.family, script.genus, script.species, script.event,
        [=, this, token = std::weak_ptr(alive)](bool found, const std::string& bytes) {
            if (token.expired() || !found || bytes.empty() || RevealOpenScript(script, line)) return;
            const CaosEditorPanel* typedIn = TypedIn();
            if (CaosEditorPanel* editor = OpenFetchedScript(frame, script, bytes, !typedIn))
                RevealLine(*editor, line, typedIn);
        });
}

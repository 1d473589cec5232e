/*
 * Loads the document, turns it into bytes, and finds the game for which a text is meant. Texts in
 * tabs and edits of the PRAY source live outside the document until they are saved or applied, so
 * IsModified asks for all three. CopyWithTabTexts joins the tab texts with a copy of the document,
 * and the recovery copy carries the source edits as extra details.
 */
#include <algorithm>

#include <wx/log.h>
#include <wx/simplebook.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/PraySourcePage.h"
#include "app/Autosave.h"
#include "app/CreaturesText.h"
#include "formats/AgentDocumentFile.h"
#include "window/IAppFrame.h"

// The file is read into a local document, so a failed load leaves the present one as it was.
bool AgentEditorPanel::ReadFile(const wxString& path, wxString& error) {
    AgentDocument read;
    if (!LoadAgentDocument(path, read, error)) return false;
    // This compares the old agents with the new ones and so has to come before the move.
    scriptAgent = FindAgentAgain(read.agents, document.agents, scriptAgent);
    document = std::move(read);
    GetSourcePage().DropEdits();
    return true;
}

bool AgentEditorPanel::Serialize(std::vector<std::uint8_t>& bytes, wxString& error) {
    return CompressFiles(document, error) && SerializeAgentDocument(document, bytes, error);
}

PraySourcePage& AgentEditorPanel::GetSourcePage() const {
    // The cast throws if another kind of page sits at this index, so the order of the pages must
    // match AgentPages.
    return dynamic_cast<PraySourcePage&>(*pageBook->GetPage(AgentPages::PraySource));
}

void AgentEditorPanel::ApplyPreferences(const ThemeColors& colours) {
    GetSourcePage().ApplyTheme(colours);
}

bool AgentEditorPanel::IsModified() const {
    return HasUnsavedChanges() || GetSourcePage().IsEdited();
}

// The agent's own type decides first. When it names no game, or the key lies outside an agent, the
// types of the whole document decide.
NamedGame AgentEditorPanel::GetNamedGame(const NodeKey& text) const {
    const AgentBlock* agent = IsInsideAgent(text.kind) ? ItemAt(document.agents, text.agent) : nullptr;
    const NamedGame own = agent ? GameOfType(agent->type) : NamedGame();
    return own.version == GameVersion::None ? GameOfTypes(document) : own;
}

// An agent for Creatures 3 stays away from Docking Station when the file has one for that, and the other way
// round.
NamedGame AgentEditorPanel::GetGameOfText(const NodeKey& key) const {
    const NamedGame named = GetNamedGame(key);
    const auto chosen = chosenGames.find(NameOfGame(named));
    const NamedGame wanted = chosen == chosenGames.end() ? named : chosen->second;
    const NamedGame its = frame.GetGameForAgents(wanted);
    const auto isForThat = [&](const AgentBlock& agent) { return GameOfType(agent.type).IsSameAs(its); };
    // Say the type names Creatures 3 and the frame answers Docking Station. If the file also has
    // an agent for Docking Station, the text keeps `wanted`; if not, it gets Docking Station.
    const bool isTaken =
        !named.name.empty() && !named.IsSameAs(its) && std::ranges::any_of(document.agents, isForThat);
    return isTaken ? wanted : its;
}

bool AgentEditorPanel::MayTextBeFor(const NodeKey& key, GameVersion game) const {
    return MayAgentsBeFor(GetNamedGame(key).version, game);
}

// The choice is kept under the name of the game that it replaces, so it holds for all texts of
// that game and not just for this one.
void AgentEditorPanel::SetGameOfText(const NodeKey& key, const NamedGame& game) {
    chosenGames[NameOfGame(GetNamedGame(key))] = game;
    RefreshPage();
}

const CAOSSyntax& AgentEditorPanel::GetSyntax(const NodeKey& text) const {
    return frame.GetSyntax(GetGameOfText(text).version);
}

wxString AgentEditorPanel::GetDocumentTitle() const {
    // Unapplied edits of the PRAY source bring no star, though IsModified counts them.
    return GetFileName("Untitled Agent") + (HasUnsavedChanges() ? " *" : "");
}

// The document itself gets the text of a tab only when that is saved: the user can still drop it.
bool AgentEditorPanel::CopyWithTabTexts(AgentDocument& copy, wxString& error) {
    if (!CompressFiles(document, error)) return false; // once for all copies
    copy = document;
    const auto store = [&](const NodeKey& key, const wxString& text, wxString& reason) {
        if (StoreAgentText(copy, key, text, reason) != StoreResult::Refused) return true;
        // The second try has a reason of its own to write to, so that the first refusal stays the
        // one reported.
        wxString ignored;
        StoreAgentText(copy, key, ReplaceUnsupportedChars(text), ignored);
        return false;
    };
    return tabs.StoreUnsaved(store, error);
}

wxString AgentEditorPanel::WriteRecoveryCopy() {
    // Keeps wxWidgets from showing log messages while this runs. A failure is told by the empty
    // path alone.
    const wxLogNull silent;
    wxString error;
    AgentDocument current;
    CopyWithTabTexts(current, error); // what the games cannot store must not keep all else out
    std::vector<std::uint8_t> bytes;
    if (!SerializeAgentDocument(current, bytes, error)) return {};
    const wxString base = recovery.PlaceFor(Autosave::PathFor(RecoveryKind::Agent, file.path, number));
    const wxString title = GetFileName("Untitled Agent");
    const std::vector<wxString> source = GetSourcePage().KeepEdits(current.agents);
    const bool isWritten = Autosave::WriteBinary(base, bytes, file.path, title, "Agent", source, file.state);
    return isWritten ? base : wxString();
}

bool AgentEditorPanel::Recover(const AutosaveInfo& copy, wxString& error) {
    if (!DocumentPanel::Recover(copy, error)) return false;
    // The source edits come after the document, because ReadFile drops them.
    if (GetSourcePage().RestoreEdits(copy.details)) ShowPraySource();
    return true;
}

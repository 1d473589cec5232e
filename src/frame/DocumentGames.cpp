/*
 * Decides to which game scripts and agents go, and asks the user when that is unclear. Games that
 * are found, named or chosen pass through Know, which sets the known game, the one for agents, and
 * ends replacements of a game that is back. NoticeRunningGames keeps the usual game, meant for
 * scripts without one, in step with what runs. SettleGameOf comes before a script is sent: it
 * refreshes what runs, then keeps the script's game, replaces a missing one or asks, and its false
 * means that nothing may be sent.
 */
#include "frame/DocumentGames.h"

#include <algorithm>

#include <wx/msgdlg.h>
#include <wx/utils.h>
#include <wx/weakref.h>

#include "app/Preferences.h"
#include "app/Utf8Text.h"
#include "connection/EngineChoice.h"
#include "connection/GameProcess.h"
#include "connection/MachineConfig.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/AppFrameBase.h"
#include "frame/CurrentGame.h"

namespace {

constexpr char caption[] = "Another Game";

wxString NameOf(const NamedGame& game) {
    return DecodeUtf8Text(NameOfGame(game));
}

// When all of these are one game, that.
NamedGame OnlyOneOf(const std::vector<NamedGame>& games, const NamedGame& otherwise) {
    const auto isFirst = [&](const NamedGame& game) { return game.IsSameAs(games.front()); };
    // The test for an empty list comes first, since all_of would be true for it and there would be
    // no front to return.
    return !games.empty() && std::ranges::all_of(games, isFirst) ? games.front() : otherwise;
}

// A script of its own that was opened before any game had run, and has not been sent since.
bool HasNoGame(const CaosEditorPanel* script) {
    const ScriptOrigin& origin = script->GetOrigin();
    return !origin.BelongsToDocument() && origin.game.version == GameVersion::None;
}

// The user has agreed to this copy, whichever one he has used or chosen before.
void MakeReachable(const EngineRecord& engine) {
    // A copy that ChooseEngine already finds for this game is left as it is; otherwise the former
    // choice is cleared before this one is remembered.
    if (!IsC3Era(engine.version) || ChooseEngine(engine.GetGame())) return;
    ClearGameInstallation();
    RememberEngine(engine);
}

} // namespace

// The initialisers read the parameter, not the member of the same name. Agents need a game of the
// Creatures 3 era, so with C2 as the usual game they start with C3; Know keeps to the same rule.
DocumentGames::DocumentGames(AppFrameBase& window, CurrentGame& current, GameVersion usual)
    : window(window), current(current), usual(usual), agents(IsC3Era(usual) ? usual : GameVersion::C3) {}

NamedGame DocumentGames::FindUsualGame() const {
    const NamedGame ofSettings = CurrentPreferences().defaultGameVersion;
    std::vector<NamedGame> running = FindLegacyGames();
    std::ranges::copy(current.GetRunningGames(), std::back_inserter(running));
    const auto isOther = [&](const NamedGame& game) { return !game.IsSameAs(ofSettings); };
    // When the game of the settings runs, the others no longer count. When it doesn't, a single
    // running game takes its place: with C3 in the settings, C2 running alone gives C2, but C1 and
    // C2 together give C3.
    if (!std::ranges::all_of(running, isOther)) std::erase_if(running, isOther);
    return OnlyOneOf(running, ofSettings);
}

NamedGame DocumentGames::GetGameForNewScripts() const {
    const NamedGame& shown = current.GetGame();
    // A game that was chosen before it was found stays the answer while the window shows it, even
    // if another one runs.
    if (known.version == GameVersion::None || (mayHaveToStart && shown.IsSameAs(known))) return known;
    // The window's game goes before the known one; a third game is considered only when neither of
    // them runs.
    for (const NamedGame& game : {shown, known})
        if (IsAnyCopyRunning(game)) return game;
    const NamedGame running = FindRunningGame();
    return running.version == GameVersion::None ? known : running;
}

NamedGame DocumentGames::GetGameForScripts(const NamedGame& given) const {
    const NamedGame& its = given.version == GameVersion::None ? usual : given;
    const auto isMissing = [&](const Replacement& one) { return one.missing.IsSameAs(its); };
    // One lookup is enough, because MayReplace redirects older entries instead of leaving chains.
    const auto found = std::ranges::find_if(replacements, isMissing);
    return found == replacements.end() ? its : found->other;
}

// Those for Creatures 3 also serve in Docking Station when only that runs, and the other way round.
NamedGame DocumentGames::GetGameForAgents(const NamedGame& named) const {
    if (named.version == GameVersion::None) return agents;
    if (named.name == known.name) return named; // when it has ended, the user is asked first
    std::vector<NamedGame> running = current.GetRunningGames();
    // Running games of the same version may stand in for the named one, but only if they are all
    // one game; otherwise the named one stays.
    std::erase_if(running, [&](const NamedGame& game) { return game.version != named.version; });
    return OnlyOneOf(running, named);
}

// isYetToStart makes GetGameForNewScripts hold on to this game before it runs. Replacements for it
// end, since scripts can go to the game itself again.
void DocumentGames::Know(const NamedGame& game, bool isYetToStart) {
    EndReplacements([&](const NamedGame& missing) { return missing.IsSameAs(game); });
    known = game;
    mayHaveToStart = isYetToStart;
    if (IsC3Era(game.version)) agents = game;
}

// Scripts that have no game keep what they are for now. When the window was turned to this game for another
// document, that of the settings can still take its place.
void DocumentGames::KeepUsualGame(const NamedGame& found) {
    // This may change the usual game, which the lines below compare with the one found.
    NoticeRunningGames();
    const bool isForAnother =
        current.GetGame().IsSameAs(found) && !found.IsSameAs(CurrentPreferences().defaultGameVersion);
    if (usual.IsSameAs(found) && isForAnother) return;
    // When both are the same game, the found one is taken, as it may carry a name that the usual
    // one lacks.
    for (CaosEditorPanel* script : window.CaosEditors())
        if (HasNoGame(script)) script->SetGame(usual.IsSameAs(found) ? found : usual);
}

// The machine.cfg of the copy to which the user has connected may not name the game, but the game does.
void DocumentGames::LearnName(const NamedGame& found) {
    if (!NamesSelectedCopy(current.connection.GetEngine())) return;
    if (visited.name == unknownGame) visited = found;
    for (CaosEditorPanel* script : window.CaosEditors())
        if (script->GetIntendedGame().name == unknownGame) script->SetGame(found);
}

void DocumentGames::GameFound(const NamedGame& found) {
    const NamedGame& shown = current.GetGame();
    // Worked out before Know overwrites the known game and the one for agents. If the window had
    // merely turned to the found game, agents keep the game they had; at the first connection of
    // all they take the found one.
    const bool hasDocumentTurned = IsGameKnown() && !shown.IsSameAs(agents) && shown.IsSameAs(found);
    const NamedGame formerAgents = agents;
    KeepUsualGame(found);
    LearnName(found);
    Know(found, false);
    if (hasDocumentTurned) agents = formerAgents;
}

void DocumentGames::GameNamed(const NamedGame& chosen) {
    Know(chosen, true);
}

void DocumentGames::ChooseGameSyntax(const NamedGame& chosen) {
    Know(chosen, true);
    IDocument* front = window.GetFrontDocument();
    if (!front || !front->MayBeFor(chosen.version)) return;
    const NamedGame former = front->GetIntendedGame();
    // A choice without a name doesn't wipe out the name that the document already has for the same
    // game.
    front->SetGame(chosen.name.empty() && chosen.IsSameAs(former) ? former : chosen);
    // While the game that the settings name runs, it still has what it was given.
    const CaosEditorPanel* script = window.GetFrontCaosEditor();
    if (script && !IsAnyCopyRunning(CurrentPreferences().GetGameOfScript(script->GetDocumentPath())))
        script->StoreGame();
}

// Unlike the choice of a syntax, this starts a visit, during which SettleGameOf offers the
// window's game to a script that is for another one.
void DocumentGames::GameSelected(const NamedGame& chosen) {
    Know(chosen, false);
    visited = chosen;
    CaosEditorPanel* script = window.GetFrontCaosEditor();
    if (script && !script->GetOrigin().isInGame && !script->GetOrigin().BelongsToDocument())
        script->SetGame(chosen);
}

void DocumentGames::GameShown(const NamedGame& shown) {
    if (!shown.IsSameAs(visited)) visited = {};
}

bool DocumentGames::EndReplacements(const std::function<bool(const NamedGame&)>& isBack) {
    // The condition also does work: open documents hear that the game is back before its entry
    // goes. They must not change the replacements meanwhile, as erase_if is walking through them.
    const auto ends = [&](const Replacement& one) {
        if (!isBack(one.missing)) return false;
        for (int i = 0; i < window.GetDocumentCount(); ++i)
            window.GetDocument(i)->GameIsBack(one.missing);
        return true;
    };
    return std::erase_if(replacements, ends) > 0;
}

void DocumentGames::NoticeRunningGames() {
    const bool isOneBack = EndReplacements(IsAnyCopyRunning);
    // Only the version is compared, so a usual game that merely gets another name doesn't cause
    // the scripts to be read anew.
    const GameVersion former = std::exchange(usual, FindUsualGame()).version;
    const bool isUsualNew = usual.version != former && std::ranges::any_of(window.CaosEditors(), HasNoGame);
    if (isOneBack || isUsualNew) window.controller->ReadScriptsAnew();
}

// The user may have chosen "Creatures 3 / Docking Station" before one of them ran.
void DocumentGames::NameGameOf(CaosEditorPanel& script) {
    const NamedGame its = script.GetIntendedGame();
    if (!its.name.empty() || script.GetOrigin().BelongsToDocument()) return;
    const auto engine = ChooseEngine(its);
    // The chosen copy goes before a running one. A candidate counts only with a real name and as
    // the same game, so this adds a name but never moves the script to another game.
    for (const NamedGame& game : {engine ? engine->GetGame() : NamedGame(), FindRunningGame()})
        if (!game.name.empty() && game.name != unknownGame && game.IsSameAs(its)) return script.SetGame(game);
}

bool DocumentGames::SettleGameOf(CaosEditorPanel& script) {
    const NamedGame named = script.GetIntendedGame(); // in the status line until now
    current.connection.NoticeEnd();
    current.RefreshRunningEngines(); // a missing one may run again
    // The connection and the list of engines are refreshed before this, so that the name and the
    // test for running copies rest on the present state.
    NameGameOf(script);
    const NamedGame its = script.GetIntendedGame();
    if (!IsAnyCopyRunning(its)) return ReplaceMissingGame(script);
    const bool isOnVisit = visited.version != GameVersion::None && its.IsSameAs(named);
    // On a visit the alternative is the game to which the user has connected. Otherwise it is the
    // one the script had before the refresh, which may have given it back its own.
    const NamedGame other = isOnVisit ? current.GetGame() : named;
    // There is a question only if the alternative is another game, suits the script and runs.
    const bool mayBeMeant = !its.IsSameAs(other) && script.MayBeFor(other.version) && IsAnyCopyRunning(other);
    return !mayBeMeant || AskWhere(script, its, other);
}

// From here on the script counts as having a game, so a change of the usual game no longer moves
// it.
void DocumentGames::KeepGameOf(CaosEditorPanel& script) {
    if (HasNoGame(&script)) script.SetGame(current.GetGame());
}

bool DocumentGames::ReplaceMissingGame(CaosEditorPanel& script) {
    const NamedGame its = script.GetIntendedGame();
    std::vector<EngineRecord> engines = FindAnsweringEngines();
    const auto isOf = [](const NamedGame& game) {
        return [&game](const EngineRecord& engine) { return engine.GetGame().IsSameAs(game); };
    };
    if (std::ranges::any_of(engines, isOf(its))) return true; // it has told its name only now
    std::erase_if(engines, [&](const EngineRecord& engine) { return !script.MayBeFor(engine.version); });
    if (engines.empty()) return true; // as the connection will tell

    const auto shown = std::ranges::find_if(engines, isOf(current.GetGame()));
    // The window's game is preferred if it answers, else the first engine that suits the script.
    const EngineRecord engine = shown == engines.end() ? engines.front() : *shown;
    const NamedGame other = engine.GetGame();
    // A script without a game goes to the only candidate without a question; all others need the
    // user's consent.
    if (HasNoGame(&script) && std::ranges::all_of(engines, isOf(other)))
        usual = other; // the only one, which has just begun to answer
    else if (!MayReplace(script, its, other))
        return false;
    Know(other, false);
    MakeReachable(engine);
    window.controller->ReadScriptsAnew();
    return true;
}

bool DocumentGames::MayReplace(CaosEditorPanel& script, const NamedGame& its, const NamedGame& other) {
    const wxString question =
        wxString::Format("%s is for %s, which is not running. Do you want to inject it into %s?",
                         script.GetCaption(), NameOf(its), NameOf(other));
    const wxBusyCursorSuspender usualCursor;
    // The message box handles events while it is open, so the editor may be gone when it returns;
    // the weak reference is null then.
    const wxWeakRef<CaosEditorPanel> open(&script);
    const int answer = wxMessageBox(question, caption, wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION, &window);
    if (answer != wxYES || !open) return false;
    script.SetGame(other);
    // If A went to B and B now goes to C, A goes to C as well. If C is A itself, that entry would
    // lead from A to A, but the Know that follows in ReplaceMissingGame removes it.
    for (Replacement& one : replacements)
        if (one.other.IsSameAs(its)) one.other = other;
    replacements.push_back({its, other});
    return true;
}

bool DocumentGames::AskWhere(CaosEditorPanel& script, const NamedGame& its, const NamedGame& other) {
    wxMessageDialog question(
        &window,
        wxString::Format("%s is for %s. Where do you want to inject it?", script.GetCaption(), NameOf(its)),
        caption, wxYES_NO | wxCANCEL | wxICON_QUESTION);
    // An ampersand in the name of a game would otherwise be taken for a shortcut mark.
    question.SetYesNoCancelLabels(wxControl::EscapeMnemonics(NameOf(its)),
                                  wxControl::EscapeMnemonics(NameOf(other)), "&Cancel");
    const wxBusyCursorSuspender usualCursor;
    const wxWeakRef<CaosEditorPanel> open(&script);
    const int answer = question.ShowModal();
    if (answer == wxID_CANCEL || !open) return false;
    // Yes leaves the script with its own game. No moves this script alone and records no
    // replacement, since its own game is running.
    if (answer == wxID_NO) {
        script.SetGame(other);
        window.controller->ReadScriptsAnew();
    }
    return true;
}

/*
 * Runs the slash commands that query the running game or choose which game is addressed. Queries
 * are posted asynchronously, and their callbacks print to the session or open scripts in the
 * frame. /list and /dump read their classifier before they look at the connection, so wrong
 * arguments get a usage line even with no game running. Both then share AskForEvents, which passes
 * on a list of events only when it isn't empty.
 */
#include "commandline/GameCommands.h"

#include <cstdio>
#include <iterator>

#include "caos/ClassifierNames.h"
#include "commandline/CommandLineSession.h"
#include "commandline/LiveScripts.h"
#include "commandline/LookupCommands.h"
#include "commandline/SlashLine.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "connection/OutputWords.h"
#include "connection/ScriptQueries.h"
#include "window/IAppFrame.h"

namespace {

// Prints family, genus and species of the agent under the pointer.
std::string HotspotQuery(const GameLanguage& language) {
    const std::string number = std::string(" ") + NumberOutputWord(language.game) + ' ';
    // A quoted space is printed between the numbers, so that the scan in ShowHotspot can tell 2,
    // 13 and 4 from 2134.
    const std::string blank =
        std::string(" ") + TextOutputWord(language.game) + ' ' + QuoteCaosString(language.game, " ");
    return "targ " + language.HotspotWord() + number + "fmly" + blank + number + "gnus" + blank + number +
           "spcs";
}

// Goes from species to genus to family, as an agent's wider group may be named when the agent
// itself isn't. The result is empty when none of the three has a name.
std::string MostExactName(const ClassifierNames& names, const ScriptTuple& classifier) {
    std::string name = names.SpeciesName(classifier.family, classifier.genus, classifier.species);
    if (name.empty()) name = names.GenusName(classifier.family, classifier.genus);
    return name.empty() ? names.FamilyName(classifier.family) : name;
}

void ShowHotspot(CommandLineSession& session, const std::string& reply, int resultCode) {
    const std::string text = PlainReply(session.Game(), reply);
    ScriptTuple found;
    // A failure code, an invalid targ reply and a text without three numbers are treated alike.
    // The return keeps a half-filled tuple from being printed or looked up.
    if (resultCode != 0 || IsInvalidTargReply(text) ||
        std::sscanf(text.c_str(), "%d %d %d", &found.family, &found.genus, &found.species) != 3)
        return session.Print(LineKind::Info, "Nothing under the pointer.");
    const std::string name = MostExactName(session.Frame().GetClassifierNames(), found);
    wxString line = wxString::Format("Under the pointer: %d %d %d", found.family, found.genus, found.species);
    if (!name.empty()) line += " (" + wxString::FromUTF8(name) + ")";
    session.Print(LineKind::Info, line);
    session.Frame().ShowFindReferencesWindow(found.family, found.genus, found.species,
                                             FindReferencesTab::Scripts);
}

// Hands on the events of a classifier's scripts; says so when there are none.
void AskForEvents(CommandLineSession& session, const ScriptTuple& classifier,
                  const std::function<void(const std::vector<int>&)>& onFound) {
    // The classifier and onFound are captured by value, because the parameters they come from are
    // references that may be gone when the reply arrives.
    const auto complete = [&session, classifier, onFound](bool answered, const std::vector<int>& events) {
        if (!answered) return session.PrintNoAnswer();
        if (!events.empty()) return onFound(events);
        session.Print(LineKind::Info,
                      wxString::Format("No scripts in the scriptorium for %d %d %d.", classifier.family,
                                       classifier.genus, classifier.species));
    };
    session.Frame().GetAsyncExecutor().GetEventsAsync(classifier.family, classifier.genus, classifier.species,
                                                      session.Guard(complete));
}

void OpenScripts(CommandLineSession& session, const ScriptTuple& type, const std::vector<int>& events,
                 bool tellsCount) {
    // When /dump names an event, tellsCount is false and a success prints nothing. A problem is
    // printed in either case.
    const auto tell = [&session, type, tellsCount](int opened, const wxString& problem) {
        if (tellsCount)
            session.Print(LineKind::Info, wxString::Format("Opened %d script(s) for %d %d %d.", opened,
                                                           type.family, type.genus, type.species));
        if (!problem.empty()) session.Print(LineKind::Error, problem);
    };
    OpenLiveScripts(session.Frame(), type, events, session.Guard(tell));
}

// Compares whole words and ignores case, so c3, DS and C3DS give GameVersion::C3. None for a word
// that isn't in the table.
std::optional<GameVersion> GameFromWord(const wxString& word) {
    constexpr struct {
        const char* word;
        GameVersion game;
    } games[] = {
        {"c1", GameVersion::C1},   {"c2", GameVersion::C2}, {"c3", GameVersion::C3}, {"ds", GameVersion::C3},
        {"c3ds", GameVersion::C3}, {"cv", GameVersion::CV}, {"sm", GameVersion::SM},
    };
    for (const auto& each : games)
        if (word.IsSameAs(each.word, false)) return each.game;
    return {};
}

// The game may have ended since the last request. One that is only busy stays connected.
bool IsReached(CommandLineSession& session) {
    GameConnection& connection = session.Frame().GetGameConnection();
    // Has to come before the checks in the next line, which would otherwise go by the state from
    // before the game ended.
    connection.NoticeEnd();
    return session.IsConnected() && (connection.HasAnswered() || connection.IsAnswering());
}

} // namespace

void RunId(CommandLineSession& session, const SlashLine&) {
    // Answered before the connection check, so this reply comes even when no game is connected.
    if (session.Game() == GameVersion::C1)
        return session.Print(LineKind::Info, "Creatures 1 cannot tell what is under the pointer.");
    if (!session.CheckConnected()) return;
    session.Ask(HotspotQuery(session.Language()),
                [&session](bool answered, const std::string& reply, int resultCode) {
                    if (!answered) return session.PrintNoAnswer();
                    ShowHotspot(session, reply, resultCode);
                });
}

void RunList(CommandLineSession& session, const SlashLine& line) {
    // With false, a fourth argument is ignored and the event is -1.
    const auto asked = ReadClassifier(session, line, false);
    if (!asked || !session.CheckConnected()) return;
    // The copy of asked outlives this function, which returns before the events are known.
    AskForEvents(session, *asked, [&session, asked](const std::vector<int>& events) {
        wxString text =
            wxString::Format("Scripts for %d %d %d:\n", asked->family, asked->genus, asked->species);
        for (const int event : events)
            text +=
                wxString::Format("  %3d  %s\n", event,
                                 wxString::FromUTF8(session.Frame().GetClassifierNames().EventName(event)));
        session.Print(LineKind::Info, text);
    });
}

void RunDump(CommandLineSession& session, const SlashLine& line) {
    const auto asked = ReadClassifier(session, line, true);
    if (!asked || !session.CheckConnected()) return;
    // An event below 0 counts as none. So /dump 2 13 4 9 opens one script at once, while /dump 2
    // 13 4 first asks which events exist and then opens those.
    if (asked->event >= 0) return OpenScripts(session, *asked, {asked->event}, false);
    AskForEvents(session, *asked, [&session, asked](const std::vector<int>& events) {
        OpenScripts(session, *asked, events, true);
    });
}

void RunReconnect(CommandLineSession& session, const SlashLine&) {
    session.Print(LineKind::Info, "Re-detecting the running game...");
    session.Frame().StartGameDetection();
}

void RunGame(CommandLineSession& session, const SlashLine& line) {
    if (line.arguments.empty()) {
        // Without an argument nothing is switched; the current game is passed to SetToldGame and
        // reported together with its connection state.
        session.SetToldGame(session.Game());
        return session.Print(LineKind::Info,
                             wxString::Format("Targeting %s (%s).", GameDisplayName(session.Game()),
                                              IsReached(session) ? "connected" : "not connected"));
    }
    const auto game = GameFromWord(line.arguments.front());
    if (!game) return session.Print(LineKind::Error, "Usage: /game [c1|c2|c3|cv|sm]");
    // Must be read before ChooseGame: after the switch the session's game could equal the chosen
    // one, and the message would say "Already targeting" for a real change.
    const bool isCurrent = *game == session.Game();
    session.SetToldGame(*game);
    session.Frame().ChooseGame(*game);
    session.Print(LineKind::Info, wxString::Format(isCurrent ? "Already targeting %s." : "Now targeting %s.",
                                                   GameDisplayName(*game)));
}

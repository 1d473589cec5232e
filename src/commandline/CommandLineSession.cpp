/*
 * Runs what the user enters and keeps the state that the views share. Submit records and echoes a
 * line, then sorts it: a request to close, one or more slash commands, or code for the engine. A
 * slash command that is not built in is looked up among the snippets, whose expanded body takes
 * the same way as typed code. Output goes through Print, which stores the line before it tells the
 * observers. A turn to another game loads that game's snippets and history before the observers
 * hear of it.
 */
#include "commandline/CommandLineSession.h"

#include <algorithm>
#include <utility>

#include "DataDirectoryManager.h"
#include "app/Fail.h"
#include "app/ProductInfo.h"
#include "caos/CAOSSyntax.h"
#include "commandline/SlashCommands.h"
#include "commandline/SlashLine.h"
#include "commandline/SnippetKind.h"
#include "connection/EngineChoice.h"
#include "connection/GameConnection.h"
#include "connection/GameProcess.h"
#include "window/IAppFrame.h"

namespace {

constexpr std::size_t mostLines = 5000;
// Removing many lines at once keeps the costly erase at the front rare: the 5001st line leaves
// 4001, and the next removal is 1000 lines away.
constexpr std::size_t surplusLines = 1000; // removed at once

wxString Trimmed(const wxString& text) {
    return wxString(text).Trim(true).Trim(false);
}

} // namespace

CommandLineSession::CommandLineSession(IAppFrame& frame) : frame(frame) {
    store.SetBuiltinNames(BuiltinCommandNames());
    LoadGame(frame.GetGameVersion());
    PrintBanner();
}

CommandLineSession::~CommandLineSession() {
    // Comes first, so that guarded completions are cut off before the views are told and the
    // members go.
    lifetime.End();
    // The list is emptied before the calls, so an observer that removes itself in its callback
    // does not disturb the loop.
    for (CommandLineObserver* observer : std::exchange(observers, {}))
        observer->OnSessionClosing();
}

void CommandLineSession::SetGame(GameVersion version) {
    if (version == game) return;
    LoadGame(version);
    // Says nothing while toldGame is None, or when "/game" has already named the new game.
    // Otherwise the exchange notes the new one, so each turn is announced once.
    if (toldGame != GameVersion::None && std::exchange(toldGame, version) != version)
        Print(LineKind::Info, wxString::Format("Now targeting %s.", GameDisplayName(version)));
    TellStoreChanged();
}

void CommandLineSession::LoadGame(GameVersion version) {
    game = version;
    store.game = version;
    store.baseFolder = GetUserConfigDir();
    store.Load();
    history.Load(store.baseFolder, version);
}

void CommandLineSession::AddObserver(CommandLineObserver* observer) {
    if (std::ranges::find(observers, observer) == observers.end()) observers.push_back(observer);
}

void CommandLineSession::RemoveObserver(CommandLineObserver* observer) {
    std::erase(observers, observer);
}

void CommandLineSession::TellStoreChanged() {
    // The loop runs over a copy because a callback may add or remove observers.
    for (CommandLineObserver* observer : std::vector(observers))
        observer->OnStoreChanged();
}

void CommandLineSession::Print(LineKind kind, const wxString& text) {
    transcript.push_back({kind, text});
    if (transcript.size() > mostLines)
        transcript.erase(transcript.begin(), transcript.begin() + surplusLines);
    // A copy, since an observer that prints in turn could move or trim the transcript and leave a
    // reference dangling.
    const TranscriptLine line = transcript.back();
    for (CommandLineObserver* observer : std::vector(observers))
        observer->OnLineAdded(line);
}

void CommandLineSession::ClearTranscript() {
    transcript.clear();
    // The line that named the game is gone too, so the next turn needs no correction.
    toldGame = GameVersion::None;
    for (CommandLineObserver* observer : std::vector(observers))
        observer->OnTranscriptCleared();
    PrintBanner();
}

void CommandLineSession::PrintBanner() {
    Print(LineKind::Info, wxString(ProductInfo::name) + " Command Line - Type /help for help.");
}

bool CommandLineSession::Submit(const wxString& text) {
    const wxString line = Trimmed(text);
    if (line.empty()) return false;
    // Any command run below may set this through RequestExit. It is cleared at both ends, so a
    // request made outside Submit cannot close a view.
    exitRequested = false;
    history.Add(line);
    Print(LineKind::Input, line);
    if (IsCloseCommand(line))
        RequestExit();
    else if (line.StartsWith("/"))
        for (const wxString& command : SplitSlashCommands(line))
            RunSlashLine(command);
    else
        RunCode(line, line);
    return std::exchange(exitRequested, false);
}

// A game can have a command of that name.
bool CommandLineSession::IsCloseCommand(const wxString& line) {
    const CAOSSyntax& syntax = frame.GetSyntax();
    return line.IsSameAs("exit", false) && !syntax.FindCommand("exit") && !syntax.FindFunction("exit");
}

void CommandLineSession::RunCode(const wxString& code, const wxString& typed) {
    // A leading "?" asks for a value: "? abc" sends "abc" as an expression. The typed line goes
    // along, so that Send can tell whether the engine gets something else.
    if (!code.StartsWith("?")) return Send(code, false, typed);
    const wxString expression = Trimmed(code.Mid(1));
    if (expression.empty()) return Print(LineKind::Error, "Nothing to evaluate. Usage: ?<expression>");
    Send(expression, true, typed);
}

void CommandLineSession::RunSlashLine(const wxString& line) {
    const SlashLine words(line);
    if (words.name.empty()) return Print(LineKind::Error, "Expected a command name after '/'.");
    // Built-in commands come first and hide a snippet of the same name.
    if (const SlashCommand* command = FindSlashCommand(words.name)) return command->run(*this, words);
    if (const SnippetEntry* snippet = snippetKind.Find(store, words.name))
        return RunCode(ExpandSnippetArguments(snippet->body, words.arguments), line);
    Print(LineKind::Error, wxString::Format("Unknown command '/%s'. Type /help for the list.", words.name));
}

GameLanguage CommandLineSession::Language() {
    return {frame.GetSyntax(), game, frame.IsOrvaneEdition()};
}

bool CommandLineSession::IsConnected() {
    const GameConnection& connection = frame.GetGameConnection();
    return connection.IsOpen() && connection.GetGameVersion() == game;
}

bool CommandLineSession::CheckConnected() {
    if (IsConnected()) return true;
    // Asked a second time because the connection has to be to this session's game, not merely
    // open.
    if (frame.EnsureChosenGame() && IsConnected()) return true;
    const char* problem = IsGameRunning(frame.GetGame())
                              ? "%s is running, but does not answer. Try again later."
                              : "Not connected to %s. Start the game, then try /reconnect.";
    Print(LineKind::Error, wxString::Format(problem, GameDisplayName(game)));
    if (const std::string reason = WhyNobodyIsChosen(frame.GetGame()); !reason.empty())
        Print(LineKind::Error, ReasonLine(reason));
    return false;
}

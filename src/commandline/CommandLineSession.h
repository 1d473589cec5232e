#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include <wx/string.h>

#include "app/Lifetime.h"
#include "app/SnippetStore.h"
#include "commandline/CommandHistory.h"
#include "commandline/EngineAttempt.h"

class IAppFrame;
class SlashLine;

enum class LineKind {
    Input, // as the user typed it
    Sent,  // what went to the engine, when that is something else
    Reply,
    Error,
    Info,
};

struct TranscriptLine {
    LineKind kind;
    wxString text; // may hold line breaks
};

// A view of the command line.
class CommandLineObserver {
public:
    virtual ~CommandLineObserver() = default;
    virtual void OnLineAdded(const TranscriptLine& /*line*/) {}
    virtual void OnTranscriptCleared() {}
    virtual void OnStoreChanged() = 0;   // another game, or a snippet or substitution was saved or deleted
    virtual void OnSessionClosing() = 0; // the session must not be called again
};

// What all views of the command line share: the game, its snippets, the history and the transcript. It runs
// what the user types. User-interface thread only.
class CommandLineSession {
public:
    using ReplyHandler = std::function<void(bool answered, const std::string& reply, int resultCode)>;

    explicit CommandLineSession(IAppFrame& frame);
    ~CommandLineSession();
    CommandLineSession(const CommandLineSession&) = delete;
    CommandLineSession& operator=(const CommandLineSession&) = delete;

    void SetGame(GameVersion version); // the window has turned there; IAppFrame::ChooseGame turns it
    // "/game" tells the user that commands go there. From now on the transcript says when they no longer do.
    void SetToldGame(GameVersion told) { toldGame = told; }
    // Runs a line. True when it asks to close the view that it came from.
    bool Submit(const wxString& text);

    void AddObserver(CommandLineObserver* observer);
    void RemoveObserver(CommandLineObserver* observer);
    const std::vector<TranscriptLine>& Transcript() const { return transcript; } // the oldest first
    const std::vector<wxString>& History() const { return history.Lines(); }     // the newest first

    // For the commands.
    IAppFrame& Frame() { return frame; }
    GameVersion Game() const { return game; }
    SnippetStore& Store() { return store; }
    GameLanguage Language();
    void Print(LineKind kind, const wxString& text);
    void ClearTranscript();
    void TellStoreChanged();
    void RequestExit() { exitRequested = true; }
    bool IsConnected();    // to an engine of the game
    bool CheckConnected(); // connects when needed; says why it could not
    // One of the handlers is called on this thread, unless the session has gone. A turn to another game or
    // copy cancels what is not answered yet.
    void Ask(const std::string& code, ReplyHandler onReply, std::function<void()> onCancelled = {});
    // For completions that may come after the end of the session.
    template <typename Function>
    auto Guard(Function function) const {
        return lifetime.Guard(std::move(function));
    }
    void PrintNoAnswer(); // while the completion of such a request runs

private:
    void LoadGame(GameVersion version);
    void PrintBanner();
    bool IsCloseCommand(const wxString& line);
    void RunCode(const wxString& code, const wxString& typed);
    void RunSlashLine(const wxString& line);

    void Send(const wxString& code, bool isExpression, const wxString& typed);
    void Dispatch(const EngineAttempt& attempt);
    void OnReply(const EngineAttempt& attempt, bool answered, const std::string& reply, int resultCode);

    IAppFrame& frame;
    GameVersion game = GameVersion::None;
    GameVersion toldGame = GameVersion::None;
    SnippetStore store;
    CommandHistory history;
    std::vector<TranscriptLine> transcript;
    std::vector<CommandLineObserver*> observers;
    bool exitRequested = false;
    Lifetime lifetime;
};

/*
 * Takes code from the typed line to the engine and its answer back to the transcript. Send expands
 * and checks the text and makes an attempt with its alternatives, Dispatch encodes and posts it,
 * and OnReply either dispatches the next attempt or prints the result. The attempt travels by
 * value inside the callbacks, so several requests can be under way without shared state.
 */
#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "caos/CosScripts.h"
#include "caos/StatementHeads.h"
#include "commandline/CommandLineSession.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "connection/ScriptQueries.h"
#include "window/IAppFrame.h"

void CommandLineSession::Send(const wxString& code, bool isExpression, const wxString& typed) {
    const std::string text =
        CAOSFormatter::JoinCodeLines(store.ExpandSubstitutions(code), false).utf8_string();
    // Tested after the expansion, because substitutions can leave nothing of a line that was not
    // empty.
    if (text.empty()) return Print(LineKind::Error, "Nothing to send.");
    // The game would take the second one for a part of the first.
    if (SplitCosScripts(text).size() > 1)
        return Print(LineKind::Error,
                     "Not sent. These are several scripts. Inject them from a script window.");
    // First the connection: it brings the dictionary of the engine that answers.
    if (!CheckConnected()) return;

    const std::vector<std::string> texts = TextsToTry(Language(), text, isExpression);
    // The first text is sent now and the others wait as alternatives: A, B, C becomes A with B and
    // C in reserve. The list must not be empty.
    EngineAttempt attempt{texts.front(), {texts.begin() + 1, texts.end()}};
    // The transcript already shows the typed line, so the sent text is shown only when it differs,
    // as with a snippet.
    attempt.isEchoed = attempt.text != typed.utf8_string();
    Dispatch(attempt);
}

void CommandLineSession::Dispatch(const EngineAttempt& attempt) {
    std::string code;
    wxString unsupported;
    if (!EncodeCreaturesText(wxString::FromUTF8(attempt.text), code, &unsupported))
        return Print(LineKind::Error, "Not sent. " + FormatUnsupportedCharsMessage(unsupported));
    const auto onReply = [this, attempt](bool answered, const std::string& reply, int resultCode) {
        OnReply(attempt, answered, reply, resultCode);
    };
    // Else it would look like a script that ran and had nothing to say.
    const auto onCancelled = [this, attempt, asked = game] {
        Print(LineKind::Sent, wxString::FromUTF8(attempt.text));
        Print(LineKind::Error, wxString::Format("%s had not answered yet. The script may not have run.",
                                                GameDisplayName(asked)));
    };
    Ask(code, onReply, onCancelled);
}

void CommandLineSession::Ask(const std::string& code, ReplyHandler onReply,
                             std::function<void()> onCancelled) {
    const auto complete = [onReply = std::move(onReply), onCancelled = std::move(onCancelled)](
                              bool answered, const std::string& reply, int resultCode) {
        // Only the code -1 without an answer means cancelled. Other unanswered requests are
        // failures and go to onReply.
        const bool isCancelled = !answered && resultCode == -1;
        if (!isCancelled)
            onReply(answered, reply, resultCode);
        else if (onCancelled)
            onCancelled();
    };
    frame.GetAsyncExecutor().Post(code, Guard(complete));
}

void CommandLineSession::PrintNoAnswer() {
    wxString text = "Communication error with the game engine.";
    const wxString reason = ReasonLine(frame.GetAsyncExecutor().FailureReason());
    if (!reason.empty()) text += "\n" + reason;
    Print(LineKind::Error, text);
    frame.GetGameConnection().NoticeEnd();
}

void CommandLineSession::OnReply(const EngineAttempt& attempt, bool answered, const std::string& reply,
                                 int resultCode) {
    const wxString text = DecodeCreaturesText(ReadableReply(game, reply));
    if (answered) {
        frame.TakeEngine(frame.GetEngine()); // the window may have missed the game until now
        EngineAttempt current = attempt;
        // The preference can only take the permission away, never give it to an attempt that had
        // none.
        current.mayTargetHotspot &= CurrentPreferences().assumeHots;
        // When another attempt follows, this one leaves no trace in the transcript; only the last
        // one shows its text and reply.
        if (const auto next = current.Next(text.utf8_string(), Language())) return Dispatch(*next);
    }

    // Searches must not go on with a script that the game no longer has.
    if (ChangesScripts(attempt.text)) frame.GameScriptsChanged();

    if (attempt.isEchoed) Print(LineKind::Sent, wxString::FromUTF8(attempt.text));
    if (!answered)
        PrintNoAnswer();
    else if (resultCode != 0)
        Print(LineKind::Error, wxString::Format("Error %d: %s", resultCode, text));
    else if (!text.empty())
        Print(LineKind::Reply, text);
}

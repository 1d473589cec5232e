/*
 * Sends scripts to the running game one at a time and sorts each outcome into counts, replies or
 * errors. For an event script it may first ask whether the game has one with the same classifier,
 * let the caller decide about replacing it and, in the older games, remove it. A game that doesn't
 * answer is kept apart from one that refuses: after silence the script may still take effect, and
 * once the game is lost, each later script fails without being sent.
 */
#include "frame/ScriptInjector.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "caos/StatementHeads.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "frame/InjectText.h"

namespace {

// Whether a text runs a command that writes to the game's answer. "dbg: outv" writes elsewhere.
bool HasOutputCommand(const std::string& text) {
    constexpr std::string_view writers[] = {"apro",      "brn: dmpb", "brn: dmpd", "brn: dmpl", "brn: dmpn",
                                            "brn: dmpt", "dbg: html", "dbg: poll", "dbg: prof", "gids",
                                            "help",      "mann",      "memx",      "net: head", "net: whod",
                                            "outm",      "outs",      "outv",      "outx"};
    for (StatementHeads tokens(text); tokens.Next();) {
        // A word with a colon is joined to the next with one space, so "net:  WHOD" is looked up
        // as "net: whod". This also keeps the "outv" of "dbg: outv" from being found on its own.
        std::string command = tokens.Word();
        if (command.ends_with(':') && tokens.Next())
            command += ' ' + ToLowerCopy(text.substr(tokens.Start(), tokens.End() - tokens.Start()));
        if (std::ranges::find(writers, command) != std::end(writers)) return true;
    }
    return false;
}

} // namespace

// Keeps the engine as it is now; Send compares it with the connection's before it changes anything
// in the game. The version and the running state are taken from this record, so it has to be
// initialized before them.
ScriptInjector::ScriptInjector(GameConnection& connection, const wxString& documentTitle,
                               MayReplace mayReplace)
    : connection(connection), engine(connection.GetEngine()), game(engine.version),
      wasRunning(StillRuns(engine)), documentTitle(documentTitle), mayReplace(std::move(mayReplace)) {}

ScriptInjection ScriptInjector::Inject(const CosScriptBlock& script, bool wantsOld) {
    // Filled in step by step. Where Send returns early, mayBeThere stays false.
    ScriptInjection injection;
    Send(script, wantsOld, injection);
    return injection;
}

void ScriptInjector::Send(const CosScriptBlock& script, bool wantsOld, ScriptInjection& injection) {
    // Leaves the failure reason alone, so the one that lost the game is still there at the end.
    if (gameIsLost) return TakeFailure(script);
    // The older games keep a script until it is removed.
    const bool removesOld = !IsC3Era(game);
    bool replaces = false;
    // The game is asked only if the answer matters: for an old script to remove or a question to
    // the user. Otherwise a newer game just gets the script.
    if (script.kind == CosScriptKind::Event && (removesOld || mayReplace)) {
        const auto isThere = HasScript(script);
        if (!isThere) return TakeSilence(script, "");
        replaces = *isThere;
    }
    // Declined by the user: neither an error nor counted.
    if (replaces && mayReplace && !mayReplace(ClassifierText(script))) return;

    if (!connection.GetEngine().IsSameCopyAs(engine)) { // while it asked
        failureReason = "The program has turned to another game.";
        gameIsLost = true;
        return TakeFailure(script);
    }
    if (replaces && removesOld) {
        // Has to be read before RemoveOld, after which the game no longer has it.
        if (wantsOld) {
            injection.before =
                connection.ReadScript(script.family, script.genus, script.species, script.event);
            if (!connection.HasAnswered()) return TakeSilence(script, "");
        }
        if (!RemoveOld(script)) return;
    }

    const std::string text = TextToInject(script, game);
    // Set before the answer is known, since a script that gets none may still run.
    hasChangedScripts |= ChangesScripts(text);
    std::string reply;
    int resultCode = 0;
    const bool isAnswered = connection.Execute(text, reply, resultCode);
    const bool isRefused = isAnswered && ReportsError(script, resultCode, reply);
    injection.mayBeThere = isAnswered ? !isRefused : connection.MayStillRun();
    // The game had no such script, which is told by an empty text. In the C3 era it stays none.
    if (removesOld && !replaces && injection.mayBeThere) injection.before = "";
    if (!isAnswered) {
        TakeSilence(script, " The script may still run.");
    } else if (isRefused) {
        const wxString error = DecodeCreaturesText(reply).Trim(true).Trim(false);
        errors.push_back(Message(script, error.empty() ? wxString::Format("Error %d", resultCode) : error));
    } else {
        // Counts only what the game took, so the summary leaves out refused, declined and
        // unanswered scripts.
        ++counts[static_cast<std::size_t>(script.kind)];
        if (script.kind != CosScriptKind::Event && !reply.empty())
            replies.push_back(Message(script, DecodeCreaturesText(reply)));
    }
}

std::optional<bool> ScriptInjector::HasScript(const CosScriptBlock& script) {
    const auto events = connection.ListScripts({script.family, script.genus, script.species});
    if (!events) return {};
    return std::ranges::find(*events, script.event) != events->end();
}

// A game that refuses would keep the old script beside the new one.
bool ScriptInjector::RemoveOld(const CosScriptBlock& script) {
    std::string refusal;
    if (connection.RemoveScript(script.family, script.genus, script.species, script.event, &refusal))
        return true;
    if (!connection.HasAnswered()) {
        TakeSilence(script, " It may still remove the old script.");
        return false;
    }
    // A refusal may also mean that the script is gone by now, so the list decides. If it is gone,
    // the new one can be sent; if it is still there, the refusal becomes the error. None equals
    // neither true nor false, so silence stops the script, too.
    const auto isThere = HasScript(script);
    if (!isThere) TakeSilence(script, "");
    if (isThere == true) errors.push_back(Message(script, DecodeCreaturesText(refusal)));
    return isThere == false;
}

// A game that is busy may still do what it was asked for.
void ScriptInjector::TakeSilence(const CosScriptBlock& script, const std::string& lateEffect) {
    failureReason = connection.MayStillRun() ? "The game did not answer in time." + lateEffect
                                             : connection.FailureReason();
    // A single timeout doesn't end the run: if the game answers again, the next script is sent.
    gameIsLost = !connection.IsAnswering();
    TakeFailure(script);
}

void ScriptInjector::TakeFailure(const CosScriptBlock& script) {
    errors.push_back(Message(script, "Communication error with game engine."));
}

bool ScriptInjector::ReportsError(const CosScriptBlock& script, int resultCode,
                                  const std::string& reply) const {
    // An event script writes nothing while it is installed, any other runs at once. Some engines give their
    // errors as text, too.
    const bool mayWrite = script.kind != CosScriptKind::Event && HasOutputCommand(script.text);
    // Where a script may write, its text proves nothing, and only the code counts: output with
    // code 0 is a success.
    return mayWrite ? resultCode != 0 : connection.ReplyReportsError(resultCode, reply);
}

wxString ScriptInjector::Message(const CosScriptBlock& script, const wxString& text) const {
    return "[" + documentTitle + "] " + ScriptLabel(script) + ": " + text;
}

wxString ScriptInjector::Summary() const {
    wxString list;
    FormatInjectSummary(list, CountOf(CosScriptKind::Install), "install script");
    FormatInjectSummary(list, CountOf(CosScriptKind::Event), "event script");
    FormatInjectSummary(list, CountOf(CosScriptKind::Remove), "remove script");
    return list.empty() ? wxString("Nothing was injected.") : "Injected " + list + ".";
}

/*
 * Reads the values and the running script without blocking the window. Each round goes from the
 * timer or a command through RefreshFromGame to the rows, then to the source view, and ends by
 * calling the function it was given, which starts the timer again. The rows are asked for together
 * where possible and otherwise one after the other, each request being posted from the reply to
 * the one before. Replies may come after the rows have changed, so callbacks compare the
 * generation they were posted with. Each path has to end in that final call, or refreshing would
 * stop.
 */
#include "inspect/WatchFrame.h"

#include <utility>

#include <wx/listctrl.h>
#include <wx/splitter.h>

#include "app/CreaturesText.h"
#include "commandline/EngineAttempt.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "connection/ScriptQueries.h"
#include "inspect/WatchSourceView.h"
#include "window/IAppFrame.h"

namespace {

constexpr char noResponse[] = "(no response)";

// An unanswered request with code -1 ends the round quietly, and the rows keep their last values;
// other unanswered ones show "(no response)".
bool IsCancelled(bool answered, int resultCode) {
    return !answered && resultCode == -1;
}

} // namespace

void WatchFrame::OnTimer() {
    if (!refreshesOnTimer) return;
    // Started again at the end of a round, not at fixed intervals, so a slow engine is not sent
    // rounds that overlap. A hidden or minimised window reads nothing but keeps the timer going.
    const auto startAgain = [this] {
        if (refreshesOnTimer) timer.StartOnce(refreshMilliseconds);
    };
    IsShown() && !IsIconized() ? RefreshFromGame(startAgain) : startAgain();
}

void WatchFrame::RefreshFromGame(const std::function<void()>& whenDone) {
    if (isRefreshing || isInOtherGame || !appFrame.GetGameConnection().IsOpen()) return whenDone();
    isRefreshing = true;
    RefreshAll(lifetime.Guard([this, whenDone] {
        // Cleared first, so that the function called next may begin another round.
        isRefreshing = false;
        whenDone();
    }));
}

// One request for all values; when the engine cannot answer it, one for each.
void WatchFrame::RefreshAll(const Done& done) {
    // A row that cannot be asked for now keeps its place with an empty expression, so that reply
    // number n still belongs to row n.
    std::vector<WatchExpression> asked = Expressions();
    std::size_t count = 0;
    for (std::size_t row = 0; row < values.size(); ++row)
        WhyNotAsked(values[row]).empty() ? static_cast<void>(++count) : asked[row].caos.clear();
    // For a single value a combined request gains nothing. RefreshRow also copes with no rows at
    // all and goes straight on to the source view.
    if (count < 2 || asksOneByOne) return RefreshRow(0, generation, done);

    const auto complete = [this, done, shown = generation](bool answered, const std::string& reply,
                                                           int resultCode) {
        if (IsCancelled(answered, resultCode)) return done();
        if (shown != generation) return RefreshSource(done);
        // Even an empty reply is cut into one entry, so back() is valid below.
        const std::vector<std::string> replies = CutValues(reply);
        // With three rows and two replies, the second value failed and the third was not reached;
        // asking one by one still gives the third its value.
        if (answered && (resultCode != 0 || replies.size() != values.size())) {
            asksOneByOne = true;
            return RefreshRow(0, shown, done);
        }
        // The game stops at the first one that fails.
        if (answered && TakeFallback(values.size() - 1, replies.back())) return RefreshAll(done);
        for (std::size_t row = 0; row < values.size(); ++row)
            ShowInRow(row, answered ? ShownValue(appFrame.GetGameVersion(), target, replies[row])
                                    : wxString(noResponse));
        answered ? RefreshSource(done) : done();
    };
    appFrame.GetAsyncExecutor().Post(Requests().Combined(asked), lifetime.Guard(complete));
}

// Walks down the rows, skipping those that cannot be asked for, and is called again from each
// reply with the next row. After the last one it turns to the source view.
void WatchFrame::RefreshRow(std::size_t row, unsigned shown, const Done& done) {
    for (; row < values.size() && !WhyNotAsked(values[row]).empty(); ++row)
        ShowInRow(row, {});
    if (row >= values.size()) return RefreshSource(done);
    const auto complete = [this, row, shown, done](bool answered, const std::string& reply, int resultCode) {
        if (IsCancelled(answered, resultCode)) return done();
        if (shown != generation) return RefreshSource(done);
        // The same row is asked again in its new form before the walk goes on.
        if (answered && TakeFallback(row, reply)) return RefreshRow(row, shown, done);
        ShowInRow(row, answered ? ShownValue(appFrame.GetGameVersion(), target, reply, resultCode)
                                : wxString(noResponse));
        RefreshRow(row + 1, shown, done);
    };
    appFrame.GetAsyncExecutor().Post(Requests().Single(values[row].expression), lifetime.Guard(complete));
}

// Whether the value is of another type, such as a text, and is asked for in another way from now on.
bool WatchFrame::TakeFallback(std::size_t row, const std::string& reply) {
    WatchedValue& value = values[row];
    const EngineAttempt attempt{value.expression.caos.utf8_string(), value.fallbacks, false};
    const auto next = attempt.Next(reply, Language());
    if (!next) return false;
    // Replaces the expression in the row itself, so later rounds begin with the new form. The
    // generation stays the same, and the round in progress can go on.
    value.expression.caos = wxString::FromUTF8(next->text);
    value.fallbacks = next->fallbacks;
    asksOneByOne = false; // they may be answered together now
    return true;
}

// The reason is also the text that the user sees in the row. The other engine comes first, since
// there the target's number means nothing.
wxString WatchFrame::WhyNotAsked(const WatchedValue& value) const {
    if (isInOtherGame) return "(waits for " + TargetsGame() + ")";
    if (!HaveSameLanguage(value.game, appFrame.GetGameVersion()))
        return wxString::Format("(waits for %s)", GameDisplayName(value.game));
    return UnsupportedCharacters(value.expression);
}

void WatchFrame::ShowInRow(std::size_t row, const wxString& text) {
    // Looked up again here, because the main window may have changed games between the request and
    // its reply.
    const wxString problem = WhyNotAsked(values[row]);
    list->SetItem(static_cast<long>(row), 1, problem.empty() ? text : problem);
}

void WatchFrame::RefreshSource(const Done& done) {
    const WatchRequests requests = Requests();
    if (!splitter->IsSplit() || !requests.CanAskForScript() || !appFrame.GetGameConnection().IsOpen())
        return done();
    const EngineRecord engine = appFrame.GetEngine();
    // The new record is stored and compared with the old one in one step. A difference raises the
    // count of script changes, so the source is fetched again even if the same script is running.
    if (std::exchange(sourceEngine, engine) != engine) ScriptsChanged(); // it was started again
    const auto complete = [this, game = requests.game, done](bool answered, const std::string& reply,
                                                             int resultCode) {
        if (IsCancelled(answered, resultCode)) return done();
        // A failed request is not parsed; the game's own words are shown instead.
        const auto running = resultCode == 0 ? ReadRunningScript(game, reply) : std::nullopt;
        if (!running)
            source->ShowMessage(answered ? DecodeCreaturesText(PlainReply(game, reply)) : wxString());
        else if (!running->hasTarget)
            source->ShowMessage("");
        else if (!running->IsRunning())
            source->ShowMessage("Currently not in a script");
        else if (source->GetScript() == running->script && shownChange == scriptChanges)
            source->MarkPosition(running->position);
        else
            return FetchSource(*running, done);
        done();
    };
    appFrame.GetAsyncExecutor().Post(requests.ScriptPosition(), lifetime.Guard(complete));
}

void WatchFrame::FetchSource(const RunningScript& running, const Done& done) {
    // The count is the one from before the request. If it goes from 4 to 5 meanwhile, shownChange
    // becomes 4, and the next round fetches the script again.
    const auto complete = [this, running, change = scriptChanges, game = appFrame.GetGameVersion(),
                           done](bool found, const std::string& body) {
        if (found) {
            source->ShowScript(running.script, PlainReply(game, body));
            source->MarkPosition(running.position);
            shownChange = change;
        } else if (change == scriptChanges) {
            // Told only if no change came in between; otherwise the view is left alone, as a later
            // round tries again.
            source->ShowMessage("Could not retrieve script source");
        }
        done();
    };
    const ScriptTuple& script = running.script;
    appFrame.GetAsyncExecutor().GetScriptAsync(script.family, script.genus, script.species, script.event,
                                               lifetime.Guard(complete));
}

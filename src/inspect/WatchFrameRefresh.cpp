#include "inspect/WatchFrame.h"

#include <wx/listctrl.h>
#include <wx/splitter.h>

#include "app/CreaturesText.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "connection/ScriptQueries.h"
#include "inspect/WatchSourceView.h"
#include "window/IAppFrame.h"

namespace {

constexpr char noResponse[] = "(no response)";

bool IsCancelled(bool answered, int resultCode) {
    return !answered && resultCode == -1;
}

} // namespace

void WatchFrame::OnTimer() {
    if (!refreshesOnTimer) return;
    const auto startAgain = [this] {
        if (refreshesOnTimer) timer.StartOnce(refreshMilliseconds);
    };
    IsShown() && !IsIconized() ? RefreshFromGame(startAgain) : startAgain();
}

void WatchFrame::RefreshFromGame(const std::function<void()>& whenDone) {
    if (isRefreshing || !appFrame.GetGameConnection().IsOpen()) return whenDone();
    isRefreshing = true;
    RefreshAll([this, alive = alive, whenDone] {
        if (!*alive) return;
        isRefreshing = false;
        whenDone();
    });
}

// One request for all values; when the engine cannot answer it, one for each.
void WatchFrame::RefreshAll(const Done& done) {
    if (expressions.size() < 2 || asksOneByOne) return RefreshRow(0, generation, done);
    const auto complete = [this, alive = alive, done,
                           asked = generation](bool answered, const std::string& reply, int resultCode) {
        if (!*alive) return;
        if (IsCancelled(answered, resultCode)) return done();
        if (asked != generation) return RefreshSource(done);
        const std::vector<std::string> values = CutValues(reply);
        if (answered && (resultCode != 0 || values.size() != expressions.size())) {
            asksOneByOne = true;
            return RefreshRow(0, asked, done);
        }
        for (std::size_t row = 0; row < expressions.size(); ++row)
            ShowInRow(row, answered ? ShownValue(appFrame.GetGameVersion(), target, values[row])
                                    : wxString(noResponse));
        answered ? RefreshSource(done) : done();
    };
    appFrame.GetAsyncExecutor().Post(Requests().Combined(expressions), complete);
}

void WatchFrame::RefreshRow(std::size_t row, unsigned asked, const Done& done) {
    for (; row < expressions.size() && !UnsupportedCharacters(expressions[row]).empty(); ++row)
        ShowInRow(row, {});
    if (row >= expressions.size()) return RefreshSource(done);
    const auto complete = [this, alive = alive, row, asked, done](bool answered, const std::string& reply,
                                                                  int resultCode) {
        if (!*alive) return;
        if (IsCancelled(answered, resultCode)) return done();
        if (asked != generation) return RefreshSource(done);
        if (!answered)
            ShowInRow(row, noResponse);
        else if (resultCode != 0)
            ShowInRow(row, wxString::Format("Error %d", resultCode));
        else
            ShowInRow(row, ShownValue(appFrame.GetGameVersion(), target, reply));
        RefreshRow(row + 1, asked, done);
    };
    appFrame.GetAsyncExecutor().Post(Requests().Single(expressions[row]), complete);
}

// An expression that could not be sent shows why.
void WatchFrame::ShowInRow(std::size_t row, const wxString& value) {
    const wxString problem = UnsupportedCharacters(expressions[row]);
    list->SetItem(static_cast<long>(row), 1, problem.empty() ? value : problem);
}

void WatchFrame::RefreshSource(const Done& done) {
    const WatchRequests requests = Requests();
    if (!splitter->IsSplit() || !requests.CanAskForScript() || !appFrame.GetGameConnection().IsOpen())
        return done();
    const auto complete = [this, alive = alive, game = requests.game,
                           done](bool answered, const std::string& reply, int resultCode) {
        if (!*alive) return;
        const auto running = resultCode == 0 ? ReadRunningScript(game, reply) : std::nullopt;
        if (!running)
            source->ShowMessage(answered ? DecodeCreaturesText(PlainReply(game, reply)) : wxString());
        else if (!running->hasTarget)
            source->ShowMessage("");
        else if (!running->IsRunning())
            source->ShowMessage("Currently not in a script");
        else if (source->GetScript() == running->script)
            source->MarkPosition(running->position);
        else
            return FetchSource(*running, done);
        done();
    };
    appFrame.GetAsyncExecutor().Post(requests.ScriptPosition(), complete);
}

void WatchFrame::FetchSource(const RunningScript& running, const Done& done) {
    const auto complete = [this, alive = alive, running, game = appFrame.GetGameVersion(),
                           done](bool found, const std::string& body) {
        if (!*alive) return;
        if (found) {
            source->ShowScript(running.script, PlainReply(game, body));
            source->MarkPosition(running.position);
        } else {
            source->ShowMessage("Could not retrieve script source");
        }
        done();
    };
    const ScriptTuple& script = running.script;
    appFrame.GetAsyncExecutor().GetScriptAsync(script.family, script.genus, script.species, script.event,
                                               complete);
}

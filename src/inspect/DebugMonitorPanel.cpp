/*
 * Asks the engine for its debug output while the panel is shown and hands the answers to the view.
 * Each answer to a poll starts the one-shot timer for the next, so a slow engine does not pile up
 * questions. Separately, the engine is asked to put the script context in front of its lines, and
 * told to stop when the panel is hidden or StopContext is called. The flag for that is shared by
 * polling, hiding and the answers that arrive later.
 */
#include "inspect/DebugMonitorPanel.h"

#include <utility>

#include <wx/button.h>
#include <wx/sizer.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>

#include "app/ThemeColors.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "inspect/WatchedGame.h"
#include "window/IAppFrame.h"

namespace {

// Counted from the answer to the last poll, or from a look that found no game to inspect.
constexpr int pollMilliseconds = 1000;
// A poll that has waited longer than this marks the engine as silent, and StopContext then sends
// nothing.
constexpr std::chrono::seconds patience{1};
constexpr char stopContext[] = "dbg: ctag 0";

} // namespace

DebugMonitorPanel::DebugMonitorPanel(wxWindow* parent, IAppFrame* appFrame)
    : ToolPanel(parent), output(new wxStyledTextCtrl(this)),
      filter(new wxTextCtrl(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxTE_PROCESS_ENTER)),
      scrollButton(new wxButton(this, wxID_ANY, "Scroll to Bottom")), appFrame(appFrame) {
    SetUpView();
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(MakeFilterRow(), wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));
    sizer->Add(output, wxSizerFlags(1).Expand());
    sizer->Add(MakeButtonRow(), wxSizerFlags().Expand().Border(wxALL, FromDIP(5)));
    SetSizer(sizer);
    Bind(wxEVT_TIMER, [this](wxTimerEvent&) { Poll(); });
    ToolPanel::ApplyPreferences();
    DebugMonitorPanel::ApplyTheme(CurrentThemeColors());
}

void DebugMonitorPanel::OnShown(bool shown) {
    isPolling = shown;
    if (!shown) {
        pollTimer.Stop();
        // Clears the flag and tests its old value in one step, so the request to stop goes out
        // once.
        if (std::exchange(hasContext, false)) appFrame->GetAsyncExecutor().Post(stopContext, {});
        return;
    }
    AskForContext();
    if (!pollTimer.IsRunning()) pollTimer.StartOnce(pollMilliseconds);
}

void DebugMonitorPanel::Poll() {
    if (!isPolling) return;
    if (!CanInspectGame(*appFrame)) {
        // No game can be asked now, but the timer must go on or polling would not resume when one
        // can.
        pollTimer.StartOnce(pollMilliseconds);
        return;
    }
    AskForContext();
    const auto complete = [this, game = appFrame->GetGameVersion()](bool answered, const std::string& reply,
                                                                    int resultCode) {
        polledAt.reset();
        if (answered && resultCode == 0) Add(ReadDebugLines(game, reply));
        if (!answered) hasContext = false; // the engine that answers next knows nothing of it
        if (isPolling) pollTimer.StartOnce(pollMilliseconds);
    };
    polledAt = std::chrono::steady_clock::now();
    appFrame->GetAsyncExecutor().Post("dbg: poll", lifetime.Guard(complete));
}

void DebugMonitorPanel::AskForContext() {
    if (hasContext || !CanInspectGame(*appFrame) || !appFrame->HasExtendedDebugSupport()) return;
    // Set before the answer is in, so that the next poll does not ask again. The answer then
    // corrects it: a refusal clears it, and a later poll tries once more.
    hasContext = true;
    const auto complete = [this](bool answered, const std::string& reply, int resultCode) {
        hasContext = answered && !appFrame->GetGameConnection().ReplyReportsError(resultCode, reply);
        if (!isPolling) StopContext(); // the panel was hidden meanwhile
    };
    appFrame->GetAsyncExecutor().Post("dbg: ctag 1", lifetime.Guard(complete));
}

// Goes over the window's own connection: the other one can end before it has sent what waits.
void DebugMonitorPanel::StopContext() {
    const bool mustTell = std::exchange(hasContext, false);
    // No value means that no poll is waiting.
    const bool isEngineSilent = polledAt && std::chrono::steady_clock::now() - *polledAt > patience;
    GameConnection& connection = appFrame->GetGameConnection();
    // One that hangs since a moment ago holds nobody up for longer than a question.
    if (mustTell && !isEngineSilent && connection.HasAnswered() && connection.IsAnswering())
        AskGame(*appFrame, stopContext);
}

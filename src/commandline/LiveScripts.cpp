#include "commandline/LiveScripts.h"

#include "app/Fail.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/OutputWords.h"
#include "window/IAppFrame.h"

namespace {

bool IsOpen(IAppFrame& frame, const ScriptTuple& script) {
    return frame.FindCaosEditorByClassifier(script.family, script.genus, script.species, script.event,
                                            static_cast<int>(ScriptoriumSource::Engine), false);
}

} // namespace

void OpenLiveScripts(IAppFrame& frame, const ScriptTuple& type, const std::vector<int>& events,
                     const std::function<void(int opened, const wxString& problem)>& whenDone) {
    const auto [family, genus, species, unused] = type;
    for (const int event : events)
        frame.OpenLiveScriptAsync(family, genus, species, event, -1);

    const auto complete = [=, &frame](bool answered, const std::string&, int resultCode) {
        if (!answered && resultCode == -1) return; // another game was chosen meanwhile
        int opened = 0;
        wxString missing;
        for (const int event : events)
            if (IsOpen(frame, {family, genus, species, event}))
                ++opened;
            else
                missing << (missing.empty() ? "" : ", ") << event;
        if (missing.empty()) return whenDone(opened, "");
        wxString problem = wxString::Format("Could not fetch from the game: %d %d %d, event %s.", family,
                                            genus, species, missing);
        const wxString reason = ReasonLine(frame.GetAsyncExecutor().FailureReason());
        if (!reason.empty()) problem += "\n" + reason;
        whenDone(opened, problem);
    };
    // Requests are answered in their order, so that this empty one comes last.
    const GameVersion game = frame.GetGameVersion();
    frame.GetAsyncExecutor().Post(TextOutputWord(game) + (" " + QuoteCaosString(game, "")), complete);
}

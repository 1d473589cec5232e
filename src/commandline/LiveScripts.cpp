/*
 * Opens scripts from the running game and reports their outcome in a single callback. It notes
 * which editors are open already, requests the scripts one by one and then posts a query for the
 * classifier's events. Once that reply is in, an open editor counts as a success unless it can
 * only be showing old text.
 */
#include "commandline/LiveScripts.h"

#include <algorithm>
#include <set>

#include "app/Fail.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/ScriptQueries.h"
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
    std::set<int> openBefore;
    for (const int event : events) {
        // Has to be asked before the request, or an editor opened by the request itself could pass
        // for an old one.
        if (IsOpen(frame, {family, genus, species, event})) openBefore.insert(event);
        frame.OpenLiveScriptAsync(family, genus, species, event, -1);
    }

    const GameVersion game = frame.GetGameVersion();
    const auto complete = [=, &frame](bool answered, const std::string& reply, int resultCode) {
        if (!answered && resultCode == -1) return; // another game was chosen meanwhile
        const std::vector<int> present = ParseIntegers(PlainReply(game, reply));
        // An editor that was open before proves no fetch. If event 9 was open and the game lists
        // only 1 and 2, then 9 is reported as missing. When the list query fails there is nothing
        // to compare with, and the open editor counts as opened.
        const auto showsOldText = [&](int event) {
            return answered && resultCode == 0 && openBefore.contains(event) &&
                   std::ranges::count(present, event) == 0;
        };
        int opened = 0;
        wxString missing;
        for (const int event : events)
            if (IsOpen(frame, {family, genus, species, event}) && !showsOldText(event))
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
    // Requests are answered in their order, so that this one comes last.
    frame.GetAsyncExecutor().Post(BuildListQuery(game, {family, genus, species}), complete);
}

#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>

#include "search/ScriptTuple.h"

class IAppFrame;
class wxString;

// The commands of the Scriptorium menu that concern more than its panel, and scripts that are opened from the
// running game.
class ScriptoriumCommands {
public:
    // `connect` finds the game, or tells the user why it cannot.
    ScriptoriumCommands(IAppFrame& frame, std::function<bool()> connect)
        : frame(frame), connect(std::move(connect)) {}

    // Where the Scriptorium's scripts come from. With a file or a folder the program works without a game.
    void UseRunningEngine();
    void UseFile();
    void UseBootstrapFolder();

    void GoToClassifier();
    void FindClassifierByName();
    void ForgetClassifiers() { classifiers.reset(); }

    // Brings the script to the front, or fetches it first. The line counts from 0; -1 shows none.
    void OpenLiveScript(const ScriptTuple& script, int line);

private:
    void GoOffline(const wxString& status, const wxString& message);
    void GoToOfflineScript(const ScriptTuple& script);
    void GoToLiveScript(const ScriptTuple& script);
    void TellNotFound(const ScriptTuple& script);
    void ChooseClassifier(const std::set<SpeciesKey>& present);
    bool RevealOpenScript(const ScriptTuple& script, int line);

    IAppFrame& frame;
    const std::function<bool()> connect;
    std::optional<std::set<SpeciesKey>>
        classifiers; // with scripts in the running game, once they were listed
    const std::shared_ptr<bool> alive = std::make_shared<bool>(true); // answers of the game hold it weakly
};

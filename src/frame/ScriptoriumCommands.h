#pragma once

#include <functional>
#include <set>

#include "ScriptTuple.h"
#include "app/Lifetime.h"
#include "connection/EngineRecord.h"
#include "window/TypingPlace.h"

class IAppFrame;
class wxString;

// The commands of the Scriptorium menu that concern more than its panel, and scripts that are opened from the
// running game.
class ScriptoriumCommands {
public:
    // `connect` finds the game, or tells the user why it cannot. `loadGameData` brings back the names of the
    // game, to which a bootstrap folder has added its own.
    ScriptoriumCommands(IAppFrame& frame, std::function<bool()> connect, std::function<void()> loadGameData)
        : frame(frame), connect(std::move(connect)), loadGameData(std::move(loadGameData)) {}

    // Where the Scriptorium's scripts come from. With a file or a folder the program works without a game.
    void UseRunningEngine();
    void UseFile();
    void UseBootstrapFolder();

    void GoToClassifier();
    void FindClassifierByName();
    void ForgetClassifiers() { classifiers = {}; }

    // Brings the script to the front at once when it is open, and then fetches it in any case. The line
    // counts from 0. -1 shows none, and leaves it to the caller to tell of a script that the game does not
    // give.
    void OpenLiveScript(const ScriptTuple& script, int line);

private:
    void GoOffline(const wxString& mode, const wxString& message);
    void GoToOfflineScript(const ScriptTuple& script);
    void GoToLiveScript(const ScriptTuple& script, const TypingPlace& typing);
    void TellNotFound(const ScriptTuple& script);
    void TellNoAnswer();
    void ChooseClassifier(const std::set<SpeciesKey>& present);
    // Selects it in the tree and gives that the keyboard: the user goes on to one of its scripts there.
    void GoOnInTree(const ScriptTuple& branch);
    void OpenLiveScript(const ScriptTuple& script, int line, const TypingPlace& typing,
                        bool tellsWhenMissing);
    // One with edits keeps its text and shows the line at once.
    bool RevealOpenScript(const ScriptTuple& script, int line, const TypingPlace& typing);

    IAppFrame& frame;
    const std::function<bool()> connect;
    const std::function<void()> loadGameData;
    std::set<SpeciesKey> classifiers; // with scripts in the game that was listed last
    EngineRecord classifiersEngine;
    const Lifetime lifetime;
};

#pragma once

#include <functional>
#include <vector>

#include "GameVersion.h"

class AppFrameBase;
class CaosEditorPanel;
class CurrentGame;

// Which game each document is for. Its text goes to that game or to none, unless the user says otherwise.
class DocumentGames {
public:
    // `usual`: the game of the settings.
    DocumentGames(AppFrameBase& window, CurrentGame& current, GameVersion usual);

    // For a script that is opened now: the game that runs, else the known one. None as long as there is none.
    NamedGame GetGameForNewScripts() const;
    bool IsGameKnown() const { return known.version != GameVersion::None; }
    // For scripts that no game has had. `given` is None for those that were opened before one was known, and
    // the user may have let them go to another one than that.
    NamedGame GetGameForScripts(const NamedGame& given) const;
    // For agents whose types name this game or none.
    NamedGame GetGameForAgents(const NamedGame& named) const;

    // What happens to the window's game.
    void GameFound(const NamedGame& found);         // a connection was made; the window may be there already
    void GameNamed(const NamedGame& chosen);        // in the command line
    void ChooseGameSyntax(const NamedGame& chosen); // the document in front follows
    void GameSelected(const NamedGame& chosen);     // in Connect To; a script that no game has had follows
    void GameShown(const NamedGame& shown);         // the window has turned there
    void ForgetVisit() { visited = {}; }            // the window may go where it likes
    void NoticeRunningGames();

    // Before the text of a script is sent: asks where it is to go when its game doesn't run, or when the user
    // has just connected to another one. False: nowhere. What the script is for then is where the window has
    // to turn.
    bool SettleGameOf(CaosEditorPanel& script);
    void KeepGameOf(CaosEditorPanel& script); // which gets its text now

private:
    // The user lets scripts that no game has had go to another one than theirs, until that runs again.
    struct Replacement {
        NamedGame missing;
        NamedGame other;
    };

    NamedGame FindUsualGame() const;
    void Know(const NamedGame& game, bool isYetToStart);
    bool EndReplacements(const std::function<bool(const NamedGame&)>& isBack);
    void KeepUsualGame(const NamedGame& found);
    void LearnName(const NamedGame& found);
    void NameGameOf(CaosEditorPanel& script);
    bool ReplaceMissingGame(CaosEditorPanel& script);
    bool MayReplace(CaosEditorPanel& script, const NamedGame& its, const NamedGame& other);
    bool AskWhere(CaosEditorPanel& script, const NamedGame& its, const NamedGame& other);

    AppFrameBase& window;
    CurrentGame& current;
    NamedGame usual;             // that of the settings, or the only one that runs when that doesn't
    NamedGame known;             // found or chosen last
    NamedGame agents;            // the last one of the later games
    bool mayHaveToStart = false; // the user has named it before it was found
    NamedGame visited;           // the user has connected to it, and the window has not turned away since
    std::vector<Replacement> replacements;
};

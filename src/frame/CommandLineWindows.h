#pragma once

#include <functional>
#include <memory>

#include <wx/string.h>

#include "GameVersion.h"

class CommandLinePanel;
class CommandLineSession;
class IAppFrame;

// The command line's session, made when it is first needed, and what all its windows have to hear.
class CommandLineWindows {
public:
    explicit CommandLineWindows(IAppFrame& frame);
    ~CommandLineWindows();

    CommandLineSession& Session();
    // The game's dictionary was read anew, perhaps that of another game.
    void OnGameDataLoaded(GameVersion version);

private:
    void ForEachPanel(const std::function<void(CommandLinePanel&)>& tell);

    IAppFrame& frame;
    std::unique_ptr<CommandLineSession> session;
};

#include "frame/CommandLineWindows.h"

#include "commandline/CommandLinePanel.h"
#include "commandline/CommandLineSession.h"
#include "window/IAppFrame.h"

CommandLineWindows::CommandLineWindows(IAppFrame& frame) : frame(frame) {}

CommandLineWindows::~CommandLineWindows() = default;

CommandLineSession& CommandLineWindows::Session() {
    if (!session) session = std::make_unique<CommandLineSession>(frame);
    return *session;
}

void CommandLineWindows::OnGameDataLoaded(GameVersion version) {
    if (!session) return;
    session->SetGame(version);
    ForEachPanel([](CommandLinePanel& panel) { panel.OnGameDataLoaded(); });
}

void CommandLineWindows::ForEachPanel(const std::function<void(CommandLinePanel&)>& tell) {
    if (CommandLinePanel* panel = frame.GetCommandLinePanel()) tell(*panel);
}

#include "frame/CommandRules.h"

bool IsCommandBuilt(int) {
    return true;
}

const std::vector<int>& ChangingCommands() {
    static const std::vector<int> commands;
    return commands;
}

CommandState GetCommandState(int, const CommandContext&) {
    return {};
}

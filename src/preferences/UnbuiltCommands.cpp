#include "preferences/UnbuiltCommands.h"

#include <algorithm>

#include "preferences/CommandIds.h"

namespace {

// A feature that gets built takes its commands from this list.
constexpr int commandsToBuild[] = {
    CommandId::FileSaveAsPatch,
};

} // namespace

bool IsCommandBuilt(int id) {
    return std::ranges::find(commandsToBuild, id) == std::end(commandsToBuild);
}

#pragma once

#include <optional>

#include "formats/AgentDocument.h"
#include "window/MenuRow.h"
#include "window/NodeKey.h"

// What the menus of an agent editor offer. Each command acts on the key for which its menu was made.
namespace AgentCommand {
enum Id : int {
    AddAgent = 11000, // one id for each AgentType
    RemoveAgent = 11008,
    DuplicateAgent,
    AddDescription,
    RemoveDescription,
    AddDependency,
    RemoveDependency,
    NewInstallScript,
    AddInstallScripts,
    RemoveInstallScript,
    AddRemoveScript,
    DeleteRemoveScript,
    AddFiles,
    RemoveFile,
    AddToDependencies,
    RemoveChunk,
    OpenScript,
    AddIntTag,
    AddStringTag,
    RemoveSelection,
    RemoveTag,
};
}

// `removable` holds what RemovableKeys gives for the whole selection. Empty when the row has no menu.
MenuRows AgentItemMenu(const AgentDocument& document, const NodeKey& clicked,
                       const std::vector<NodeKey>& removable);
// The menu of the empty area below the tree's rows.
MenuRows AgentTreeMenu(const AgentDocument& document);
// The menu of the button "Add...".
MenuRows AgentAddMenu(const AgentDocument& document, const std::optional<NodeKey>& current);

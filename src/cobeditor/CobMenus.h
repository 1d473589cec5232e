#pragma once

#include <optional>

#include "formats/CobDocument.h"
#include "window/MenuRow.h"
#include "window/NodeKey.h"

namespace CobCommand {
enum Id : int {
    AddAgent = 15000,
    RemoveAgent,
    AddEventScript,
    RemoveEventScript,
    AddInstallScript,
    RemoveInstallScript,
    AddRequiredFile,
    RemoveRequiredFile,
    AddEmbeddedFile,
    RemoveEmbeddedFile,
    OpenScript,
    ExportRemover,
    ImportRemover,
};
}

// The menu of a row in the tree; empty for rows without one.
MenuRows CobItemMenu(const CobDocument& document, const NodeKey& clicked);
// The menu of the "Add..." button, for the current row.
MenuRows CobAddMenu(const CobDocument& document, const std::optional<NodeKey>& current);

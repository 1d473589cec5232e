/*
 * Works out from a CommandContext how menu items and tools should look. A table ties each command
 * to functions that say whether it is enabled, whether it is checked and what its label is.
 * GetCommandState looks up the row and calls the functions that are set, and ChangingCommands
 * lists the ids that have a row. The tests read nothing but the context, so the caller must fill
 * that in afresh before asking.
 */
#include "frame/CommandRules.h"

#include <algorithm>

#include "app/CommandIds.h"

namespace {

using Test = bool (*)(const CommandContext&);

// Rows fill these members by position, so one that sets only a label has to write nullptr for the
// two before it. A lambda in the table must not capture anything, or it would not convert to a
// plain function pointer.
struct CommandRule {
    int id;
    Test isEnabled; // none: not changed
    Test isChecked = nullptr;
    const char* (*label)(const CommandContext&) = nullptr;
};

bool HasDocument(const CommandContext& now) {
    return now.document != DocumentKind::None;
}

bool HasScript(const CommandContext& now) {
    return now.document == DocumentKind::Caos;
}

// A focused text field is enough, even with no document open. Without one, a Patch document does
// not count as text, while the other kinds do.
bool HasText(const CommandContext& now) {
    return now.textFieldFocused || (HasDocument(now) && now.document != DocumentKind::Patch);
}

bool ShowsEngine(const CommandContext& now) {
    return now.scriptoriumSource == ScriptoriumSource::Engine;
}

bool ShowsFile(const CommandContext& now) {
    return now.scriptoriumSource == ScriptoriumSource::File;
}

bool ShowsBootstrap(const CommandContext& now) {
    return now.scriptoriumSource == ScriptoriumSource::Bootstrap;
}

bool ShowsLiveEngine(const CommandContext& now) {
    return now.connected && ShowsEngine(now);
}

// Only the engine as source needs a connection. Offline, a file or the bootstrap gives true and
// the engine gives false.
bool CanReadScripts(const CommandContext& now) {
    return now.connected || !ShowsEngine(now);
}

// Goes by the game that the document is meant for, not by the current one. No connection is asked
// for, so the commands stay enabled offline as long as the Scriptorium shows the engine.
bool CanInjectKinds(const CommandContext& now) {
    return HasScript(now) && HasScriptKinds(now.documentGame) && ShowsEngine(now);
}

// Unlike CanDebug it needs no connection, so the windows that depend on it can be opened before
// there is one.
bool KnowsAgents(const CommandContext& now) {
    return HasScriptKinds(now.game);
}

bool CanDebug(const CommandContext& now) {
    return now.connected && HasScriptKinds(now.game);
}

bool CanProfile(const CommandContext& now) {
    return now.connected && IsC3Era(now.game);
}

// The source is looked at before the connection: with the bootstrap shown the label is the same
// online and offline, and "Connect" appears only for the engine without a connection.
const char* RefreshLabel(const CommandContext& now) {
    if (ShowsBootstrap(now)) return "Refresh Bootstrap";
    if (ShowsFile(now)) return "Refresh from Live Game";
    return now.connected ? "Refresh" : "Connect";
}

// The read-only flag describes a focused text field. It must be false when there is none, or it
// would block editing in the script editor as well.
bool CanChangeText(const CommandContext& now) {
    return HasText(now) && !now.textFieldReadOnly;
}

// Whoever has deleted a script in the tree means that, not the last edit in the script beside it.
bool CanUndo(const CommandContext& now) {
    // Redo uses this test too, so both are disabled while the Scriptorium has the focus, whereas
    // cut and paste are not affected.
    return CanChangeText(now) && !now.scriptoriumFocused;
}

// clang-format off
const CommandRule rules[] = {
    {CommandId::FileClose, HasDocument},
    {CommandId::FileCloseAll, HasDocument},
    {CommandId::FileSave, [](auto& now) { return now.canSave; }},
    {CommandId::FileSaveAs, HasDocument},
    {CommandId::FileSaveAsPatch, [](auto& now) { return HasScript(now) && (now.documentGame == GameVersion::C1 || now.documentGame == GameVersion::C2); }},
    {CommandId::FileReload, [](auto& now) { return HasDocument(now) && now.documentIsOnDisk; }},
    {CommandId::FileExportHtml, HasScript},
    {CommandId::FileRefreshSyntax, [](auto& now) { return IsC3Era(now.game); }},

    {CommandId::EditCut, CanChangeText},
    {CommandId::EditCopy, HasText},
    {CommandId::EditPaste, CanChangeText},
    {CommandId::EditSelectAll, HasText},
    {CommandId::EditUndo, CanUndo},
    {CommandId::EditRedo, CanUndo},
    {CommandId::EditSendToCommandLine, HasScript},
    {CommandId::EditCopyAsHtml, HasScript},
    {CommandId::EditFind, HasScript},
    {CommandId::EditFindNext, HasScript},
    {CommandId::EditReplace, HasScript},
    {CommandId::EditGoto, HasScript},
    {CommandId::EditBlockIndent, HasScript},
    {CommandId::EditBlockOutdent, HasScript},
    {CommandId::EditBlockComment, HasScript},
    {CommandId::EditBlockUncomment, HasScript},
    {CommandId::EditReformat, HasScript},

    {CommandId::ViewScriptorium, nullptr, [](auto& now) { return now.scriptoriumShown; }},
    {CommandId::ViewCommandLine, nullptr, [](auto& now) { return now.commandLineShown; }},
    {CommandId::ViewCommandLineOverlay, nullptr, [](auto& now) { return now.popupCommandLineShown; }},
    {CommandId::ViewDebugMonitor, KnowsAgents, [](auto& now) { return now.debugMonitorShown; }},
    {CommandId::ViewAgentInspector, KnowsAgents, [](auto& now) { return now.agentInspectorShown; }},

    {CommandId::ScriptoriumSourceEngine, nullptr, ShowsEngine},
    {CommandId::ScriptoriumSourceFile, nullptr, ShowsFile},
    {CommandId::ScriptoriumSourceBootstrap, nullptr, ShowsBootstrap},
    {CommandId::ScriptoriumRefresh, nullptr, nullptr, RefreshLabel},
    {CommandId::ScriptoriumFetch, [](auto& now) { return (now.speciesSelected || now.scriptSelected) && CanReadScripts(now); }},
    {CommandId::ScriptoriumDelete, [](auto& now) { return now.scriptSelected && (ShowsBootstrap(now) || ShowsLiveEngine(now)); }},
    {CommandId::ScriptoriumSearch, CanReadScripts},
    {CommandId::ScriptoriumGotoClassifier, CanReadScripts},
    {CommandId::ScriptoriumExportFile, ShowsLiveEngine},

    {CommandId::InjectScript, [](auto& now) { return HasScript(now) && !HasScriptKinds(now.documentGame) && ShowsEngine(now); }},
    {CommandId::InjectInstall, CanInjectKinds},
    {CommandId::InjectEvent, CanInjectKinds},
    {CommandId::InjectInstallAndEvent, CanInjectKinds},
    {CommandId::InjectRemove, CanInjectKinds},

    {CommandId::ToolsCheckSyntax, HasScript},
    {CommandId::ToolsGenerateRemoval, HasScript},
    {CommandId::ToolsConvertVarComments, [](auto& now) { return now.legacyVariableCommentsShown; }},
    {CommandId::ToolsCompareWithFile, HasScript},
    {CommandId::ToolsCompareWithSaved, [](auto& now) { return HasScript(now) && now.documentHasFile; }},

    {CommandId::DebugPauseResume, CanDebug, nullptr, [](auto& now) { return now.paused ? "Resume" : "Pause"; }},
    {CommandId::DebugStep, [](auto& now) { return CanDebug(now) && now.paused; }},
    {CommandId::DebugDriveGame, CanDebug, [](auto& now) { return now.driving; }},
    {CommandId::DebugFastDrive, [](auto& now) { return now.driving; }, [](auto& now) { return now.fastDrive; }},
    {CommandId::DebugFlushInput, CanDebug},
    {CommandId::DebugNewWatch, CanDebug},
    {CommandId::DebugGlobalWatch, CanDebug},
    {CommandId::DebugHotWatch, CanDebug},
    {CommandId::DebugCloseAllWatches, [](auto& now) { return now.hasWatchWindows; }},
    {CommandId::DebugProfileStart, CanProfile},
    {CommandId::DebugProfileReport, CanProfile},
};
// clang-format on

} // namespace

const std::vector<int>& ChangingCommands() {
    // Built on the first call and kept for the rest of the run, so callers can hold on to the
    // reference. The order is that of the table.
    static const std::vector<int> ids = [] {
        std::vector<int> result;
        for (const CommandRule& rule : rules)
            result.push_back(rule.id);
        return result;
    }();
    return ids;
}

// For DebugPauseResume with a connection, a game that has script kinds and paused set, enabled
// becomes true, label becomes "Resume" and checked stays unset. ViewScriptorium has no isEnabled,
// so only checked is filled in. An id without a row gets a state with nothing set, which changes
// nothing.
CommandState GetCommandState(int id, const CommandContext& context) {
    CommandState state;
    // The first row with the id wins. A second row for the same command would have no effect here,
    // yet ChangingCommands would list the id twice.
    const auto rule = std::ranges::find(rules, id, &CommandRule::id);
    if (rule != std::end(rules)) {
        if (rule->isEnabled) state.enabled = rule->isEnabled(context);
        if (rule->isChecked) state.checked = rule->isChecked(context);
        if (rule->label) state.label = rule->label(context);
    }
    return state;
}

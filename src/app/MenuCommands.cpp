/*
 * Holds the fixed table of menu commands and works out which shortcut each one has. The table
 * gives the default, and a map of overrides, looked up by the command's text key, holds what was
 * chosen instead. Lookups start from the numeric id, find the row and then ask the map. The map
 * keeps only differences from the table, as long as it is changed through ChooseShortcut.
 * Functions that take a map work on any set of choices, such as one still being edited, while the
 * others use the active one.
 */
#include "app/MenuCommands.h"

#include <algorithm>

#include "app/CommandIds.h"

namespace {

// clang-format off
constexpr MenuCommand commands[] = {
    {CommandId::FileNew, "file.new", "File", "New CAOS Script", "Ctrl+N"},
    {CommandId::FileNewCob, "file.newCob", "File", "New COB", ""},
    {CommandId::FileNewAgent, "file.newAgent", "File", "New Agent", ""},
    {CommandId::FileNewShader, "file.newShader", "File", "New Shader", ""},
    {CommandId::FileOpen, "file.open", "File", "Open...", "Ctrl+O"},
    {CommandId::FileClearRecent, "file.clearRecent", "File", "Clear Recent Files", ""},
    {CommandId::FileSave, "file.save", "File", "Save", "Ctrl+S"},
    {CommandId::FileSaveAs, "file.saveAs", "File", "Save As...", ""},
    {CommandId::FileSaveAsPatch, "file.saveAsPatch", "File", "Save as Patch...", ""},
    {CommandId::FileSaveAll, "file.saveAll", "File", "Save All", ""},
    {CommandId::FileReload, "file.reload", "File", "Reload from Disk", ""},
    {CommandId::FileExportHtml, "file.exportHtml", "File", "Export as HTML...", ""},
    {CommandId::FileClose, "file.close", "File", "Close", "Ctrl+W"},
    {CommandId::FileCloseAll, "file.closeAll", "File", "Close All", ""},
    {CommandId::FileGameC1, "file.gameC1", "File", "Game Syntax: Creatures 1", ""},
    {CommandId::FileGameC2, "file.gameC2", "File", "Game Syntax: Creatures 2", ""},
    {CommandId::FileGameC3DS, "file.gameC3DS", "File", "Game Syntax: Creatures 3 / Docking Station", ""},
    {CommandId::FileGameCV, "file.gameCV", "File", "Game Syntax: Creatures Village", ""},
    {CommandId::FileGameSM, "file.gameSM", "File", "Game Syntax: Sea-Monkeys", ""},
    {CommandId::FileRefreshSyntax, "file.refreshSyntax", "File", "Refresh Syntax", "Ctrl+U"},
    {CommandId::FileConnectAuto, "file.connectAuto", "File", "Connect To: Auto-detect", ""},
    {CommandId::FileConnectRescan, "file.connectRescan", "File", "Refresh Game List", ""},
    {CommandId::FileExit, "file.exit", "File", "Exit", ""},
    {CommandId::EditCut, "edit.cut", "Edit", "Cut", "Ctrl+X"},
    {CommandId::EditCopy, "edit.copy", "Edit", "Copy", "Ctrl+C"},
    {CommandId::EditCopySingleLine, "edit.copySingleLine", "Edit", "Copy as Single Line", ""},
    {CommandId::EditSendToCommandLine, "edit.sendToCommandLine", "Edit", "Send to Command Line", ""},
    {CommandId::EditCopyAsHtml, "edit.copyAsHtml", "Edit", "Copy as Formatted HTML", ""},
    {CommandId::EditPaste, "edit.paste", "Edit", "Paste", "Ctrl+V"},
    {CommandId::EditSelectAll, "edit.selectAll", "Edit", "Select All", "Ctrl+A"},
    {CommandId::EditUndo, "edit.undo", "Edit", "Undo", "Ctrl+Z"},
    {CommandId::EditRedo, "edit.redo", "Edit", "Redo", "Ctrl+Y"},
    {CommandId::EditFind, "edit.find", "Edit", "Find...", "Ctrl+F"},
    {CommandId::EditFindNext, "edit.findNext", "Edit", "Find Next", "F3"},
    {CommandId::EditReplace, "edit.replace", "Edit", "Replace...", "Ctrl+H"},
    {CommandId::EditGoto, "edit.goto", "Edit", "Go To Line...", "Ctrl+G"},
    {CommandId::EditBlockIndent, "edit.blockIndent", "Edit", "Block Indent", ""},
    {CommandId::EditBlockOutdent, "edit.blockOutdent", "Edit", "Block Outdent", ""},
    {CommandId::EditBlockComment, "edit.blockComment", "Edit", "Block Comment", "Ctrl+8"},
    {CommandId::EditBlockUncomment, "edit.blockUncomment", "Edit", "Block Uncomment", "Ctrl+7"},
    {CommandId::EditReformat, "edit.reformat", "Edit", "Reformat", "Ctrl+R"},
    {CommandId::EditPreferences, "edit.preferences", "Edit", "Preferences...", "Ctrl+,"},
    {CommandId::ViewToolbar, "view.toolbar", "View", "Toolbar", ""},
    {CommandId::ViewStatusBar, "view.statusBar", "View", "Status Bar", ""},
    {CommandId::ViewErrorOutput, "view.errorOutput", "View", "Error Output Window", ""},
    {CommandId::ViewScriptOutput, "view.scriptOutput", "View", "Script Output Window", ""},
    {CommandId::ViewScriptorium, "view.scriptorium", "View", "Scriptorium Viewer Window", ""},
    {CommandId::ViewNavigation, "view.navigation", "View", "Navigation Window", ""},
    {CommandId::ViewVariables, "view.variables", "View", "Variables Window", ""},
    {CommandId::ViewCommandLine, "view.commandLine", "View", "Command Line Window", ""},
    {CommandId::ViewCommandLineOverlay, "view.commandLineOverlay", "View", "Popup Command Line", "Ctrl+`"},
    {CommandId::ViewSnippetManager, "view.snippetManager", "View", "Command Line Snippets...", ""},
    {CommandId::ViewDebugMonitor, "view.debugMonitor", "View", "Debug Monitor", "Ctrl+Shift+D"},
    {CommandId::ViewAgentInspector, "view.agentInspector", "View", "Agent Inspector", "Ctrl+Shift+A"},
    {CommandId::ViewZoomIn, "view.zoomIn", "View", "Zoom In", "Ctrl+="},
    {CommandId::ViewZoomOut, "view.zoomOut", "View", "Zoom Out", "Ctrl+-"},
    {CommandId::ViewZoomReset, "view.zoomReset", "View", "Reset Zoom", "Ctrl+0"},
    {CommandId::ScriptoriumSourceEngine, "scriptorium.sourceEngine", "Scriptorium", "Source: Running Engine", ""},
    {CommandId::ScriptoriumSourceFile, "scriptorium.sourceFile", "Scriptorium", "Source: File...", ""},
    {CommandId::ScriptoriumSourceBootstrap, "scriptorium.sourceBootstrap", "Scriptorium", "Source: Bootstrap Directory...", ""},
    {CommandId::ScriptoriumFetch, "scriptorium.fetch", "Scriptorium", "Fetch Script", ""},
    {CommandId::ScriptoriumDelete, "scriptorium.delete", "Scriptorium", "Delete Script", ""},
    {CommandId::ScriptoriumExpandAll, "scriptorium.expandAll", "Scriptorium", "Expand Branch", ""},
    {CommandId::ScriptoriumCollapseAll, "scriptorium.collapseAll", "Scriptorium", "Collapse Branch", ""},
    {CommandId::ScriptoriumExportFile, "scriptorium.exportFile", "Scriptorium", "Export to File...", ""},
    {CommandId::ScriptoriumRefresh, "scriptorium.refresh", "Scriptorium", "Refresh", "F5"},
    {CommandId::ScriptoriumSearch, "scriptorium.search", "Scriptorium", "Search in All Scripts...", "Ctrl+Shift+F"},
    {CommandId::ScriptoriumFindReferences, "scriptorium.findReferences", "Scriptorium", "Find References to Classifier...", "Ctrl+Shift+R"},
    {CommandId::ScriptoriumFindClassifier, "scriptorium.findClassifier", "Scriptorium", "Find Classifier by Name...", "Ctrl+Shift+N"},
    {CommandId::ScriptoriumGotoClassifier, "scriptorium.gotoClassifier", "Scriptorium", "Go To Classifier...", "Ctrl+J"},
    {CommandId::InjectScript, "inject.script", "Inject", "Inject Script", "F9"},
    {CommandId::InjectInstall, "inject.install", "Inject", "Inject Install Script", "F9"},
    {CommandId::InjectEvent, "inject.event", "Inject", "Inject Event Scripts", "F10"},
    {CommandId::InjectInstallAndEvent, "inject.installAndEvent", "Inject", "Inject Install and Event Scripts", "F11"},
    {CommandId::InjectRemove, "inject.remove", "Inject", "Inject Remove Script", "F12"},
    {CommandId::ToolsCheckSyntax, "tools.checkSyntax", "Tools", "Check Syntax", "Ctrl+Shift+C"},
    {CommandId::ToolsGenerateRemoval, "tools.generateRemoval", "Tools", "Generate Removal Script", ""},
    {CommandId::ToolsBitfieldCalc, "tools.bitfieldCalc", "Tools", "Bitfield Calculator...", ""},
    {CommandId::ToolsAnimString, "tools.animString", "Tools", "Animation String Generator...", ""},
    {CommandId::ToolsConvertVarComments, "tools.convertVarComments", "Tools", "Convert Variable Comments to Metadata...", ""},
    {CommandId::ToolsCompareFiles, "tools.compareFiles", "Tools", "Compare Files...", ""},
    {CommandId::ToolsCompareWithFile, "tools.compareWithFile", "Tools", "Compare With File...", ""},
    {CommandId::ToolsCompareWithSaved, "tools.compareWithSaved", "Tools", "Compare With Saved", ""},
    {CommandId::DebugPauseResume, "debug.pauseResume", "Debug", "Pause / Resume", "Ctrl+Shift+P"},
    {CommandId::DebugStep, "debug.step", "Debug", "Step (Single Tick)", "Ctrl+Shift+T"},
    {CommandId::DebugDriveGame, "debug.driveGame", "Debug", "Drive Game", ""},
    {CommandId::DebugFastDrive, "debug.fastDrive", "Debug", "Fast Drive", ""},
    {CommandId::DebugFlushInput, "debug.flushInput", "Debug", "Flush Input", ""},
    {CommandId::DebugNewWatch, "debug.newWatch", "Debug", "New Watch...", ""},
    {CommandId::DebugGlobalWatch, "debug.globalWatch", "Debug", "Global Watch", ""},
    {CommandId::DebugHotWatch, "debug.hotWatch", "Debug", "Hot Watch", ""},
    {CommandId::DebugCloseAllWatches, "debug.closeAllWatches", "Debug", "Close All Watches", ""},
    {CommandId::DebugProfileStart, "debug.profileStart", "Debug", "Start CAOS Profiling", ""},
    {CommandId::DebugProfileReport, "debug.profileReport", "Debug", "Save CAOS Profile Report...", ""},
    {CommandId::WindowTileHorz, "window.tileHorz", "Window", "Tile Horizontally", ""},
    {CommandId::WindowTileVert, "window.tileVert", "Window", "Tile Vertically", ""},
    {CommandId::WindowCascade, "window.cascade", "Window", "Cascade", ""},
    {CommandId::WindowArrange, "window.arrange", "Window", "Arrange Icons", ""},
    {CommandId::WindowNext, "window.next", "Window", "Next Tab", "Ctrl+PgDn"},
    {CommandId::WindowPrev, "window.prev", "Window", "Previous Tab", "Ctrl+PgUp"},
    {CommandId::HelpCaosReference, "help.caosReference", "Help", "CAOS Reference", "F1"},
    {CommandId::HelpDecodeTables, "help.decodeTables", "Help", "Value Reference", "F2"},
    {CommandId::HelpAlphabeticalGuide, "help.alphabeticalGuide", "Help", "Alphabetical Guide", ""},
    {CommandId::HelpCategoricalGuide, "help.categoricalGuide", "Help", "Categorical Guide", ""},
    {CommandId::HelpAbout, "help.about", "Help", "About", ""},
};
// clang-format on

} // namespace

// A view of the static table, without a copy. It and the pointers to its rows stay valid for the
// whole run, so callers may keep them. The rows come in the order in which they stand above,
// grouped by menu.
std::span<const MenuCommand> MenuCommandTable() {
    return commands;
}

// Goes through the table from the start and compares ids. An id without a row gives a null
// pointer, which callers must check before they use the result.
const MenuCommand* FindMenuCommand(int id) {
    const auto* found = std::ranges::find(commands, id, &MenuCommand::id);
    // On an array the search returns a plain pointer, and one past the last row means not found.
    // That address must not get out, since reading it would be undefined.
    return found == std::end(commands) ? nullptr : found;
}

// The one map of choices that the whole program shares. It comes back by reference, so a change
// made through it counts from the next lookup on. A label that was built earlier is a finished
// string and keeps its old shortcut until it is built again.
ShortcutOverrideMap& ActiveShortcutOverrides() {
    // Made on the first call, so code that runs during static initialization can already use it.
    static ShortcutOverrideMap overrides;
    return overrides;
}

// The chosen shortcut if the map has an entry for the command, else the default. An entry with an
// empty string counts as a choice: it takes the shortcut away instead of bringing the default
// back. With "file.save" mapped to "" the result is empty; without that entry it is "Ctrl+S". An
// unknown id gives an empty string too, so the result alone does not tell these cases apart.
wxString ShortcutForCommand(int id, const ShortcutOverrideMap& overrides) {
    const MenuCommand* command = FindMenuCommand(id);
    if (!command) return {};
    const auto chosen = overrides.find(command->key);
    return chosen != overrides.end() ? chosen->second : wxString(command->defaultShortcut);
}

// Asks whether there is an entry, not what it says: a command whose shortcut was taken away counts
// as chosen. An unknown id gives false.
bool HasChosenShortcut(int id) {
    const MenuCommand* command = FindMenuCommand(id);
    return command && ActiveShortcutOverrides().contains(command->key);
}

// Returns a list because a shortcut can belong to several commands: with no overrides, "F9" finds
// both "inject.script" and "inject.install", in table order. An empty shortcut matches every
// command that has none, so a caller looking for conflicts has to leave that case out.
std::vector<const MenuCommand*> CommandsWithShortcut(const wxString& shortcut,
                                                     const ShortcutOverrideMap& overrides) {
    std::vector<const MenuCommand*> found;
    // The comparison ignores case but is otherwise by text: "ctrl+s" finds "Ctrl+S", while
    // "Shift+Ctrl+F" does not find "Ctrl+Shift+F".
    for (const MenuCommand& command : commands)
        if (ShortcutForCommand(command.id, overrides).IsSameAs(shortcut, false)) found.push_back(&command);
    return found;
}

// Changes only the map that is passed in and does not look for other commands with the same
// shortcut; CommandsWithShortcut answers that.
void ChooseShortcut(const MenuCommand& command, const wxString& shortcut, ShortcutOverrideMap& overrides) {
    // Choosing the default removes the entry, so HasChosenShortcut goes back to false once this is
    // the active map. For "file.save", "Ctrl+S" erases the entry and "" stores an empty one. For
    // "file.newCob", whose default is empty, "" erases. Case counts here: "ctrl+s" is stored as a
    // choice of its own.
    if (shortcut == command.defaultShortcut)
        overrides.erase(command.key);
    else
        overrides[command.key] = shortcut;
}

// wxWidgets reads what follows a tab in a menu label as the accelerator: "Save" becomes "Save", a
// tab and "Ctrl+S", which both shows the shortcut and makes it work.
wxString MenuLabelWithShortcut(int id, const wxString& label) {
    const wxString shortcut = ShortcutForCommand(id);
    // Without a shortcut the tab is left out as well, so the label comes back unchanged. The same
    // happens for an id that is not in the table.
    return shortcut.empty() ? label : label + "\t" + shortcut;
}

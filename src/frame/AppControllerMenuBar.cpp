/*
 * Describes the menus as nested lists of items and builds the menu bar from them. Functions such
 * as FileMenu return plain data, and BuildCommandMenu turns it into wxMenu objects. The Inject
 * menu depends on the game version and the Window menu on the kind of frame, so these two are
 * built by methods of their own. BuildMenuBar joins everything, then brings the recent files and
 * the mark of the game up to date in the finished bar.
 */
#include "app/CommandIds.h"
#include "app/ProductInfo.h"
#include "frame/AppController.h"
#include "frame/CommandMenu.h"
#include "frame/CommandRules.h"
#include "platform/PopupPlace.h"

namespace {

using Items = std::vector<CommandMenuItem>;

// An item with nothing but default values stands for a dividing line, so one constant can serve in
// all the lists.
const CommandMenuItem separator;

// The label stays empty, as it does for the plain items that are given by their id alone. Only the
// kind and an optional help text are set.
CommandMenuItem Check(int id, const char* help = "") {
    return {id, "", wxITEM_CHECK, help};
}

// Unlike Check, this asks for a label. wxWidgets joins neighbouring radio items into one group in
// which a single item is marked, so items that exclude each other must stand side by side.
CommandMenuItem Radio(int id, const char* label, const char* help = "") {
    return {id, label, wxITEM_RADIO, help};
}

// For a normal item that needs a help text but keeps its label empty.
CommandMenuItem Explained(int id, const char* help) {
    return {id, "", wxITEM_NORMAL, help};
}

// The entry only opens its list and runs no command, hence wxID_ANY. The items can hold submenus
// in turn, as each item carries a list of its own.
CommandMenuItem Submenu(const char* label, const Items& items) {
    return {wxID_ANY, label, wxITEM_NORMAL, "", items};
}

// Open Recent starts with nothing but its clear command; the files themselves are put in by
// UpdateRecentFilesMenu, at first from BuildMenuBar and later whenever the list has changed. In
// Game Syntax the five games form one radio group, and the separator after them keeps the refresh
// command out of it. A further game belongs above that separator.
Items FileMenu() {
    return {
        {CommandId::FileNew},
        {CommandId::FileNewCob},
        {CommandId::FileNewAgent},
        {CommandId::FileNewShader},
        separator,
        {CommandId::FileOpen},
        {CommandId::FileOpenAsScripts, "Open as Scripts..."},
        Submenu("Open Recent", {{CommandId::FileClearRecent}}),
        separator,
        {CommandId::FileSave},
        {CommandId::FileSaveAs},
        {CommandId::FileSaveAsPatch},
        {CommandId::FileSaveAll},
        {CommandId::FileReload},
        separator,
        {CommandId::FileExportHtml},
        separator,
        {CommandId::FileClose},
        {CommandId::FileCloseAll},
        separator,
        Submenu("Game Syntax",
                {
                    Radio(CommandId::FileGameC1, "Creatures 1"),
                    Radio(CommandId::FileGameC2, "Creatures 2"),
                    Radio(CommandId::FileGameC3DS, "Creatures 3 / Docking Station"),
                    Radio(CommandId::FileGameCV, "Creatures Village"),
                    Radio(CommandId::FileGameSM, "Sea-Monkeys"),
                    separator,
                    {CommandId::FileRefreshSyntax},
                }),
        Submenu("Connect To",
                {
                    Check(CommandId::FileConnectAuto, "Auto-detect"),
                    separator,
                    {CommandId::FileConnectRescan},
                }),
        separator,
        {CommandId::FileExit},
    };
}

// The four block commands are the ones that ChangeSelectedLines tells apart. It treats whatever is
// not indent, outdent or comment as uncomment, so a new block command needs a branch there as well
// as an entry here.
Items EditMenu() {
    return {
        {CommandId::EditCut},
        {CommandId::EditCopy},
        {CommandId::EditCopySingleLine},
        {CommandId::EditSendToCommandLine},
        {CommandId::EditCopyAsHtml},
        {CommandId::EditPaste},
        {CommandId::EditSelectAll},
        separator,
        {CommandId::EditUndo},
        {CommandId::EditRedo},
        separator,
        {CommandId::EditFind},
        {CommandId::EditFindNext},
        {CommandId::EditReplace},
        separator,
        {CommandId::EditGoto},
        separator,
        {CommandId::EditBlockIndent},
        {CommandId::EditBlockOutdent},
        {CommandId::EditBlockComment},
        {CommandId::EditBlockUncomment},
        separator,
        {CommandId::EditReformat},
        separator,
        {CommandId::EditPreferences},
    };
}

// What can be shown or hidden is a check item, while the snippet manager and the zoom commands are
// plain ones. Check items start without a mark, so the list says nothing about what is visible at
// the moment.
Items ViewMenu() {
    return {
        Check(CommandId::ViewToolbar),
        Check(CommandId::ViewStatusBar),
        separator,
        Check(CommandId::ViewErrorOutput),
        Check(CommandId::ViewScriptOutput),
        Check(CommandId::ViewScriptorium),
        Check(CommandId::ViewNavigation),
        Check(CommandId::ViewVariables),
        separator,
        Check(CommandId::ViewCommandLine),
        Check(CommandId::ViewCommandLineOverlay),
        {CommandId::ViewSnippetManager},
        separator,
        Check(CommandId::ViewDebugMonitor),
        Check(CommandId::ViewAgentInspector),
        separator,
        {CommandId::ViewZoomIn},
        {CommandId::ViewZoomOut},
        {CommandId::ViewZoomReset},
    };
}

// As check items, the three sources do not exclude each other by themselves: wxWidgets leaves the
// other two marks alone when one is set. Whatever sets the mark of the current source has to clear
// the others too.
Items ScriptoriumMenu() {
    return {
        Submenu("Source",
                {
                    // A marked radio item that is chosen again does nothing, and there is another file to load.
                    {CommandId::ScriptoriumSourceEngine, "Running Engine", wxITEM_CHECK,
                     "Browse the scriptorium of the connected game"},
                    {CommandId::ScriptoriumSourceFile, "File...", wxITEM_CHECK,
                     "Browse scripts from an exported scriptorium file"},
                    {CommandId::ScriptoriumSourceBootstrap, "Bootstrap Directory...", wxITEM_CHECK,
                     "Browse and edit scripts from a Bootstrap directory"},
                }),
        {CommandId::ScriptoriumRefresh},
        separator,
        {CommandId::ScriptoriumFetch},
        {CommandId::ScriptoriumDelete},
        separator,
        {CommandId::ScriptoriumExpandAll},
        {CommandId::ScriptoriumCollapseAll},
        separator,
        {CommandId::ScriptoriumSearch},
        {CommandId::ScriptoriumFindReferences},
        {CommandId::ScriptoriumFindClassifier},
        {CommandId::ScriptoriumGotoClassifier},
        separator,
        {CommandId::ScriptoriumExportFile},
    };
}

Items ToolsMenu() {
    return {
        {CommandId::ToolsCheckSyntax},
        separator,
        {CommandId::ToolsGenerateRemoval},
        {CommandId::ToolsBitfieldCalc},
        {CommandId::ToolsAnimString},
        {CommandId::ToolsConvertVarComments},
        separator,
        Submenu("Compare",
                {
                    {CommandId::ToolsCompareFiles},
                    {CommandId::ToolsCompareWithFile},
                    {CommandId::ToolsCompareWithSaved},
                }),
    };
}

// Drive Game and Fast Drive are states that stay on, so they are check items; the others act once
// for each choice.
Items DebugMenu() {
    return {
        Explained(CommandId::DebugPauseResume, "Pause or resume the game engine"),
        Explained(CommandId::DebugStep, "Advance the game by one tick while paused"),
        Check(CommandId::DebugDriveGame, "Let Naro advance the game one tick at a time."),
        Check(CommandId::DebugFastDrive, "Advance ticks faster while Drive Game is on."),
        Explained(CommandId::DebugFlushInput, "Flush the engine's pending input event queue"),
        separator,
        Explained(CommandId::DebugNewWatch, "Open a watch window for a specific agent by UNID"),
        Explained(CommandId::DebugGlobalWatch, "Open a watch window for global CAOS expressions"),
        Explained(CommandId::DebugHotWatch, "Open a watch window targeting the agent under the pointer"),
        Explained(CommandId::DebugCloseAllWatches, "Close all open watch windows"),
        separator,
        Explained(CommandId::DebugProfileStart, "Start recording CAOS performance data"),
        Explained(CommandId::DebugProfileReport, "Stop profiling and save a CAOS performance profile report"),
    };
}

// The title comes from ProductInfo, so the About entry follows it without a change here.
Items HelpMenu() {
    return {
        {CommandId::HelpCaosReference},
        {CommandId::HelpDecodeTables},
        separator,
        {CommandId::HelpAlphabeticalGuide},
        {CommandId::HelpCategoricalGuide},
        separator,
        {CommandId::HelpAbout, wxString::Format("About %s...", ProductInfo::title)},
    };
}

} // namespace

// The order of the calls is the order on the screen. The letters after the ampersands open the
// menus from the keyboard and are all different; a new menu needs a letter that is still free. The
// bar owns the menus appended to it, and the caller receives the bar.
wxMenuBar* AppController::BuildMenuBar(bool isMdiFrame, GameVersion version) {
    auto* bar = new wxMenuBar;
    bar->Append(BuildCommandMenu(FileMenu()), "&File");
    bar->Append(BuildCommandMenu(EditMenu()), "&Edit");
    bar->Append(BuildCommandMenu(ViewMenu()), "&View");
    bar->Append(BuildCommandMenu(ScriptoriumMenu()), "&Scriptorium");
    bar->Append(BuildInjectMenu(version), "&Inject");
    bar->Append(BuildCommandMenu(ToolsMenu()), "&Tools");
    bar->Append(BuildCommandMenu(DebugMenu()), "&Debug");
    bar->Append(BuildWindowMenu(isMdiFrame), "&Window");
    bar->Append(BuildCommandMenu(HelpMenu()), "&Help");
    // This and the next call look up items in the bar, so they must follow the last Append. The
    // empty list stands for no recent files yet.
    UpdateRecentFilesMenu(bar, {});
    MarkGame(bar, version);
    return bar;
}

// A game without script kinds gets a single command for the whole script, the others one for each
// kind and one for install and event together. ShowGameInFront picks the toolbar by the same
// HasScriptKinds test, so both offer matching commands.
wxMenu* AppController::BuildInjectMenu(GameVersion version) {
    if (!HasScriptKinds(version)) return BuildCommandMenu({{CommandId::InjectScript}});
    return BuildCommandMenu({
        {CommandId::InjectInstall},
        {CommandId::InjectEvent},
        {CommandId::InjectInstallAndEvent},
        separator,
        {CommandId::InjectRemove},
    });
}

// Tiling, cascading and arranging make sense only for child windows inside an MDI frame. Other
// frames start directly with Next and Previous, which is why the separator belongs to the MDI
// part: outside it, the menu would open with a dividing line.
wxMenu* AppController::BuildWindowMenu(bool isMdiFrame) {
    Items items;
    if (isMdiFrame)
        items = {
            {CommandId::WindowTileHorz},
            {CommandId::WindowTileVert},
            {CommandId::WindowCascade},
            {CommandId::WindowArrange},
            separator,
        };
    items.push_back({CommandId::WindowNext});
    items.push_back({CommandId::WindowPrev});
    wxMenu* menu = BuildCommandMenu(items);
    KeepOffTitle(*menu); // it also gets all documents
    return menu;
}

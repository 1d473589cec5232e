/*
 * Names commands by fixed compile-time numbers, grouped by the menu they stand in and not by
 * value. Most are single ids; the First and Last pairs reserve a block for lists whose length is
 * known only at run time: running engines, recent files and open documents. The numbers from 6001
 * to 6657 are taken without a gap, so a new command needs one from 6658 on. Those from 5006 to
 * 5037 equal stock ids of wxWidgets and must keep their values to get the toolkit's own treatment.
 */
#pragma once

// The ids of the menu bar's commands and of some context menus; the other menus have their own. Ids below
// 6000 are the toolkit's own.
namespace CommandId {

inline constexpr int FileNew = 6001;
inline constexpr int FileNewCob = 6002;
inline constexpr int FileNewAgent = 6003;
inline constexpr int FileNewShader = 6004;
inline constexpr int FileOpen = 6005;
// Lies directly between LastRecentFile (6156) and FirstDocument (6158), so neither block can grow
// towards the other without moving this id.
inline constexpr int FileClearRecent = 6157;
inline constexpr int FileSave = 6009;
inline constexpr int FileSaveAs = 6010;
inline constexpr int FileSaveAsPatch = 6011;
inline constexpr int FileSaveAll = 6012;
inline constexpr int FileReload = 6013;
inline constexpr int FileExportHtml = 6114;
inline constexpr int FileClose = 6007;
inline constexpr int FileCloseAll = 6008;
inline constexpr int FileGameC1 = 6053;
inline constexpr int FileGameC2 = 6054;
inline constexpr int FileGameC3DS = 6055;
inline constexpr int FileGameCV = 6056;
inline constexpr int FileGameSM = 6057;
inline constexpr int FileRefreshSyntax = 6052;
inline constexpr int FileConnectAuto = 6058;
inline constexpr int FileConnectRescan = 6059;
// Equals wxID_EXIT. wxWidgets has a standard label for it and on macOS moves the item to the
// application menu; a number from 6000 on would lose both.
inline constexpr int FileExit = 5006;
inline constexpr int FileOpenAsScripts = 6006;
// Both ends count, so there is room for 32 engines. The neighbours 6059 and 6092 belong to
// FileConnectRescan and HelpAlphabeticalGuide: a longer list needs a new block elsewhere.
inline constexpr int FirstEngine = 6060; // running engines below Connect To
inline constexpr int LastEngine = 6091;
// Room for ten files, both ends included. AgentTrack (6146) ends right below the block.
inline constexpr int FirstRecentFile = 6147;
inline constexpr int LastRecentFile = 6156;

// Cut, copy, paste and select all equal wxID_CUT, wxID_COPY, wxID_PASTE and wxID_SELECTALL. The
// toolkit's text controls know these ids, so one menu item can also serve a text field that has
// the focus.
inline constexpr int EditCut = 5031;
inline constexpr int EditCopy = 5032;
inline constexpr int EditCopySingleLine = 6111;
inline constexpr int EditSendToCommandLine = 6112;
inline constexpr int EditCopyAsHtml = 6113;
inline constexpr int EditPaste = 5033;
inline constexpr int EditSelectAll = 5037;
// Undo and redo are wxID_UNDO and wxID_REDO, for the same reason as the clipboard commands.
inline constexpr int EditUndo = 5007;
inline constexpr int EditRedo = 5008;
inline constexpr int EditFind = 5035;
inline constexpr int EditFindNext = 6014;
inline constexpr int EditReplace = 6015;
inline constexpr int EditGoto = 6016;
inline constexpr int EditBlockIndent = 6017;
inline constexpr int EditBlockOutdent = 6018;
inline constexpr int EditBlockComment = 6019;
inline constexpr int EditBlockUncomment = 6020;
inline constexpr int EditReformat = 6021;
// Equals wxID_PREFERENCES, which macOS also expects in the application menu.
inline constexpr int EditPreferences = 5022;

inline constexpr int ViewToolbar = 6022;
inline constexpr int ViewStatusBar = 6023;
inline constexpr int ViewErrorOutput = 6024;
inline constexpr int ViewScriptOutput = 6025;
inline constexpr int ViewScriptorium = 6026;
inline constexpr int ViewNavigation = 6122;
inline constexpr int ViewVariables = 6123;
inline constexpr int ViewCommandLine = 6124;
inline constexpr int ViewCommandLineOverlay = 6125;
inline constexpr int ViewSnippetManager = 6126;
inline constexpr int ViewDebugMonitor = 6129;
inline constexpr int ViewAgentInspector = 6130;
inline constexpr int ViewZoomIn = 6101;
inline constexpr int ViewZoomOut = 6102;
inline constexpr int ViewZoomReset = 6103;

inline constexpr int ScriptoriumSourceEngine = 6035;
inline constexpr int ScriptoriumSourceFile = 6036;
inline constexpr int ScriptoriumSourceBootstrap = 6037;
inline constexpr int ScriptoriumFetch = 6027;
inline constexpr int ScriptoriumDelete = 6028;
inline constexpr int ScriptoriumExpandAll = 6030;
inline constexpr int ScriptoriumCollapseAll = 6031;
inline constexpr int ScriptoriumExportFile = 6034;
inline constexpr int ScriptoriumRefresh = 6029;
inline constexpr int ScriptoriumSearch = 6032;
// Has a different id from ScriptoriumFindAllReferences (6116) and ContextFindReferences (6121),
// despite the close names: a handler bound to one doesn't answer the other two.
inline constexpr int ScriptoriumFindReferences = 6119;
inline constexpr int ScriptoriumFindClassifier = 6120;
inline constexpr int ScriptoriumGotoClassifier = 6033;

inline constexpr int InjectScript = 6039;
inline constexpr int InjectInstall = 6040;
inline constexpr int InjectEvent = 6041;
inline constexpr int InjectInstallAndEvent = 6042;
inline constexpr int InjectRemove = 6043;

inline constexpr int ToolsCheckSyntax = 6038;
inline constexpr int ToolsGenerateRemoval = 6106;
inline constexpr int ToolsBitfieldCalc = 6104;
inline constexpr int ToolsAnimString = 6105;
inline constexpr int ToolsConvertVarComments = 6107;
inline constexpr int ToolsCompareFiles = 6108;
inline constexpr int ToolsCompareWithFile = 6109;
inline constexpr int ToolsCompareWithSaved = 6110;

inline constexpr int DebugPauseResume = 6131;
inline constexpr int DebugStep = 6132;
// The numbers don't follow the order of the lines here. A range over the debug commands must run
// from 6131 to 6141, not from the first line's id to the last line's, which is 6137.
inline constexpr int DebugDriveGame = 6138;
inline constexpr int DebugFastDrive = 6139;
inline constexpr int DebugFlushInput = 6133;
inline constexpr int DebugNewWatch = 6134;
inline constexpr int DebugGlobalWatch = 6140;
inline constexpr int DebugHotWatch = 6141;
inline constexpr int DebugCloseAllWatches = 6135;
inline constexpr int DebugProfileStart = 6136;
inline constexpr int DebugProfileReport = 6137;

inline constexpr int WindowTileHorz = 6044;
inline constexpr int WindowTileVert = 6045;
inline constexpr int WindowCascade = 6046;
inline constexpr int WindowArrange = 6047;
inline constexpr int WindowNext = 6048;
inline constexpr int WindowPrev = 6049;
// Both ends count: 500 ids. The block also covers 6600 and 6601 of the Debug Monitor, so a handler
// for the whole range relies on the monitor taking those two first.
inline constexpr int FirstDocument = 6158; // open documents in the Window menu
inline constexpr int LastDocument = 6657;

inline constexpr int HelpCaosReference = 6050;
inline constexpr int HelpDecodeTables = 6051;
inline constexpr int HelpAlphabeticalGuide = 6092;
inline constexpr int HelpCategoricalGuide = 6093;
// Equals wxID_ABOUT, another item that macOS keeps in the application menu.
inline constexpr int HelpAbout = 5014;

// Context menu of the script editor.
inline constexpr int ContextLookUpWord = 6094;
inline constexpr int ContextDecodeValue = 6095;
inline constexpr int ContextWordInWiki = 6096;
inline constexpr int ContextDirectiveInWiki = 6097;
inline constexpr int ContextGoToSubroutine = 6098;
inline constexpr int ContextGoToMatchingBlock = 6099;
inline constexpr int ContextEditVariable = 6100;
inline constexpr int ContextFindReferences = 6121;
inline constexpr int ContextDefineClassifier = 6127;
inline constexpr int ContextDefineScript = 6128;

// Context menu of the Scriptorium.
inline constexpr int ScriptoriumShowInFileManager = 6115;
inline constexpr int ScriptoriumFindAllReferences = 6116;
inline constexpr int ScriptoriumRevealInBootstrap = 6117;
inline constexpr int ScriptoriumExportSpecies = 6118;

// Context menu of the Agent Inspector.
inline constexpr int AgentWatch = 6142;
inline constexpr int AgentKill = 6143;
inline constexpr int AgentKillAllOfType = 6144;
inline constexpr int AgentCenterCamera = 6145;
inline constexpr int AgentTrack = 6146;

// Context menu of the output panes.
inline constexpr int OutputClear = 6500;

// Context menu of the Debug Monitor, which answers it before the Window menu can.
inline constexpr int DebugMonitorClear = 6600;
// Also the id at offset 443 of the document block (6601 - 6158).
inline constexpr int DebugMonitorOpenScript = 6601;

} // namespace CommandId

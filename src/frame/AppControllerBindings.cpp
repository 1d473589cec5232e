/*
 * Connects command ids to the code that runs them, and tells menus and tools how they should look
 * at the moment. BindCommonEvents builds a table of ids and closures and binds each row, then adds
 * the ranges for recent files and engines. In the other direction, OnUpdateCommand gathers a
 * CommandContext from the frame, the focus and the helpers, and lets GetCommandState decide from
 * it alone together with the id. BindWindowEvents follows activation and system colours; it shares
 * lastActivePopup with the tool windows and colourChangePending with OnSystemColoursChanged.
 */
#include <functional>

#include <wx/event.h>
#include <wx/frame.h>
#include <wx/stc/stc.h>

#include "app/CommandIds.h"
#include "app/MenuCommands.h"
#include "app/Preferences.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/CaosProfile.h"
#include "frame/CommandLineWindows.h"
#include "frame/CommandRules.h"
#include "frame/CompareCommands.h"
#include "frame/CurrentGame.h"
#include "frame/DocumentTypes.h"
#include "frame/FindReplace.h"
#include "frame/GameDriver.h"
#include "frame/PreferencesCommands.h"
#include "frame/ReferenceCommands.h"
#include "frame/SaveScriptAsPatch.h"
#include "frame/ScriptSearchWindows.h"
#include "frame/ScriptoriumCommands.h"
#include "frame/SeveralDocuments.h"
#include "frame/WatchWindows.h"
#include "panes/ScriptoriumPanel.h"
#include "panes/VariablesPanel.h"
#include "window/IAppFrame.h"

namespace {

// A word chosen later would replace all that stands between the list's place and the caret, wherever a
// command has taken it. The control closes its list only at commands of its own.
void CloseCompletionList() {
    // Both a missing focus and a control of another kind give null here, and nothing is cancelled.
    if (auto* text = dynamic_cast<wxStyledTextCtrl*>(wxWindow::FindFocus())) text->AutoCompCancel();
}

} // namespace

// Everything that a menu, a shortcut or a tool starts. The commands of the main window's own bars and of some
// panes are bound by the window (AppFrameBase::BindFrameCommands).
void AppController::BindCommonEvents(wxEvtHandler& handler) {
    // One row of the table below: the menu id and what runs for it. The helpers after it build
    // rows of the same shape with their arguments bound in, so that the loop needs no cases.
    struct Command {
        int id;
        std::function<void()> run;
    };
    const auto turnTo = [this](int id, GameVersion version) {
        return Command{id, [this, version] { game.ChooseAndConnect(version); }};
    };
    const auto inject = [this](int id, bool install, bool events, bool remove) {
        // The flags are copied into both closures, since they run long after this helper has
        // returned. InjectOnce surrounds the whole of InjectScripts, for instance install and
        // events together for InjectInstallAndEvent.
        return Command{id, [=, this] { InjectOnce([=, this] { InjectScripts(install, events, remove); }); }};
    };
    const auto edit = [this](int id) { return Command{id, [this, id] { EditFocusedText(id); }}; };
    const auto lines = [this](int id) { return Command{id, [this, id] { ChangeSelectedLines(id); }}; };
    const auto script = [this](int id, void (CaosEditorPanel::*run)()) {
        return Command{id, [this, run] {
                           // The editor is looked up when the command runs, not when it is bound;
                           // with none active the command does nothing.
                           if (CaosEditorPanel* editor = frame->GetActiveCaosEditor()) (editor->*run)();
                       }};
    };
    const auto window = [this](int id, void (IAppFrame::*run)()) {
        return Command{id, [this, run] { (frame->*run)(); }};
    };
    const auto connected = [this](int id, void (*run)(IAppFrame&)) {
        return Command{id, [this, run] {
                           if (game.EnsureChosenGame("Nothing was sent.")) run(*frame);
                       }};
    };
    const auto scripts = [this](int id, void (ScriptoriumCommands::*run)()) {
        // The unary star binds tighter than .*, so this dereferences the unique_ptr first and then
        // calls the chosen method on the helper.
        return Command{id, [this, run] { (*scriptorium.*run)(); }};
    };

    // The table lives only as long as this method. A new command needs its row here; if its
    // enabled state, tick or label changes, its id must be among ChangingCommands() too.
    const Command commands[] = {
        {CommandId::FileOpen, [this] { ChooseFilesToOpen(); }},
        {CommandId::FileOpenAsScripts, [this] { ChooseContainerToOpen(); }},
        {CommandId::FileClearRecent, [this] { ClearRecentFiles(); }},
        {CommandId::FileSave,
         [this] {
             if (IDocument* document = GetDocumentToSave()) document->Save(true);
         }},
        {CommandId::FileSaveAs, [this] { SaveDocumentAs(); }},
        {CommandId::FileSaveAsPatch,
         [this] {
             // The check can put a question to the user, and the editor is looked up only
             // afterwards, so the one saved is the one active then.
             if (!IsActiveTextCurrent()) return;
             if (CaosEditorPanel* editor = frame->GetActiveCaosEditor()) SaveScriptAsPatch(*frame, *editor);
         }},
        {CommandId::FileSaveAll, [this] { SaveModifiedDocuments(*frame); }},
        {CommandId::FileReload, [this] { WithDocument([](IDocument& document) { document.Reload(true); }); }},
        {CommandId::FileExportHtml, [this] { ExportAsHtml(); }},
        {CommandId::FileClose, [this] { CloseDocument(); }},
        {CommandId::FileCloseAll, [this] { CloseDocuments(*frame); }},
        turnTo(CommandId::FileGameC1, GameVersion::C1),
        turnTo(CommandId::FileGameC2, GameVersion::C2),
        turnTo(CommandId::FileGameC3DS, GameVersion::C3),
        turnTo(CommandId::FileGameCV, GameVersion::CV),
        turnTo(CommandId::FileGameSM, GameVersion::SM),
        {CommandId::FileRefreshSyntax, [this] { game.RefreshSyntax(); }},
        {CommandId::FileConnectAuto, [this] { game.SelectEngine(-1); }},
        {CommandId::FileConnectRescan, [this] { game.RefreshRunningEngines(); }},

        edit(CommandId::EditCut),
        edit(CommandId::EditCopy),
        edit(CommandId::EditPaste),
        edit(CommandId::EditSelectAll),
        edit(CommandId::EditUndo),
        edit(CommandId::EditRedo),
        script(CommandId::EditCopySingleLine, &CaosEditorPanel::CopyAsSingleLine),
        script(CommandId::EditSendToCommandLine, &CaosEditorPanel::SendToCommandLine),
        script(CommandId::EditCopyAsHtml, &CaosEditorPanel::CopyAsHtml),
        script(CommandId::EditReformat, &CaosEditorPanel::ReformatDocument),
        {CommandId::EditFind, [this] { findReplace->OpenDialog(false); }},
        {CommandId::EditReplace, [this] { findReplace->OpenDialog(true); }},
        {CommandId::EditFindNext, [this] { findReplace->FindAgain(); }},
        {CommandId::EditGoto, [this] { GoToLine(); }},
        lines(CommandId::EditBlockIndent),
        lines(CommandId::EditBlockOutdent),
        lines(CommandId::EditBlockComment),
        lines(CommandId::EditBlockUncomment),
        {CommandId::EditPreferences, [this] { settings->ShowPreferences(); }},

        window(CommandId::ViewScriptorium, &IAppFrame::ToggleScriptorium),
        window(CommandId::ViewCommandLine, &IAppFrame::ToggleCommandLine),
        {CommandId::ViewCommandLineOverlay, [this] { commandLine->TogglePopup(); }},
        {CommandId::ViewSnippetManager,
         [this] { commandLine->ShowSnippetManager(SnippetManagerRequest::ShowSnippets, ""); }},
        window(CommandId::ViewDebugMonitor, &IAppFrame::ToggleDebugMonitor),
        window(CommandId::ViewAgentInspector, &IAppFrame::ToggleAgentInspector),
        {CommandId::ViewZoomIn, [this] { SetZoomLevel(CurrentPreferences().zoomLevel + 1); }},
        {CommandId::ViewZoomOut, [this] { SetZoomLevel(CurrentPreferences().zoomLevel - 1); }},
        {CommandId::ViewZoomReset, [this] { SetZoomLevel(0); }},

        scripts(CommandId::ScriptoriumSourceEngine, &ScriptoriumCommands::UseRunningEngine),
        scripts(CommandId::ScriptoriumSourceFile, &ScriptoriumCommands::UseFile),
        scripts(CommandId::ScriptoriumSourceBootstrap, &ScriptoriumCommands::UseBootstrapFolder),
        scripts(CommandId::ScriptoriumFindClassifier, &ScriptoriumCommands::FindClassifierByName),
        scripts(CommandId::ScriptoriumGotoClassifier, &ScriptoriumCommands::GoToClassifier),
        window(CommandId::ScriptoriumRefresh, &IAppFrame::RefreshConnection),
        window(CommandId::ScriptoriumFetch, &IAppFrame::ScriptoriumFetchScript),
        window(CommandId::ScriptoriumDelete, &IAppFrame::ScriptoriumDeleteScript),
        window(CommandId::ScriptoriumExpandAll, &IAppFrame::ScriptoriumExpandBranch),
        window(CommandId::ScriptoriumCollapseAll, &IAppFrame::ScriptoriumCollapseBranch),
        window(CommandId::ScriptoriumExportFile, &IAppFrame::ScriptoriumWriteToFile),
        {CommandId::ScriptoriumSearch, [this] { scriptSearch->ShowScriptSearch(); }},
        {CommandId::ScriptoriumFindReferences, [this] { scriptSearch->AskForReferences(); }},

        {CommandId::InjectScript, [this] { InjectOnce([this] { InjectScript(); }); }},
        inject(CommandId::InjectInstall, true, false, false),
        inject(CommandId::InjectEvent, false, true, false),
        inject(CommandId::InjectInstallAndEvent, true, true, false),
        inject(CommandId::InjectRemove, false, false, true),
        {CommandId::ToolsCheckSyntax, [this] { RunSyntaxCheck(); }},
        {CommandId::ToolsGenerateRemoval, [this] { GenerateRemovalScript(); }},
        {CommandId::ToolsCompareFiles, [this] { compare->CompareFiles(); }},
        {CommandId::ToolsCompareWithFile, [this] { compare->CompareWithFile(); }},
        {CommandId::ToolsCompareWithSaved, [this] { compare->CompareWithSaved(); }},
        {CommandId::ToolsConvertVarComments,
         [this] {
             if (VariablesPanel* panel = frame->GetVariablesPanel()) panel->ImportLegacyComments();
         }},
        {CommandId::ToolsBitfieldCalc, [this] { reference->OpenBitfieldCalculator(); }},
        {CommandId::ToolsAnimString, [this] { reference->OpenAnimStringGenerator(); }},

        {CommandId::DebugPauseResume, [this] { driver->TogglePause(); }},
        {CommandId::DebugStep, [this] { driver->Step(); }},
        {CommandId::DebugDriveGame, [this] { driver->ToggleDriving(); }},
        {CommandId::DebugFastDrive, [this] { driver->ToggleFastDrive(); }},
        {CommandId::DebugFlushInput, [this] { driver->FlushInput(); }},
        {CommandId::DebugNewWatch, [this] { watches->AskForAgent(); }},
        {CommandId::DebugGlobalWatch, [this] { watches->OpenGlobal(); }},
        {CommandId::DebugHotWatch, [this] { watches->OpenHotspot(); }},
        {CommandId::DebugCloseAllWatches, [this] { watches->CloseAll(); }},
        connected(CommandId::DebugProfileStart, StartCaosProfile),
        connected(CommandId::DebugProfileReport, SaveCaosProfile),

        {CommandId::HelpCaosReference, [this] { reference->ShowReferenceWindow(""); }},
        {CommandId::HelpDecodeTables, [this] { reference->SearchDecodeTables(); }},
        {CommandId::HelpAlphabeticalGuide, [this] { reference->ShowAlphabeticalGuide(); }},
        {CommandId::HelpCategoricalGuide, [this] { reference->ShowCategoricalGuide(); }},
        {CommandId::HelpAbout, [this] { reference->ShowAbout(); }},
    };
    // run is copied into each handler, because the table is gone when the first event comes.
    for (const Command& command : commands)
        handler.Bind(
            wxEVT_MENU,
            [run = command.run](wxCommandEvent&) {
                // Has to come before run: a command that opens a dialog moves the focus, and the
                // list's control could no longer be found through it.
                CloseCompletionList();
                run();
            },
            command.id);

    // Document types without createNew get no handler. The others are captured by reference, so
    // the list from DocumentTypes() must live as long as the handlers.
    for (const DocumentType& type : DocumentTypes())
        if (type.createNew)
            handler.Bind(
                wxEVT_MENU, [this, &type](wxCommandEvent&) { type.createNew(*frame); }, type.newCommand);
    // One handler serves the whole range, both ends included; the third recent file arrives as
    // FirstRecentFile + 2 and opens index 2.
    handler.Bind(
        wxEVT_MENU,
        [this](wxCommandEvent& event) { OpenRecentFile(event.GetId() - CommandId::FirstRecentFile); },
        CommandId::FirstRecentFile, CommandId::LastRecentFile);
    // The index counts from 0, so it never meets the -1 with which FileConnectAuto asks for the
    // automatic choice.
    handler.Bind(
        wxEVT_MENU,
        [this](wxCommandEvent& event) { game.SelectEngine(event.GetId() - CommandId::FirstEngine); },
        CommandId::FirstEngine, CommandId::LastEngine);
    // wxWidgets asks for these states again and again in idle time, hence only the ids listed as
    // changing are bound.
    for (const int id : ChangingCommands())
        handler.Bind(wxEVT_UPDATE_UI, &AppController::OnUpdateCommand, this, id);
    findReplace->BindDialogEvents(handler);
    BindWindowEvents(*frame->GetFrameWindow());
}

void AppController::BindWindowEvents(wxFrame& window) {
    window.Bind(wxEVT_ACTIVATE, [this](wxActivateEvent& event) {
        event.Skip();
        // Leaving the window is ignored; only coming back resets the last popup and looks for
        // games, which may have started or ended in the meantime.
        if (!event.GetActive()) return;
        lastActivePopup = nullptr;
        commandLine->OnMainWindowActive();
        game.RefreshRunningEngines();
    });
    window.Bind(wxEVT_SYS_COLOUR_CHANGED, [this](wxSysColourChangedEvent& event) {
        event.Skip();
        // One pending call is enough: three changes in a row queue it once, and
        // OnSystemColoursChanged clears the flag for the next.
        if (colourChangePending) return;
        colourChangePending = true;
        // Put off until the current event has been dealt with. The guard covers the case that the
        // controller is gone by then.
        wxTheApp->CallAfter(lifetime.Guard([this] { OnSystemColoursChanged(); }));
    });
}

// Works out the whole context anew for each id, so nothing has to be told when a state changes.
// Parts of the state that are unset leave the menu item or tool as it is.
void AppController::OnUpdateCommand(wxUpdateUIEvent& event) {
    const int id = event.GetId();
    const CommandState state = GetCommandState(id, GetCommandContext());
    if (state.enabled) event.Enable(*state.enabled);
    if (state.checked) event.Check(*state.checked);
    // SetText replaces the whole label, and in a menu the shortcut is part of it, so it has to be
    // added again.
    if (state.label) event.SetText(MenuLabelWithShortcut(id, state.label));
}

// Gathers what GetCommandState decides by. It runs for each update event, so whatever it calls
// should stay quick and free of side effects. Fields of a missing document or panel keep the
// defaults of CommandContext.
CommandContext AppController::GetCommandContext() const {
    CommandContext now;
    now.game = frame->GetGameVersion();
    // Kept apart from game: what is in front may be for another game than the one chosen.
    now.documentGame = frame->GetGameInFront().version;
    now.connected = frame->GetGameConnection().IsOpen();
    if (const IDocument* document = GetFileMenuDocument()) {
        now.document = document->GetKind();
        now.documentHasFile = !document->GetDocumentPath().empty();
        now.documentIsOnDisk = !document->GetFiles().empty();
    }
    // Asks the same method that the FileSave command uses, so both agree on whether there is
    // something to save.
    now.canSave = GetDocumentToSave() != nullptr;
    const FocusedTextTarget target = GetFocusedTextTarget();
    now.textFieldFocused = target.textEntry || target.numberField || target.commandLine || target.otherEditor;
    // Only text entries and other editors can count as read-only; a number field or the command
    // line gives false.
    now.textFieldReadOnly = (target.textEntry && !target.textEntry->IsEditable()) ||
                            (target.otherEditor && target.otherEditor->GetReadOnly());
    now.scriptoriumSource = static_cast<ScriptoriumSource>(frame->GetScriptoriumSource());
    now.scriptoriumShown = frame->IsScriptoriumShown();
    if (const ScriptoriumPanel* panel = frame->GetScriptoriumPanel()) {
        now.scriptoriumFocused = panel->IsDescendant(wxWindow::FindFocus());
        const auto node = panel->GetSelectedNode();
        // A node has one level, so at most one of the two is true, and with no selection neither.
        now.speciesSelected = node && node->level == ScriptoriumNodeKey::Species;
        now.scriptSelected = node && node->level == ScriptoriumNodeKey::Event;
    }
    now.commandLineShown = frame->IsCommandLineShown();
    now.popupCommandLineShown = commandLine->IsPopupShown();
    now.debugMonitorShown = frame->IsDebugMonitorShown();
    now.agentInspectorShown = frame->IsAgentInspectorShown();
    now.paused = driver->IsPaused();
    now.driving = driver->IsDriving();
    now.fastDrive = driver->IsFastDrive();
    now.hasWatchWindows = watches->HasAny();
    // The order matters: IsVariablesShown comes first because the count needs an existing panel.
    now.legacyVariableCommentsShown =
        frame->IsVariablesShown() && frame->GetVariablesPanel()->LegacyCommentCount() > 0;
    return now;
}

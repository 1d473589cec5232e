/*
 * Fills the toolbar from constant tables. The editing tools come first, then the injection tools
 * that suit the game, then the tools for the running game. The tables carry the separators between
 * the groups, so the middle group can be exchanged without a thought for its neighbours.
 */
#include <wx/frame.h>
#include <wx/toolbar.h>

#include "app/CommandIds.h"
#include "frame/AppController.h"
#include "frame/CommandRules.h"
#include "frame/ToolImages.h"

namespace {

struct Tool {
    // A tool with nothing filled in is a separator, which AddTools recognises by this id.
    int id = wxID_SEPARATOR;
    const char* label = "";
    const char* tip = "";
};

// Must stand above the tables: objects of one file are initialised from top to bottom, and the
// tables copy this one.
const Tool separator;

// Ends with a separator, as gameTools begins with one; the injection tools between them have none
// of their own.
const std::vector<Tool> editTools{
    {CommandId::FileNew, "New", "New Script"},
    {CommandId::FileOpen, "Open", "Open Script"},
    {CommandId::FileSave, "Save", "Save"},
    {CommandId::FileSaveAll, "Save All", "Save All"},
    separator,
    {CommandId::EditCut, "Cut", "Cut"},
    {CommandId::EditCopy, "Copy", "Copy"},
    {CommandId::EditPaste, "Paste", "Paste"},
    {CommandId::EditFind, "Find", "Find"},
    separator,
    {CommandId::EditUndo, "Undo", "Undo"},
    {CommandId::EditRedo, "Redo", "Redo"},
    separator,
    {CommandId::EditBlockIndent, "Indent", "Block Indent"},
    {CommandId::EditBlockOutdent, "Outdent", "Block Outdent"},
    {CommandId::EditBlockComment, "Comment", "Block Comment"},
    {CommandId::EditBlockUncomment, "Uncomment", "Block Uncomment"},
    {CommandId::EditReformat, "Reformat", "Reformat Script"},
    separator,
    {CommandId::ToolsCheckSyntax, "Syntax", "Check Syntax (Ctrl+Shift+C)"},
    separator,
};

// For games where HasScriptKinds is false: the script is injected as a whole, by a single tool.
const std::vector<Tool> wholeScriptTools{
    {CommandId::InjectScript, "Inject", "Inject Script (F9)"},
};

const std::vector<Tool> scriptKindTools{
    {CommandId::InjectInstall, "Install", "Inject Install Script (F9)"},
    {CommandId::InjectEvent, "Events", "Inject Event Scripts (F10)"},
    {CommandId::InjectInstallAndEvent, "Both", "Inject Install and Event Scripts (F11)"},
    {CommandId::InjectRemove, "Remove", "Inject Remove Script (F12)"},
};

const std::vector<Tool> gameTools{
    separator,
    {CommandId::ScriptoriumSourceEngine, "Connect", "Connect to the running game and browse its scriptorium"},
    {CommandId::DebugPauseResume, "Pause", "Pause / Resume (Ctrl+Shift+P)"},
    {CommandId::DebugStep, "Step", "Step Single Tick (Ctrl+Shift+T)"},
};

void AddTools(wxToolBar& toolBar, const std::vector<Tool>& tools) {
    for (const Tool& tool : tools) {
        if (tool.id == wxID_SEPARATOR)
            toolBar.AddSeparator();
        else
            toolBar.AddTool(tool.id, tool.label, ToolImage(tool.id), tool.tip);
    }
}

} // namespace

// Tools are only added here, never removed, so the toolbar must come in empty.
void AppController::BuildToolBar(wxToolBar* toolBar, wxFrame* mainWindow, GameVersion version) {
    // The size is set before the tools are added. It is given for a display at 100 percent: at 150
    // percent, 16 becomes 24 pixels.
    toolBar->SetToolBitmapSize(mainWindow->FromDIP(wxSize(16, 16)));
    AddTools(*toolBar, editTools);
    AddTools(*toolBar, HasScriptKinds(version) ? scriptKindTools : wholeScriptTools);
    AddTools(*toolBar, gameTools);
    // The toolkit lays out the added tools only at this call.
    toolBar->Realize();
}

/*
 * Connects a place in the view with the log entry behind it: a double click opens the script, a
 * resting mouse shows where the line comes from, and a right click brings up a menu. All of them
 * find the entry by the number of its line, which works because the view holds one line for each
 * row of the log's filtered list.
 */
#include "inspect/DebugMonitorPanel.h"

#include <wx/stc/stc.h>
#include <wx/utils.h>

#include "app/CommandIds.h"
#include "caos/ClassifierNames.h"
#include "platform/KeyboardFocus.h"
#include "window/IAppFrame.h"
#include "window/MenuItems.h"
#include "window/PopupMenu.h"

const DebugLineEntry* DebugMonitorPanel::EntryAt(int position) const {
    // Counts lines of the document and not rows on the screen, so word wrap makes no difference.
    return position < 0 ? nullptr : log.EntryAtViewLine(output->LineFromPosition(position));
}

void DebugMonitorPanel::OnDoubleClick(wxStyledTextEvent& event) {
    const DebugLineEntry* entry = EntryAt(event.GetPosition());
    if (entry && entry->HasScript()) OpenScript(*entry);
}

void DebugMonitorPanel::ShowContext(wxStyledTextEvent& event) {
    if (IsInMidAction()) return; // the tip would cover the menu's first item
    const DebugLineEntry* entry = EntryAt(event.GetPosition());
    // Also takes away the tip of another line when the mouse now rests on one without context.
    if (!entry || !entry->hasContext) return output->CallTipCancel();
    const ScriptTuple& script = entry->script;
    wxString tip = "Script: " + ClassifierText(script);
    // The engine gave a context whose four numbers are all -1, so there are no names to look up.
    if (!entry->HasScript()) tip += "\n(no script context)";
    const ClassifierNames& names = appFrame->GetClassifierNames();
    const auto addName = [&](const char* title, const std::string& name) {
        if (!name.empty()) tip += title + wxString::FromUTF8(name);
    };
    if (entry->HasScript()) {
        addName("\nAgent: ", names.SpeciesName(script.family, script.genus, script.species));
        addName("\nEvent: ", names.EventName(script.event));
    }
    output->CallTipShow(output->PositionFromLine(output->LineFromPosition(event.GetPosition())), tip);
}

void DebugMonitorPanel::OnContextMenu(wxContextMenuEvent&) {
    const wxPoint mouse = output->ScreenToClient(wxGetMousePosition());
    // Negative when the mouse is not close to a character. The menu then gets line -1, and "Open
    // Script" is disabled.
    const int position = output->PositionFromPointClose(mouse.x, mouse.y);
    // The temporary menu lives until PopupMenu returns, which is after the user has chosen.
    output->PopupMenu(BuildContextMenu(position < 0 ? -1 : output->LineFromPosition(position)).get());
}

std::unique_ptr<wxMenu> DebugMonitorPanel::BuildContextMenu(int line) {
    const DebugLineEntry* entry = log.EntryAtViewLine(line);
    const bool canOpen = entry && entry->HasScript();
    const bool canCopy = !output->GetSelectionEmpty();
    auto menu = std::make_unique<wxMenu>();
    // The handler keeps a copy of the entry: new lines can arrive while the menu is open and move
    // or drop the one in the log.
    AppendItem(*menu, CommandId::DebugMonitorOpenScript, "Open Script",
               [this, entry = canOpen ? *entry : DebugLineEntry{}] { OpenScript(entry); })
        ->Enable(canOpen);
    menu->AppendSeparator();
    AppendAction(*menu, "Copy", canCopy, [this] { output->Copy(); });
    AppendAction(*menu, "Select All", true, [this] { output->SelectAll(); });
    menu->AppendSeparator();
    AppendItem(*menu, CommandId::DebugMonitorClear, "Clear", [this] { Clear(); });
    return menu;
}

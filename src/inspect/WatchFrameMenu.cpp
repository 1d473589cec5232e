/*
 * Turns menu requests and key presses on the list into the window's commands. A request for the
 * menu selects the row beneath the pointer and then builds a new menu, whose ticks and enabled
 * items fit the state of that moment. Keys pass a filter that tells a lone command key from text
 * typed in a run, and then reach the same commands as the menu. The timer switch here works
 * together with OnTimer, which starts the timer again after each round.
 */
#include "inspect/WatchFrame.h"

#include <wx/listctrl.h>
#include <wx/splitter.h>
#include <wx/utils.h>

#include "commandline/LiveScripts.h"
#include "inspect/AgentCommands.h"
#include "inspect/IAgentFollower.h"
#include "inspect/WatchSourceView.h"
#include "inspect/WatchedGame.h"
#include "window/IAppFrame.h"
#include "window/MenuItems.h"
#include "window/PlainKey.h"

void WatchFrame::OnContextMenu(wxContextMenuEvent&) {
    if (isMenuShown) return; // a click on a row raises the event once more when the menu has closed
    isMenuShown = true;
    SelectRowAt(list->ScreenToClient(wxGetMousePosition()));
    // PopupMenu returns when the menu has closed, and the temporary pointer keeps the menu alive
    // until then.
    list->PopupMenu(BuildContextMenu().get());
    // Cleared by a later event, so that the repeated request still finds the flag set.
    CallAfter([this] { isMenuShown = false; });
}

// A place outside all rows leaves the selection as it was.
void WatchFrame::SelectRowAt(const wxPoint& place) {
    wxRect rect;
    for (int row = 0; row < list->GetItemCount(); ++row)
        if (list->GetItemRect(row, rect) && rect.Contains(place))
            list->SetItemState(row, wxLIST_STATE_SELECTED, wxLIST_STATE_SELECTED);
}

std::unique_ptr<wxMenu> WatchFrame::BuildContextMenu() {
    auto menu = std::make_unique<wxMenu>();
    int id = 6700; // of this menu only
    const auto add = [&](const char* label, const std::function<void()>& run) {
        return AppendItem(*menu, id++, label, run);
    };
    const auto addCheck = [&](const char* label, bool checked, const std::function<void()>& run) {
        wxMenuItem* item = menu->AppendCheckItem(id, label);
        item->Check(checked);
        // The item has been appended with this id; the handler is bound to the same one, and then
        // the id moves on for the next item.
        menu->Bind(
            wxEVT_MENU, [run](wxCommandEvent&) { run(); }, id++);
        return item;
    };
    const GameVersion game = appFrame.GetGameVersion();
    const bool hasSelection = SelectedRow() >= 0;

    add("Add Expression...", [this] { PromptAddExpression(); });
    add("Edit Expression...", [this] { EditSelectedExpression(); })->Enable(hasSelection);
    add("Delete Expression", [this] { DeleteSelectedExpression(); })->Enable(hasSelection);
    menu->AppendSeparator();
    if (Requests().CanAskForScript()) {
        addCheck("Show Source View", splitter->IsSplit(), [this] { ShowSource(!splitter->IsSplit()); });
        // The agent goes on while the menu is open.
        const auto script = source->GetScript();
        // The script is dereferenced when the item is chosen, which its being disabled prevents
        // while there is none.
        add("Open Script in Editor", [this, script] { OpenInEditor(*script); })->Enable(script.has_value());
    }
    // While the main window is in another game, the items for the agent stay in the menu but are
    // disabled, because HasAgent() is false then and IsAgent() is not.
    if (target.IsAgent() && HasScriptKinds(game))
        addCheck("Follow Agent's Code", HasAgent() && follower.FollowedUnid() == target.unid, [this] {
            ToggleFollowing();
        })->Enable(HasAgent());
    if (target.IsAgent())
        add("Watch Next Agent of This Type\tY", [this] { WatchNextAgentOfType(); })->Enable(HasAgent());
    if (target.IsAgent() && IsC3Era(game)) {
        menu->AppendSeparator();
        const auto addQuestion = [&](const char* label, const std::string& text) {
            add(label, [this, text] { AskGame(appFrame, text); })->Enable(HasAgent());
        };
        addQuestion("Center Camera on Agent", BuildCentreCamera(target.unid));
        addQuestion("Track Agent", BuildTrackAgent(target.unid));
    }
    // Three items and a separator are there in any case, which makes 4; a higher count means that
    // a group has followed and needs a separator of its own.
    if (menu->GetMenuItemCount() > 4) menu->AppendSeparator();
    add("Refresh Now", [this] {
        ScriptsChanged(); // others can change them, too
        RefreshFromGame([] {});
    });
    addCheck("Refresh on Timer", refreshesOnTimer, [this] { SetRefreshOnTimer(!refreshesOnTimer); });
    menu->AppendSeparator();
    addCheck("Always on Top", staysOnTop, [this] { SetStayOnTop(staysOnTop = !staysOnTop); });
    return menu;
}

// Many take the list for a field and type an expression: its other letters and corrections are no commands.
bool WatchFrame::IsTypedText(int key) {
    // Delete lies just outside this range, so it is a command even amid typing. Backspace counts
    // as text, since it may correct a typing error.
    const bool isText = (key >= WXK_SPACE && key < WXK_DELETE) || key == WXK_BACK;
    const bool isCommand = key == WXK_BACK || wxString("IiYy").Contains(static_cast<wxUniChar>(key));
    const auto now = std::chrono::steady_clock::now();
    const bool goesOn = isText && now - textTypedAt < std::chrono::seconds(1);
    // Typing "posy" quickly sets the time at "p", and the "y" then falls within the second and is
    // no command. A lone "y" or Backspace does not set the time, so pressing it twice runs the
    // command twice.
    if (goesOn || (isText && !isCommand)) textTypedAt = now;
    return goesOn;
}

void WatchFrame::OnKey(wxListEvent& event) {
    if (IsTypedText(event.GetKeyCode())) return event.Skip();
    switch (PlainKey(event.GetKeyCode())) {
    case WXK_DELETE:
    case WXK_BACK:
        return DeleteSelectedExpression();
    case WXK_INSERT:
        return PromptAddExpression();
    case WXK_F2:
        return EditSelectedExpression();
    case 'I':
    case 'i':
        return ToggleFollowing();
    case 'Y':
    case 'y':
        return WatchNextAgentOfType();
    default:
        event.Skip(); // else Enter would activate nothing
    }
}

void WatchFrame::ShowSource(bool show) {
    // Without this, a view that is already shown would be split again.
    if (show == splitter->IsSplit()) return;
    if (show)
        splitter->SplitVertically(list, source, GetClientSize().x / 2);
    else
        splitter->Unsplit(source);
}

void WatchFrame::OpenInEditor(const ScriptTuple& script) {
    const auto tell = [this](int, const wxString& problem) {
        if (!problem.empty()) appFrame.ReportError(problem);
    };
    OpenLiveScripts(appFrame, script, {script.event}, lifetime.Guard(tell));
}

// The timer fires once for each start, so switching it on needs just one start; OnTimer checks the
// flag before it goes on.
void WatchFrame::SetRefreshOnTimer(bool refresh) {
    refreshesOnTimer = refresh;
    if (refresh)
        timer.StartOnce(refreshMilliseconds);
    else
        timer.Stop();
}

/*
 * Brings the menu bar in line with the state of the program: the marked game, the form of the
 * Inject menu, recent files, running engines and open documents. The Inject menu and the two File
 * submenus are built anew and swapped in whole, while the Window menu is mended in place. No
 * record is kept of what was shown last: each update finds its menu by title or by a command
 * inside it, so a new submenu must again hold the command it is looked up by.
 */
#include <algorithm>
#include <iterator>

#include "app/CommandIds.h"
#include "frame/AppController.h"
#include "frame/CommandMenu.h"
#include "frame/CommandRules.h"
#include "frame/MenuLabels.h"
#include "window/IAppFrame.h"
#include "window/MenuText.h"

namespace {

// Both ends of an id range are in use, hence the 1: ids 10 to 13 would give room for 4 items.
// Items beyond the count would take ids that belong to other commands.
constexpr int maxEngines = CommandId::LastEngine - CommandId::FirstEngine + 1;
constexpr int maxDocuments = CommandId::LastDocument - CommandId::FirstDocument + 1;

// The title is given without its mnemonic, which the toolkit leaves out of the comparison. That is
// why "Inject" still finds the menu that ReplaceMenu titles "&Inject".
wxMenu* FindMenu(wxMenuBar& bar, const wxString& title) {
    const int position = bar.FindMenu(title);
    return position == wxNOT_FOUND ? nullptr : bar.GetMenu(static_cast<std::size_t>(position));
}

// The title must be in the bar, as the position is used unchecked; UpdateInjectMenu has looked it
// up before. Replace hands the old menu back to the caller, who has to delete it.
void ReplaceMenu(wxMenuBar& bar, const wxString& title, wxMenu* menu) {
    const int position = bar.FindMenu(title);
    delete bar.Replace(static_cast<std::size_t>(position), menu, "&" + title);
}

// Replaces the submenu of the File menu that holds the command.
void ReplaceFileSubmenu(wxMenuBar& bar, int command, const wxString& label, std::unique_ptr<wxMenu> submenu) {
    // On both early returns the new submenu is still held by the unique_ptr and is freed with it.
    wxMenu* file = FindMenu(bar, "File");
    if (!file) return;
    const wxMenuItemList& items = file->GetMenuItems();
    const auto holder = std::ranges::find_if(items, [&](const wxMenuItem* item) {
        return item->IsSubMenu() && item->GetSubMenu()->FindChildItem(command);
    });
    if (holder == items.end()) return;
    // The position is taken first, because Destroy deletes the item with its submenu and leaves
    // the iterator invalid. The menu owns the new submenu once it is released.
    const auto position = static_cast<std::size_t>(std::distance(items.begin(), holder));
    file->Destroy(*holder);
    file->Insert(position, wxID_ANY, label, submenu.release());
}

void AppendNote(wxMenu& menu, const wxString& text) {
    menu.Append(wxID_ANY, text)->Enable(false);
}

void AppendEngine(wxMenu& menu, int index, const GameInstallation& engine, const wxString& name) {
    // An engine that can't be connected to shows its status message as the reason, if it has one;
    // otherwise the help is the directory.
    const std::string& help =
        engine.connectable || engine.statusMessage.empty() ? engine.directory : engine.statusMessage;
    menu.AppendCheckItem(CommandId::FirstEngine + index, EscapeMenuText(name), wxString::FromUTF8(help))
        ->Enable(engine.connectable);
}

// What a menu shows below the command that stands last in each of its forms.
std::vector<wxMenuItem*> ItemsBelow(const wxMenu& menu, int lastCommand) {
    const wxMenuItemList& items = menu.GetMenuItems();
    const auto last = std::ranges::find(items, lastCommand, &wxMenuItem::GetId);
    return {std::next(last), items.end()};
}

// Label and mark are compared first, so that an item which is right already is not touched.
void ShowDocument(wxMenuItem& item, const wxString& label, bool isActive) {
    if (item.GetItemLabel() != label) item.SetItemLabel(label);
    if (item.IsChecked() != isActive) item.Check(isActive);
}

} // namespace

void AppController::MarkGame(wxMenuBar* menuBar, GameVersion version, bool canBeChosenAgain) {
    // The game items follow the numbers of the versions: number 3 gives FileGameC1 + 2.
    wxMenuItem* item = menuBar->FindItem(CommandId::FileGameC1 + static_cast<int>(version) - 1);
    if (version < GameVersion::C1 || version > GameVersion::SM || !item) return;
    item->Check();
    // A marked radio item sends nothing when it is chosen again, unless the toolkit takes it for an unmarked
    // one.
    if (canBeChosenAgain) item->wxMenuItemBase::Check(false);
}

void AppController::UpdateInjectMenu(wxMenuBar* menuBar, GameVersion version) {
    const wxMenu* inject = FindMenu(*menuBar, "Inject");
    if (!inject) return;
    // The menu itself tells which form it has. It is rebuilt just when the new game needs the
    // other form.
    const bool hasKinds = inject->FindChildItem(CommandId::InjectInstall) != nullptr;
    if (hasKinds != HasScriptKinds(version)) ReplaceMenu(*menuBar, "Inject", BuildInjectMenu(version));
}

void AppController::UpdateRecentFilesMenu(wxMenuBar* menuBar, const std::vector<wxString>& recentFiles) {
    auto menu = std::make_unique<wxMenu>();
    if (recentFiles.empty()) {
        // The disabled item carries the id of the clear command, by which the next update finds
        // this submenu.
        menu->Append(CommandId::FileClearRecent, "No Recent Files")->Enable(false);
    } else {
        int id = CommandId::FirstRecentFile;
        for (const wxString& label : RecentFileLabels(recentFiles))
            menu->Append(id++, label);
        menu->AppendSeparator();
        AppendCommand(*menu, {CommandId::FileClearRecent});
    }
    ReplaceFileSubmenu(*menuBar, CommandId::FileClearRecent, "Open Recent", std::move(menu));
}

void AppController::UpdateConnectToMenu(wxMenuBar* menuBar, const std::vector<GameInstallation>& engines,
                                        int selected) {
    // The list is cut to the ids there are, and the names are made from the cut list, so that
    // shown and names share one index.
    const int count = std::min(static_cast<int>(engines.size()), maxEngines);
    const std::vector<GameInstallation> shown(engines.begin(), engines.begin() + count);
    const std::vector<wxString> names = EngineNames(shown);

    auto menu = std::make_unique<wxMenu>();
    // A marked radio item sends nothing when it is chosen again.
    AppendCommand(*menu, {CommandId::FileConnectAuto, "Auto-detect", wxITEM_CHECK});
    for (int i = 0; i < count; ++i)
        AppendEngine(*menu, i, shown[i], names[i]);
    if (engines.empty()) AppendNote(*menu, "(no running engines found)");
    if (engines.size() > shown.size())
        AppendNote(*menu, wxString::Format("(%zu more not shown)", engines.size() - shown.size()));
    menu->AppendSeparator();
    AppendCommand(*menu, {CommandId::FileConnectRescan});

    // With 3 engines, a selection of 2 marks the third one; -1 or 3 is out of range and marks
    // Auto-detect.
    const bool isShown = selected >= 0 && selected < count;
    menu->Check(isShown ? CommandId::FirstEngine + selected : CommandId::FileConnectAuto, true);
    ReplaceFileSubmenu(*menuBar, CommandId::FileConnectAuto, "Connect To", std::move(menu));
}

// Runs at each change of a document, and there can be hundreds: only the items that differ are touched.
void AppController::UpdateWindowMenu(wxMenuBar* menuBar, IAppFrame& frame, int activeDocument) {
    wxMenu* menu = FindMenu(*menuBar, "Window");
    if (!menu) return;
    std::vector<int> ids;
    // An index with empty info gets no item, but the later documents keep their ids, since an id
    // is always FirstDocument plus the index.
    for (int i = 0; i < std::min(frame.GetDocumentCount(), maxDocuments); ++i)
        if (!frame.GetDocumentInfo(i).empty()) ids.push_back(CommandId::FirstDocument + i);
    // The separator is part of the wanted list, so it comes and goes with the documents.
    if (!ids.empty()) ids.insert(ids.begin(), wxID_SEPARATOR);

    const std::vector<wxMenuItem*> items = ItemsBelow(*menu, CommandId::WindowPrev);
    // Finds the first place where wanted and present ids differ. If documents 0, 1 and 2 were
    // shown and 1 is gone, the lists part after document 0: the items of 1 and 2 are destroyed and
    // 2 is appended again.
    const auto [newId, oldItem] = std::ranges::mismatch(ids, items, {}, {}, &wxMenuItem::GetId);
    std::for_each(oldItem, items.end(), [menu](wxMenuItem* item) { menu->Destroy(item); });
    std::for_each(newId, ids.end(), [menu](int id) {
        // The dash is a placeholder until the loop below sets the label.
        id == wxID_SEPARATOR ? menu->AppendSeparator() : menu->AppendCheckItem(id, "-");
    });
    for (wxMenuItem* item : ItemsBelow(*menu, CommandId::WindowPrev)) {
        const int document = item->GetId() - CommandId::FirstDocument;
        if (!item->IsSeparator())
            ShowDocument(*item, DocumentMenuLabel(document, frame.GetDocumentInfo(document)),
                         document == activeDocument);
    }
}

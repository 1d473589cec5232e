/*
 * Checks the menus and the tool bar of the main window. Some tests build a bar through static
 * functions of AppController and compare it as text; others open a real window and send it keys or
 * GTK activations. In the text "|" ends an item, "-" stands before a disabled one and "*" before a
 * checked one, so one comparison covers order, labels and state. The update functions change a bar
 * in place, so a test builds it once, updates it and reads it again.
 */
#include <gtest/gtest.h>
#include <gtk/gtk.h>

#include <wx/uiaction.h>
#include <wx/wx.h>

#include "app/CommandIds.h"
#include "connection/GameInstallation.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "support/AppFrameStub.h"
#include "support/MainWindowTest.h"

namespace {

using FrameMenuBar = MainWindowTest;

// A separator becomes "--|". The "-" is added before the "*", so an item that is both disabled and
// checked starts with "-*". Labels keep their accelerator after a tab, as in "Inject Script\tF9|".
std::string Describe(const wxMenu& menu) {
    std::string text;
    for (const wxMenuItem* item : menu.GetMenuItems()) {
        if (item->IsSeparator()) {
            text += "--|";
            continue;
        }
        if (!item->IsEnabled()) text += "-";
        if (item->IsCheckable() && item->IsChecked()) text += "*";
        text += item->GetItemLabel().utf8_string() + "|";
    }
    return text;
}

// Gives "none" if the menu has no such item. The menu's title must exist, because wxNOT_FOUND
// would be cast to a huge index, and the item must have a submenu, because its pointer is
// dereferenced.
std::string Submenu(const wxMenuBar& bar, const char* menu, const char* label) {
    const wxMenu* parent = bar.GetMenu(static_cast<std::size_t>(bar.FindMenu(menu)));
    const int item = parent->FindItem(label);
    return item == wxNOT_FOUND ? "none" : Describe(*parent->FindItem(item)->GetSubMenu());
}

std::string Menu(const wxMenuBar& bar, const char* menu) {
    return Describe(*bar.GetMenu(static_cast<std::size_t>(bar.FindMenu(menu))));
}

// Lets UpdateWindowMenu be tested without a window: it asks for a count and for titles by index.
// An index must lie below the count, since it isn't checked.
struct Documents : AppFrameStub {
    std::vector<wxString> titles;
    int GetDocumentCount() override { return static_cast<int>(titles.size()); }
    wxString GetDocumentInfo(int index) override { return titles[static_cast<std::size_t>(index)]; }
};

} // namespace

TEST_F(FrameMenuBar, TheActiveDocumentKeepsItsMark) {
    frame->NewCaosScript("", true);
    Settle();
    // The single script is already in front, so this key picks the item that bears the mark.
    // Picking a check item toggles it in GTK, and the mark has to survive that.
    wxUIActionSimulator().Char('1', wxMOD_CONTROL);
    Settle();
    EXPECT_TRUE(frame->GetMenuBar()->IsChecked(CommandId::FirstDocument));
}

TEST_F(FrameMenuBar, ManyDocumentsKeepTheWindowMenuBelowItsTitle) {
    // Forty entries make the menu tall, which could push it up over its own title.
    for (int i = 0; i < 40; ++i)
        frame->NewCaosScript("", true);
    GtkWidget* menu = frame->GetMenuBar()->GetMenu(frame->GetMenuBar()->FindMenu("Window"))->m_menu;
    // The second round opens the same GTK widget after it has been shown once, when it may be
    // placed differently.
    for (int time = 0; time < 2; ++time) {
        wxUIActionSimulator().Char('W', wxMOD_ALT);
        ASSERT_TRUE(WaitUntil([&] { return gtk_widget_get_mapped(menu); }));
        Settle();
        int top = 0;
        gdk_window_get_origin(gtk_widget_get_window(menu), nullptr, &top);
        // The client area begins below the tool bar, so subtracting the tool bar's height gives
        // the lowest edge the menu bar can have. The menu may not begin above that.
        EXPECT_GE(top, frame->ClientToScreen(wxPoint()).y - frame->GetToolBar()->GetSize().y) << time;
        wxUIActionSimulator().Char(WXK_ESCAPE);
        ASSERT_TRUE(WaitUntil([&] { return !gtk_widget_get_mapped(menu); }));
    }
}

TEST_F(FrameMenuBar, AScriptOfAnotherGameCanBeTurnedToTheMarkedOne) {
    frame->ChooseGame(GameVersion::C1);
    const CaosEditorPanel* script = frame->NewCaosScript("", true);
    frame->SetGameVersion(GameVersion::C2); // as a document does
    const wxMenuItem* marked = frame->GetMenuBar()->FindItem(CommandId::FileGameC2);
    ASSERT_TRUE(marked->IsChecked());
    // Activating the GTK widget toggles its check as a click does. C2 is marked already, so the
    // command has to turn the script to C2 and also put back the mark that the toggle took away.
    gtk_menu_item_activate(GTK_MENU_ITEM(marked->GetMenuItem()));
    EXPECT_EQ(script->GetGameVersion(), GameVersion::C2);
    EXPECT_TRUE(marked->IsChecked());
}

TEST(FrameMenus, FollowTheGame) {
    const std::unique_ptr<wxMenuBar> bar(AppController::BuildMenuBar(false, GameVersion::C1));
    EXPECT_EQ(Menu(*bar, "Inject"), "Inject Script\tF9|");
    EXPECT_TRUE(bar->IsChecked(CommandId::FileGameC1));

    // A change of game takes two calls: one moves the mark in the File menu, the other replaces
    // the items under Inject.
    AppController::MarkGame(bar.get(), GameVersion::CV);
    AppController::UpdateInjectMenu(bar.get(), GameVersion::CV);
    EXPECT_EQ(Menu(*bar, "Inject"),
              "Inject Install Script\tF9|Inject Event Scripts\tF10|Inject Install and Event Scripts\tF11|"
              "--|Inject Remove Script\tF12|");
    EXPECT_TRUE(bar->IsChecked(CommandId::FileGameCV));
    // The title keeps its place in the bar when the items beneath it are replaced.
    EXPECT_EQ(bar->FindMenu("Inject"), 4);
}

TEST_F(FrameMenuBar, TheToolBarFollowsTheGame) {
    wxToolBar& toolBar = *frame->GetToolBar();
    // Empties the bar first, since BuildToolBar adds to what is there. The text starts at
    // "Syntax", so tools before it don't matter, and a separator has an empty label:
    // "Syntax||Install" is a tool, a separator and a tool. Without a "Syntax" tool, substr would
    // throw.
    const auto labels = [&](GameVersion version) {
        toolBar.ClearTools();
        AppController::BuildToolBar(&toolBar, frame, version);
        std::string text;
        for (int i = 0; i < static_cast<int>(toolBar.GetToolsCount()); ++i)
            text += toolBar.GetToolByPos(i)->GetLabel().utf8_string() + "|";
        return text.substr(text.find("Syntax"));
    };
    EXPECT_EQ(labels(GameVersion::C3), "Syntax||Install|Events|Both|Remove||Connect|Pause|Step|");
    EXPECT_EQ(labels(GameVersion::C1), "Syntax||Inject||Connect|Pause|Step|");
}

TEST(FrameMenus, ListRecentFiles) {
    const std::unique_ptr<wxMenuBar> bar(AppController::BuildMenuBar(false, GameVersion::C3));
    EXPECT_EQ(Submenu(*bar, "File", "Open Recent"), "-No Recent Files|");
    AppController::UpdateRecentFilesMenu(bar.get(), {"/a/pets.cos", "/b/toys.cos"});
    EXPECT_EQ(Submenu(*bar, "File", "Open Recent"), "&1  pets.cos|&2  toys.cos|--|Clear Recent Files|");
    // An empty list brings back the disabled placeholder and takes away the command that clears
    // the list.
    AppController::UpdateRecentFilesMenu(bar.get(), {});
    EXPECT_EQ(Submenu(*bar, "File", "Open Recent"), "-No Recent Files|");
}

TEST(FrameMenus, ListRunningEngines) {
    const std::unique_ptr<wxMenuBar> bar(AppController::BuildMenuBar(false, GameVersion::C3));
    // With -1 no engine is chosen, so the mark is on Auto-detect.
    AppController::UpdateConnectToMenu(bar.get(), {}, -1);
    EXPECT_EQ(Submenu(*bar, "File", "Connect To"),
              "*Auto-detect|-(no running engines found)|--|Refresh Game List|");

    // Of 40 engines, 0 to 31 get an item and the other 8 are counted in one disabled line. They
    // have no game name, so the general engine name stands in their labels.
    std::vector<GameInstallation> engines(40);
    for (std::size_t i = 0; i < engines.size(); ++i)
        engines[i].directory = "/games/" + std::to_string(i);
    // Engine 1 is disabled but is also the chosen one, hence "-*". Its help text is the reason,
    // while engine 2 shows its folder there.
    engines[1].connectable = false;
    engines[1].statusMessage = "This copy is not running.";
    AppController::UpdateConnectToMenu(bar.get(), engines, 1);
    const std::string menu = Submenu(*bar, "File", "Connect To");
    EXPECT_TRUE(menu.starts_with("Auto-detect|Creatures Evolution Engine - games/0|"
                                 "-*Creatures Evolution Engine - games/1 (unavailable)|"))
        << menu;
    EXPECT_TRUE(menu.ends_with("games/31|-(8 more not shown)|--|Refresh Game List|")) << menu;
    EXPECT_EQ(bar->GetHelpString(CommandId::FirstEngine + 1), "This copy is not running.");
    EXPECT_EQ(bar->GetHelpString(CommandId::FirstEngine + 2), "/games/2");

    // Engine 35 is beyond the 32 that are listed, so no item of its own can bear the mark and
    // Auto-detect has it.
    AppController::UpdateConnectToMenu(bar.get(), engines, 35);
    EXPECT_TRUE(Submenu(*bar, "File", "Connect To").starts_with("*Auto-detect|"));
}

TEST(FrameMenus, ListOpenDocuments) {
    Documents documents;
    const std::unique_ptr<wxMenuBar> docked(AppController::BuildMenuBar(false, GameVersion::C3));
    AppController::UpdateWindowMenu(docked.get(), documents, -1);
    EXPECT_EQ(Menu(*docked, "Window"), "Next Tab\tCtrl+PgDn|Previous Tab\tCtrl+PgUp|");

    // The untitled document gets no item but still counts: "c.cos" has index 2 and therefore
    // Ctrl+3, not Ctrl+2.
    documents.titles = {"a.cos", "", "c.cos"};
    const std::unique_ptr<wxMenuBar> mdi(AppController::BuildMenuBar(true, GameVersion::C3));
    AppController::UpdateWindowMenu(mdi.get(), documents, 2);
    EXPECT_EQ(Menu(*mdi, "Window"),
              "Tile Horizontally|Tile Vertically|Cascade|Arrange Icons|--|Next Tab\tCtrl+PgDn|"
              "Previous Tab\tCtrl+PgUp|--|a.cos\tCtrl+1|*c.cos\tCtrl+3|");
}

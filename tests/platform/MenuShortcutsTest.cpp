/*
 * Checks which command a shortcut runs when menu items, an accelerator table and a focused editor
 * all could take the key. Each command adds its id to a log, and the order of ids tells who won.
 * The menus and the table must be in place before InstallMenuShortcuts, and the editor must have
 * the focus before the keys are pressed.
 */
#include "platform/MenuShortcuts.h"

#include <gtest/gtest.h>

#include <wx/stc/stc.h>
#include <wx/uiaction.h>
#include <wx/wx.h>

#include "support/Waiting.h"

TEST(PlatformMenuShortcuts, MenusComeBeforeTheFocusedControl) {
    wxFrame frame(nullptr, wxID_ANY, "");
    auto* view = new wxStyledTextCtrl(&frame);
    auto* edit = new wxMenu;
    auto* more = new wxMenu;
    edit->Append(1, "Cut\tCtrl+X");
    edit->Append(2, "Disabled\tCtrl+L");
    more->AppendCheckItem(3, "Wrap\tCtrl+Shift+D");
    // Items share keys on purpose. For Ctrl+N, 6 wins over 5 as the user chose it. For Ctrl+M, 2
    // is chosen but disabled, so 7 gets it. While the editor has the focus 8 is left out, so
    // Ctrl+O runs nothing and Ctrl+P goes to 9.
    for (const auto& [id, label] : {std::pair(5, "Default\tCtrl+N"),
                                    {6, "Chosen\tCtrl+N"},
                                    {2, "Disabled\tCtrl+M"},
                                    {7, "Usable\tCtrl+M"},
                                    {8, "Only in the menu\tCtrl+O"},
                                    {8, "Only in the menu\tCtrl+P"},
                                    {9, "Also a key\tCtrl+P"}})
        more->Append(id, label);
    edit->AppendSubMenu(more, "More");
    // GTK gives a Find item Ctrl+F by itself; once that is removed, the key must log nothing.
    RemoveToolkitShortcut(*edit->Append(wxID_FIND, "Find"));
    auto* bar = new wxMenuBar;
    bar->Append(edit, "Edit");
    frame.SetMenuBar(bar);
    wxAcceleratorEntry zoom(wxACCEL_CTRL | wxACCEL_SHIFT, '=', 4);
    frame.SetAcceleratorTable(wxAcceleratorTable(1, &zoom));

    std::string log;
    frame.Bind(wxEVT_MENU, [&](wxCommandEvent& event) { log += std::to_string(event.GetId()) + " "; });
    // The state of an item counts as it is now, not as it was when its menu last opened.
    frame.Bind(wxEVT_UPDATE_UI, [](wxUpdateUIEvent& event) { event.Enable(event.GetId() != 2); });
    InstallMenuShortcuts(
        frame, {.isChosenByUser = [](int id) { return id == 2 || id == 6; },
                .isOnlyInMenu = [&](int id, wxWindow* focused) { return id == 8 && focused == view; }});
    frame.Show();
    view->SetText("text");
    view->SetFocus();
    view->SelectAll();

    wxUIActionSimulator keyboard;
    const auto press = [&](int key, int modifiers) {
        Wait(100);
        keyboard.Char(key, modifiers);
        wxYield();
    };
    press('X', wxMOD_CONTROL);
    press('L', wxMOD_CONTROL);
    press('F', wxMOD_CONTROL);
    press('D', wxMOD_CONTROL | wxMOD_SHIFT);
    press('=', wxMOD_CONTROL | wxMOD_SHIFT);
    press('N', wxMOD_CONTROL);
    press('M', wxMOD_CONTROL);
    press('O', wxMOD_CONTROL);
    press('P', wxMOD_CONTROL);
    press('A', wxMOD_NONE);
    press('B', wxMOD_NONE);
    // Ctrl+X gives 1, Ctrl+Shift+D 3 and the accelerator table 4. Ctrl+L is missing because its
    // item is disabled.
    EXPECT_EQ(log, "1 3 4 6 7 9 ");
    EXPECT_TRUE(bar->IsChecked(3));
    // The first letter replaces the selected "text", so plain keys still reach the editor.
    EXPECT_EQ(view->GetText(), "ab");
}

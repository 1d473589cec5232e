/*
 * Checks the command table for duplicate ids and keys, and how shortcuts chosen by the user
 * override its defaults. Overrides map a command's key to a shortcut; they come from a shared map
 * or from one passed in.
 */
#include "app/MenuCommands.h"

#include <set>

#include "app/CommandIds.h"

TEST(AppMenuCommands, IdsAndKeysAreUnique) {
    std::set<int> ids;
    std::set<std::string> keys;
    for (const MenuCommand& command : MenuCommandTable()) {
        EXPECT_TRUE(ids.insert(command.id).second) << command.id;
        EXPECT_TRUE(keys.insert(command.key).second) << command.key;
    }
}

TEST(AppMenuCommands, ChosenShortcutWinsOverTheDefault) {
    EXPECT_EQ(MenuLabelWithShortcut(CommandId::FileSave, "Save"), "Save\tCtrl+S");

    // An empty shortcut takes the default away. Keys heed case, so FILE.OPEN does not touch
    // file.open.
    ActiveShortcutOverrides() = {{"file.save", ""}, {"file.new", "Ctrl+Shift+N"}, {"FILE.OPEN", "F4"}};
    EXPECT_EQ(MenuLabelWithShortcut(CommandId::FileSave, "Save"), "Save");
    EXPECT_EQ(ShortcutForCommand(CommandId::FileNew), "Ctrl+Shift+N");
    EXPECT_EQ(ShortcutForCommand(CommandId::FileOpen), "Ctrl+O");
    EXPECT_EQ(MenuLabelWithShortcut(CommandId::FirstRecentFile, "a.cos"), "a.cos");
    // The map is shared by the process and would change later tests.
    ActiveShortcutOverrides().clear();
}

TEST(AppMenuCommands, CommandsCanShareAShortcutAndFollowTheirDefaultAgain) {
    const MenuCommand& save = *FindMenuCommand(CommandId::FileSave);
    ShortcutOverrideMap overrides;
    const auto owners = [&](const char* shortcut) {
        std::string labels;
        for (const MenuCommand* command : CommandsWithShortcut(shortcut, overrides))
            labels += std::string(command->label) + ", ";
        return labels;
    };
    EXPECT_EQ(owners("f9"), "Inject Script, Inject Install Script, ");
    ChooseShortcut(save, "ctrl+o", overrides);
    EXPECT_EQ(owners("Ctrl+O"), "Open..., Save, ");
    ChooseShortcut(save, "", overrides);
    EXPECT_EQ(ShortcutForCommand(save.id, overrides), "");
    // Choosing the default again drops the override instead of storing it.
    ChooseShortcut(save, "Ctrl+S", overrides);
    EXPECT_TRUE(overrides.empty());
}

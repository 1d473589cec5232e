/*
 * Checks which menu commands are enabled, and how Refresh is labelled, from nothing but a
 * CommandContext value. EnabledAmong asks GetCommandState about each id in a list and joins the
 * keys of those that are on, so one string comparison also proves that the others are off.
 */
#include "frame/CommandRules.h"

#include <gtest/gtest.h>

#include "app/CommandIds.h"
#include "app/MenuCommands.h"

namespace {

// Keys keep the order of `commands` and each is followed by a space, so a non-empty expectation
// ends in one. A state that leaves `enabled` unset counts as enabled. The menu entry is
// dereferenced unchecked, so an enabled id needs one.
std::string EnabledAmong(const std::vector<int>& commands, const CommandContext& context) {
    std::string keys;
    for (const int id : commands)
        if (GetCommandState(id, context).enabled.value_or(true))
            keys += std::string(FindMenuCommand(id)->key) + " ";
    return keys;
}

CommandContext WithScript(GameVersion game) {
    return {.game = game, .document = DocumentKind::Caos, .documentGame = game};
}

} // namespace

TEST(FrameCommandRules, DocumentsEnableWhatConcernsThem) {
    const std::vector commands{CommandId::FileClose, CommandId::FileReload, CommandId::EditCopy,
                               CommandId::EditFind, CommandId::ToolsCheckSyntax};
    // An empty result also shows that these five commands set `enabled` to false here, as an unset
    // value would list them.
    EXPECT_EQ(EnabledAmong(commands, {}), "");
    EXPECT_EQ(EnabledAmong(commands, {.textFieldFocused = true}), "edit.copy ");
    const CommandContext readOnly{.textFieldFocused = true, .textFieldReadOnly = true};
    EXPECT_EQ(EnabledAmong({CommandId::EditCut, CommandId::EditCopy, CommandId::EditPaste}, readOnly),
              "edit.copy ");
    EXPECT_EQ(EnabledAmong(commands, {.document = DocumentKind::Patch}), "file.close ");
    EXPECT_EQ(EnabledAmong(commands, {.document = DocumentKind::Cob, .documentIsOnDisk = true}),
              "file.close file.reload edit.copy ");
    // WithScript leaves `documentIsOnDisk` at its default, so file.reload is missing although a
    // script is open.
    EXPECT_EQ(EnabledAmong(commands, WithScript(GameVersion::C3)),
              "file.close edit.copy edit.find tools.checkSyntax ");
}

TEST(FrameCommandRules, InjectingFollowsTheGameAndTheSourceOfScripts) {
    const std::vector commands{CommandId::InjectScript, CommandId::InjectInstall, CommandId::InjectRemove,
                               CommandId::FileRefreshSyntax};
    EXPECT_EQ(EnabledAmong(commands, WithScript(GameVersion::C1)), "inject.script ");
    EXPECT_EQ(EnabledAmong(commands, WithScript(GameVersion::C2)), "inject.install inject.remove ");
    EXPECT_EQ(EnabledAmong(commands, WithScript(GameVersion::SM)),
              "inject.install inject.remove file.refreshSyntax ");

    CommandContext offline = WithScript(GameVersion::C3);
    // Only the source differs from a plain C3 script: injecting goes off, refreshing the syntax
    // stays on.
    offline.scriptoriumSource = ScriptoriumSource::File;
    EXPECT_EQ(EnabledAmong(commands, offline), "file.refreshSyntax ");
}

TEST(FrameCommandRules, ScriptsOfFilesCanBeSearchedWithoutAGame) {
    const std::vector commands{CommandId::ScriptoriumSearch, CommandId::ScriptoriumGotoClassifier,
                               CommandId::ScriptoriumExportFile};
    EXPECT_EQ(EnabledAmong(commands, {}), "");
    // Exporting to a file stays off for both sources, so its key is missing from the expected
    // text.
    for (const auto source : {ScriptoriumSource::File, ScriptoriumSource::Bootstrap})
        EXPECT_EQ(EnabledAmong(commands, {.scriptoriumSource = source}),
                  "scriptorium.search scriptorium.gotoClassifier ");
}

TEST(FrameCommandRules, RefreshSaysWhatItDoes) {
    const auto label = [](const CommandContext& context) {
        return std::string(GetCommandState(CommandId::ScriptoriumRefresh, context).label);
    };
    EXPECT_EQ(label({}), "Connect");
    EXPECT_EQ(label({.connected = true}), "Refresh");
    EXPECT_EQ(label({.connected = true, .scriptoriumSource = ScriptoriumSource::File}),
              "Refresh from Live Game");
    EXPECT_EQ(label({.scriptoriumSource = ScriptoriumSource::Bootstrap}), "Refresh Bootstrap");
}

/*
 * Checks which parts of the program have to be updated after a change of settings. Steps applies a
 * change to a fresh copy of the defaults, compares both with SettingsChange and writes the needed
 * updates as one text, which makes superfluous ones as visible as missing ones.
 */
#include "preferences/SettingsChange.h"

#include <gtest/gtest.h>

#include "app/Preferences.h"

namespace {

// What has to be applied again after the change, in the order in which it happens.
std::string Steps(void (*change)(Preferences&), bool coloursWereReset = false) {
    const Preferences before;
    Preferences after;
    change(after);
    const SettingsChange steps(before, after, coloursWereReset);
    // The fixed order of this table gives each combination a single spelling, such as "code
    // indentation ".
    const std::pair<bool, const char*> names[] = {
        {steps.theme, "theme "},         {steps.code, "code "},           {steps.windowColours, "colours "},
        {steps.globalHotkey, "hotkey "}, {steps.shortcuts, "shortcuts "}, {steps.indentation, "indentation "},
        {steps.layout, "layout "},
    };
    std::string text;
    for (const auto& [isNeeded, name] : names)
        if (isNeeded) text += name;
    return text;
}

} // namespace

TEST(PreferencesSettingsChange, OnlyWhatChangedIsAppliedAgain) {
    using P = Preferences;
    EXPECT_EQ(Steps([](P&) {}), "");
    // A reset of the colours counts even when the settings before and after are equal.
    EXPECT_EQ(Steps([](P&) {}, true), "code colours ");
    // A switch that is simply read when it is needed asks for no update.
    EXPECT_EQ(Steps([](P& p) { p.decodeOnHover = false; }), "");
    EXPECT_EQ(Steps([](P& p) { p.tabWidth = 2; }), "code ");
    EXPECT_EQ(Steps([](P& p) { p.fontName = "consolas"; }), "code ");
    EXPECT_EQ(Steps([](P& p) { p.commandLineFontSize = 20; }), "code ");
    EXPECT_EQ(Steps([](P& p) { p.showTickBoundaries = true; }), "code ");
    EXPECT_EQ(Steps([](P& p) { p.indentUseTabs = true; }), "code indentation ");
    // A new theme asks for no separate "code" step, whereas a changed colour in the next line
    // does.
    EXPECT_EQ(Steps([](P& p) { p.theme = 1; }), "theme colours ");
    EXPECT_EQ(Steps([](P& p) { p.darkColourOverrides["editorCaret"] = *wxRED; }), "code colours ");
    EXPECT_EQ(Steps([](P& p) { p.shortcuts["file.save"] = ""; }), "shortcuts ");
    EXPECT_EQ(Steps([](P& p) { p.globalHotkeyEnabled = true; }), "hotkey ");
    EXPECT_EQ(Steps([](P& p) { p.layoutMode = 0; }), "layout ");
}

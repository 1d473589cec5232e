/*
 * Checks the two built-in palettes and how a user's colours are laid over the one in force. Keys
 * pairs a name with a pointer to member, so one loop can visit the same colour in both palettes.
 */
#include "app/ThemeColors.h"

#include <gtest/gtest.h>

#include "app/Preferences.h"

TEST(AppThemeColors, OnlyTheLightPaletteLeavesColoursToThePlatform) {
    const ThemeColors light(0);
    const ThemeColors dark(1);
    EXPECT_FALSE(light.panelBackground.IsOk() || light.listForeground.IsOk());
    EXPECT_TRUE(light.commandLineBackground.IsOk() && light.commandLineResult.IsOk());
    EXPECT_TRUE(dark.panelBackground.IsOk() && dark.listForeground.IsOk());
    // An unknown theme number gets the light palette.
    EXPECT_EQ(ThemeColors(7).editorBackground, light.editorBackground);
    EXPECT_EQ(ThemeColors::Keys().size(), 36u);
    for (const ThemeColorKey& key : ThemeColors::Keys())
        EXPECT_TRUE((light.*key.member).IsOk() && (dark.*key.member).IsOk()) << key.key;
}

TEST(AppThemeColors, TakesTheUsersColoursOfTheThemeInForce) {
    Preferences preferences;
    preferences.theme = 1;
    // Only the first entry takes effect: keys are case-sensitive, popupBackground is not taken,
    // and an invalid colour leaves the palette's own. The light overrides stay unused while theme
    // is 1.
    preferences.darkColourOverrides = {{"editorBackground", *wxBLACK},
                                       {"editorcaret", *wxRED},
                                       {"popupBackground", *wxRED},
                                       {"syntaxFlow", wxColour()}};
    preferences.lightColourOverrides = {{"editorForeground", *wxRED}};
    const ThemeColors plain(1);
    const ThemeColors colors = MakeThemeColors(preferences);
    EXPECT_EQ(colors.editorBackground, *wxBLACK);
    EXPECT_EQ(colors.editorCaret, plain.editorCaret);
    EXPECT_EQ(colors.popupBackground, plain.popupBackground);
    EXPECT_EQ(colors.syntaxFlow, plain.syntaxFlow);
    EXPECT_EQ(colors.editorForeground, plain.editorForeground);

    preferences.theme = 0;
    EXPECT_EQ(MakeThemeColors(preferences).editorForeground, *wxRED);
}

/*
 * Checks that the command replaces both %s in capitals, with underscores for spaces and %23 for #.
 */
#include "app/WikiPage.h"

#include "app/Preferences.h"

TEST(AppWikiPage, PutsTheCommandIntoTheAddress) {
    Preferences preferences;
    SetCurrentPreferences(&preferences);
    preferences.wikiUrlTemplate = "https://wiki.test/%s?name=%s";
    EXPECT_EQ(WikiPageUrl("new: simp"), "https://wiki.test/NEW:_SIMP?name=NEW:_SIMP");
    EXPECT_EQ(WikiPageUrl("gnd#"), "https://wiki.test/GND%23?name=GND%23");
    // The global pointer must not outlive the local preferences.
    SetCurrentPreferences(nullptr);
}

#include "platform/Appearance.h"

#include <gtest/gtest.h>

#include <wx/settings.h>

TEST(PlatformAppearance, TheProgramsOwnThemeIsNotTakenForTheDesktops) {
    ASSERT_FALSE(SystemUsesDarkTheme());
    SetApplicationAppearance(1);
    EXPECT_TRUE(wxSystemSettings::GetAppearance().IsDark());
    EXPECT_FALSE(SystemUsesDarkTheme());
    SetApplicationAppearance(7);
    EXPECT_TRUE(wxSystemSettings::GetAppearance().IsDark());
    SetApplicationAppearance(2);
    EXPECT_FALSE(wxSystemSettings::GetAppearance().IsDark());
    EXPECT_FALSE(SystemUsesDarkTheme());
}

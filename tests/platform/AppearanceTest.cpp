#include "platform/Appearance.h"

#include <gtest/gtest.h>

#include <wx/frame.h>
#include <wx/settings.h>

TEST(PlatformAppearance, TheProgramsOwnThemeIsNotTakenForTheDesktops) {
    ASSERT_FALSE(SystemUsesDarkTheme());
    wxFrame window(nullptr, wxID_ANY, "");
    int told = 0;
    window.Bind(wxEVT_SYS_COLOUR_CHANGED, [&](wxSysColourChangedEvent&) { ++told; });
    SetApplicationAppearance(1);
    EXPECT_GE(told, 1);
    EXPECT_TRUE(wxSystemSettings::GetAppearance().IsDark());
    EXPECT_FALSE(SystemUsesDarkTheme());
    SetApplicationAppearance(7);
    EXPECT_TRUE(wxSystemSettings::GetAppearance().IsDark());
    SetApplicationAppearance(2);
    EXPECT_FALSE(wxSystemSettings::GetAppearance().IsDark());
    EXPECT_FALSE(SystemUsesDarkTheme());
}

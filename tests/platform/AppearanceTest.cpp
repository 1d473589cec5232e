/*
 * Checks how the look chosen for the program and the setting of the desktop act together, and that
 * fields grow with the font. The appearance, the desktop setting and the font resolution outlast a
 * single test, so each test chooses the appearance it needs and the last two put back the setting
 * they change.
 */
#include "platform/Appearance.h"

#include <gtest/gtest.h>
#include <gtk/gtk.h>

#include <wx/choice.h>
#include <wx/frame.h>
#include <wx/settings.h>
#include <wx/textctrl.h>

TEST(PlatformAppearance, TheProgramsOwnThemeIsNotTakenForTheDesktops) {
    // The desktop has to be light at the start, or the later checks could not tell its theme from
    // the program's.
    ASSERT_FALSE(SystemUsesDarkTheme());
    wxFrame window(nullptr, wxID_ANY, "");
    int told = 0;
    window.Bind(wxEVT_SYS_COLOUR_CHANGED, [&](wxSysColourChangedEvent&) { ++told; });
    SetApplicationAppearance(1);
    // One change may be announced more than once, so only the lower bound is checked.
    EXPECT_GE(told, 1);
    EXPECT_TRUE(wxSystemSettings::GetAppearance().IsDark());
    EXPECT_FALSE(SystemUsesDarkTheme());
    SetApplicationAppearance(7);
    EXPECT_TRUE(wxSystemSettings::GetAppearance().IsDark());
    SetApplicationAppearance(2);
    EXPECT_FALSE(wxSystemSettings::GetAppearance().IsDark());
    EXPECT_FALSE(SystemUsesDarkTheme());
}

TEST(PlatformAppearance, FollowsTheDesktopWhileTheProgramRuns) {
    const char* name = "org.gnome.desktop.interface";
    // g_settings_new ends the whole process when the schema is not installed, so it is looked up
    // first.
    GSettingsSchema* schema =
        g_settings_schema_source_lookup(g_settings_schema_source_get_default(), name, TRUE);
    if (!schema) GTEST_SKIP() << "a system without desktop settings";
    g_settings_schema_unref(schema);
    GSettings* desktop = g_settings_new(name);
    const auto isDarkAfter = [&](const char* scheme) {
        g_settings_set_string(desktop, "color-scheme", scheme);
        // The change arrives as an event, which has to be handled before the appearance is read.
        wxYield();
        return wxSystemSettings::GetAppearance().IsDark();
    };

    SetApplicationAppearance(2);
    EXPECT_TRUE(isDarkAfter("prefer-dark"));
    EXPECT_FALSE(isDarkAfter("default"));
    // With 2 the program follows the desktop; with 0 it stays light, though the desktop is still
    // reported as dark.
    SetApplicationAppearance(0);
    EXPECT_FALSE(isDarkAfter("prefer-dark"));
    EXPECT_TRUE(SystemUsesDarkTheme());
    isDarkAfter("default");
    g_object_unref(desktop);
}

TEST(PlatformAppearance, FieldsHoldLargeLetters) {
    SetApplicationAppearance(2);
    GtkSettings* settings = gtk_settings_get_default();
    for (const int size : {96, 144, 192, 240}) { // in dots per inch
        // GTK counts this setting in 1024ths of a dot per inch, so 96 becomes 98304.
        g_object_set(settings, "gtk-xft-dpi", size * 1024, nullptr);
        wxYield();
        wxFrame window(nullptr, wxID_ANY, "");
        const int letters = window.GetCharHeight();
        EXPECT_GT((new wxTextCtrl(&window, wxID_ANY))->GetBestSize().y, letters) << size;
        EXPECT_GT((new wxChoice(&window, wxID_ANY))->GetBestSize().y, letters) << size;
    }
    gtk_settings_reset_property(settings, "gtk-xft-dpi");
    wxYield();
}

#include "platform/Appearance.h"

#include <cstring>

#include <gtk/gtk.h>

#include <wx/settings.h>

namespace {

constexpr const char* preferDark = "gtk-application-prefer-dark-theme";
constexpr const char* themeName = "gtk-theme-name";
constexpr const char* colourScheme = "color-scheme";

// What the desktop's theme was when the program put its own appearance over it.
bool appearanceForced = false;
bool themeWasDark = false;

bool followsDesktop = false;

void OnDesktopChanged(GSettings*, char*, gpointer) {
    if (followsDesktop) SetApplicationAppearance(2);
}

// Newer desktops leave the theme light and only state the user's wish. Null where the desktop knows no
// wishes.
GSettings* OpenDesktopWishes() {
    GSettingsSchema* schema = g_settings_schema_source_lookup(g_settings_schema_source_get_default(),
                                                              "org.gnome.desktop.interface", TRUE);
    if (!schema) return nullptr;
    GSettings* wishes = nullptr;
    if (g_settings_schema_has_key(schema, colourScheme)) {
        wishes = g_settings_new_full(schema, nullptr, nullptr);
        g_signal_connect(wishes, "changed::color-scheme", G_CALLBACK(OnDesktopChanged), nullptr);
    }
    g_settings_schema_unref(schema);
    return wishes;
}

bool DesktopAsksForDark() {
    static GSettings* const wishes = OpenDesktopWishes();
    if (!wishes) return false;
    char* scheme = g_settings_get_string(wishes, colourScheme);
    const bool dark = std::strcmp(scheme, "prefer-dark") == 0;
    g_free(scheme);
    return dark;
}

bool DesktopThemeIsDark() {
    return appearanceForced ? themeWasDark : wxSystemSettings::GetAppearance().IsDark();
}

// The toolkit keeps room for scroll bars also where they lie over the content, as a strip that nobody paints.
void ShowScrollBars(GtkSettings* settings) {
    g_object_set(settings, "gtk-overlay-scrolling", FALSE, nullptr);
}

// Text views whose lines are all shorter than the window would show a shadow at their right edge, and small
// buttons have no room around their text. The toolkit makes text fields lower the larger the letters are, and
// choices without a text as low as if all letters were small: the heights here hold letters of any size.
constexpr char ownStyle[] = "scrolledwindow overshoot { background: none; }"
                            "button > label { margin-left: 5px; margin-right: 5px; }"
                            "widget > entry { min-height: 1.3em; padding-top: 4px; padding-bottom: 3px; }"
                            "combobox cellview { min-height: 1.25em; }";

void ApplyOwnStyle() {
    static GtkCssProvider* style = nullptr;
    if (style) return;
    style = gtk_css_provider_new();
    gtk_css_provider_load_from_data(style, ownStyle, -1, nullptr);
    gtk_style_context_add_provider_for_screen(gdk_screen_get_default(), GTK_STYLE_PROVIDER(style),
                                              GTK_STYLE_PROVIDER_PRIORITY_APPLICATION);
}

// The toolkit takes over the new colours when it hears of a new theme.
void AnnounceTheme(GtkSettings* settings) {
    g_object_notify(G_OBJECT(settings), themeName);
}

// Some themes are light or dark only. One that comes with the toolkit is both.
void ForceAppearance(GtkSettings* settings, bool dark) {
    g_object_set(settings, preferDark, dark ? TRUE : FALSE, nullptr);
    AnnounceTheme(settings);
    if (wxSystemSettings::GetAppearance().IsDark() != dark)
        g_object_set(settings, themeName, "Adwaita", nullptr);
}

} // namespace

bool SystemUsesDarkTheme() {
    if (!gtk_settings_get_default()) return false;
    return DesktopThemeIsDark() || DesktopAsksForDark();
}

void SetApplicationAppearance(int theme) {
    GtkSettings* settings = gtk_settings_get_default();
    if (!settings || theme < 0 || theme > 2) return;
    ShowScrollBars(settings);
    ApplyOwnStyle();
    followsDesktop = theme == 2;
    gtk_settings_reset_property(settings, themeName);
    if (followsDesktop) {
        gtk_settings_reset_property(settings, preferDark);
        AnnounceTheme(settings);
        appearanceForced = false;
        if (DesktopThemeIsDark() || !DesktopAsksForDark()) return;
        theme = 1;
    }
    themeWasDark = DesktopThemeIsDark();
    appearanceForced = true;
    ForceAppearance(settings, theme == 1);
}

/*
 * Hands the zoom of the preferences to the panel's font and filters out repeated visibility
 * reports.
 */
#include "window/ToolPanel.h"

#include "app/Preferences.h"

void ToolPanel::ApplyPreferences() {
    SetFontSize(CurrentPreferences().zoomLevel);
}

void ToolPanel::SetShown(bool shown) {
    if (shown == isShown) return;
    isShown = shown;
    OnShown(shown);
}

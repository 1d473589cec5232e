#include "window/ListColours.h"

#include <wx/window.h>

#include "app/ThemeColors.h"

void ApplyListColours(wxWindow& list, const ThemeColors& colours) {
    list.SetBackgroundColour(ColourOr(colours.listBackground, wxSYS_COLOUR_WINDOW));
    list.SetForegroundColour(ColourOr(colours.listForeground, wxSYS_COLOUR_WINDOWTEXT));
    list.Refresh();
}

/*
 * Colours a whole tree of windows. ApplyPanelColours goes down from a panel, stops at the controls
 * that keep their own look, and leaves lists and text fields to ApplyListColours.
 */
#include "window/ListColours.h"

#include <wx/button.h>
#include <wx/infobar.h>
#include <wx/listctrl.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>

#include "app/ThemeColors.h"

void ApplyListColours(wxWindow& list, const ThemeColors& colours) {
    list.SetBackgroundColour(ColourOr(colours.listBackground, wxSYS_COLOUR_WINDOW));
    list.SetForegroundColour(ColourOr(colours.listForeground, wxSYS_COLOUR_WINDOWTEXT));
    // The titles of the columns would keep the colour of the theme in which the list was made.
    if (wxWindow* titles = wxWindow::FindWindowByName("wxlistctrlcolumntitles", &list))
        titles->SetForegroundColour(ColourOr(colours.panelForeground, wxSYS_COLOUR_BTNTEXT));
    list.Refresh();
}

void ApplyPanelColours(wxWindow& panel, const ThemeColors& colours) {
    // Returning here also leaves out whatever lies inside such a control, since children are
    // visited only at the end.
    if (dynamic_cast<wxStyledTextCtrl*>(&panel) || dynamic_cast<wxButton*>(&panel) ||
        dynamic_cast<wxInfoBar*>(&panel))
        return;
    // Tested before the walk, so that the inner windows of a list don't get the panel's colours.
    if (dynamic_cast<wxListCtrl*>(&panel) || dynamic_cast<wxTextCtrl*>(&panel))
        return ApplyListColours(panel, colours);
    panel.SetBackgroundColour(colours.panelBackground);
    panel.SetForegroundColour(colours.panelForeground);
    for (wxWindow* child : panel.GetChildren())
        ApplyPanelColours(*child, colours);
}

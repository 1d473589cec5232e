/*
 * Gives the theme a yellow panel foreground and counts the list's child windows that take it.
 */
#include "window/ListColours.h"

#include <algorithm>

#include <gtest/gtest.h>

#include <wx/wx.h>

#include <wx/listctrl.h>

#include "app/ThemeColors.h"

TEST(WindowListColours, TheTitlesOfColumnsFollowTheTheme) {
    auto* frame = new wxFrame(nullptr, wxID_ANY, "");
    auto* list = new wxListView(frame);
    list->AppendColumn("Name");
    ThemeColors colours(1);
    colours.panelForeground = *wxYELLOW;
    ApplyListColours(*list, colours);

    std::vector<wxColour> found;
    for (const wxWindow* part : list->GetChildren())
        found.push_back(part->GetForegroundColour());
    // Exactly one match is wanted: the row of titles is a child window with its own colour.
    EXPECT_EQ(std::ranges::count(found, *wxYELLOW), 1);
    delete frame;
}

#pragma once

#include <wx/dc.h>
#include <wx/htmllbox.h>
#include <wx/settings.h>

#include "app/ThemeColors.h"
#include "window/PlainKey.h"

// A list of HTML texts in the colours of the theme: the toolkit's own draws them black.
class VariableList : public wxSimpleHtmlListBox {
public:
    explicit VariableList(wxWindow* parent) : wxSimpleHtmlListBox(parent, wxID_ANY) {
        Bind(wxEVT_KEY_DOWN, &VariableList::OnKeyDown, this);
    }

private:
    // With these keys the toolkit selects a row even where none is, and crashes.
    void OnKeyDown(wxKeyEvent& event) {
        const int key = PlainKey(event.GetKeyCode());
        const bool selectsRow = key == WXK_HOME || key == WXK_END || key == WXK_PAGEUP || key == WXK_PAGEDOWN;
        event.Skip(!selectsRow || GetItemCount() > 0);
    }
    wxString OnGetItemMarkup(std::size_t item) const override {
        return "<font color=\"" + HtmlColour(GetForegroundColour()) + "\">" + OnGetItem(item) + "</font>";
    }
    // The desktop's own background of a selection without the keyboard suits no theme of the program.
    void OnDrawBackground(wxDC& dc, const wxRect& place, std::size_t item) const override {
        if (!IsSelected(item)) return;
        dc.SetPen(*wxTRANSPARENT_PEN);
        dc.SetBrush(wxSystemSettings::GetColour(wxSYS_COLOUR_HIGHLIGHT));
        dc.DrawRectangle(place);
    }
    wxColour GetSelectedTextColour(const wxColour&) const override {
        return wxSystemSettings::GetColour(wxSYS_COLOUR_HIGHLIGHTTEXT);
    }
    wxColour GetSelectedTextBgColour(const wxColour&) const override {
        return wxSystemSettings::GetColour(wxSYS_COLOUR_HIGHLIGHT);
    }
};

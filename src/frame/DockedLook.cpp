/*
 * Draws notebook tabs and pane captions flat and in system colours, on top of the default art of
 * wxAUI. For a row of tabs the background comes first and also clears the old places of the close
 * signs; each tab drawn after it sets its own again. DrawTab takes its width from GetTabSize, so
 * that measuring and drawing agree. Tabs and pane captions share the drawing of the close sign.
 */
#include "frame/DockedLook.h"

#include <algorithm>
#include <map>

#include <wx/aui/auibook.h>
#include <wx/aui/dockart.h>
#include <wx/control.h>
#include <wx/dcscreen.h>
#include <wx/settings.h>

#include "app/ThemeColors.h"

namespace {

constexpr int longestCaption = 40; // characters of average width
constexpr int padding = 8;
constexpr int signSize = 16; // of the area that closes a tab
constexpr int accentHeight = 2;

wxColour SystemColour(wxSystemColour colour) {
    return wxSystemSettings::GetColour(colour);
}

void Fill(wxDC& dc, const wxRect& rect, const wxColour& colour) {
    dc.SetPen(*wxTRANSPARENT_PEN);
    dc.SetBrush(wxBrush(colour));
    dc.DrawRectangle(rect);
}

// A thin cross; the mouse over it lights it up.
void DrawCloseSign(wxDC& dc, const wxWindow& window, const wxRect& area, int state, const wxColour& colour,
                   const wxColour& background) {
    if (state & (wxAUI_BUTTON_STATE_HOVER | wxAUI_BUTTON_STATE_PRESSED))
        Fill(dc, area, BlendColour(colour, background, 0.2));
    const int arm = window.FromDIP(4);
    const wxPoint middle(area.x + area.width / 2, area.y + area.height / 2);
    dc.SetPen(wxPen(colour, window.FromDIP(1)));
    // DrawLine leaves out its end point, hence the extra pixel: with an arm of 4 the line runs
    // from -4 to +4 around the middle.
    dc.DrawLine(middle.x - arm, middle.y - arm, middle.x + arm + 1, middle.y + arm + 1);
    dc.DrawLine(middle.x - arm, middle.y + arm, middle.x + arm + 1, middle.y - arm - 1);
}

// The first tab for which there is no room keeps the place of its close sign. A click there, on another tab,
// would close that one.
struct TabRow : wxAuiTabContainer {
    // An empty rectangle contains no point, so a click can't hit a sign until DrawTab has placed
    // it anew. The protected array is reached through a member pointer named in the derived class.
    static void ForgetCloseSigns(wxAuiTabContainer& row) {
        auto& signs = row.*&TabRow::m_tabCloseButtons;
        for (size_t i = 0; i < signs.GetCount(); ++i)
            signs[i].rect = wxRect();
    }
};

class TabArt : public wxAuiDefaultTabArt {
public:
    // With one font for both states, a tab keeps its width when it is selected.
    TabArt() { SetSelectedFont(m_normalFont), SetMeasuringFont(m_normalFont); }
    wxAuiTabArt* Clone() override { return new TabArt(*this); }

    // The tabs are drawn after it, with their close signs.
    void DrawBackground(wxDC& dc, wxWindow* window, const wxRect& rect) override {
        // wxAuiTabCtrl is a window and a tab container at once, hence the cast across; any other
        // window is merely painted.
        if (auto* row = dynamic_cast<wxAuiTabContainer*>(window)) TabRow::ForgetCloseSigns(*row);
        Fill(dc, rect, SystemColour(wxSYS_COLOUR_BTNFACE));
        dc.SetPen(wxPen(SystemColour(wxSYS_COLOUR_BTNSHADOW)));
        dc.DrawLine(rect.GetLeft(), rect.GetBottom(), rect.GetRight() + 1, rect.GetBottom());
    }

    // The close sign counts for every tab, so that the last one is never cut off.
    wxSize GetTabSize(wxDC& dc, wxWindow* window, const wxString& caption, const wxBitmapBundle&, bool, int,
                      int* extent) override {
        dc.SetFont(m_normalFont);
        // Only a caption that is not in the map yet is shortened and measured.
        const auto [measured, isNew] = captionSizes.try_emplace(caption);
        if (isNew) measured->second = dc.GetTextExtent(Shortened(dc, caption));
        // At a scale of 100 percent, a text 100 wide makes a tab of 100 + 2 * 8 + 16 = 132.
        const wxSize text = measured->second;
        *extent = text.x + window->FromDIP(2 * padding + signSize);
        // The close sign sets the least height: a text 15 high gives 16 + 8 = 24 at a scale of 100
        // percent.
        return {*extent, std::max(text.y, window->FromDIP(signSize)) + window->FromDIP(padding)};
    }

    // GetTabSize has to come first: it also selects the font that Shortened and GetCharHeight rely
    // on, and fills in the extent.
    void DrawTab(wxDC& dc, wxWindow* window, const wxAuiNotebookPage& page, const wxRect& room,
                 int closeState, wxRect* tab, wxRect* button, int* extent) override {
        const int width =
            GetTabSize(dc, window, page.caption, page.bitmap, page.active, closeState, extent).x;
        *tab = {room.x, room.y, width, room.height};
        // With less room than the tab is wide, the drawing ends at the room's edge, while the
        // rectangles handed back still follow the full width.
        const wxDCClipper clip(dc, wxRect(room.x, room.y, std::min(width, room.width), room.height));

        const wxColour background = SystemColour(page.active ? wxSYS_COLOUR_WINDOW : wxSYS_COLOUR_BTNFACE);
        wxColour foreground = SystemColour(page.active ? wxSYS_COLOUR_WINDOWTEXT : wxSYS_COLOUR_BTNTEXT);
        if (!page.active && !page.hover) foreground = BlendColour(foreground, background, 0.7);
        // Other tabs need no filling, since DrawBackground has painted the row in their colour.
        if (page.active) {
            Fill(dc, *tab, background);
            Fill(dc, {tab->x, tab->y, width, window->FromDIP(accentHeight)},
                 SystemColour(wxSYS_COLOUR_HIGHLIGHT));
        }

        const wxString text = Shortened(dc, page.caption);
        dc.SetTextForeground(foreground);
        dc.DrawText(text, tab->x + window->FromDIP(padding), tab->y + (tab->height - dc.GetCharHeight()) / 2);
        // In a tab that starts at 0 and is 132 wide, the sign covers 112 to 127, half a padding
        // from the right edge, and the text ends at 108.
        const int size = window->FromDIP(signSize);
        *button = {tab->GetRight() + 1 - size - window->FromDIP(padding) / 2,
                   tab->y + (tab->height - size) / 2, size, size};
        if (closeState != wxAUI_BUTTON_STATE_HIDDEN)
            DrawCloseSign(dc, *window, *button, closeState, foreground, background);
    }

private:
    // The cut is in the middle, so the start and the end of a long caption stay readable. The
    // limit depends on the font selected in the dc, which callers must set before.
    static wxString Shortened(const wxDC& dc, const wxString& caption) {
        return wxControl::Ellipsize(caption, dc, wxELLIPSIZE_MIDDLE, longestCaption * dc.GetCharWidth());
    }

    // The toolkit asks for all of them at each step towards a tab that is out of view.
    std::map<wxString, wxSize> captionSizes;
};

class DockArt : public wxAuiDefaultDockArt {
public:
    // A call of UpdateColoursFromSystem in the base constructor would not reach the override
    // below, so the colours are taken here. There is no window yet, so the screen serves to
    // measure the font, and the caption becomes at least one line high.
    DockArt() {
        TakeColours();
        wxScreenDC screen;
        screen.SetFont(m_captionFont);
        m_captionSize = std::max(m_captionSize, screen.GetCharHeight());
    }
    wxAuiDockArt* Clone() override { return new DockArt(*this); }
    void UpdateColoursFromSystem() override {
        // The base class sets its own colours, so TakeColours has to come after it.
        wxAuiDefaultDockArt::UpdateColoursFromSystem();
        TakeColours();
    }
    void DrawPaneButton(wxDC& dc, wxWindow* window, int button, int state, const wxRect& rect,
                        wxAuiPaneInfo& pane) override {
        if (button != wxAUI_BUTTON_CLOSE)
            return wxAuiDefaultDockArt::DrawPaneButton(dc, window, button, state, rect, pane);
        DrawCloseSign(dc, *window, rect, state, m_inactiveCaptionTextColour, m_inactiveCaptionColour);
    }

private:
    // Active and inactive captions look the same, which is why DrawPaneButton can use the inactive
    // colours for both.
    void TakeColours() {
        m_gradientType = wxAUI_GRADIENT_NONE;
        m_activeCaptionColour = m_inactiveCaptionColour = SystemColour(wxSYS_COLOUR_BTNFACE);
        m_activeCaptionTextColour = m_inactiveCaptionTextColour = SystemColour(wxSYS_COLOUR_BTNTEXT);
        m_borderPen = wxPen(SystemColour(wxSYS_COLOUR_BTNSHADOW));
    }
};

} // namespace

wxAuiTabArt* MakeTabArt() {
    return new TabArt;
}

wxAuiDockArt* MakeDockArt() {
    return new DockArt;
}

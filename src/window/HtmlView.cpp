#include "window/HtmlView.h"

#include <wx/app.h>
#include <wx/clipbrd.h>

#include "window/Clipboard.h"

HtmlView::HtmlView(wxWindow* parent, const wxSize& size, long style)
    : wxHtmlWindow(parent, wxID_ANY, wxDefaultPosition, size, style) {
    // Marking text turns the toolkit to what the middle button pastes, and all that is copied would go there.
    const auto turnBack = [](wxMouseEvent& event) {
        event.Skip();
        wxTheApp->CallAfter([] { wxTheClipboard->UsePrimarySelection(false); });
    };
    Bind(wxEVT_LEFT_UP, turnBack);
    Bind(wxEVT_LEFT_DCLICK, turnBack);
    // With the third click the toolkit would copy the line over what the user has copied.
    Bind(wxEVT_LEFT_DOWN, [this](wxMouseEvent& event) {
        constexpr int longestPause = 200; // milliseconds, the toolkit's own
        if (wxGetLocalTimeMillis() - m_lastDoubleClick > longestPause) return event.Skip();
        SelectLine(CalcUnscrolledPosition(event.GetPosition()));
        CopySelection(Primary);
    });
    // The toolkit waits until the key goes up, and then copies nothing when Ctrl has gone up before.
    Bind(wxEVT_KEY_DOWN, [this](wxKeyEvent& event) {
        event.Skip();
        if (event.GetKeyCode() == 'C' && event.GetModifiers() == wxMOD_CONTROL)
            CopyToClipboard(SelectionToText());
    });
}

#include "window/HtmlView.h"

#include <wx/app.h>
#include <wx/clipbrd.h>
#include <wx/weakref.h>

#include "window/Clipboard.h"

namespace {

bool StandSideBySide(const wxHtmlCell& one, const wxHtmlCell& other) {
    return one.GetPosY() < other.GetPosY() + other.GetHeight() &&
           other.GetPosY() < one.GetPosY() + one.GetHeight();
}

wxString SeparatorBetween(const wxHtmlCell& before, const wxHtmlCell& after) {
    if (before.GetParent() == after.GetParent()) return "";
    for (const wxHtmlCell* one = &before; one; one = one->GetParent())
        for (const wxHtmlCell* other = &after; other; other = other->GetParent())
            if (one->GetParent() == other->GetParent()) return StandSideBySide(*one, *other) ? "\t" : "\n";
    return "\n";
}

} // namespace

HtmlView::HtmlView(wxWindow* parent, const wxSize& size, long style)
    : wxHtmlWindow(parent, wxID_ANY, wxDefaultPosition, size, style) {
    // Marking text turns the toolkit to what the middle button pastes, and all that is copied would go there.
    const auto turnBack = [this](wxMouseEvent& event) {
        event.Skip();
        wxTheApp->CallAfter([view = wxWeakRef<HtmlView>(this)] {
            wxTheClipboard->UsePrimarySelection(true);
            if (view) CopyToClipboard(view->MarkedText());
            wxTheClipboard->UsePrimarySelection(false);
        });
    };
    Bind(wxEVT_LEFT_UP, turnBack);
    Bind(wxEVT_LEFT_DCLICK, turnBack);
    // With the third click the toolkit would copy the line over what the user has copied.
    Bind(wxEVT_LEFT_DOWN, [this](wxMouseEvent& event) {
        constexpr int longestPause = 200; // milliseconds, the toolkit's own
        if (wxGetLocalTimeMillis() - m_lastDoubleClick > longestPause) return event.Skip();
        SelectLine(CalcUnscrolledPosition(event.GetPosition()));
    });
    // The toolkit waits until the key goes up, and then copies nothing when Ctrl has gone up before.
    Bind(wxEVT_KEY_DOWN, [this](wxKeyEvent& event) {
        event.Skip();
        if (event.GetKeyCode() == 'C' && event.GetModifiers() == wxMOD_CONTROL) CopyToClipboard(MarkedText());
    });
    Bind(wxEVT_TEXT_COPY, [this](wxClipboardTextEvent&) { CopyToClipboard(MarkedText()); });
}

wxString HtmlView::MarkedText() const {
    wxString text;
    if (!m_selection) return text;
    const wxHtmlCell* last = nullptr;
    wxHtmlTerminalCellsInterator cell(m_selection->GetFromCell(), m_selection->GetToCell());
    for (; cell; ++cell) {
        if (last) text += SeparatorBetween(*last, **cell);
        text += cell->ConvertToText(m_selection);
        last = *cell;
    }
    return text;
}

#include "window/WrappedText.h"

#include <algorithm>

#include <wx/scrolwin.h>
#include <wx/textwrapper.h>

namespace {

class LineCollector : public wxTextWrapper {
public:
    wxString text;

private:
    void OnOutputLine(const wxString& line) override { text += line; }
    void OnNewLine() override { text += '\n'; }
};

} // namespace

wxString WrapLines(wxWindow& window, const wxString& text, int width) {
    LineCollector lines;
    lines.Wrap(&window, text, width);
    return lines.text;
}

WrappedText::WrappedText(wxWindow* parent, long alignment)
    : wxStaticText(parent, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxST_NO_AUTORESIZE | alignment) {
    SetMinSize(wxSize(1, -1)); // else the window could not become narrower
    Bind(wxEVT_SIZE, [this](wxSizeEvent& event) {
        event.Skip();
        const int newWidth = event.GetSize().GetWidth();
        if (room != GetParent()->GetSize()) widest = 0;
        room = GetParent()->GetSize();
        // Its own lines can bring the page's scroll bar and take it away again, for ever.
        if (newWidth == width || (newWidth > width && newWidth <= widest)) return;
        width = newWidth;
        widest = std::max(widest, width);
        CallAfter(&WrappedText::WrapToWidth); // the sizer is still at work
    });
}

void WrappedText::ShowText(const wxString& newText) {
    text = newText;
    widest = 0;
    WrapToWidth();
}

void WrappedText::WrapToWidth() {
    SetLabelText(text);
    if (width > 1) Wrap(width);
    InvalidateBestSize();
    // Else a low page would press its parts together instead of scrolling.
    if (auto* page = dynamic_cast<wxScrolledWindow*>(GetParent())) page->FitInside();
    GetParent()->Layout();
}

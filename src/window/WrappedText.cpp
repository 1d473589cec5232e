#include "window/WrappedText.h"

WrappedText::WrappedText(wxWindow* parent)
    : wxStaticText(parent, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxST_NO_AUTORESIZE) {
    SetMinSize(wxSize(1, -1)); // else the window could not become narrower
    Bind(wxEVT_SIZE, [this](wxSizeEvent& event) {
        event.Skip();
        if (event.GetSize().GetWidth() == width) return;
        width = event.GetSize().GetWidth();
        CallAfter(&WrappedText::WrapToWidth); // the sizer is still at work
    });
}

void WrappedText::ShowText(const wxString& newText) {
    text = newText;
    WrapToWidth();
}

void WrappedText::WrapToWidth() {
    SetLabelText(text);
    if (width > 1) Wrap(width);
    InvalidateBestSize();
    GetParent()->Layout();
}

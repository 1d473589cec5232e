/*
 * Gives tool windows a common frame: a panel for the contents, a size that fits the display, and a
 * choice between hiding and destroying on close. Derived windows fill the panel before they are
 * shown, since Show lays it out.
 */
#include "window/PopupFrame.h"

#include <wx/checkbox.h>
#include <wx/display.h>
#include <wx/panel.h>
#include <wx/textctrl.h>

#include "app/ThemeColors.h"
#include "window/WindowHelpers.h"

PopupFrame::PopupFrame(wxWindow* parent, const wxString& title, const wxSize& size, WhenClosed whenClosed,
                       long style)
    : wxFrame(parent, wxID_ANY, title, wxDefaultPosition, wxDefaultSize, style), panel(new wxPanel(this)) {
    SetAppIcon(*this);
    wxSize fitting = FromDIP(size);
    // Each dimension is cut on its own: a height of 900 on a display with 800 free becomes 800,
    // while the width stays. Without a parent, the frame's own display counts.
    fitting.DecTo(wxDisplay(parent ? parent : this).GetClientArea().GetSize());
    SetSize(fitting);
    if (whenClosed == WhenClosed::Hide) HideWhenClosed(*this); // else the toolkit destroys it
}

void PopupFrame::ApplyTheme(const ThemeColors& colours) {
    panel->SetBackgroundColour(colours.panelBackground);
    panel->SetForegroundColour(colours.panelForeground);
    Refresh();
}

bool PopupFrame::Show(bool show) {
    // The panel had its size before its contents.
    if (show) panel->Layout();
    return wxFrame::Show(show);
}

void PopupFrame::SetStayOnTop(bool stay) {
    const long style = GetWindowStyleFlag();
    SetWindowStyleFlag(stay ? style | wxSTAY_ON_TOP : style & ~wxSTAY_ON_TOP);
}

wxCheckBox* PopupFrame::MakeStayOnTopBox() {
    auto* box = new wxCheckBox(panel, wxID_ANY, "Always on Top");
    box->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent& event) { SetStayOnTop(event.IsChecked()); });
    return box;
}

void PopupFrame::FocusField(wxTextCtrl& field) {
    // The call runs from the event loop later and holds only a reference, so the field must still
    // exist by then.
    CallAfter([&field] {
        field.SetFocus();
        field.SelectAll();
    });
}

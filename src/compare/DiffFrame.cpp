/*
 * Puts a DiffView into a popup window and passes texts, titles and theme on to it.
 */
#include "compare/DiffFrame.h"

#include <wx/checkbox.h>
#include <wx/sizer.h>

#include "window/IAppFrame.h"

DiffFrame::DiffFrame(IAppFrame& appFrame)
    : PopupFrame(appFrame.GetFrameWindow(), "Compare Files", wxSize(1100, 700)),
      view(new DiffView(panel, appFrame)) {
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(view, 1, wxEXPAND);
    panel->SetSizer(sizer);
    auto* stayOnTop = MakeStayOnTopBox();
    // The box joins the view's own status row, and a sizer lays out children of the window it
    // belongs to, so the view has to become its parent first.
    stayOnTop->Reparent(view);
    view->statusRow->Add(stayOnTop, 0, wxALIGN_CENTRE_VERTICAL);
}

void DiffFrame::SetFiles(const wxString& leftText, const wxString& leftTitle, const wxString& rightText,
                         const wxString& rightTitle, GameVersion game) {
    // Set before SetTexts, which picks the syntax by it.
    view->game = game;
    SetTitle("Compare: " + leftTitle + " vs " + rightTitle);
    view->SetTexts(leftText, leftTitle, rightText, rightTitle);
}

void DiffFrame::ApplyTheme(const ThemeColors& colours) {
    view->ApplyTheme(colours);
}

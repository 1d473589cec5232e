/*
 * Helpers that windows share: their icon, closing and place on the displays, sizes that follow the
 * display's scale and the font, and the opening of dropped files.
 */
#include "window/WindowHelpers.h"

#include <algorithm>

#include <wx/display.h>
#include <wx/frame.h>
#include <wx/wrapsizer.h>

#include "window/AppIcon.h"
#include "window/IAppFrame.h"
#include "window/ScreenPlacement.h"

void SetAppIcon(wxTopLevelWindow& window) {
    window.SetIcons(AppIcons());
}

void HideWhenClosed(wxTopLevelWindow& window) {
    window.Bind(wxEVT_CLOSE_WINDOW, [&window](wxCloseEvent& event) {
        // A close that cannot be refused must really end the window; hiding it would leave it
        // alive.
        if (!event.CanVeto()) {
            window.Destroy();
            return;
        }
        event.Veto();
        window.Hide();
    });
}

void FitFrameToDisplay(wxTopLevelWindow& window) {
    std::vector<wxRect> displays;
    for (unsigned int i = 0; i < wxDisplay::GetCount(); ++i)
        displays.push_back(wxDisplay(i).GetClientArea());
    if (displays.empty()) return;

    int home = wxDisplay::GetFromWindow(&window);
    // The window touches no display, so its top left corner is tried; if that fails too, the first
    // display is taken.
    if (home == wxNOT_FOUND) home = wxDisplay::GetFromPoint(window.GetPosition());
    const wxRect place = window.GetRect();
    const wxRect fitted =
        ScreenPlacement::FitWindow(place, displays, std::max(home, 0), window.FromDIP(wxSize(80, 24)));
    if (fitted != place) window.SetSize(fitted);
}

wxSizerFlags InRow(const wxWindow& window, int gap) {
    return wxSizerFlags().CentreVertical().Border(wxRIGHT, window.FromDIP(gap));
}

int TextWidth(const wxWindow& window, int width) {
    constexpr int usualHeight = 17;
    // With letters 34 pixels high, a width of 100 becomes at least 200 pixels.
    return std::max(window.FromDIP(width), width * window.GetCharHeight() / usualHeight);
}

wxSizer* NewButtonRow() {
    return new wxWrapSizer(wxHORIZONTAL, wxREMOVE_LEADING_SPACES);
}

void OpenDroppedFiles(IAppFrame& appFrame, const wxArrayString& paths) {
    // The paths are copied because the handler runs after this call has returned; appFrame is a
    // reference and must still exist then.
    appFrame.GetFrameWindow()->CallAfter([&appFrame, paths] {
        for (const wxString& path : paths)
            appFrame.OpenFile(path);
    });
}

bool CaosFileDropTarget::OnDropFiles(wxCoord, wxCoord, const wxArrayString& paths) {
    OpenDroppedFiles(appFrame, paths);
    return true;
}

/*
 * Starts wxWidgets for a single message, with stderr as the fallback.
 */
#include "app/StandaloneMessage.h"

#include <cstdio>

#include <wx/app.h>
#include <wx/init.h>
#include <wx/msgdlg.h>

int ShowStandaloneMessage(const wxString& text, const wxString& caption, long style) {
    // The application object must be set before wxInitialize, which sets up the one it finds.
    wxApp::SetInstance(new wxApp);
    if (wxInitialize()) return wxMessageBox(text, caption, style);
    std::fprintf(stderr, "%s\n", text.utf8_str().data()); // no display
    return wxCANCEL;
}

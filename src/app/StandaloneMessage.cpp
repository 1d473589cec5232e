#include "app/StandaloneMessage.h"

#include <cstdio>

#include <wx/app.h>
#include <wx/init.h>
#include <wx/msgdlg.h>

#include "app/ProductInfo.h"

int ShowStandaloneMessage(const wxString& text, const wxString& caption, long style) {
    wxApp::SetInstance(new wxApp);
    if (wxInitialize()) return wxMessageBox(text, caption, style);
    std::fprintf(stderr, "%s\n", text.utf8_str().data()); // no display
    return wxCANCEL;
}

void ShowCrashMessage(const wxString& reportPath) {
    wxString text = "Crash report saved to:\n\n" + reportPath;
    if (ProductInfo::supportAddress[0])
        text += wxString::Format(
            "\n\nPlease email the report to %s and describe what you were doing when %s crashed.",
            ProductInfo::supportAddress, ProductInfo::name);
    ShowStandaloneMessage(text, wxString::Format("%s Crash", ProductInfo::title), wxOK | wxICON_ERROR);
}

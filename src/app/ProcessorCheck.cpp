/*
 * Ends the program at start-up, after a message, when the processor lacks what the build requires.
 * Builds without that requirement refuse only when an environment variable forces it, which lets
 * the message be tried anywhere.
 */
#include "app/ProcessorCheck.h"

#include <cstdlib>
#include <cstring>

#include <unistd.h>

#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/ProductInfo.h"
#include "app/StandaloneMessage.h"

namespace {

bool IsRefused() {
    const char* forced = std::getenv("CREATURES_CPUCHECK_FORCE_FAIL");
    if (forced && std::strcmp(forced, "1") == 0) return true;
#ifdef DOVODIRO_REQUIRE_AVX2
    __builtin_cpu_init(); // the check runs before the compiler's own constructors
    // This level asks for more than AVX2, FMA and BMI2 among others.
    return !__builtin_cpu_supports("x86-64-v3");
#else
    return false;
#endif
}

void ShowMessage() {
    const wxString page = ProductInfo::downloadPage;
    wxString text =
        wxString::Format("This version of %s needs a processor with AVX2 (most PCs from 2013 onward).\n"
                         "Please download the compatibility version",
                         ProductInfo::name);
    if (page.empty()) {
        ShowStandaloneMessage(text + ".", ProductInfo::name, wxOK | wxICON_ERROR);
        return;
    }
    text += " from " + page + ".\n\nOpen the download page?";
    if (ShowStandaloneMessage(text, ProductInfo::name, wxYES_NO | wxICON_ERROR) == wxYES)
        wxLaunchDefaultBrowser(page);
}

} // namespace

void StartupProcessorCheck() {
    if (!IsRefused()) return;
    ShowMessage();
    // Unlike exit, this runs no static destructors or exit handlers.
    _exit(1);
}

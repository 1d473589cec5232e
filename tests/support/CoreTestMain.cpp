#include <cstdlib>

#include <gtest/gtest.h>

#include <wx/app.h>
#include <wx/image.h>
#include <wx/init.h>

#include "support/FailedAssertions.h"
#include "support/TemporaryHome.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    // With a display, each crash that a test makes would start these tests again to show its message.
    for (const char* display : {"DISPLAY", "WAYLAND_DISPLAY"})
        unsetenv(display);
    ReportFailedAssertions();
    TemporaryHome home;
    wxApp::SetInstance(new wxAppConsole);
    wxInitializer toolkit(argc, argv);
    wxInitAllImageHandlers();
    return RUN_ALL_TESTS();
}

#include <gtest/gtest.h>

#include <wx/app.h>
#include <wx/image.h>
#include <wx/init.h>

#include "support/FailedAssertions.h"
#include "support/TemporaryHome.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    ReportFailedAssertions();
    TemporaryHome home;
    wxApp::SetInstance(new wxAppConsole);
    wxInitializer toolkit(argc, argv);
    wxInitAllImageHandlers();
    return RUN_ALL_TESTS();
}

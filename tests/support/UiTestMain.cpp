#include <gtest/gtest.h>

#include <wx/wx.h>

#include "support/FailedAssertions.h"
#include "support/TemporaryHome.h"

namespace {

// Runs all tests inside a running event loop, as the program's windows expect it.
class TestApp : public wxApp {
public:
    bool OnInit() override {
        SetAppName("Naro");
        wxInitAllImageHandlers();
        SetExitOnFrameDelete(false);
        CallAfter([this] {
            result = RUN_ALL_TESTS();
            ExitMainLoop();
        });
        return true;
    }
    int OnRun() override {
        wxApp::OnRun();
        return result;
    }
    int result = 1;
};

} // namespace

wxIMPLEMENT_APP_NO_MAIN(TestApp);

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    ReportFailedAssertions();
    TemporaryHome home;
    wxSetEnv("GSETTINGS_BACKEND", "memory"); // the desktop's settings stay as they are
    return wxEntry(argc, argv);
}

/*
 * Redirects HOME, the XDG folders and the settings backend before the event loop starts, then runs
 * all tests inside that loop as its callback.
 */
#include <gtest/gtest.h>

#include "platform/DefaultButton.h"
#include "support/EventLoop.h"
#include "support/FailedAssertions.h"
#include "support/TemporaryHome.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    ReportFailedAssertions();
    TemporaryHome home;
    wxSetEnv("GSETTINGS_BACKEND", "memory"); // the desktop's settings stay as they are
    return RunInEventLoop(argc, argv, [] {
        PressDefaultButtonsAtOnce();
        return RUN_ALL_TESTS();
    });
}

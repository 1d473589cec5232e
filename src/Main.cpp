#include <unistd.h>

#include "DOVODiroApp.h"
#include "app/ProcessorCheck.h"
#include "frame/AppFrameBase.h"
#include "frame/MainWindow.h"
#include "frame/Recovery.h"

// Before all static objects: in a build for AVX2 they need such a processor themselves.
[[gnu::constructor(101)]] static void CheckProcessor() {
    StartupProcessorCheck();
}

int main(int argc, char** argv) {
    DOVODiroApp::createMainWindow = MakeMainWindow;
    DOVODiroApp::recoverySteps = {Autosave::RecoverDocuments};
    // A thread that still waits for a game uses static objects, which a usual end would destroy under it.
    _exit(RunDOVODiro(argc, argv));
}

#include "app/DOVODiroApp.h"
#include "app/ProcessorCheck.h"
#include "frame/IDEFrame.h"
#include "safety/Recovery.h"

int main(int argc, char** argv) {
    StartupProcessorCheck();
    DOVODiroApp::createMainWindow = [](Preferences& preferences) -> IAppFrame* {
        return new IDEFrame(preferences);
    };
    DOVODiroApp::recoverySteps = {Autosave::RecoverDocuments};
    return RunDOVODiro(argc, argv);
}

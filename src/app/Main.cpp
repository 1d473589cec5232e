#include "app/DOVODiroApp.h"
#include "app/Preferences.h"
#include "app/ProcessorCheck.h"
#include "frame/IDEFrame.h"
#include "frame/MainFrame.h"
#include "safety/Recovery.h"

int main(int argc, char** argv) {
    StartupProcessorCheck();
    DOVODiroApp::createMainWindow = [](Preferences& preferences) -> IAppFrame* {
        if (preferences.layoutMode == 1) return new IDEFrame(preferences);
        return new MainFrame(preferences);
    };
    DOVODiroApp::recoverySteps = {Autosave::RecoverDocuments};
    return RunDOVODiro(argc, argv);
}

#include "app/DOVODiroApp.h"
#include "app/ProcessorCheck.h"
#include "frame/IDEFrame.h"

int main(int argc, char** argv) {
    StartupProcessorCheck();
    DOVODiroApp::createMainWindow = [](Preferences& preferences) -> IAppFrame* {
        return new IDEFrame(preferences);
    };
    return RunDOVODiro(argc, argv);
}

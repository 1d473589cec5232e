/*
 * Sets the main-window factory and the recovery steps before RunDOVODiro takes over, with the
 * processor check ahead of both.
 */
#include "app/DOVODiroApp.h"
#include "app/ProcessorCheck.h"
#include "frame/AppFrameBase.h"
#include "frame/MainWindow.h"
#include "safety/Recovery.h"

int main(int argc, char** argv) {
    StartupProcessorCheck();
    DOVODiroApp::createMainWindow = MakeMainWindow;
    DOVODiroApp::recoverySteps = {Autosave::RecoverDocuments};
    return RunDOVODiro(argc, argv);
}

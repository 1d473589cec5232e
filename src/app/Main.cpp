#include "app/DOVODiroApp.h"
#include "app/ProcessorCheck.h"

int main(int argc, char** argv) {
    StartupProcessorCheck();
    return RunDOVODiro(argc, argv);
}

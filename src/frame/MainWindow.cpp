#include "frame/MainWindow.h"

#include "app/Preferences.h"
#include "frame/IDEFrame.h"
#include "frame/MainFrame.h"

AppFrameBase* MakeMainWindow(Preferences& preferences) {
    if (preferences.layoutMode == 1) return new IDEFrame(preferences);
    return new MainFrame(preferences);
}

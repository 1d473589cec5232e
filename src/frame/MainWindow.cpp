/*
 * Creates the main frame, an IDEFrame for layout mode 1 and a MainFrame for any other value.
 */
#include "frame/MainWindow.h"

#include "app/Preferences.h"
#include "frame/IDEFrame.h"
#include "frame/MainFrame.h"
#include "window/FieldHistory.h"

AppFrameBase* MakeMainWindow(Preferences& preferences) {
    FieldHistory::Get(); // begins to follow the user
    if (preferences.layoutMode == 1) return new IDEFrame(preferences);
    return new MainFrame(preferences);
}

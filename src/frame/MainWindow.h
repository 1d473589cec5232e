#pragma once

class AppFrameBase;
class Preferences;

// The main window in the layout of the settings. The toolkit deletes it when it closes.
AppFrameBase* MakeMainWindow(Preferences& preferences);

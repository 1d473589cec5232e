#pragma once

#include <functional>
#include <list>
#include <vector>

#include <wx/weakref.h>

#include "inspect/WatchFrame.h"

class AppController;

// The open watch windows.
class WatchWindows {
public:
    WatchWindows(AppController& controller, IAppFrame& appFrame)
        : controller(controller), appFrame(appFrame) {}

    void Open(const AgentKey& target);
    void OpenGlobal() { Open({0, 0, 0, globalWatch}); }
    void OpenHotspot();
    void AskForAgent(); // asks which one to watch
    void CloseAll();
    void GameChanged();
    void ScriptsChanged(); // the game may have others now
    bool HasAny() const;

    // Reads the values of all windows. `whenDone` is called once, when the last of them has its values or has
    // gone.
    void RefreshAll(const std::function<void()>& whenDone);

private:
    void OnClose(const WatchFrame& closed);
    std::vector<WatchFrame*> Windows() const;

    AppController& controller;
    IAppFrame& appFrame;
    std::list<wxWeakRef<WatchFrame>> windows; // some may have gone
};

#pragma once

#include <functional>
#include <utility>

#include <wx/wx.h>

// Does its work inside a running event loop, as the program's windows expect it.
class EventLoopApp : public wxApp {
public:
    explicit EventLoopApp(std::function<int()> work) : work(std::move(work)) {}

    bool OnInit() override {
        SetAppName("Naro");
        wxInitAllImageHandlers();
        SetExitOnFrameDelete(false);
        CallAfter([this] {
            result = work();
            ExitMainLoop();
        });
        return true;
    }
    int OnRun() override {
        wxApp::OnRun();
        return result;
    }

private:
    std::function<int()> work;
    int result = 1;
};

// Gives what the work gives.
inline int RunInEventLoop(int argc, char** argv, std::function<int()> work) {
    wxApp::SetInstance(new EventLoopApp(std::move(work))); // the toolkit deletes it
    return wxEntry(argc, argv);
}

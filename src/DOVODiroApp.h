#pragma once

#include <functional>
#include <memory>
#include <vector>

#include <wx/app.h>

#include "IPCServer.h"
#include "app/Preferences.h"
#include "platform/InstanceLock.h"

class IAppFrame;

// The program from its start to its end: one main window for each user, who hands it files by starting the
// program again.
class DOVODiroApp : public wxApp {
public:
    // The application object; null in programs that are not this one, such as tests.
    static DOVODiroApp* Get();

    // Set before the start by whoever knows the windows. The first makes the main window, without showing it.
    static std::function<IAppFrame*(Preferences&)> createMainWindow;
    // Each offers the user unsaved documents of an earlier run. Those that have a file wait until it is
    // opened.
    static std::vector<std::function<void(IAppFrame&)>> recoverySteps;

    ~DOVODiroApp() override;
    bool OnInit() override;
    int OnExit() override;
    void OnInitCmdLine(wxCmdLineParser& parser) override;
    bool OnCmdLineParsed(wxCmdLineParser& parser) override;
    int FilterEvent(wxEvent& event) override;
    bool OnExceptionInMainLoop() override;
    void OnUnhandledException() override;

    // Closes the main window, forgets all settings and starts the program again.
    void RestartWithDefaults();

    IAppFrame* appFrame = nullptr; // none before the main window exists and after it is gone
    Preferences preferences;

private:
    // False when another one runs; it has got the files then.
    bool BecomeRunningInstance();
    // Later starts open a window of their own from then on.
    void StopBeingRunningInstance();
    bool OpenMainWindow();
    void OpenFirstDocuments();

    InstanceLock instanceLock;            // held by the instance that runs
    std::unique_ptr<IPCServer> ipcServer; // none beside a running instance that does not answer
    wxArrayString filesToOpen;
    wxWindow* mainWindow = nullptr;
};

// Runs the program; what main does once it knows the windows.
int RunDOVODiro(int argc, char** argv);

// The program with a main window that only writes down which files it is to open, and of "ID end.cos" what
// its capital letters become. "crash.cos" crashes a worker thread, "throw.cos" an event handler, "reset.cos"
// restarts with default settings, "end.cos" closes the window, "slow end.cos" takes its time for it,
// "lost.cos" cuts the connection with the display.
#include <fstream>
#include <stdexcept>
#include <thread>

#include <sys/socket.h>
#include <wx/wx.h>

#include "DOVODiroApp.h"
#include "support/AppFrameStub.h"

#include <gdk/gdkx.h>

namespace {

class RecordingFrame : public wxFrame, public AppFrameStub {
public:
    RecordingFrame() : wxFrame(nullptr, wxID_ANY, "Recorder") { Log("window"); }
    ~RecordingFrame() override {
        if (endsSlowly) wxMilliSleep(1500);
    }
    wxFrame* GetFrameWindow() override { return this; }
    void KeepForNextStart() override { Log("kept"); }
    void OpenFile(const wxString& path) override {
        wxFAIL_MSG("would stop the program with a dialog");
        Log(path);
        if (path.EndsWith("ID end.cos")) Log(wxString("ID").Lower());
        if (path.EndsWith("crash.cos")) std::thread([] { *static_cast<volatile int*>(nullptr) = 1; }).join();
        if (path.EndsWith("throw.cos")) CallAfter([] { throw std::runtime_error("nobody catches this"); });
        if (path.EndsWith("reset.cos")) CallAfter([] { DOVODiroApp::Get()->RestartWithDefaults(); });
        endsSlowly = path.EndsWith("slow end.cos");
        if (path.EndsWith("end.cos")) Close();
        if (path.EndsWith("lost.cos")) shutdown(ConnectionNumber(gdk_x11_get_default_xdisplay()), SHUT_RDWR);
    }

private:
    bool endsSlowly = false;

    static void Log(const wxString& line) {
        std::ofstream(std::string(wxGetHomeDir().utf8_str()) + "/log", std::ios::app)
            << line.utf8_str() << "\n";
    }
};

} // namespace

int main(int argc, char** argv) {
    DOVODiroApp::createMainWindow = [](Preferences&) -> IAppFrame* { return new RecordingFrame; };
    return RunDOVODiro(argc, argv);
}

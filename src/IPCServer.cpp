#include "IPCServer.h"

#include <memory>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/utils.h>

#include "DOVODiroApp.h"
#include "DataDirectoryManager.h"
#include "window/IAppFrame.h"

namespace {

constexpr char topicName[] = "FileOpen";

// The socket; only the user can open it.
wxString ServiceName() {
    return GetUserConfigDir() + "/running";
}

// The running program answers once its main window stands.
std::unique_ptr<wxConnectionBase> Connect() {
    constexpr int attempts = 30;
    constexpr int millisecondsBetween = 100;
    wxClient client;
    for (int i = 0; i < attempts; ++i) {
        if (i > 0) wxMilliSleep(millisecondsBetween);
        if (!wxFileName::Exists(ServiceName())) continue;
        if (wxConnectionBase* connection = client.MakeConnection("localhost", ServiceName(), topicName))
            return std::unique_ptr<wxConnectionBase>(connection);
    }
    return nullptr;
}

class IPCConnection : public wxConnection {
public:
    bool OnExec(const wxString&, const wxString& path) override {
        IAppFrame* appFrame = DOVODiroApp::Get()->appFrame;
        if (!appFrame) return true;
        appFrame->OpenFile(path);
        wxFrame* frame = appFrame->GetFrameWindow();
        if (frame->IsIconized()) frame->Restore();
        frame->Raise();
        return true;
    }
};

} // namespace

bool HandFilesOver(const wxArrayString& paths) {
    const wxLogNull noMessages;
    const std::unique_ptr<wxConnectionBase> connection = Connect();
    if (!connection) return false;
    for (const wxString& path : paths) {
        wxFileName file(path);
        file.Normalize(wxPATH_NORM_DOTS | wxPATH_NORM_TILDE | wxPATH_NORM_ABSOLUTE);
        connection->Execute(file.GetFullPath());
    }
    connection->Disconnect();
    return true;
}

void IPCServer::Start() {
    const wxLogNull noMessages;
    Create(ServiceName());
}

wxConnectionBase* IPCServer::OnAcceptConnection(const wxString& topic) {
    return topic == topicName ? new IPCConnection : nullptr;
}

#include "IPCServer.h"

#include <cstring>
#include <memory>

#include <sys/un.h>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>

#include "DOVODiroApp.h"
#include "DataDirectoryManager.h"
#include "window/IAppFrame.h"

namespace {

constexpr char topicName[] = "FileOpen";
constexpr char taken[] = "taken";

// The socket; only the user can open it.
wxString ServiceName() {
    return GetUserConfigDir() + "/running";
}

void Open(const wxString& path) {
    IAppFrame* appFrame = DOVODiroApp::Get()->appFrame;
    appFrame->OpenFile(path);
    wxFrame* frame = appFrame->GetFrameWindow();
    if (frame->IsIconized()) frame->Restore();
    frame->Raise();
}

class IPCConnection : public wxConnection {
public:
    // The answer does not wait for questions about the file. A window that has closed takes none.
    const void* OnRequest(const wxString&, const wxString& path, std::size_t* size, wxIPCFormat) override {
        IAppFrame* appFrame = DOVODiroApp::Get()->appFrame;
        if (!appFrame || appFrame->GetFrameWindow()->IsBeingDeleted()) return nullptr;
        appFrame->GetFrameWindow()->CallAfter([path] { Open(path); });
        *size = sizeof taken;
        return taken;
    }
};

} // namespace

bool CanHandFilesOver() {
    return std::strlen(ServiceName().fn_str()) < sizeof sockaddr_un().sun_path;
}

bool HandFilesOver(wxArrayString& paths) {
    const wxLogNull noMessages;
    if (!wxFileName::Exists(ServiceName())) return false;
    const std::unique_ptr<wxConnectionBase> connection(
        wxClient().MakeConnection("localhost", ServiceName(), topicName));
    if (!connection) return false;
    while (!paths.empty()) {
        wxFileName file(paths.front());
        file.Normalize(wxPATH_NORM_DOTS | wxPATH_NORM_TILDE | wxPATH_NORM_ABSOLUTE);
        if (!connection->Request(file.GetFullPath())) break;
        paths.RemoveAt(0);
    }
    connection->Disconnect();
    return paths.empty();
}

void IPCServer::Start() {
    const wxLogNull noMessages;
    Create(ServiceName());
}

wxConnectionBase* IPCServer::OnAcceptConnection(const wxString& topic) {
    return topic == topicName ? new IPCConnection : nullptr;
}

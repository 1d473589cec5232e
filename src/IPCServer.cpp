#include "IPCServer.h"

#include <cerrno>
#include <cstring>
#include <memory>

#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>

#include "DOVODiroApp.h"
#include "DataDirectoryManager.h"
#include "platform/LastUse.h"
#include "window/IAppFrame.h"

namespace {

constexpr char topicName[] = "FileOpen";
constexpr char taken[] = "taken";
constexpr int patienceSeconds = 7; // a request to a game that hangs holds the window for up to 6

// The socket; only the user can open it.
wxString ServiceName() {
    return GetUserConfigDir() + "/running";
}

// Whether the program that runs answers at all: the toolkit's client waits ten minutes for it. It gets a
// byte that begins no conversation, and refuses it.
Handover Greet() {
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    const wxString service = ServiceName();
    if (std::strlen(service.fn_str()) >= sizeof address.sun_path) return Handover::Unanswered;
    std::strcpy(address.sun_path, service.fn_str());

    const int file = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const timeval patience{patienceSeconds, 0};
    setsockopt(file, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
    Handover result = Handover::NotYet;
    if (connect(file, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
        pollfd answer{file, POLLIN, 0};
        send(file, "", 1, MSG_NOSIGNAL);
        result = poll(&answer, 1, patienceSeconds * 1000) > 0 ? Handover::Taken : Handover::Unanswered;
    } else if (errno == EAGAIN) { // too many wait already
        result = Handover::Unanswered;
    }
    close(file);
    return result;
}

bool HandOver(const wxString& path) {
    const std::unique_ptr<wxConnectionBase> connection(
        wxClient().MakeConnection("localhost", ServiceName(), topicName));
    if (!connection) return false;
    wxFileName file(path);
    file.Normalize(wxPATH_NORM_DOTS | wxPATH_NORM_TILDE | wxPATH_NORM_ABSOLUTE);
    const bool isTaken = connection->Request(file.GetFullPath());
    connection->Disconnect();
    return isTaken;
}

void Open(const wxString& path) {
    IAppFrame* appFrame = DOVODiroApp::Get()->appFrame;
    CountAsUsedNow(); // questions about the file come to the front, too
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

Handover HandFilesOver(wxArrayString& paths) {
    const wxLogNull noMessages;
    if (paths.empty()) return Greet();
    while (!paths.empty()) {
        const Handover greeting = Greet();
        if (greeting != Handover::Taken) return greeting;
        if (!HandOver(paths.front())) return Handover::NotYet;
        paths.RemoveAt(0);
    }
    return Handover::Taken;
}

void IPCServer::Start() {
    const wxLogNull noMessages;
    Create(ServiceName());
}

wxConnectionBase* IPCServer::OnAcceptConnection(const wxString& topic) {
    return topic == topicName ? new IPCConnection : nullptr;
}

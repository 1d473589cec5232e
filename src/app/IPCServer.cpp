/*
 * Lets a second start of the program pass its files to the first over a local socket. The sender
 * waits for the socket, connects and executes one command per path; the receiver opens each path
 * and brings its window to the front. Both sides must use the same service name and topic.
 */
#include "app/IPCServer.h"

#include <memory>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/utils.h>

#include "DataDirectoryManager.h"
#include "app/DOVODiroApp.h"
#include "frame/IAppFrame.h"

namespace {

// The running program answers once its main window stands.
std::unique_ptr<wxConnectionBase> Connect() {
    // 30 attempts with 29 pauses of 100 ms: about 2.9 seconds of waiting, plus the time that
    // connecting takes.
    constexpr int attempts = 30;
    constexpr int millisecondsBetween = 100;
    wxClient client;
    for (int i = 0; i < attempts; ++i) {
        if (i > 0) wxMilliSleep(millisecondsBetween);
        if (!wxFileName::Exists(FileHandOver::ServiceName())) continue;
        if (wxConnectionBase* connection =
                client.MakeConnection("localhost", FileHandOver::ServiceName(), FileHandOver::topic))
            return std::unique_ptr<wxConnectionBase>(connection);
    }
    return nullptr;
}

} // namespace

wxString FileHandOver::ServiceName() {
    return GetUserConfigDir() + "/running";
}

bool FileHandOver::SendFiles(const wxArrayString& paths) {
    const wxLogNull noMessages;
    const std::unique_ptr<wxConnectionBase> connection = Connect();
    if (!connection) return false;
    for (const wxString& path : paths) {
        wxFileName file(path);
        // The running program can have another working directory, so a relative path must become
        // absolute here.
        file.Normalize(wxPATH_NORM_DOTS | wxPATH_NORM_TILDE | wxPATH_NORM_ABSOLUTE);
        connection->Execute(file.GetFullPath());
    }
    connection->Disconnect();
    return true;
}

bool IPCServer::Start() {
    const wxLogNull noMessages;
    return Create(FileHandOver::ServiceName());
}

wxConnectionBase* IPCServer::OnAcceptConnection(const wxString& topic) {
    // A null pointer refuses the connection.
    return topic == FileHandOver::topic ? new IPCConnection : nullptr;
}

bool IPCConnection::OnExec(const wxString& topic, const wxString& path) {
    if (topic != FileHandOver::topic) return false;
    IAppFrame* appFrame = DOVODiroApp::Get()->appFrame;
    if (!appFrame) return true;
    appFrame->OpenFile(path);
    wxFrame* frame = appFrame->GetFrameWindow();
    if (frame->IsIconized()) frame->Restore();
    frame->Raise();
    return true;
}

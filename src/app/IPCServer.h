#pragma once

#include <wx/ipc.h>

class IAppFrame;

// Later starts of the program hand their files over to the one that runs.
namespace FileHandOver {

inline constexpr char topic[] = "FileOpen";

// The socket through which they do it; only the user can open it.
wxString ServiceName();

// Passes the paths to the running program, which may still be starting. False when it does not answer.
bool SendFiles(const wxArrayString& paths);

} // namespace FileHandOver

class IPCServer : public wxServer {
public:
    // False when nobody will reach this program.
    bool Start();
    wxConnectionBase* OnAcceptConnection(const wxString& topic) override;
};

class IPCConnection : public wxConnection {
public:
    bool OnExec(const wxString& topic, const wxString& path) override;
};

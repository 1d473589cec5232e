#pragma once

#include <wx/ipc.h>

// False when the user's folders lie too deep for a socket.
bool CanHandFilesOver();
// Passes the files of a later start to the program that runs. Those that it takes leave the list; false when
// some stay, because it is still starting or about to end.
bool HandFilesOver(wxArrayString& paths);

// Opens the files that later starts hand over.
class IPCServer : public wxServer {
public:
    void Start();
    wxConnectionBase* OnAcceptConnection(const wxString& topic) override;
};

#pragma once

#include <wx/ipc.h>

// Passes the files of a later start to the program that runs, which may still be starting. False when it does
// not answer.
bool HandFilesOver(const wxArrayString& paths);

// Opens the files that later starts hand over.
class IPCServer : public wxServer {
public:
    void Start();
    wxConnectionBase* OnAcceptConnection(const wxString& topic) override;
};

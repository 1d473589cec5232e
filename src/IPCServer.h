#pragma once

#include <wx/ipc.h>

enum class Handover {
    Taken,
    NotYet,     // the program that runs is still starting, or about to end
    Unanswered, // it stands still, or the user's folders lie too deep for a socket
};
// Passes the files of a later start to the program that runs. Those that it takes leave the list. Without files
// it tells whether that program answers.
Handover HandFilesOver(wxArrayString& paths);

// Opens the files that later starts hand over.
class IPCServer : public wxServer {
public:
    void Start();
    wxConnectionBase* OnAcceptConnection(const wxString& topic) override;
};

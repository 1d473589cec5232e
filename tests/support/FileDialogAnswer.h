#pragma once

#include <wx/filedlg.h>
#include <wx/testing.h>

#include "support/Waiting.h"

// For wxTEST_DIALOG: the user chooses a file. The desktop's dialog takes a moment to accept a path.
class FileDialogAnswer : public wxExpectModalBase<wxFileDialog, FileDialogAnswer> {
public:
    explicit FileDialogAnswer(const wxString& path, int type = 0) : path(path), type(type) {}

protected:
    int OnInvoked(wxFileDialog* dialog) const override {
        dialog->SetFilterIndex(type);
        dialog->SetPath(path);
        WaitUntil([&] { return IsChosen(*dialog); }, 2000);
        return wxID_OK;
    }

private:
    bool IsChosen(const wxFileDialog& dialog) const {
        if (!dialog.HasFlag(wxFD_MULTIPLE)) return dialog.GetPath() == path;
        wxArrayString paths;
        dialog.GetPaths(paths);
        return paths.Index(path) != wxNOT_FOUND;
    }

    const wxString path;
    const int type;
};

#pragma once

#include <wx/checklst.h>
#include <wx/dialog.h>

#include "formats/ContainerScripts.h"

// Asks which scripts of a file to open.
class ContainerScriptDialog : public wxDialog {
public:
    ContainerScriptDialog(wxWindow* parent, const wxString& fileName,
                          const std::vector<ContainerScriptEntry>& entries);

    wxCheckListBox* checkList; // one row for each entry, in their order

private:
    void OnSelectAll(wxCommandEvent&);
    void OnSelectNone(wxCommandEvent&);
    void CheckAll(bool checked);
};

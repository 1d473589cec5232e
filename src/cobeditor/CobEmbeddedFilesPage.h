#pragma once

#include "cobeditor/CobEditorPage.h"

class wxListBox;
class wxStaticText;

// The files that the document carries.
class CobEmbeddedFilesPage : public CobEditorPage {
public:
    CobEmbeddedFilesPage(wxWindow* book, ICobEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    const CobEmbeddedFile* GetFile(); // the selected one, or null
    void ShowDetails();
    void OnExport(wxCommandEvent& event);
    void OnRemove(wxCommandEvent& event);

    wxListBox* files;
    wxStaticText* details;
};

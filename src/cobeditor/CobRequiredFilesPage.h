#pragma once

#include "cobeditor/CobEditorPage.h"

class wxChoice;
class wxListBox;
class wxTextCtrl;

// The files that an agent needs in the game.
class CobRequiredFilesPage : public CobEditorPage {
public:
    CobRequiredFilesPage(wxWindow* book, ICobEditor& editor);
    void ShowItem(const NodeKey& key) override;

private:
    CobRequiredFile* GetFile(); // the selected one, or null
    void SelectRow(int row);
    void FileChanged();
    void OnAdd(wxCommandEvent& event);
    void OnRemove(wxCommandEvent& event);

    wxListBox* files;
    wxTextCtrl* name;
    wxChoice* type;
    int agent = -1;
};

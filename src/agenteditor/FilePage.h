#pragma once

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentEditorPage.h"

class FilePreview;
class wxButton;
class wxCheckBox;
class wxStaticText;
class wxTextCtrl;

// A file that the document carries.
class FilePage : public AgentEditorPage {
public:
    FilePage(wxWindow* book, IAgentEditor& editor);
    void ShowItem(const NodeKey& key) override;
    void RefreshItem() override;

private:
    BundledFile* GetFile();
    void ShowOpenButton();
    void OnName(wxCommandEvent& event);
    void OnCompressed(wxCommandEvent& event);
    void OnExport(wxCommandEvent& event);

    wxTextCtrl* name;
    wxStaticText* size;
    wxCheckBox* isCompressed;
    wxButton* open;
    FilePreview* preview;
    NodeKey shown{-1, -1, -1};
    FileMentions mentions; // what named the file when the page was filled: it follows the name
};

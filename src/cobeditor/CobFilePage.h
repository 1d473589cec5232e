#pragma once

#include <vector>

#include "cobeditor/CobEditorPage.h"
#include "cobeditor/RequiredFileLookup.h"
#include "platform/SoundPlayer.h"

class wxButton;
class wxStaticBitmap;
class wxStaticText;
class WrappedText;

// Shows and plays a required or embedded file.
class CobFilePage : public CobEditorPage {
public:
    CobFilePage(wxWindow* book, ICobEditor& editor);
    void ShowItem(const NodeKey& key) override;
    void RefreshItem() override; // the game that has a required file can have come or gone

private:
    void Build();
    const CobRequiredFile* FindRequired(const NodeKey& key) const;
    std::optional<FoundFile> LookFor(const CobRequiredFile& required) const;
    void ShowEmbeddedFile(int position);
    void ShowRequiredFile(const CobRequiredFile& required);
    void ShowFile(std::vector<std::uint8_t> data, bool isSound);
    void ShowFrame(int position);
    void OnExport(wxCommandEvent& event);
    void OnPlay(wxCommandEvent& event);

    wxStaticText* title;
    WrappedText* source; // a path can be long
    wxStaticText* details;
    wxButton* previous;
    wxButton* next;
    wxStaticText* frameText;
    wxStaticBitmap* picture;
    wxButton* exportFile;
    wxButton* play;
    wxButton* stop;

    NodeKey shown;
    std::vector<std::uint8_t> file; // a copy: the document can change meanwhile
    wxString fileName;              // to export it as
    int frame = 0;
    int frameCount = 0;
    SoundPlayer player;
};

#pragma once

#include <cstdint>
#include <vector>

#include <wx/simplebook.h>

#include "agenteditor/FileSummary.h"
#include "platform/SoundPlayer.h"

class IAgentEditor;
class WrappedText;
class wxButton;
class wxStaticBitmap;
class wxStaticText;
class wxScrolledWindow;
class wxTextCtrl;

// Shows what a file holds: pictures, a sound, the text of a catalogue or shader, or a line about it.
class FilePreview : public wxSimplebook {
public:
    FilePreview(wxWindow* page, IAgentEditor& editor);

    // A file of the document. A catalogue is shown as its tab has it.
    void ShowStoredFile(int position);
    // After a tab may have changed the file's text. Pictures and sounds stay as the user left them.
    void RefreshStoredFile(int position);
    void ShowFile(std::span<const std::uint8_t> bytes, const wxString& name);
    void StopSound() { player.Stop(); }

private:
    wxPanel* AddPreviewPage(const char* name);
    void BuildImagePage();
    void BuildSoundPage();
    void BuildTextPages();

    void ShowPreviewPage(PreviewPage page);
    void ShowPicture(int position);
    void PlaySound();

    IAgentEditor& editor;
    FileSummary summary;
    std::vector<std::uint8_t> file; // of a picture or a sound
    int picturePosition = 0;
    SoundPlayer player;

    wxStaticText* pictureSummary;
    wxStaticText* pictureLabel;
    wxScrolledWindow* pictureArea;
    wxStaticBitmap* picture;
    wxButton* previous;
    wxButton* next;
    wxStaticText* soundSummary;
    wxTextCtrl* catalogueText;
    WrappedText* message;
    wxStaticText* shaderSummary;
    wxTextCtrl* shaderText;
};

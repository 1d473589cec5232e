/*
 * Shows a file on one of five pages, chosen by SummarizeFile. ShowFile is the centre: it stops the
 * sound, stores the summary, fills the matching page and then turns to it. ShowStoredFile goes
 * through it for files of the document and afterwards puts in text that depends on the document or
 * an open tab. The picture and sound controls work later from the kept bytes, so the summary and
 * those bytes have to be replaced together.
 */
#include "agenteditor/FilePreview.h"

#include <wx/button.h>
#include <wx/msgdlg.h>
#include <wx/scrolwin.h>
#include <wx/sizer.h>
#include <wx/statbmp.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "agenteditor/AgentEditorPage.h"
#include "agenteditor/AgentNodes.h"
#include "app/CreaturesText.h"
#include "editor/CaosEditorPanel.h"
#include "editor/ScriptTabs.h"
#include "formats/PictureBitmap.h"
#include "window/CodeText.h"
#include "window/PreviewField.h"
#include "window/WrappedText.h"

FilePreview::FilePreview(wxWindow* page, IAgentEditor& editor) : wxSimplebook(page), editor(editor) {
    // The order of these calls fixes the page numbers: image 0, sound 1, then catalogue 2, info 3
    // and shader 4 from the last one. ShowPreviewPage uses the enum value as the index.
    BuildImagePage();
    BuildSoundPage();
    BuildTextPages();
    // Nobody could stop a sound whose buttons are gone.
    page->Bind(wxEVT_SHOW, [this](wxShowEvent& event) {
        if (!event.IsShown()) StopSound();
        // Lets other handlers of the page receive the event too.
        event.Skip();
    });
}

// The pages stand in the order of PreviewPage.
wxPanel* FilePreview::AddPreviewPage(const char* name) {
    auto* page = new wxPanel(this);
    page->SetSizer(new wxBoxSizer(wxVERTICAL));
    AddPage(page, name);
    return page;
}

void FilePreview::BuildImagePage() {
    wxPanel* page = AddPreviewPage("image");
    pictureSummary = new wxStaticText(page, wxID_ANY, "");
    page->GetSizer()->Add(pictureSummary, 0, wxALL, 4);

    auto* row = new wxBoxSizer(wxHORIZONTAL);
    previous = new wxButton(page, wxID_ANY, "Prev");
    next = new wxButton(page, wxID_ANY, "Next");
    pictureLabel = new wxStaticText(page, wxID_ANY, "");
    row->Add(previous, 0, wxRIGHT, 4);
    row->Add(next, 0, wxRIGHT, 8);
    row->Add(pictureLabel, 0, wxALIGN_CENTER_VERTICAL);
    page->GetSizer()->Add(row, 0, wxLEFT | wxRIGHT | wxBOTTOM, 4);

    // Backgrounds are larger than any window.
    pictureArea = new wxScrolledWindow(page);
    pictureArea->SetScrollRate(16, 16);
    pictureArea->SetSizer(new wxBoxSizer(wxVERTICAL));
    picture = new wxStaticBitmap(pictureArea, wxID_ANY, wxNullBitmap);
    pictureArea->GetSizer()->Add(picture);
    page->GetSizer()->Add(pictureArea, 1, wxEXPAND | wxALL, 4);

    // Neither button checks the range, because ShowPicture disables the one that would lead
    // outside it.
    previous->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ShowPicture(picturePosition - 1); });
    next->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ShowPicture(picturePosition + 1); });
}

void FilePreview::BuildSoundPage() {
    wxPanel* page = AddPreviewPage("sound");
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    auto* play = new wxButton(page, wxID_ANY, "Play");
    auto* stop = new wxButton(page, wxID_ANY, "Stop");
    row->Add(play, 0, wxRIGHT, 8);
    row->Add(stop);
    page->GetSizer()->Add(row, 0, wxALL, 8);
    soundSummary = new wxStaticText(page, wxID_ANY, "");
    page->GetSizer()->Add(soundSummary, 0, wxLEFT | wxRIGHT | wxBOTTOM, 8);
    page->GetSizer()->AddStretchSpacer();

    play->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { PlaySound(); });
    stop->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { StopSound(); });
}

void FilePreview::BuildTextPages() {
    wxPanel* catalogue = AddPreviewPage("catalogue");
    catalogueText = NewPreviewField(catalogue);
    catalogue->GetSizer()->Add(catalogueText, 1, wxEXPAND | wxALL, 4);

    wxPanel* info = AddPreviewPage("info");
    message = new WrappedText(info);
    info->GetSizer()->Add(message, 0, wxEXPAND | wxALL, 8);

    wxPanel* shader = AddPreviewPage("shader");
    shaderSummary = new wxStaticText(shader, wxID_ANY, "");
    shader->GetSizer()->Add(shaderSummary, 0, wxALL, 4);
    shaderText = NewPreviewField(shader);
    shader->GetSizer()->Add(shaderText, 1, wxEXPAND | wxALL, 4);
}

void FilePreview::ShowStoredFile(int position) {
    const BundledFile* stored = ItemAt(editor.GetDocument().files, position);
    if (!stored) return;
    // Has to come first, as it fills the page and sets the summary that the lines below test and
    // refine. For an empty file it has already chosen the info page, so only the message is
    // replaced.
    ShowFile(stored->data, DecodeCreaturesText(stored->name));
    const CaosEditorPanel* tab = editor.GetTabs().Find({AgentNode::File, 0, position});
    if (stored->data.empty())
        message->ShowText("This file is empty. To replace it, remove it and add the file again.");
    else if (tab && summary.page == PreviewPage::Catalogue)
        ShowInField(*catalogueText, GetCodeText(*tab->control));
}

void FilePreview::RefreshStoredFile(int position) {
    // The info page is included because an empty catalogue is shown there and has to move to the
    // catalogue page once it has text.
    if (summary.page == PreviewPage::Catalogue || summary.page == PreviewPage::Info) ShowStoredFile(position);
}

void FilePreview::ShowFile(std::span<const std::uint8_t> bytes, const wxString& name) {
    StopSound();
    summary = SummarizeFile(bytes, name);
    // Only pictures and sounds need their bytes after this call; for the other pages the buffer
    // stays empty.
    file.clear();
    switch (summary.page) {
    case PreviewPage::Image:
        file.assign(bytes.begin(), bytes.end());
        pictureSummary->SetLabelText(summary.summary);
        // Relies on the summary and the bytes set above. With no frames at all, the label is blank
        // and both buttons are disabled.
        ShowPicture(0);
        break;
    case PreviewPage::Sound:
        file.assign(bytes.begin(), bytes.end());
        soundSummary->SetLabelText(summary.summary);
        break;
    case PreviewPage::Catalogue:
        ShowInField(*catalogueText, summary.text);
        break;
    case PreviewPage::Info:
        message->ShowText(summary.summary);
        break;
    case PreviewPage::Shader:
        shaderSummary->SetLabelText(summary.summary);
        ShowInField(*shaderText, summary.text);
        break;
    }
    ShowPreviewPage(summary.page);
}

void FilePreview::ShowPreviewPage(PreviewPage page) {
    // Unlike SetSelection, ChangeSelection sends no page change events.
    ChangeSelection(static_cast<std::size_t>(page));
    GetCurrentPage()->Layout();
}

void FilePreview::ShowPicture(int position) {
    picturePosition = position;
    // Each step decodes just the one picture from the kept bytes, so a long sprite is not held in
    // memory as bitmaps.
    const PreviewPicture read = ReadPreviewPicture(file, summary.pictureKind, position);
    picture->SetBitmap(MakePictureBitmap(read.image));
    pictureLabel->SetLabelText(summary.pictureCount > 0 ? read.label : wxString());
    previous->Enable(position > 0);
    // With three pictures, position 2 gives 3 < 3 and disables Next, while position 0 disables
    // Prev.
    next->Enable(position + 1 < summary.pictureCount);
    // The new bitmap can have another size, so the scrollable area has to be measured again.
    pictureArea->FitInside();
    pictureArea->GetParent()->Layout();
}

void FilePreview::PlaySound() {
    // This text is shown if Play fails without setting a message of its own.
    wxString error = "Couldn't open the WAV file for playback.";
    if (!player.Play(file, error)) wxMessageBox(error, "Play Sound", wxOK | wxICON_ERROR, this);
}

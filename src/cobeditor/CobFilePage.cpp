/*
 * Previews one embedded or required file, with its frames if it is a sprite and playback if it is
 * a sound. ShowItem picks the file, ShowFile takes its bytes and sets up the buttons, and
 * ShowFrame draws one frame. The page keeps the bytes in `file`, and paging, export and playback
 * work on these. RefreshItem looks for a required file again and reloads it only if its content is
 * different.
 */
#include "cobeditor/CobFilePage.h"

#include <wx/button.h>
#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/statbmp.h>
#include <wx/statbox.h>
#include <wx/stattext.h>

#include "app/CreaturesText.h"
#include "cobeditor/CobFileSummary.h"
#include "cobeditor/CobNodes.h"
#include "formats/PictureBitmap.h"
#include "formats/StoredFileName.h"
#include "platform/FileDialogs.h"
#include "window/ExportFile.h"
#include "window/IAppFrame.h"
#include "window/PropertyForm.h"
#include "window/WindowHelpers.h"
#include "window/WrappedText.h"

CobFilePage::CobFilePage(wxWindow* book, ICobEditor& editor) : CobEditorPage(book, editor) {
    ScrollBothWays();
    // Build creates the buttons, so it must come before the Bind calls.
    Build();
    previous->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ShowFrame(frame - 1); });
    next->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ShowFrame(frame + 1); });
    exportFile->Bind(wxEVT_BUTTON, &CobFilePage::OnExport, this);
    play->Bind(wxEVT_BUTTON, &CobFilePage::OnPlay, this);
    stop->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { player.Stop(); });
}

void CobFilePage::Build() {
    constexpr int belowAnother = wxLEFT | wxRIGHT | wxBOTTOM;
    wxStaticBoxSizer* section = AddFormSection(this, "File Preview", 6, 1);
    const auto addText = [&](wxSizer* sizer, int flags) {
        auto* text = new wxStaticText(this, wxID_ANY, "");
        sizer->Add(text, 0, flags, 4);
        return text;
    };
    const auto addButton = [&](wxSizer* sizer, const char* label, int gap) {
        auto* button = new wxButton(this, wxID_ANY, label);
        sizer->Add(button, 0, wxRIGHT, gap);
        return button;
    };
    title = addText(section, wxALL);
    source = new WrappedText(this);
    section->Add(source, 0, wxEXPAND | belowAnother, 4);
    // Stays hidden until a required file is found outside the document.
    source->Hide();
    details = addText(section, belowAnother);

    auto* frames = new wxBoxSizer(wxHORIZONTAL);
    previous = addButton(frames, "<", 4);
    next = addButton(frames, ">", 8);
    frameText = addText(frames, wxALIGN_CENTER_VERTICAL);
    section->Add(frames, 0, belowAnother, 4);
    picture = new wxStaticBitmap(this, wxID_ANY, wxNullBitmap);
    section->Add(picture, 1, wxEXPAND | wxALL, 4);

    auto* actions = NewButtonRow();
    exportFile = addButton(actions, "Export...", 4);
    play = addButton(actions, "Play", 4);
    stop = addButton(actions, "Stop", 0);
    section->Add(actions, 0, wxEXPAND | wxALL, 4);
}

void CobFilePage::ShowItem(const NodeKey& key) {
    // Remembered for RefreshItem, which gets no key of its own.
    shown = key;
    if (key.kind == CobNode::EmbeddedFile) return ShowEmbeddedFile(key.item);
    if (const CobRequiredFile* required = FindRequired(key)) ShowRequiredFile(*required);
}

// Only a required file is looked up again here; an embedded one is left alone.
void CobFilePage::RefreshItem() {
    const CobRequiredFile* required = shown.kind == CobNode::RequiredFile ? FindRequired(shown) : nullptr;
    if (!required) return;
    const std::optional<FoundFile> found = LookFor(*required);
    // A found file is shown again if its bytes differ from those on the page; a missing one only
    // if the page still holds bytes. Otherwise nothing happens, which keeps the current frame, as
    // a reload goes back to frame 0.
    if (found ? found->data != file : !file.empty()) ShowRequiredFile(*required);
}

// Gives null when either the agent or its file entry no longer exists at that position.
const CobRequiredFile* CobFilePage::FindRequired(const NodeKey& key) const {
    const CobAgent* agent = ItemAt(editor.GetDocument().agents, key.agent);
    return agent ? ItemAt(agent->requiredFiles, key.item) : nullptr;
}

std::optional<FoundFile> CobFilePage::LookFor(const CobRequiredFile& required) const {
    return FindRequiredFile(required.name, editor.GetDocument(), editor.GetCobPath(),
                            editor.GetFrame().GetGameConnection());
}

void CobFilePage::ShowEmbeddedFile(int position) {
    const CobEmbeddedFile* embedded = ItemAt(editor.GetDocument().embeddedFiles, position);
    if (!embedded) return;
    fileName = BareStoredName(embedded->name);
    title->SetLabelText("Embedded: " + OneLine(DecodeCreaturesText(embedded->name)));
    source->Hide();
    ShowFile(embedded->data, embedded->type == CobSound);
}

void CobFilePage::ShowRequiredFile(const CobRequiredFile& required) {
    fileName = BareStoredName(required.name);
    title->SetLabelText("Required: " + OneLine(DecodeCreaturesText(required.name)));
    std::optional<FoundFile> found = LookFor(required);
    // An empty path marks a find that has no external file to name, so the source line is shown
    // only for the others.
    const bool isOutside = found && !found->path.empty();
    source->ShowText(isOutside ? "Previewing external file " + found->path : wxString());
    source->Show(isOutside);
    // ShowFile also runs for a missing file, with no bytes, so that nothing of the former file
    // remains. It sets the details and enables buttons, so the corrections for a missing file must
    // follow it.
    ShowFile(found ? std::move(found->data) : std::vector<std::uint8_t>(), required.type == CobSound);
    if (found) return;
    details->SetLabel("File not found");
    for (wxButton* button : {exportFile, play, stop})
        button->Disable();
}

// Takes the bytes by value: an embedded file is copied, so the page does not depend on the
// document's entry staying in place, and a found file is moved in.
void CobFilePage::ShowFile(std::vector<std::uint8_t> data, bool isSound) {
    file = std::move(data);
    const CobFileSummary summary = SummarizeCobFile(file, isSound);
    details->SetLabel(summary.text);
    frameCount = summary.frameCount;
    exportFile->Enable();
    play->Enable(isSound);
    stop->Enable(isSound);
    ShowFrame(0);
}

// Frames count from 0. With three frames, \"<\" is off at frame 0 and \">\" is off at frame 2,
// which keeps the buttons from asking for a frame outside the range.
void CobFilePage::ShowFrame(int position) {
    frame = position;
    RgbaImage image;
    wxString ignored;
    // Without frames the image stays as constructed, and the bitmap made from it replaces the
    // former picture.
    if (frameCount > 0) CobImageCodec::DecodeS16Frame(file, frame, image, ignored);
    picture->SetBitmap(MakePictureBitmap(image));
    frameText->SetLabel(frameCount > 0
                            ? wxString::Format("Frame %d  (%dx%d)", frame, image.width, image.height)
                            : wxString());
    previous->Enable(frame > 0);
    next->Enable(frame + 1 < frameCount);
    // Frames can differ in size, so the scrollable area and the layout are worked out anew for
    // each.
    FitInside();
    Layout();
}

void CobFilePage::OnExport(wxCommandEvent&) {
    // There are no bytes to export when the file was not found.
    if (file.empty()) return;
    const wxString path =
        ChooseFileToSave(this, ForPart({"Export File", "All Files (*.*)|*.*", "", fileName}));
    if (!path.empty()) ExportFile(editor.GetFrame(), this, path, file);
}

void CobFilePage::OnPlay(wxCommandEvent&) {
    // This message appears if Play fails without setting one of its own.
    wxString error = "Failed to load WAV file for playback";
    if (!player.Play(file, error)) wxMessageBox(error, "Playback Failed", wxOK | wxICON_ERROR, this);
}

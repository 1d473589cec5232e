/*
 * Shows the injector picture of one agent and lets the user import, export or clear it. ShowItem
 * remembers the position of the agent, and the other methods look the agent up again through
 * GetAgent. Import and clear both end in SetPicture, which stores the picture in the form that the
 * game needs, shows it and marks the document as modified. Creatures 1 pictures are also kept as
 * palette indices, so their colours depend on a palette file that may be absent; import and export
 * check for it first.
 */
#include "cobeditor/CobPicturePage.h"

#include <wx/button.h>
#include <wx/image.h>
#include <wx/msgdlg.h>
#include <wx/mstream.h>
#include <wx/sizer.h>
#include <wx/statbmp.h>
#include <wx/statbox.h>
#include <wx/stattext.h>

#include "DataDirectoryManager.h"
#include "app/Fail.h"
#include "app/LogCollector.h"
#include "formats/CobPictureImport.h"
#include "formats/ImagePixels.h"
#include "formats/PictureBitmap.h"
#include "platform/FileDialogs.h"
#include "window/DocumentNode.h"
#include "window/ExportFile.h"
#include "window/PropertyForm.h"
#include "window/WindowHelpers.h"

namespace {

// In the format that the extension names; nothing when there is none.
std::vector<std::uint8_t> WritePicture(const RgbaImage& picture, const wxString& path) {
    const LogCollector silent;
    // The extension is put in lower case, so "Ball.PNG" finds the handler for png. An unknown or
    // absent extension finds none, and the empty result is what OnExport reports as a failure.
    wxImageHandler* format = wxImage::FindHandler(wxFileName(path).GetExt().Lower(), wxBITMAP_TYPE_ANY);
    wxImage image = CobImageCodec::ToToolkitImage(picture);
    wxMemoryOutputStream stream;
    if (!format || !format->SaveFile(&image, stream, false)) return {};
    std::vector<std::uint8_t> bytes(stream.GetSize());
    stream.CopyTo(bytes.data(), bytes.size());
    return bytes;
}

// Says where they belong, and to "import" or "export" the picture again then.
wxString MissingC1Colours(const wxString& action) {
    const wxString place = DataDirectoryManager::UserDataFile(GameVersion::C1, CobImageCodec::c1PaletteFile);
    const wxLogNull silent;
    wxFileName(place).Mkdir(wxS_DIR_DEFAULT, wxPATH_MKDIR_FULL); // then the user need only copy the file
    return "The colours of Creatures 1 are missing, and the picture would get wrong ones.\n\n"
           "Copy the game's file \"Palettes/palette.dta\" to\n" +
           place + "\nand " + action + " the picture again.";
}

// Only a sprite of Creatures 1 for a COB of that game keeps the numbers of its colours. Any other picture
// that comes from or goes to Creatures 1 is translated.
bool HasColoursFor(const wxString& path, CobGame game, wxString& error) {
    // A .spr for Creatures 1 or a .png for Creatures 2 makes both sides equal, and no palette is
    // needed. A .png for Creatures 1 or a .spr for Creatures 2 makes them differ, so the palette
    // must be readable or the import stops with the message.
    const bool isC1Sprite = wxFileName(path).GetExt().Lower() == "spr";
    return isC1Sprite == (game == CobGame::Creatures1) || CobImageCodec::ReadC1Palette() ||
           Fail(error, MissingC1Colours("import"));
}

} // namespace

CobPicturePage::CobPicturePage(wxWindow* book, ICobEditor& editor) : CobEditorPage(book, editor) {
    ScrollBothWays();
    wxStaticBoxSizer* section = AddFormSection(this, "Injector Picture", 6, 1);
    size = new wxStaticText(this, wxID_ANY, "(no picture)");
    view = new wxStaticBitmap(this, wxID_ANY, wxNullBitmap);
    auto* row = NewButtonRow();
    auto* import = new wxButton(this, wxID_ANY, "Import...");
    exportPicture = new wxButton(this, wxID_ANY, "Export...");
    clear = new wxButton(this, wxID_ANY, "Clear");
    row->Add(import, 0, wxRIGHT, 4);
    row->Add(exportPicture, 0, wxRIGHT, 4);
    row->Add(clear);
    section->Add(size, 0, wxALL, 4);
    section->Add(view, 1, wxEXPAND | wxALL, 4);
    section->Add(row, 0, wxEXPAND | wxALL, 4);

    import->Bind(wxEVT_BUTTON, &CobPicturePage::OnImport, this);
    exportPicture->Bind(wxEVT_BUTTON, &CobPicturePage::OnExport, this);
    clear->Bind(wxEVT_BUTTON, &CobPicturePage::OnClear, this);
}

// Looked up anew at each call, as a kept pointer would dangle once the list of agents changes.
// Null when the position names no agent, as before the first ShowItem.
CobAgent* CobPicturePage::GetAgent() {
    return ItemAt(editor.GetDocument().agents, agent);
}

// Only the agent of the key counts, which is why other methods can pass {0, agent}. If there is no
// such agent, the page keeps what it showed before.
void CobPicturePage::ShowItem(const NodeKey& key) {
    agent = key.agent;
    if (!GetAgent()) return;
    // A reference into the document: decoding the indices below replaces the stored picture, not
    // just the one on screen. That does not mark the document as modified, since the indices stay
    // as they are.
    RgbaImage& picture = GetAgent()->picture;
    // As the game will show it, also when the colours have been found only since the file was opened.
    if (const auto& indices = GetAgent()->c1PictureIndices; !indices.empty())
        CobImageCodec::DecodeC1Picture(indices, picture.width, picture.height, CobImageCodec::LoadC1Palette(),
                                       picture);
    const bool hasPicture = !picture.IsEmpty();
    view->SetBitmap(MakePictureBitmap(picture));
    size->SetLabel(hasPicture ? wxString::Format("%d x %d pixels", picture.width, picture.height)
                              : wxString("(no picture)"));
    exportPicture->Enable(hasPicture);
    clear->Enable(hasPicture);
    FitInside();
    Layout();
}

// An empty picture clears the present one. The picture is taken by value because it is converted
// for the game after it has been moved into the agent.
void CobPicturePage::SetPicture(RgbaImage picture) {
    if (!GetAgent()) return;
    CobAgent& owner = *GetAgent();
    owner.picture = std::move(picture);
    // These indices belong to the old picture. Left in place, they would make ShowItem decode the
    // old picture over the new one. For Creatures 1 they are made afresh below.
    owner.c1PictureIndices.clear();
    owner.c1PictureWord = static_cast<std::uint16_t>(owner.picture.width);
    // Once for all writes of the file.
    if (editor.GetDocument().game == CobGame::Creatures1)
        CobImageCodec::EncodeC1Picture(owner.picture, CobImageCodec::LoadC1Palette(), owner.c1PictureIndices);
    else
        CobImageCodec::ReduceToC2Picture(owner.picture);
    // Comes after the conversion, so the user sees the picture with the colours that are stored
    // rather than those of the imported file.
    ShowItem({0, agent});
    editor.MarkModified();
}

void CobPicturePage::OnImport(wxCommandEvent&) {
    if (!GetAgent()) return;
    const wxString path = ChooseFileToOpen(
        this,
        ForPart(
            {"Import Picture",
             "All Supported (*.spr;*.s16;*.bmp;*.png;*.jpg;*.jpeg;*.gif)|*.spr;*.s16;*.bmp;*.png;*.jpg;*.jpeg"
             ";*.gif|Creatures 1 Sprite (*.spr)|*.spr|Creatures 2 Sprite (*.s16)|*.s16"
             "|Bitmap (*.bmp)|*.bmp|PNG (*.png)|*.png|JPEG (*.jpg;*.jpeg)|*.jpg;*.jpeg|GIF (*.gif)|*.gif",
             "", ""}));
    if (path.empty()) return;
    RgbaImage picture;
    wxString error;
    // The palette is checked before the file is read, and either step puts its reason in error.
    // The agent changes only when both succeed.
    if (HasColoursFor(path, editor.GetDocument().game, error) && ImportCobPicture(this, path, picture, error))
        SetPicture(std::move(picture));
    else
        wxMessageBox(error, "Import Failed", wxOK | wxICON_ERROR, this);
}

// False when there is nothing to export or the user declines shades of grey. Creatures 2 pictures
// need no palette, so they pass without a question.
bool CobPicturePage::MayExport() {
    if (!GetAgent() || GetAgent()->picture.IsEmpty()) return false;
    if (editor.GetDocument().game != CobGame::Creatures1) return true;
    if (!CobImageCodec::ReadC1Palette())
        return wxMessageBox(MissingC1Colours("export") + "\n\nExport it in shades of grey?", "Export Picture",
                            wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION, this) == wxYES;
    // The palette may have turned up since the page was last shown. Decoding again here gives the
    // export the right colours, because OnExport writes the picture stored in the agent.
    ShowItem({0, agent});
    return true;
}

void CobPicturePage::OnExport(wxCommandEvent&) {
    if (!MayExport()) return;
    const wxString path = ChooseFileToSave(
        this, ForPart({"Export Picture", "PNG (*.png)|*.png|BMP (*.bmp)|*.bmp", "", "picture.png"}));
    if (path.empty()) return;
    // The extension of the chosen path decides the format, not the filter picked in the dialog.
    const std::vector<std::uint8_t> file = WritePicture(GetAgent()->picture, path);
    if (file.empty())
        wxMessageBox("Failed to write image file", "Export Failed", wxOK | wxICON_ERROR, this);
    else
        ExportFile(editor.GetFrame(), this, path, file);
}

void CobPicturePage::OnClear(wxCommandEvent&) {
    // Clearing goes the same way as an import, so the indices, the page and the modified mark are
    // all brought up to date.
    if (wxMessageBox("Remove the picture?", "Clear Picture", wxYES_NO | wxICON_QUESTION, this) == wxYES)
        SetPicture({});
}

/*
 * Imports a sprite of two frames, once with a window that brings up the frame picker and once
 * without. FrameChoice stands in for the user and answers the modal dialog.
 */
#include "formats/CobPictureImport.h"

#include <gtest/gtest.h>

#include <wx/testing.h>
#include <wx/wx.h>

#include "formats/SampleSprites.h"
#include "support/TestFolder.h"

namespace {

// Chooses a frame, or closes the picker.
class FrameChoice : public wxExpectModalBase<wxDialog> {
public:
    explicit FrameChoice(int frame) : frame(frame) {}

protected:
    // Called instead of showing the dialog. The list has to start on frame 0; a negative frame
    // clears the selection and cancels.
    int OnInvoked(wxDialog* dialog) const override {
        for (wxWindow* child : dialog->GetChildren())
            if (auto* list = dynamic_cast<wxListBox*>(child)) {
                EXPECT_EQ(list->GetString(0), "Frame 0  (2 x 1)");
                EXPECT_EQ(list->GetSelection(), 0);
                list->SetSelection(frame);
            }
        return frame < 0 ? wxID_CANCEL : wxID_OK;
    }

private:
    const int frame;
};

} // namespace

TEST(FormatsCobPictureImport, AsksForTheFrameOfASprite) {
    const TestFolder folder;
    const wxString path = folder.Write("a.s16", S16Sprite());
    auto* window = new wxFrame(nullptr, wxID_ANY, "");
    RgbaImage picture;
    wxString error;
    wxTEST_DIALOG(EXPECT_TRUE(ImportCobPicture(window, path, picture, error)), FrameChoice(1));
    // The frames differ in width, 2 and 1, so the width tells which one was taken.
    EXPECT_EQ(picture.width, 1);
    wxTEST_DIALOG(EXPECT_FALSE(ImportCobPicture(window, path, picture, error)), FrameChoice(-1));
    EXPECT_EQ(error, "Import cancelled");
    window->Destroy();

    // Without a parent window no picker appears and frame 0 is used.
    EXPECT_TRUE(ImportCobPicture(nullptr, path, picture, error));
    EXPECT_EQ(picture.width, 2);
}

/*
 * Imports a picture for a COB agent, asking the user for a frame when a sprite has several.
 * ReadPictureFile does the reading and gets the choice through a callback, so the dialog is only
 * built if that callback is called.
 */
#include "formats/CobPictureImport.h"

#include <wx/dialog.h>
#include <wx/listbox.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "formats/PictureFile.h"

namespace {

class FramePickerDialog : public wxDialog {
public:
    FramePickerDialog(wxWindow* parent, const wxString& title, const std::vector<FrameSize>& sizes)
        : wxDialog(parent, wxID_ANY, title, wxDefaultPosition, wxSize(360, 320),
                   wxDEFAULT_DIALOG_STYLE | wxRESIZE_BORDER),
          frames(new wxListBox(this, wxID_ANY)) {
        for (std::size_t i = 0; i < sizes.size(); ++i)
            frames->Append(wxString::Format("Frame %zu  (%d x %d)", i, sizes[i].width, sizes[i].height));
        // With the first frame selected, OK gives a valid choice without a click.
        if (!sizes.empty()) frames->SetSelection(0);
        frames->Bind(wxEVT_LISTBOX_DCLICK, [this](wxCommandEvent&) { EndModal(wxID_OK); });

        auto* sizer = new wxBoxSizer(wxVERTICAL);
        sizer->Add(new wxStaticText(this, wxID_ANY,
                                    "This sprite file contains multiple frames.\n"
                                    "Select the frame to use as the COB picture:"),
                   0, wxALL, 8);
        sizer->Add(frames, 1, wxEXPAND | wxALL, 8);
        sizer->Add(CreateStdDialogButtonSizer(wxOK | wxCANCEL), 0, wxEXPAND | wxALL, 8);
        SetSizer(sizer);
        frames->SetFocus();
        CentreOnParent();
    }

    // A child window of the dialog, which destroys it; read the selection while the dialog still
    // exists.
    wxListBox* frames;
};

} // namespace

bool ImportCobPicture(wxWindow* parent, const wxString& path, RgbaImage& out, wxString& error) {
    const auto chooseFrame = [parent](const wxString& title,
                                      const std::vector<FrameSize>& sizes) -> std::optional<std::int32_t> {
        // An empty list also answers 0, so the callback does not itself rule out a missing frame.
        if (!parent || sizes.size() < 2) return 0;
        FramePickerDialog dialog(parent, title, sizes);
        // An empty optional means the user cancelled, unlike frame 0.
        if (dialog.ShowModal() != wxID_OK) return std::nullopt;
        // GetSelection gives -1 when nothing is selected, which becomes frame 0.
        return std::max(dialog.frames->GetSelection(), 0);
    };
    return ReadPictureFile(path, chooseFrame, out, error);
}

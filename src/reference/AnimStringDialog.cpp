/*
 * Turns two poses, a loop box and a pose kind into an animation string, and shows it with its
 * length or with the reason why there is none. A change to a control leads to Generate, which
 * reads them all and leaves the work to MakeAnimationString. SetGame also sets the limits of the
 * spin controls, hides the pose kind in the C3 era and keeps one range per game. OutputText hands
 * the finished string to the base class.
 */
#include "reference/AnimStringDialog.h"

#include <algorithm>

#include <wx/checkbox.h>
#include <wx/choice.h>
#include <wx/sizer.h>
#include <wx/spinctrl.h>
#include <wx/statline.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

#include "app/ThemeColors.h"
#include "reference/AnimationString.h"
#include "window/ListColours.h"
#include "window/WindowHelpers.h"

namespace {

const wxColour errorColour(204, 51, 51);

// The range is that of C3, 0 to 254, until SetGame sets the one for the game at hand.
wxSpinCtrl* MakePoseSpin(wxWindow* parent, int pose) {
    auto* spin = new wxSpinCtrl(parent, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxSP_ARROW_KEYS, 0,
                                HighestPose(GameVersion::C3, false), pose);
    spin->SetMinSize({std::max(parent->FromDIP(70), spin->GetBestSize().x), -1});
    return spin;
}

} // namespace

AnimStringDialog::AnimStringDialog(IAppFrame& appFrame)
    : OutputDialog(appFrame, "Animation String Generator"), fromSpin(MakePoseSpin(this, 0)),
      toSpin(MakePoseSpin(this, 9)), loopCheck(new wxCheckBox(this, wxID_ANY, "Loop")),
      posesLabel(new wxStaticText(this, wxID_ANY, "Poses:")), poseChoice(new wxChoice(this, wxID_ANY)),
      outputText(new wxTextCtrl(this, wxID_ANY, "", wxDefaultPosition, FromDIP(wxSize(320, 54)),
                                wxTE_MULTILINE | wxTE_READONLY)),
      statusText(new wxStaticText(this, wxID_ANY, "")) {
    BuildUI();
    for (wxSpinCtrl* spin : {fromSpin, toSpin}) {
        spin->Bind(wxEVT_SPINCTRL, [this](wxSpinEvent&) { Generate(); });
        // Typed digits are followed as well as the arrows. A second run for the same change does
        // no harm, as Generate only reads the controls again.
        spin->Bind(wxEVT_TEXT, [this](wxCommandEvent&) { Generate(); });
    }
    loopCheck->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) { Generate(); });
    // A new pose kind needs new limits, so it goes through SetGame with the same game. Both kinds
    // share that game's stored range: 0 to 50 for creatures becomes 0 to 9 for objects and stays
    // so on the way back.
    poseChoice->Bind(wxEVT_CHOICE, [this](wxCommandEvent&) { SetGame(game); });
    poseChoice->Bind(wxEVT_MOUSEWHEEL, [](wxMouseEvent&) {}); // it would choose the next, and cut the range
    SetGame(game);
    ApplyTheme(CurrentThemeColors());
    CentreOnParent();
}

void AnimStringDialog::BuildUI() {
    const int border = FromDIP(10);

    auto* rangeRow = new wxBoxSizer(wxHORIZONTAL);
    rangeRow->Add(new wxStaticText(this, wxID_ANY, "From:"), InRow(*this, 5));
    rangeRow->Add(fromSpin, InRow(*this, 15));
    rangeRow->Add(new wxStaticText(this, wxID_ANY, "To:"), InRow(*this, 5));
    rangeRow->Add(toSpin, InRow(*this, 15));
    rangeRow->Add(loopCheck, InRow(*this));
    loopCheck->SetValue(true);

    auto* kindRow = new wxBoxSizer(wxHORIZONTAL);
    kindRow->Add(posesLabel, InRow(*this, 5));
    kindRow->Add(poseChoice, InRow(*this));
    poseChoice->Append("Object");
    poseChoice->Append("Creature");
    poseChoice->SetSelection(0);

    UseFixedWidthFont(*outputText);

    auto* buttonRow = new wxBoxSizer(wxHORIZONTAL);
    buttonRow->AddStretchSpacer();
    AddButtons(*buttonRow);

    const auto sidesAnd = [&](int side) {
        return wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | side, border);
    };
    auto* rows = new wxBoxSizer(wxVERTICAL);
    rows->Add(gameLabel, wxSizerFlags().Expand().Border(wxALL, border));
    rows->Add(rangeRow, sidesAnd(wxBOTTOM));
    rows->Add(kindRow, sidesAnd(wxBOTTOM));
    rows->Add(new wxStaticLine(this), wxSizerFlags().Expand().Border(wxTOP | wxBOTTOM, FromDIP(5)));
    rows->Add(outputText, sidesAnd(wxTOP).Proportion(1));
    rows->Add(statusText, sidesAnd(wxTOP));
    rows->Add(buttonRow, wxSizerFlags().Expand().Border(wxALL, border));
    SetSizer(rows);
    SetMinSize(FromDIP(wxSize(360, 240)));
}

void AnimStringDialog::SetGame(GameVersion version) {
    // The poses are read and stored before the base class changes the game, while game still names
    // the entry they belong to.
    const std::pair range(fromSpin->GetValue(), toSpin->GetValue());
    ranges[game] = range;
    OutputDialog::SetGame(version);
    // A game seen for the first time starts with the poses on screen, and others get theirs back.
    // With 0 to 200 left in C3, a first visit to C1 objects cuts the run to 0 to 9, and the return
    // to C3 brings 0 to 200 again.
    const auto [from, to] = ranges.try_emplace(game, range).first->second;
    posesLabel->Show(!IsC3Era(game));
    poseChoice->Show(!IsC3Era(game));
    for (const auto& [spin, pose] : {std::pair(fromSpin, from), std::pair(toSpin, to)}) {
        spin->SetRange(0, HighestPose(game, IsCreature()));
        spin->SetValue(pose); // cut to the range
    }
    // Setting a spin control from code sends no event, so the string is made here, once both ends
    // are in place.
    Generate();
    FitToContent();
}

void AnimStringDialog::ApplyTheme(const ThemeColors& colours) {
    OutputDialog::ApplyTheme(colours);
    for (wxWindow* field : {static_cast<wxWindow*>(fromSpin), static_cast<wxWindow*>(toSpin),
                            static_cast<wxWindow*>(outputText)})
        ApplyListColours(*field, colours);
    // Generate takes the colour of the status line from the theme, so a new theme needs another
    // run.
    Generate();
}

bool AnimStringDialog::IsCreature() const {
    // 1 is the place of "Creature" in the choice that BuildUI fills. In the C3 era the hidden
    // choice keeps its selection, which the pose rules ignore there.
    return poseChoice->GetSelection() == 1;
}

void AnimStringDialog::Generate() {
    const AnimationString made = MakeAnimationString(
        game, {fromSpin->GetValue(), toSpin->GetValue(), loopCheck->GetValue(), IsCreature()});
    outputText->ChangeValue(made.text);
    // An empty text is the sign that the run could not be written, and the status then holds the
    // reason.
    statusText->SetForegroundColour(
        made.text.empty() ? errorColour
                          : ColourOr(CurrentThemeColors().panelForeground, wxSYS_COLOUR_GRAYTEXT));
    statusText->SetLabel(made.status);
    Layout();
}

wxString AnimStringDialog::OutputText() const {
    return outputText->GetValue();
}

/*
 * Declares a dialog that makes an animation string from its controls and renews it through
 * Generate whenever the game, the theme or an input changes.
 */
#pragma once

#include <map>
#include <utility>

#include "reference/OutputDialog.h"

class wxCheckBox;
class wxChoice;
class wxSpinCtrl;
class wxTextCtrl;

// Writes the animation string for a run of poses.
class AnimStringDialog : public OutputDialog {
public:
    explicit AnimStringDialog(IAppFrame& appFrame);
    void SetGame(GameVersion version) override;
    void ApplyTheme(const ThemeColors& colours) override;

private:
    void BuildUI();
    void Generate();
    bool IsCreature() const;
    wxString OutputText() const override;

    std::map<GameVersion, std::pair<int, int>> ranges; // as each game was left
    // The constructor creates the controls in this order, which is also their tab order.
    wxSpinCtrl* fromSpin;
    wxSpinCtrl* toSpin;
    wxCheckBox* loopCheck;
    wxStaticText* posesLabel;
    wxChoice* poseChoice;
    wxTextCtrl* outputText;
    wxStaticText* statusText;
};

#pragma once

#include <map>
#include <vector>

#include "reference/ObjectFlagTables.h"
#include "reference/OutputDialog.h"

class wxBoxSizer;
class wxCheckBox;
class wxChoice;
class wxPanel;
class wxTextCtrl;

// Adds flags up to the number of an "attr" or "bhvr" command, and takes numbers apart.
class BitfieldCalculatorDialog : public OutputDialog {
public:
    explicit BitfieldCalculatorDialog(IAppFrame& appFrame);
    void SetGame(GameVersion version) override;
    void ApplyTheme(const ThemeColors& colours) override;

private:
    struct Input {
        int table = 0;
        wxString value = "0";
    };

    void BuildUI();
    void RebuildCheckBoxes();
    void UpdateCheckBoxesFromValue();
    void UpdateValueFromCheckBoxes();
    void UpdateClickToolTip();
    FlagTable Flags() const;     // of the chosen table
    bool NeedsClickMode() const; // the whole command is written then
    wxString CommandText(const wxString& value) const;
    wxString OutputText() const override;

    wxChoice* typeChoice;
    wxStaticText* clickLabel;
    wxChoice* clickChoice;
    wxPanel* flagsPanel;
    wxBoxSizer* flagsSizer;
    wxStaticText* resultLine;
    wxTextCtrl* valueText;

    std::map<GameVersion, Input> inputs; // as each game was left
    std::vector<NamedFlagTable> tables;
    std::vector<wxCheckBox*> checkBoxes; // by row of the chosen table
};

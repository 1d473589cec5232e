#pragma once

#include <wx/panel.h>

#include "GameVersion.h"
#include "compare/TextDiff.h"

class DiffSide;
class IAppFrame;
class ThemeColors;
class wxBoxSizer;
class wxButton;
class wxStaticText;

// Two texts side by side, with what differs marked in them, and buttons that step from difference to
// difference.
class DiffView : public wxPanel {
public:
    DiffView(wxWindow* parent, IAppFrame& appFrame);

    // Compares anew and goes to the first difference.
    void SetTexts(const wxString& leftText, const wxString& leftTitle, const wxString& rightText,
                  const wxString& rightTitle);
    void ApplyTheme(const ThemeColors& colours);

    GameVersion game = GameVersion::None; // whose words are coloured; None: those of the window's game
    wxString identicalMessage = "Files are identical.";
    wxBoxSizer* statusRow; // the window around the view may add to it

private:
    wxSizer* MakeHeaders();
    wxSizer* MakeNavigation();
    wxWindow* MakeSides();

    int HunkCount() const { return static_cast<int>(result.hunks.size()); }
    void GoToHunk(int hunk);
    void ShowDifferingBytes(int row);
    void UpdateNavigation();
    void ScrollTogether(DiffSide& moved, DiffSide& other);

    IAppFrame& appFrame;
    wxStaticText* leftHeader = nullptr;
    wxStaticText* rightHeader = nullptr;
    wxButton* prevButton = nullptr;
    wxButton* nextButton = nullptr;
    wxStaticText* navLabel = nullptr;
    wxStaticText* statusLabel = nullptr;
    DiffSide* left = nullptr;
    DiffSide* right = nullptr;

    DiffResult result;
    int currentHunk = -1; // none
    bool isScrolling = false;
};

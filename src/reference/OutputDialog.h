#pragma once

#include <string>

#include <wx/dialog.h>

#include "GameVersion.h"

class CaosEditorPanel;
class IAppFrame;
class ThemeColors;
class wxButton;
class wxSizer;
class wxStaticText;

// A small window that makes a piece of code, for the clipboard or for the script editor. It stays above the
// main window, and hides when it is closed.
class OutputDialog : public wxDialog {
public:
    virtual void SetGame(GameVersion version);
    virtual void ApplyTheme(const ThemeColors& colours);

protected:
    OutputDialog(IAppFrame& appFrame, const wxString& title);

    // Empty when there is nothing to copy.
    virtual wxString OutputText() const = 0;
    void AddButtons(wxSizer& row); // "Copy" and "Insert"
    void FitToContent();
    static void UseFixedWidthFont(wxWindow& part);

    GameVersion game;
    wxStaticText* const gameLabel;

private:
    struct Insertion {
        int documentId = -1;
        int line = 0;
        int end = 0; // in the line
        std::string text;
    };

    void InsertOutput();
    // Whether the caret still stands right behind what was inserted last.
    bool IsBehindInserted(const CaosEditorPanel& editor) const;

    IAppFrame& appFrame;
    bool hasBorder = false;
    Insertion inserted;
};

#pragma once

#include <map>

#include <wx/string.h>

#include "GameVersion.h"
#include "app/ThemeColors.h"
#include "caos/HtmlText.h"
#include "window/PopupFrame.h"

class HtmlView;
class wxArrayString;
class wxBoxSizer;
class wxChoice;
class wxListBox;
class wxMouseEvent;

// A window that lists what a game's language has, finds it by a search text, and shows the chosen row as a
// page. A derived window says what the rows are; its constructor ends with SetGame.
class ReferenceBrowser : public PopupFrame {
public:
    GameVersion Game() const { return game; }
    void SetGame(GameVersion version); // the search text stays, and the chosen row if this game has it
    void Reload();                     // after a change of the game's data
    virtual void ShowPage();           // of the chosen row
    void FocusSearch();
    void ApplyTheme(const ThemeColors& newColours) override;

protected:
    ReferenceBrowser(wxWindow* parent, const wxString& title, const wxSize& size);

    virtual void LoadGame() = 0;
    // Finds what matches the search, and says how the list shows it.
    virtual wxArrayString FindRows(const wxString& search) = 0;
    virtual wxString MakePage(std::size_t row) = 0;

    HtmlPageColours PageColours() const;
    void RefreshList(); // then the first row is the chosen one
    void ListEverything(GameVersion version);
    void ChooseRow(std::size_t row);

    GameVersion game = GameVersion::None;
    ThemeColors colours;
    wxBoxSizer* searchRow; // beside the search field
    wxBoxSizer* bottomRow; // below the page, on the left
    wxListBox* list;
    HtmlView* page;

private:
    struct Place {
        wxString row;
        int line = 0;
    };

    void ShowPageFromTop();
    void OnPageMenu(wxMouseEvent& event);

    std::map<GameVersion, Place> places; // where the user has read last, by game
    wxChoice* gameChoice;
    wxTextCtrl* searchField;
};

#pragma once

#include <string>
#include <vector>

#include "caos/CAOSReference.h"
#include "caos/CAOSSyntax.h"
#include "reference/ReferenceBrowser.h"

class wxCheckBox;
class wxHtmlLinkEvent;
class wxHyperlinkCtrl;

// "CAOS Reference": the commands of a game. It has language data of its own: those of the main window
// hold only until that turns to another game.
class ReferenceFrame : public ReferenceBrowser {
public:
    ReferenceFrame(wxWindow* parent, GameVersion version);

    void ShowCommand(GameVersion version, const std::string& name);

private:
    void LoadGame() override;
    wxArrayString FindRows(const wxString& search) override;
    wxString MakePage(std::size_t row) override;
    void ShowPage() override;
    void OnLinkClicked(wxHtmlLinkEvent& event);

    CAOSSyntax syntax;
    CAOSReference reference;
    std::vector<const CAOSReferenceEntry*> visible; // by list row
    wxCheckBox* searchDefinitions;
    wxHyperlinkCtrl* wikiLink;
};

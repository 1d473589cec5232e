/*
 * Lists the commands of one game and shows a page for the chosen one. Loading a game fills the
 * syntax and then the reference, a search picks entries out of the reference, and the chosen row
 * becomes a page. These steps share `visible`, which must keep the order of the list, since a row
 * number is the only tie between the two. Links in a page lead to another command or out to the
 * browser.
 */
#include "reference/ReferenceFrame.h"

#include <algorithm>

#include <wx/checkbox.h>
#include <wx/hyperlink.h>
#include <wx/listbox.h>
#include <wx/panel.h>
#include <wx/sizer.h>
#include <wx/utils.h>

#include "DataDirectoryManager.h"
#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/WikiPage.h"
#include "caos/GameSyntax.h"
#include "platform/FileManager.h"
#include "reference/CommandPage.h"
#include "window/HtmlView.h"

ReferenceFrame::ReferenceFrame(wxWindow* parent, GameVersion version)
    : ReferenceBrowser(parent, "CAOS Reference", {900, 650}),
      searchDefinitions(new wxCheckBox(panel, wxID_ANY, "Search definitions")),
      wikiLink(new wxHyperlinkCtrl(panel, wxID_ANY, "View in Creatures Wiki", WikiPageUrl(""),
                                   wxDefaultPosition, wxDefaultSize,
                                   wxHL_ALIGN_LEFT | wxHL_CONTEXTMENU | wxNO_BORDER)) {
    searchRow->Add(searchDefinitions, wxSizerFlags().CentreVertical().Border(wxLEFT, FromDIP(10)));
    // Controls made after those of the base class would come last in the tab order.
    searchDefinitions->MoveBeforeInTabOrder(list);
    bottomRow->Add(wikiLink, wxSizerFlags().CentreVertical());
    wikiLink->MoveAfterInTabOrder(page);
    searchDefinitions->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) { RefreshList(); });
    page->Bind(wxEVT_HTML_LINK_CLICKED, &ReferenceFrame::OnLinkClicked, this);
    // Comes last, when the check box and the link that FindRows and ShowPage use exist. The base
    // constructor could not reach the overrides of this class.
    SetGame(version);
}

void ReferenceFrame::LoadGame() {
    // The rows point at entries of the reference, which is about to be filled anew.
    visible.clear();
    syntax = {};
    for (const wxString& path : OwnDictionaries(game))
        if (LoadGameSyntax(syntax, game, path)) break;
    if (IsC3Era(game))
        reference.MergeSyntax(syntax);
    else
        reference.Load(DataDirectoryManager::ResolveDataFile(game, "caos.reference"), syntax);
}

wxArrayString ReferenceFrame::FindRows(const wxString& search) {
    std::string wanted;
    // Cleared first, so that a search text that cannot be encoded gives an empty list and not the
    // former rows.
    visible.clear();
    if (EncodeCreaturesText(search, wanted))
        visible = reference.Search(wanted, searchDefinitions->GetValue());
    wxArrayString rows;
    for (const CAOSReferenceEntry* entry : visible)
        rows.Add(DecodeCreaturesText(entry->name) + (entry->isEditionCommand ? "  [OE only]" : ""));
    return rows;
}

void ReferenceFrame::ShowCommand(GameVersion version, const std::string& name) {
    ListEverything(version);
    // The search is for the lower-case form, so "NEW: SIMP" finds an entry named "new: simp". A
    // name without a row leaves the choice to what ListEverything has made of it.
    const auto row = std::ranges::find(visible, ToLowerCopy(name), &CAOSReferenceEntry::name);
    if (row != visible.end()) ChooseRow(static_cast<std::size_t>(row - visible.begin()));
}

wxString ReferenceFrame::MakePage(std::size_t row) {
    const auto isKnown = [this](const std::string& name) { return reference.Find(name) != nullptr; };
    return DecodeCreaturesText(MakeCommandPage(*visible.at(row), isKnown, PageColours()));
}

void ReferenceFrame::ShowPage() {
    ReferenceBrowser::ShowPage();
    const int row = list->GetSelection();
    if (row != wxNOT_FOUND) wikiLink->SetURL(WikiPageUrl(visible.at(static_cast<std::size_t>(row))->name));
    wikiLink->Show(row != wxNOT_FOUND);
    // Showing or hiding the link changes the space that the row needs.
    panel->Layout();
}

void ReferenceFrame::OnLinkClicked(wxHtmlLinkEvent& event) {
    const wxString address = event.GetLinkInfo().GetHref();
    wxString command;
    if (address.StartsWith(commandLinkStart, &command)) {
        std::string name;
        if (EncodeCreaturesText(command, name)) ShowCommand(game, name);
        // A command link ends here even if its name cannot be encoded, and never reaches the
        // browser.
        return;
    }
    // Descriptions come from files of others, and the desktop would start any program for an address.
    const wxString lower = address.Lower();
    if (!lower.StartsWith("http://") && !lower.StartsWith("https://")) return;
    const wxBusyCursor busy;
    OpenWebPage(address);
}

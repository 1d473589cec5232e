/*
 * Shows the value tables of a game in the reference window. LoadGame collects and sorts them,
 * FindRows filters them into the list and into visible, and MakePage uses the list row as an index
 * into visible. The value to mark goes from ShowTable through the member marked to MakePage, and
 * is dropped at the next search or choice by the user.
 */
#include "reference/DecodeTablesFrame.h"

#include <algorithm>

#include <wx/frame.h>
#include <wx/listbox.h>

#include "app/AsciiText.h"
#include "reference/DecodeTablePage.h"
#include "window/HtmlView.h"
#include "window/IAppFrame.h"

namespace {

DecodeTableColours TableColours(const ThemeColors& colours) {
    const wxColour background = ColourOr(colours.listBackground, wxSYS_COLOUR_WINDOW);
    const wxColour text = ColourOr(colours.listForeground, wxSYS_COLOUR_WINDOWTEXT);
    const wxColour highlight = wxSystemSettings::GetColour(wxSYS_COLOUR_HIGHLIGHT);
    return {HtmlColour(background), HtmlColour(text), HtmlColour(BlendColour(text, background, 0.3)),
            HtmlColour(BlendColour(highlight, background, 0.5))};
}

void ScrollToMark(wxHtmlWindow& page) {
    const wxString anchor = markAnchor;
    // A page without a marked row has no such anchor, and stays where it is.
    if (page.GetInternalRepresentation()->Find(wxHTML_COND_ISANCHOR, &anchor)) page.LoadPage("#" + anchor);
}

} // namespace

DecodeTablesFrame::DecodeTablesFrame(IAppFrame& appFrame, GameVersion version)
    : ReferenceBrowser(appFrame.GetFrameWindow(), "Value Reference", {700, 500}), appFrame(appFrame) {
    list->Bind(wxEVT_LISTBOX, [this](wxCommandEvent& event) {
        // This handler was bound after the one of the base class and so runs first. Skip hands the
        // event on to that one, which then draws the page without the mark.
        event.Skip();
        marked.reset();
    });
    // Calls the virtual functions of this class, which the base constructor could not reach yet.
    SetGame(version);
}

void DecodeTablesFrame::ShowTable(GameVersion version, const DecodeTableRef& table,
                                  std::optional<int> value) {
    // Empties the search, so that no filter can hide the table. This runs FindRows, which resets
    // marked; the value must therefore be set afterwards, but before ChooseRow draws the page.
    ListEverything(version);
    const auto row = std::ranges::find(visible, table);
    // When the game lacks this table, the first row stays chosen, without a mark.
    if (row == visible.end()) return;
    marked = value;
    ChooseRow(static_cast<std::size_t>(row - visible.begin()));
    CallAfter([this] { ScrollToMark(*page); }); // once the page is laid out
}

void DecodeTablesFrame::LoadGame() {
    entries.clear();
    for (const auto kind : {DecodeTableKind::NameList, DecodeTableKind::Bitfield, DecodeTableKind::Enum})
        for (const DecodeTableInfo& table : appFrame.GetDecodeInfo(game).ListTables(kind, game))
            entries.push_back({{kind, table.tableId}, table.displayName});
    std::ranges::sort(entries, {}, [](const Entry& entry) { return ToLowerCopy(entry.displayName); });
}

wxArrayString DecodeTablesFrame::FindRows(const wxString& search) {
    marked.reset();
    visible.clear();
    wxArrayString rows;
    const std::string wanted = ToLowerCopy(search.utf8_string());
    // An empty search is found in every name, and so lists all tables. Both lists grow together,
    // which keeps their indices equal.
    for (const Entry& entry : entries) {
        if (ToLowerCopy(entry.displayName).find(wanted) == std::string::npos) continue;
        visible.push_back(entry.table);
        rows.Add(wxString::FromUTF8(entry.displayName));
    }
    return rows;
}

wxString DecodeTablesFrame::MakePage(std::size_t row) {
    return wxString::FromUTF8(MakeDecodeTablePage(appFrame.GetDecodeInfo(game), game, visible.at(row), marked,
                                                  TableColours(colours))
                                  .html);
}

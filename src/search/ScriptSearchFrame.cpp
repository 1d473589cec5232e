/*
 * Builds the window that searches scripts for a text and supplies what the shared search code asks
 * of it: the matcher, the one list and the wording of the summary. Button and Enter both lead to
 * OnSearchButton, and Search then calls back into MakeMatcher.
 */
#include "search/ScriptSearchFrame.h"

#include <wx/checkbox.h>
#include <wx/panel.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/textctrl.h>

ScriptSearchFrame::ScriptSearchFrame(IAppFrame& appFrame)
    : ScriptHitsFrame(
          appFrame,
          {.title = "Search Scriptorium", .messageTitle = "Search Scriptorium", .searchButton = "Search"},
          wxSize(800, 500)) {
    auto* label = new wxStaticText(panel, wxID_ANY, "Search:");
    searchField = new wxTextCtrl(panel, wxID_ANY, "", wxDefaultPosition, wxDefaultSize, wxTE_PROCESS_ENTER);
    searchField->Bind(wxEVT_TEXT_ENTER, [this](wxCommandEvent&) { OnSearchButton(); });
    caseSensitiveCheck = new wxCheckBox(panel, wxID_ANY, "Case sensitive");
    // The matcher copies the values of these fields when a search starts; locked, they keep
    // showing what is being searched for.
    lockedWhileSearching = {searchField, caseSensitiveCheck};

    auto* header = new wxBoxSizer(wxHORIZONTAL);
    header->Add(label, 0, wxALIGN_CENTRE_VERTICAL | wxRIGHT, FromDIP(5));
    header->Add(searchField, 1, wxALIGN_CENTRE_VERTICAL | wxRIGHT, FromDIP(5));
    header->Add(caseSensitiveCheck, 0, wxALIGN_CENTRE_VERTICAL | wxRIGHT, FromDIP(10));
    AddHeader(header);
    resultList =
        MakeList(panel, {HitColumn::Classifier, HitColumn::Event, HitColumn::Line, HitColumn::Context});
    AddResults(resultList);
    AddFooter();
    searchField->SetFocus();
}

void ScriptSearchFrame::FocusSearch() {
    FocusField(*searchField);
}

void ScriptSearchFrame::OnSearchButton() {
    // An empty field starts nothing and leaves the earlier hits alone.
    if (searchField->IsEmpty()) return;
    Search();
    // Still searching means that hits will come in batches from a game. A search of kept scripts
    // is over by now and its list is sorted.
    if (IsSearching()) resultList->ForgetOrder();
}

ScriptMatcher ScriptSearchFrame::MakeMatcher(std::shared_ptr<const CAOSSyntax>) {
    return MatchText(searchField->GetValue().utf8_string(), caseSensitiveCheck->GetValue());
}

wxString ScriptSearchFrame::Summary(int scriptsWithHits) const {
    return wxString::Format("Found %zu matches across %d scripts", resultList->Count(), scriptsWithHits);
}

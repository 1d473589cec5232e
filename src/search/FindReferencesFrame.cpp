/*
 * Shows the references to one classifier on two tabs: the commands that name it, and the scripts
 * that are defined for it. StartSearch stores the classifier in `query`, and MakeMatcher reads it
 * together with the check box, so both must be right before the search begins. The overrides give
 * the base class its matcher, the list for each hit and the summary.
 */
#include "search/FindReferencesFrame.h"

#include <wx/checkbox.h>
#include <wx/notebook.h>
#include <wx/panel.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "search/FindReferencesDialog.h"
#include "window/IAppFrame.h"

FindReferencesFrame::FindReferencesFrame(IAppFrame& appFrame)
    : ScriptHitsFrame(appFrame,
                      {.title = "Find References to Classifier",
                       .messageTitle = "Find References",
                       .searchButton = "Search..."},
                      wxSize(900, 500)) {
    headerLabel = new wxStaticText(panel, wxID_ANY, "No search active.");
    auto* header = new wxBoxSizer(wxHORIZONTAL);
    header->Add(headerLabel, 1, wxALIGN_CENTRE_VERTICAL | wxRIGHT, FromDIP(5));
    AddHeader(header);

    using enum HitColumn;
    notebook = new wxNotebook(panel, wxID_ANY);
    referencesList = MakeList(notebook, {Classifier, Event, Line, Command, Context});
    scriptsList = MakeList(notebook, {Classifier, Event, Line, Context});
    notebook->AddPage(referencesList, "References");
    notebook->AddPage(scriptsList, "Scripts");
    AddResults(notebook);

    includeWildcardsCheck = new wxCheckBox(panel, wxID_ANY, "Include Wildcards");
    includeWildcardsCheck->SetToolTip(
        "Also match commands where 0 is used as a wildcard for family, genus, or species");
    includeWildcardsCheck->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) { OnIncludeWildcards(); });
    AddFooter(includeWildcardsCheck);
}

void FindReferencesFrame::StartSearch(const SpeciesKey& classifier) {
    Cancel(); // its hits would come under the new title
    ClearHits();
    // When the check box restarts a search, `classifier` refers to `query` itself, and the
    // assignment changes nothing.
    query = classifier;
    const wxString label = SpeciesLabel(query, appFrame.GetClassifierNames());
    SetTitle("Find References to " + label);
    // SetLabelText shows an ampersand in a name as it is, where SetLabel would take it for a
    // mnemonic.
    headerLabel->SetLabelText("References to " + label);
    Search();
    if (appFrame.IsScriptoriumDetached() && !HasScripts()) SetSummary("No scriptorium data loaded.");
}

void FindReferencesFrame::ShowTab(FindReferencesTab tab) {
    // The page is found by its list, so the order of the tabs may change. Any other value leaves
    // the current tab in front.
    if (tab == FindReferencesTab::Scripts) notebook->SetSelection(notebook->FindPage(scriptsList));
}

void FindReferencesFrame::OnSearchButton() {
    FindReferencesDialog dialog(this);
    // A 0 is passed on like any number. It stands for any value only while the check box is
    // ticked.
    if (dialog.ShowModal() == wxID_OK) StartSearch({dialog.family, dialog.genus, dialog.species});
}

// What the lists show belongs to the state of the check box.
void FindReferencesFrame::OnIncludeWildcards() {
    // With no search running, no scripts and no hits there is nothing to repeat; the new state of
    // the box is read by the next search.
    if (IsSearching() || HasScripts() || referencesList->Count() + scriptsList->Count() > 0)
        StartSearch(query);
}

ScriptMatcher FindReferencesFrame::MakeMatcher(std::shared_ptr<const CAOSSyntax> syntax) {
    // The matcher gets the state of the box as it is now. A later click cannot reach it, which is
    // why OnIncludeWildcards has to start the search again.
    return MatchClassifier(query, includeWildcardsCheck->GetValue(), std::move(syntax));
}

wxString FindReferencesFrame::Summary(int scriptsWithHits) const {
    return wxString::Format("%zu references, %zu script definitions across %d scripts",
                            referencesList->Count(), scriptsList->Count(), scriptsWithHits);
}

/*
 * Declares the text search window, which puts all hits into a single list and leaves the running
 * of the search to its base class.
 */
#pragma once

#include "search/ScriptHitsFrame.h"

class wxCheckBox;
class wxTextCtrl;

// "Search Scriptorium": finds a text in all scripts.
class ScriptSearchFrame : public ScriptHitsFrame {
public:
    explicit ScriptSearchFrame(IAppFrame& appFrame);

    void FocusSearch();

private:
    void OnSearchButton() override;
    ScriptMatcher MakeMatcher(std::shared_ptr<const CAOSSyntax> syntax) override;
    HitList& ListFor(const ScriptHit&) override { return *resultList; }
    wxString Summary(int scriptsWithHits) const override;
    // Only for a running game; kept scripts without a hit give "Found 0 matches across 0 scripts
    // (cached)".
    wxString NothingFound() const override { return "No matches found."; }

    wxTextCtrl* searchField;
    wxCheckBox* caseSensitiveCheck;
    HitList* resultList;
};

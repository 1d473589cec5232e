#pragma once

#include "search/ScriptHitsFrame.h"
#include "window/IAppFrame.h"

class wxCheckBox;
class wxNotebook;

// "Find References to Classifier": lists the commands that name a family, genus and species, and the scripts
// that are defined for them.
class FindReferencesFrame : public ScriptHitsFrame {
public:
    explicit FindReferencesFrame(IAppFrame& appFrame);

    void StartSearch(const SpeciesKey& classifier);
    void ShowTab(FindReferencesTab tab);

private:
    void OnSearchButton() override;
    ScriptMatcher MakeMatcher(std::shared_ptr<const CAOSSyntax> syntax) override;
    HitList& ListFor(const ScriptHit& hit) override {
        return hit.isDefinition ? *scriptsList : *referencesList;
    }
    wxString Summary(int scriptsWithHits) const override;
    void OnIncludeWildcards();

    wxStaticText* headerLabel;
    wxNotebook* notebook;
    HitList* referencesList;
    HitList* scriptsList;
    wxCheckBox* includeWildcardsCheck;
    SpeciesKey query;
};

#pragma once

#include <vector>

#include <wx/listctrl.h>

#include "search/ColumnOrder.h"
#include "search/ScriptHits.h"

class ClassifierNames;

// "2 21 30000 (Ball)".
wxString SpeciesLabel(const SpeciesKey& species, const ClassifierNames& names);

// The lines that a search has found, sorted by the column that the user clicks.
class HitList : public wxListView {
public:
    // The names must outlive the list.
    HitList(wxWindow* parent, std::vector<HitColumn> columns, const ClassifierNames& names);

    void Clear();            // the chosen order stays, but does not show until the next Sort
    void Add(ScriptHit hit); // at the end, whatever the order
    void ShowAdded();
    void Sort();
    void SelectRow(long row); // or the last one; a row of -1 selects none
    void ForgetOrder() { order = {}; }

    std::size_t Count() const { return hits.size(); }
    const ScriptHit* HitAt(long row) const; // null when there is no such row

protected:
    wxString OnGetItemText(long row, long column) const override;

private:
    void OnColumnClick(wxListEvent& event);

    const std::vector<HitColumn> columns;
    const ClassifierNames& names;
    std::vector<ScriptHit> hits;   // as they came
    std::vector<std::size_t> rows; // the hit in each row
    ColumnOrder order;
};

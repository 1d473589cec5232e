#pragma once

#include <set>
#include <vector>

#include <wx/dialog.h>

#include "ScriptTuple.h"
#include "caos/ClassifierNames.h"
#include "search/ColumnOrder.h"

class wxListView;
class wxTextCtrl;

// Finds a family, genus or species by a part of its name, among those that have scripts.
class FindClassifierByNameDialog : public wxDialog {
public:
    // The names must outlive the dialog.
    FindClassifierByNameDialog(wxWindow* parent, const ClassifierNames& names, std::set<SpeciesKey> present);

    ClassifierMatch chosen; // once the dialog has closed with OK

private:
    wxListView* MakeList();
    void OnSearchText();
    void OnColumnClick(int column);
    void FillList();
    void SelectFirst();
    void EnableOk();
    void Accept();
    bool HasScripts(const ClassifierMatch& match) const;

    const ClassifierNames& names;
    const std::set<SpeciesKey> present;
    wxTextCtrl* searchField;
    wxListView* resultList;
    std::vector<ClassifierMatch> matches; // one for each row
    ColumnOrder order;
};

#pragma once

#include <vector>

#include <wx/string.h>

#include "panes/VariableScan.h"

// One row of the Variables pane: the title of a group, or a variable.
struct VariableRow {
    wxString html;
    int variable = -1; // its index in the scan; -1 for a title
};

// The object's variables, then those of each script, then the global ones. A group without variables has no
// rows.
std::vector<VariableRow> MakeVariableRows(const VariableScan& scan);

#pragma once

#include <vector>

#include <wx/string.h>

struct WatchExpression {
    wxString name; // shown in the watch window; may be empty
    wxString caos;
};

struct WatchSet {
    wxString name;
    std::vector<WatchExpression> expressions;
};

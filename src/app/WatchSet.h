#pragma once

#include <vector>

#include <wx/string.h>

struct WatchExpression {
    wxString name; // shown in the watch window; may be empty
    wxString caos;

    bool operator==(const WatchExpression&) const = default;
};

struct WatchSet {
    wxString name;
    std::vector<WatchExpression> expressions;

    bool operator==(const WatchSet&) const = default;
};

#pragma once

#include <compare>
#include <set>
#include <string>

// Names a node of the Navigation pane in a way that survives a rebuild of its tree.
struct NavigationNodeKey {
    enum Kind { None, InstallScript, RemovalScript, Classifier, EventScript, Subroutine };

    Kind kind = None;
    int family = -1;
    int genus = -1;
    int species = -1;
    int event = -1;
    int scriptIndex = 0; // of several scripts with the same numbers, or of several install or removal scripts
    std::string label{}; // of subroutines
    int labelIndex = 0;

    auto operator<=>(const NavigationNodeKey&) const = default;
};

// What the Navigation pane remembers of one document while it shows another.
struct NavigationViewState {
    std::set<NavigationNodeKey> toggled; // closed classifiers and open scripts; at first it is the other way
    NavigationNodeKey selected;
    NavigationNodeKey firstVisible;
};

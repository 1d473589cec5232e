#pragma once

#include <set>
#include <string>
#include <tuple>

// Names a node of the Navigation pane in a way that survives a rebuild of its tree.
struct NavigationNodeKey {
    int kind = 0; // 0 none, 1 install script, 2 removal script, 3 classifier, 4 event script, 5 subroutine
    int family = -1;
    int genus = -1;
    int species = -1;
    int event = -1;
    std::string label; // of subroutines
    int index = 0;     // occurrence among like siblings
    int parentIndex = 0;
};

// What the Navigation pane remembers of one document while it shows another.
struct NavigationViewState {
    bool hasState = false;
    std::set<std::tuple<int, int, int>> expandedClassifiers;
    std::set<std::tuple<int, int, int, int, int>> expandedScripts; // the last part counts like scripts
    NavigationNodeKey selected;
    NavigationNodeKey firstVisible;
};

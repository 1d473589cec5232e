#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ScriptTuple.h"

class CAOSSyntax;

// An event script as an editor shows it, so that its lines have the same numbers there. All texts are UTF-8.
struct CachedScript {
    ScriptTuple script;
    std::string text;
};

// A line that a search has found.
struct ScriptHit {
    ScriptTuple script;        // the one that holds the line
    int line = 0;              // from 1
    std::string context;       // the line itself
    std::string command{};     // that names the classifier, such as "NEW: SIMP"; only in searches for one
    bool isDefinition = false; // the command defines or removes a script
};

// Finds the lines of a script that a search wants. Any thread may call it.
using ScriptMatcher = std::function<std::vector<ScriptHit>(const CachedScript&)>;

// Lines that hold a text.
ScriptMatcher MatchText(const std::string& text, bool isCaseSensitive);
// Commands that name a classifier with plain numbers. With wildcards, a 0 on either side stands for any
// number.
ScriptMatcher MatchClassifier(const SpeciesKey& classifier, bool includeWildcards,
                              std::shared_ptr<const CAOSSyntax> syntax);

enum class HitColumn { Classifier, Event, Line, Command, Context };

// Below 0 when `a` comes first in a list that is sorted by the column.
int CompareHits(const ScriptHit& a, const ScriptHit& b, HitColumn column);

#pragma once

#include <map>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "ScriptTuple.h"

// A name found by a search; -1 stands for a level that the name does not cover.
struct ClassifierMatch {
    int family = -1;
    int genus = -1;
    int species = -1;
    std::string name;
};

// Names of classifiers and events of one game, as UTF-8. A name that is not known is empty.
class ClassifierNames {
public:
    // Adds the names of a "ClassifierNames.txt" to those that are there; a newer name replaces an older one.
    bool Load(const wxString& path);

    std::string FamilyName(int family) const;
    std::string GenusName(int family, int genus) const;
    std::string SpeciesName(int family, int genus, int species) const;
    std::string EventName(int event) const;

    // How the user reads of a script: "2 15 1000 9 (Robot) [Timer]". Names that are not known are left out.
    wxString ScriptTitle(const ScriptTuple& script) const;

    // Every name that holds the text, whatever its case: families first, then genera, then species.
    std::vector<ClassifierMatch> Search(const std::string& text) const;

    GameVersion gameVersion = GameVersion::None;
    std::map<int, std::string> familyNames;
    std::map<std::pair<int, int>, std::string> genusNames;
    std::map<std::tuple<int, int, int>, std::string> speciesNames;
};

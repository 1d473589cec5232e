#pragma once

#include <vector>

#include <wx/string.h>

class ClassifierNames;
class ValueDecodeInfo;

// Adds the names of agents and of their categories that stand in a game's catalogue folders.
void AddCatalogueNames(const std::vector<wxString>& folders, ClassifierNames& classifiers,
                       ValueDecodeInfo& values);

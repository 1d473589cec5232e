/*
 * Reads a game's catalogue folders, in the order given, into the species names and one common set
 * of categories.
 */
#include "reference/CatalogueNames.h"

#include "caos/CatalogueReader.h"
#include "caos/ClassifierNames.h"
#include "reference/ValueDecodeInfo.h"

void AddCatalogueNames(const std::vector<wxString>& folders, ClassifierNames& classifiers,
                       ValueDecodeInfo& values) {
    CatalogueReader::CategoryNames categories;
    for (const wxString& folder : folders)
        CatalogueReader::ReadAll(folder, classifiers.speciesNames, &categories);
    // When no folder has categories, the ones already set stay.
    if (!categories.empty()) values.SetAgentCategories(std::move(categories));
}

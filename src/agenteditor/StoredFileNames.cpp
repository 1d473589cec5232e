/*
 * Tells files of a document apart by their extension, for the choice of an editor tab and for the
 * names that fields offer.
 */
#include "agenteditor/StoredFileNames.h"

#include "app/CreaturesText.h"

bool IsCatalogueName(const std::string& name) {
    const wxString extension = StoredFileExtension(name);
    return extension == "catalogue" || extension == "catal";
}

bool IsShaderPackName(const std::string& name) {
    return StoredFileExtension(name) == "oeshad";
}

StoredFileLists ListStoredFiles(const AgentDocument& document) {
    StoredFileLists lists;
    for (const BundledFile& file : document.files) {
        const wxString extension = StoredFileExtension(file.name);
        const wxString name = wxFileName(BareStoredName(file.name)).GetName();
        if (extension == "gen") {
            lists.genomes.push_back(name);
        } else if (extension == "c16" || extension == "s16" || extension == "s32") {
            lists.sprites.push_back(DecodeCreaturesText(file.name));
            // Both lists grow together, so an index means the same file in each. "a.c16" and
            // "a.s16" give the gallery "a" twice.
            lists.galleries.push_back(name);
        }
    }
    return lists;
}

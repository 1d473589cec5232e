#pragma once

#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"
#include "formats/StoredFileName.h"

// The names of the files that agent documents carry, as bytes of Creatures text.

// Files that open in a tab: in a text editor and in a shader editor.
bool IsCatalogueName(const std::string& name);
bool IsShaderPackName(const std::string& name);

// What the fields for file names offer, each in the order of the document's files.
struct StoredFileLists {
    std::vector<wxString> genomes; // without their extension
    std::vector<wxString> sprites;
    std::vector<wxString> galleries; // the sprites without their extension
};
StoredFileLists ListStoredFiles(const AgentDocument& document);

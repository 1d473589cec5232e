#pragma once

#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"

// The names of the files that agents and COBs carry. They come from Windows and from anybody: a name can look
// like a path. All names are bytes of Creatures text.

// In lower case, without the dot.
wxString StoredFileExtension(const std::string& name);
// What to call the file when it is written to a disk: the last part of its name.
wxString BareStoredName(const std::string& name);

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

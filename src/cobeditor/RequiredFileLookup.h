#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/CobDocument.h"

class GameConnection;

struct FoundFile {
    std::vector<std::uint8_t> data;
    wxString path; // empty when the document itself carries the file
};

// Looks for a file that an agent requires: in the document, then in the folders around it, then in the game
// that is connected. The document's path is empty when it was never saved.
std::optional<FoundFile> FindRequiredFile(const std::string& name, const CobDocument& document,
                                          const wxString& documentPath, GameConnection& game);

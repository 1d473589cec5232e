#pragma once

#include "formats/CobDocument.h"

// Reads a file of either game into a new document.
bool ReadCob(const wxString& path, CobDocument& document, wxString& error);

class CobReader {
public:
    // Reads a counted string of Creatures 1 and moves the position behind it.
    static bool Read(const std::vector<std::uint8_t>& bytes, std::size_t& position, std::string& text,
                     wxString& error);
};

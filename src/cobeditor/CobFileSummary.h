#pragma once

#include <cstdint>
#include <span>

#include <wx/string.h>

// What the preview says of a required or embedded file. Its type decides how it is read, not its content.
struct CobFileSummary {
    wxString text;      // one line
    int frameCount = 0; // of a sprite
};
CobFileSummary SummarizeCobFile(std::span<const std::uint8_t> file, bool isSound);

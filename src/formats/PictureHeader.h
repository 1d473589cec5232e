#pragma once

#include <cstdint>
#include <span>

#include <wx/gdicmn.h>

// What a picture file says of itself at its beginning. A few bytes can claim gigabytes, so this is asked
// before anything is decoded.
struct PictureHeader {
    wxBitmapType type = wxBITMAP_TYPE_INVALID; // BMP, PNG, JPEG or GIF
    std::uint64_t pixels = 0;                  // of the first picture; 0: there is none
};
PictureHeader ReadPictureHeader(std::span<const std::uint8_t> file);

#pragma once

#include "formats/CobImageCodec.h"

// Pictures of the formats that every program knows. gdk-pixbuf reads them, which gets the system's security
// updates; only this file knows it.
enum class DecodedPicture { Whole, TooLarge, Unreadable };

// A BMP, PNG, JPEG or GIF file, whatever its name says; of a GIF's pictures the first.
DecodedPicture DecodePictureFile(std::span<const std::uint8_t> file, RgbaImage& out);

// Refuses a picture that is wider or higher than `largest`.
bool DecodePng(std::span<const std::uint8_t> file, const FrameSize& largest, RgbaImage& out);

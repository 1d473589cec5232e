#pragma once

#include "formats/CobImageCodec.h"

// The first picture of a GIF file. The toolkit's own decoder crashes on damaged ones.
std::uint64_t CountGifPixels(std::span<const std::uint8_t> file); // 0: the file is damaged before its pixels
bool DecodeGif(std::span<const std::uint8_t> file, RgbaImage& out);

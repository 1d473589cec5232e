#pragma once

#include <functional>
#include <optional>

#include "formats/CobImageCodec.h"

// Gets the sizes of a sprite's frames and gives the number of one of them, or nothing to give up.
using FrameChooser =
    std::function<std::optional<std::int32_t>(const wxString& title, const std::vector<FrameSize>& sizes)>;

// Reads one frame of a sprite of Creatures 1 or 2, or the picture of a BMP, PNG, JPEG or GIF file.
bool ReadPictureFile(const wxString& path, const FrameChooser& chooseFrame, RgbaImage& out, wxString& error);

// Registers the formats that the toolkit writes for us. It reads the program's own pictures only: damaged
// ones crash it.
void AddPictureFormats();

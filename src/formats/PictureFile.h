#pragma once

#include <functional>
#include <optional>

#include "formats/CobImageCodec.h"

// Gets the sizes of a sprite's frames and gives the number of one of them, or nothing to give up.
using FrameChooser =
    std::function<std::optional<std::int32_t>(const wxString& title, const std::vector<FrameSize>& sizes)>;

// Reads one frame of a sprite of Creatures 1 or 2, or any picture that the toolkit knows.
bool ReadPictureFile(const wxString& path, const FrameChooser& chooseFrame, RgbaImage& out, wxString& error);

// Registers the formats that pictures are imported from and exported to. The toolkit has more, which crash on
// some damaged files.
void AddPictureFormats();

#pragma once

#include <wx/bitmap.h>

#include "formats/CobImageCodec.h"

// For a window to show. Empty when there is no picture, and when it is too large for the display.
wxBitmap MakePictureBitmap(const RgbaImage& picture);

#include "formats/PictureBitmap.h"

#include <algorithm>

#include <wx/image.h>

#include "formats/ImagePixels.h"

wxBitmap MakePictureBitmap(const RgbaImage& picture) {
    constexpr std::int32_t longestSide = 32767; // of the display's bitmaps; a longer one ends the program
    if (picture.IsEmpty() || std::max(picture.width, picture.height) > longestSide) return {};
    return wxBitmap(CobImageCodec::ToToolkitImage(picture));
}

#pragma once

#include <wx/string.h>

#include "formats/CobImageCodec.h"

class wxWindow;

// Reads a sprite or any other picture file as the picture of a COB agent. With a parent the user chooses
// among the frames of a sprite; without one it is the first.
bool ImportCobPicture(wxWindow* parent, const wxString& path, RgbaImage& out, wxString& error);

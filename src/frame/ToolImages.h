#pragma once

#include <wx/bmpbndl.h>

// The image of a command's tool, for a light or a dark toolbar as the theme of the settings is.
wxBitmapBundle ToolImage(int command);

#pragma once

#include <wx/iconbndl.h>

// The application's icon in the sizes that desktops ask for.
const wxIconBundle& AppIcons();

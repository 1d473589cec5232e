#pragma once

#include <string>

#include <wx/string.h>

// The address of a command's page in the wiki of the settings.
wxString WikiPageUrl(const std::string& name);

#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

class IAppFrame;
class wxString;
class wxWindow;

// Writes what a document holds into a file of its own, or tells the user why that failed.
bool ExportFile(IAppFrame& frame, wxWindow* parent, const wxString& path, std::string_view bytes);
bool ExportFile(IAppFrame& frame, wxWindow* parent, const wxString& path,
                const std::vector<std::uint8_t>& bytes);

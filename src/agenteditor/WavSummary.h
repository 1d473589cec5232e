#pragma once

#include <cstdint>
#include <span>

#include <wx/string.h>

// Format and length of a WAV sound in one line, as far as its header tells them.
wxString SummarizeWav(std::span<const std::uint8_t> file);

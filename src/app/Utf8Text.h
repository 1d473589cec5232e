#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <wx/string.h>

// False when the bytes are not valid UTF-8; `text` then stays as it was.
bool DecodeStrictUtf8(const void* data, std::size_t length, wxString& text);
// Reads bytes as UTF-8, and as ISO-8859-1 when they are not valid UTF-8.
wxString DecodeUtf8Text(const void* data, std::size_t length);
inline wxString DecodeUtf8Text(const std::string& text) {
    return DecodeUtf8Text(text.data(), text.size());
}
// The same, unless a byte-order mark names another encoding. The mark is left out.
wxString DecodeMarkedText(const std::vector<std::uint8_t>& bytes);

/*
 * Turns raw bytes into wxString, with a strict UTF-8 decoder at the core and ISO-8859-1 for what
 * it rejects. DecodeMarkedText looks at the byte-order mark first, and either strips it, hands the
 * text to wxConvAuto or goes on to the unmarked path.
 */
#include "app/Utf8Text.h"

#include <string_view>

#include <wx/convauto.h>

namespace {

bool IsContinuation(unsigned char byte) {
    return (byte & 0xC0) == 0x80;
}

} // namespace

bool DecodeStrictUtf8(const void* data, std::size_t length, wxString& text) {
    const auto* bytes = static_cast<const unsigned char*>(data);
    std::wstring decoded;
    decoded.reserve(length);
    for (std::size_t at = 0; at < length;) {
        const unsigned char first = bytes[at++];
        if (first < 0x80) {
            decoded += static_cast<wchar_t>(first);
            continue;
        }
        const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
        // Start bytes below 0xC2 are stray continuation bytes or overlong two-byte forms. The
        // length test comes before the loop, which reads `following` bytes without a check of its
        // own.
        if (first < 0xC2 || first > 0xF4 || length - at < static_cast<std::size_t>(following)) return false;
        // The mask keeps the payload bits of the first byte. For E2 82 AC, `following` is 2 and
        // the mask 0x0F, so the code grows from 0x2 to 0x82 to 0x20AC.
        std::uint32_t code = first & (0x3F >> following);
        for (int i = 0; i < following; ++i, ++at) {
            if (!IsContinuation(bytes[at])) return false;
            code = code << 6 | (bytes[at] & 0x3F);
        }
        // Indexed by `following`: a smaller code would have fitted into fewer bytes, so E0 80 80
        // is refused.
        constexpr std::uint32_t smallest[] = {0, 0x80, 0x800, 0x10000};
        const bool isSurrogate = code >= 0xD800 && code <= 0xDFFF;
        if (code < smallest[following] || code > 0x10FFFF || isSurrogate) return false;
        decoded += static_cast<wchar_t>(code);
    }
    text = decoded;
    return true;
}

wxString DecodeUtf8Text(const void* data, std::size_t length) {
    wxString text;
    if (!DecodeStrictUtf8(data, length, text))
        text = wxString(static_cast<const char*>(data), wxConvISO8859_1, length);
    return text;
}

wxString DecodeMarkedText(const std::vector<std::uint8_t>& bytes) {
    const auto* data = reinterpret_cast<const char*>(bytes.data());
    const std::string_view content(data, bytes.size());
    if (content.starts_with("\xEF\xBB\xBF")) return DecodeUtf8Text(data + 3, bytes.size() - 3);

    // FF FE also covers the UTF-32 mark that begins with it. The mark with leading zeros needs its
    // length spelled out, since a plain literal would end at the first zero.
    const bool isMarked = content.starts_with("\xFF\xFE") || content.starts_with("\xFE\xFF") ||
                          content.starts_with(std::string_view("\0\0\xFE\xFF", 4));
    const wxString text = isMarked ? wxString(data, wxConvAuto(), bytes.size()) : wxString();
    // Unmarked text arrives here empty, and so does marked text that could not be converted; both
    // are then read as unmarked bytes.
    return text.empty() ? DecodeUtf8Text(data, bytes.size()) : text;
}

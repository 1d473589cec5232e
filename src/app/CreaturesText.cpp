/*
 * Converts text between wxString and the single-byte encoding of the game, which is Windows-1252
 * with its free bytes filled in. ByteOf decides which characters have a byte, and encoding,
 * replacing and the messages about refused characters all ask it, so they agree. They first pass
 * the text through SplitCodePoints, which makes a surrogate pair one character. Decoding chooses
 * an encoding by the byte order mark and falls back to single bytes, which can't fail. The file
 * functions at the end add size limits and errors.
 */
#include "app/CreaturesText.h"

#include <iterator>
#include <set>

#include <wx/filename.h>
#include <wx/textbuf.h>

#include "app/Fail.h"
#include "app/FileBytes.h"
#include "app/Utf8Text.h"

namespace {

// The characters of the bytes 0x80 to 0x9F. The bytes that Windows-1252 leaves free keep their own value.
constexpr wchar_t highControls[] = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                    0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x008D, 0x017D, 0x008F,
                                    0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                    0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

constexpr std::uint32_t replacementCharacter = 0xFFFD;

bool IsHighSurrogate(std::uint32_t code) {
    return code >= 0xD800 && code <= 0xDBFF;
}

bool IsLowSurrogate(std::uint32_t code) {
    return code >= 0xDC00 && code <= 0xDFFF;
}

// Each half carries ten bits. For 0xD83D and 0xDE00: 0x10000 + (0x3D << 10) + 0x200 = 0x1F600.
std::uint32_t JoinSurrogates(std::uint32_t high, std::uint32_t low) {
    return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00);
}

// The byte of a character, or -1 when it has none.
int ByteOf(std::uint32_t code) {
    // These characters have the same number as their byte, so only 0x80 to 0x9F need the table.
    if (code < 0x80 || (code >= 0xA0 && code <= 0xFF)) return static_cast<int>(code);
    const auto* found =
        std::find(std::begin(highControls), std::end(highControls), static_cast<wchar_t>(code));
    // The place in the table gives the byte: 0x2019 stands at index 18, so it becomes 0x92. Code
    // 0x85 isn't in the table and gives -1, while 0x81 is and stays 0x81.
    return found == std::end(highControls) ? -1 : 0x80 + static_cast<int>(found - std::begin(highControls));
}

wxString DecodeCreaturesBytes(const std::uint8_t* data, std::size_t length) {
    std::wstring text(length, L'\0');
    // One byte makes exactly one character, so the text has its final length from the start.
    std::transform(data, data + length, text.begin(), [](std::uint8_t byte) {
        return byte >= 0x80 && byte < 0xA0 ? highControls[byte - 0x80] : static_cast<wchar_t>(byte);
    });
    return text;
}

// Expects the bytes after the mark. Broken input is not refused: each lone surrogate and an odd
// last byte become U+FFFD.
wxString DecodeUtf16Bytes(const std::uint8_t* data, std::size_t length, bool bigEndian) {
    const auto unitAt = [&](std::size_t at) -> std::uint32_t {
        return bigEndian ? data[at] << 8 | data[at + 1] : data[at + 1] << 8 | data[at];
    };
    std::wstring text;
    text.reserve(length / 2 + 1);
    std::size_t at = 0;
    for (; at + 1 < length; at += 2) {
        std::uint32_t code = unitAt(at);
        // `at + 3 < length` makes sure that the second unit is complete before unitAt reads it.
        if (IsHighSurrogate(code) && at + 3 < length && IsLowSurrogate(unitAt(at + 2))) {
            code = JoinSurrogates(code, unitAt(at + 2));
            at += 2;
        } else if (IsHighSurrogate(code) || IsLowSurrogate(code)) {
            code = replacementCharacter;
        }
        text += static_cast<wchar_t>(code);
    }
    if (at < length) text += static_cast<wchar_t>(replacementCharacter);
    return text;
}

// A surrogate pair counts as the one character it stands for.
std::vector<std::uint32_t> SplitCodePoints(const wxString& text) {
    std::vector<std::uint32_t> codes;
    codes.reserve(text.length());
    for (const wxUniChar character : text) {
        const std::uint32_t code = character.GetValue();
        // A joined code is above 0xFFFF and no longer counts as a high surrogate, so a third half
        // can't be joined to it. Lone halves stay as they are, and ByteOf refuses them.
        if (IsLowSurrogate(code) && !codes.empty() && IsHighSurrogate(codes.back()))
            codes.back() = JoinSurrogates(codes.back(), code);
        else
            codes.push_back(code);
    }
    return codes;
}

// The characters in quotes with their code points, separated by commas.
wxString ListUnsupportedChars(const wxString& unsupported) {
    constexpr std::size_t mostListed = 20; // a message box has to fit on the screen
    const auto codes = SplitCodePoints(unsupported);
    wxString list;
    // With 23 characters, 20 are listed and " and 3 more" follows.
    for (std::size_t i = 0; i < std::min(codes.size(), mostListed); ++i) {
        if (i > 0) list += ", ";
        list += wxString::Format("\"%s\" (U+%04X)", wxString(wxUniChar(codes[i])), codes[i]);
    }
    if (codes.size() > mostListed) list += wxString::Format(" and %zu more", codes.size() - mostListed);
    return list;
}

// From 1 on; 0 when there is none.
int FirstLineWithUnsupportedChars(const wxString& text) {
    int line = 1;
    for (const std::uint32_t code : SplitCodePoints(text)) {
        if (ByteOf(code) < 0) return line;
        if (code == '\n') ++line;
    }
    return 0;
}

} // namespace

wxString DecodeCreaturesText(const std::string& bytes) {
    return DecodeCreaturesBytes(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
}

// Goes through the whole text even after a refusal, so that the user learns of all refused
// characters at once, each listed one time in order of appearance. `bytes` changes only on success
// and `unsupported` only on failure; it may be null.
bool EncodeCreaturesText(const wxString& text, std::string& bytes, wxString* unsupported) {
    std::string encoded;
    wxString refused;
    std::set<std::uint32_t> seen;
    for (const std::uint32_t code : SplitCodePoints(text)) {
        const int byte = ByteOf(code);
        if (byte >= 0)
            encoded += static_cast<char>(byte);
        else if (seen.insert(code).second)
            refused += wxUniChar(code);
    }
    if (refused.empty()) {
        bytes = std::move(encoded);
        return true;
    }
    if (unsupported) *unsupported = refused;
    return false;
}

// A surrogate pair turns into one question mark, not two. The result can then be encoded without a
// refusal.
wxString ReplaceUnsupportedChars(const wxString& text) {
    wxString replaced;
    for (const std::uint32_t code : SplitCodePoints(text))
        replaced += ByteOf(code) < 0 ? wxUniChar('?') : wxUniChar(code);
    return replaced;
}

wxString FormatUnsupportedCharsMessage(const wxString& unsupported) {
    return "Remove or replace these characters before continuing. Creatures can't store them: " +
           ListUnsupportedChars(unsupported) + ".";
}

// Begins with a space because it is meant to follow another sentence; empty when the text can be
// encoded.
wxString TellUnsupportedLine(const wxString& text) {
    const int line = FirstLineWithUnsupportedChars(text);
    return line == 0 ? wxString() : wxString::Format(" The first is on line %d.", line);
}

// Only a mark selects UTF-8 or UTF-16. Without one the bytes are read as single characters, even
// if they would be valid UTF-8.
wxString DecodeTextFileBytes(const std::vector<std::uint8_t>& bytes) {
    const auto startsWith = [&](std::initializer_list<std::uint8_t> mark) {
        return bytes.size() >= mark.size() && std::equal(mark.begin(), mark.end(), bytes.begin());
    };
    if (startsWith({0xEF, 0xBB, 0xBF})) {
        wxString text;
        // A mark doesn't prove that the rest is UTF-8; if it isn't, the mark is still dropped and
        // the rest read byte by byte.
        if (DecodeStrictUtf8(bytes.data() + 3, bytes.size() - 3, text)) return text;
        return DecodeCreaturesBytes(bytes.data() + 3, bytes.size() - 3);
    }
    if (startsWith({0xFF, 0xFE})) return DecodeUtf16Bytes(bytes.data() + 2, bytes.size() - 2, false);
    if (startsWith({0xFE, 0xFF})) return DecodeUtf16Bytes(bytes.data() + 2, bytes.size() - 2, true);
    return DecodeCreaturesBytes(bytes.data(), bytes.size());
}

// Unlike DecodeTextFileBytes it tries UTF-8 without a mark as well. The bytes C3 A9 give one "é"
// here but two characters there. A lone E9 isn't valid UTF-8 and becomes "é" by the fallback.
wxString DecodeGameText(const std::string& bytes) {
    wxString text;
    const bool hasMark = bytes.starts_with("\xEF\xBB\xBF");
    if (!hasMark && DecodeStrictUtf8(bytes.data(), bytes.size(), text)) return text;
    return DecodeTextFileBytes({bytes.begin(), bytes.end()});
}

wxString ToCrLfLineEndings(const wxString& text) {
    return wxTextBuffer::Translate(text, wxTextFileType_Dos);
}

bool ReadTextFile(const wxString& path, wxString& text, wxString& error) {
    constexpr std::uint64_t largestText = 64 * 1024 * 1024; // the editor needs many times as much memory
    const wxString failure = "Failed to open: " + path;
    const wxULongLong size = wxFileName::GetSize(path);
    // Checked before reading, so a huge file costs no memory. A file of exactly the limit is still
    // read. If the size can't be told, ReadFileBytes gets to report the failure.
    if (size != wxInvalidSize && size > largestText)
        return Fail(error,
                    failure + wxString::Format("\nIt has %s, and scripts have at most %s.",
                                               FormatByteSize(size.GetValue()), FormatByteSize(largestText)));
    std::vector<std::uint8_t> bytes;
    if (!ReadFileBytes(path, bytes, error)) return Fail(error, failure);
    text = DecodeTextFileBytes(bytes);
    return true;
}

bool WriteCreaturesTextFile(const wxString& path, const wxString& text, wxString& error) {
    std::string bytes;
    wxString unsupported;
    // The whole text is encoded before the file is touched: one refused character leaves the file
    // as it was.
    if (EncodeCreaturesText(text, bytes, &unsupported)) return AtomicWriteFile(path, bytes, error);

    error = wxString::Format("%s has characters that Creatures can't use, first on line %d: %s. "
                             "Remove or replace them, then try again.",
                             wxFileName(path).GetFullName(), FirstLineWithUnsupportedChars(text),
                             ListUnsupportedChars(unsupported));
    return false;
}

/*
 * Checks how bytes become text: as strict UTF-8 if they are valid, otherwise as Latin-1, unless a
 * byte order mark names the encoding.
 */
#include "app/Utf8Text.h"

// 0xE2 announces three bytes; as one is missing, a\xE2\x82 becomes three characters, one per byte.
TEST(AppUtf8Text, Utf8IsStrict) {
    const std::pair<const char*, const wchar_t*> cases[] = {
        {"\xC3\xA9", L"\u00E9"},
        {"\xE9", L"\u00E9"},
        {"", L""},
        {"\xF0\x9F\x98\x80", L"\U0001F600"},
        {"\xC0\x80", L"\u00C0\u0080"},                     // overlong
        {"\xE0\x80\x80", L"\u00E0\u0080\u0080"},           // overlong
        {"\xED\xA0\x80", L"\u00ED\u00A0\u0080"},           // surrogate
        {"\xF4\x90\x80\x80", L"\u00F4\u0090\u0080\u0080"}, // beyond the last code point
        {"a\xE2\x82", L"a\u00E2\u0082"},                   // cut off
    };
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(DecodeUtf8Text(bytes, strlen(bytes)), wxString(text)) << bytes;
}

TEST(AppUtf8Text, AMarkNamesTheEncoding) {
    const auto decode = [](const std::string& bytes) {
        return DecodeMarkedText({bytes.begin(), bytes.end()});
    };
    EXPECT_EQ(decode("\xEF\xBB\xBF\xC3\xA9"), L"\u00E9");
    EXPECT_EQ(decode("\xEF\xBB\xBF\xE9"), L"\u00E9");
    // The lengths are given because the bytes contain NULs. FF FE marks UTF-16 with the low byte
    // first, 00 00 FE FF UTF-32 with the high byte first.
    EXPECT_EQ(decode(std::string("\xFF\xFE\xE9\0", 4)), L"\u00E9");
    EXPECT_EQ(decode(std::string("\0\0\xFE\xFF\0\0\0\xE9", 8)), L"\u00E9");
    EXPECT_EQ(decode("\xC3\xA9"), L"\u00E9");
    EXPECT_EQ(decode("\xEF\xBB\xBF"), "");
}

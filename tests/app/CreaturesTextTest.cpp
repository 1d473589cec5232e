/*
 * Checks the conversion between the games' text, one byte per character, and Unicode, both in
 * memory and in files. Encoding is all or nothing: text with a character that has no byte leaves
 * the output or the file as it was, and the caller learns which characters are at fault. Reading a
 * file goes by the mark at its start and falls back to the games' encoding.
 */
#include "app/CreaturesText.h"

#include "support/TestFolder.h"

TEST(AppCreaturesText, EveryByteComesBack) {
    std::string bytes, again;
    for (int byte = 0; byte < 256; ++byte)
        bytes += static_cast<char>(byte);
    const wxString text = DecodeCreaturesText(bytes);
    // Byte 80 is the euro sign, as in Windows-1252. Byte 81 has no character there and maps to
    // U+0081, so that it can still come back.
    EXPECT_EQ(text.Mid(0x80, 3), wxString(L"\u20AC\u0081\u201A"));
    ASSERT_TRUE(EncodeCreaturesText(text, again));
    EXPECT_EQ(again, bytes);
}

TEST(AppCreaturesText, RefusesAndNamesWhatTheGamesCannotStore) {
    std::string bytes = "before";
    wxString unsupported;
    // The repeated character is reported once, in the order of first appearance. U+0080 is refused
    // because byte 80 already stands for the euro sign, and the last one counts as a single
    // character although UTF-16 needs two units for it.
    EXPECT_FALSE(EncodeCreaturesText(L"\u6F22a\u00E9\u6F22\u0080\U0001F600", bytes, &unsupported));
    EXPECT_EQ(bytes, "before");
    EXPECT_EQ(unsupported, wxString(L"\u6F22\u0080\U0001F600"));
    EXPECT_EQ(FormatUnsupportedCharsMessage(L"\u00E9\U0001F600"),
              wxString(L"Remove or replace these characters before continuing. Creatures can't store them: "
                       L"\"\u00E9\" (U+00E9), \"\U0001F600\" (U+1F600)."));
    // The message names 20 characters and counts the rest: 23 - 20 = 3.
    EXPECT_TRUE(
        FormatUnsupportedCharsMessage(wxString(L'\u6F22', 23)).EndsWith(L"\"\u6F22\" (U+6F22) and 3 more."));
    EXPECT_EQ(ReplaceUnsupportedChars(L"\u6F22a\u00E9\U0001F600"), wxString(L"?a\u00E9?"));
    // Half of a surrogate pair is not a character and can't be stored.
    EXPECT_FALSE(EncodeCreaturesText(wxString(wchar_t(0xD83D)), bytes));
    EXPECT_TRUE(EncodeCreaturesText("", bytes));
    EXPECT_EQ(bytes, "");
}

TEST(AppCreaturesText, ReadsFilesByTheirMark) {
    using namespace std::string_literals;
    // After a UTF-8 mark, bytes that aren't valid UTF-8 are read in the games' encoding, so E9 is
    // still an accented e. Without a mark, C3 A9 stays two characters. In UTF-16, a lone last byte
    // or half a surrogate pair becomes U+FFFD, and the text after it is kept. The s suffix is
    // needed where a literal contains a zero byte, which would otherwise end it.
    const std::pair<std::string, std::wstring> cases[] = {
        {"\xEF\xBB\xBF\xC3\xA9", L"\u00E9"},
        {"\xEF\xBB\xBF\xE9", L"\u00E9"},
        {"\xEF\xBB\xBF", L""},
        {"\xC3\xA9", L"\u00C3\u00A9"},
        {"\xFF\xFE\x41\0"s, L"A"},
        {"\xFE\xFF\0\x41"s, L"A"},
        {"\xFF\xFE\x41"s, L"\uFFFD"},
        {"\xFF\xFE\x3D\xD8"s, L"\uFFFD"},
        {"\xFF\xFE\x3D\xD8\x41\0"s, L"\uFFFDA"},
        {"\xFF\xFE\x3D\xD8\0\xDE"s, L"\U0001F600"},
        {"\xFF\xFE", L""},
        {"\xFF", L"\u00FF"},
        {"\x80\0x"s, L"\u20AC\0x"s},
    };
    const TestFolder folder;
    for (const auto& [bytes, expected] : cases) {
        folder.Write("a.cos", bytes);
        wxString text, error;
        ASSERT_TRUE(ReadTextFile(folder.Path("a.cos"), text, error));
        EXPECT_EQ(text, wxString(expected));
    }
    wxString text, error;
    // Stretches the file to 65 * 2^20 bytes, just over the limit of 64 MB.
    std::filesystem::resize_file(folder.path / "a.cos", 65 << 20); // a film, perhaps
    EXPECT_FALSE(ReadTextFile(folder.Path("a.cos"), text, error));
    EXPECT_EQ(error,
              "Failed to open: " + folder.Path("a.cos") + "\nIt has 65 MB, and scripts have at most 64 MB.");
}

TEST(AppCreaturesText, SavesAllOrNothing) {
    const TestFolder folder;
    wxString error;
    ASSERT_TRUE(WriteCreaturesTextFile(folder.Path("a.cos"), L"\u20AC\r\n\n", error));
    EXPECT_EQ(folder.Read("a.cos"), "\x80\r\n\n");

    // The bad character is on the third line when each CR LF counts as one break. The file keeps
    // its earlier content, since the text is refused before anything is written.
    EXPECT_FALSE(WriteCreaturesTextFile(folder.Path("a.cos"), L"one\r\ntwo\r\n3 \u6F22", error));
    EXPECT_EQ(error, wxString(L"a.cos has characters that Creatures can't use, first on line 3: "
                              L"\"\u6F22\" (U+6F22). Remove or replace them, then try again."));
    EXPECT_EQ(folder.Read("a.cos"), "\x80\r\n\n");
}

TEST(AppCreaturesText, LineEndings) {
    // The CR after d is followed by a CR LF, so it is a line end of its own and the result has
    // two.
    EXPECT_EQ(ToCrLfLineEndings("a\r\nb\rc\nd\r\r\n"), "a\r\nb\r\nc\r\nd\r\n\r\n");
}

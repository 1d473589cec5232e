/*
 * Checks the tag block, which is a counted list of integer tags followed by a counted list of
 * string tags. The tests read bytes and write them again, cut blocks off at each kind of field,
 * and change tags by name. Names and values carry their length, so they may be empty or contain
 * NULs.
 */
#include "formats/TagBlock.h"

#include "formats/RawBytes.h"

namespace {

const std::string twoTags = Number(1) + Counted("Agent Type") + Number(7) + Number(2) + Counted("Script 1") +
                            Counted("inst") + Counted("") + Counted(std::string("\0\xff", 2));

std::string ErrorOf(const std::string& bytes) {
    TagBlock block;
    wxString error;
    return ReadTagBlock(Bytes(bytes), block, error) ? "" : error.utf8_string();
}

} // namespace

TEST(FormatsTagBlock, ComesBackByteForByte) {
    for (const std::string& bytes : {twoTags, Number(0) + Number(0)}) {
        TagBlock block;
        wxString error;
        // The word behind the block must not disturb the reader, and it does not appear in what is
        // written.
        ASSERT_TRUE(ReadTagBlock(Bytes(bytes + "ignored"), block, error)) << error;
        EXPECT_EQ(Text(WriteTagBlock(block)), bytes);
    }
}

TEST(FormatsTagBlock, NamesTheFieldThatIsCutOff) {
    // Offset is where the field begins, need its length and size that of the whole input. For the
    // value of "a" the offset is 4 + 4 + 1 = 9. A length of 4294967295 at offset 8 would wrap a
    // 32-bit sum to 7, and a huge count must fail at the first missing tag.
    const struct {
        std::string bytes;
        const char* error;
    } cases[] = {
        {"", "int count (offset=0, need=4, size=0)"},
        {Number(0), "str count (offset=4, need=4, size=4)"},
        {Number(0xFFFFFFFF) + "12", "int tag name length (offset=4, need=4, size=6)"},
        {Number(1) + Number(0xFFFFFFFF) + "12", "int tag name (offset=8, need=4294967295, size=10)"},
        {Number(1) + Counted("a") + "12", "int tag value (offset=9, need=4, size=11)"},
        {Number(0) + Number(0xFFFFFFFF), "str tag name length (offset=8, need=4, size=8)"},
        {Number(0) + Number(1) + Number(3) + "12", "str tag name (offset=12, need=3, size=14)"},
        {Number(0) + Number(1) + Counted("a"), "str tag value length (offset=13, need=4, size=13)"},
        {Number(0) + Number(1) + Counted("a") + Number(9), "str tag value (offset=17, need=9, size=17)"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ErrorOf(c.bytes), std::string("Tag block truncated reading ") + c.error);
}

TEST(FormatsTagBlock, SettingATagReplacesTheFirstOfItsName) {
    // The second "n" and the second "b" stay as they are. Names are compared with case, so "N" is
    // a new tag, and new tags go to the end of their list.
    TagBlock block{{{"n", 1}, {"n", 2}}, {{"a", "1"}, {"b", "2"}, {"b", "3"}}};
    block.SetIntTag("n", 5);
    block.SetIntTag("N", 6);
    block.SetStringTag("b", "new");
    block.SetStringTag("c", "4");
    EXPECT_EQ(Text(WriteTagBlock(block)), Number(3) + Counted("n") + Number(5) + Counted("n") + Number(2) +
                                              Counted("N") + Number(6) + Number(4) + Counted("a") +
                                              Counted("1") + Counted("b") + Counted("new") + Counted("b") +
                                              Counted("3") + Counted("c") + Counted("4"));
}

/*
 * Checks that NULs vanish, line ends become \n and 0x80 the euro sign.
 */
#include "app/TextForField.h"

TEST(AppTextForField, LeavesOutWhatFieldsCannotShow) {
    EXPECT_EQ(TextForField(std::string("a\0b\r\nc\rd\ne\x80", 11)), L"ab\nc\nd\ne\u20AC");
    EXPECT_EQ(TextForField(""), "");
}

#include "editor/Indentation.h"

#include <gtest/gtest.h>

TEST(EditorIndentation, TextsStayInTheirColumns) {
    const IndentationStyle spaces{4, false}, tabs{4, true};
    EXPECT_EQ(ConvertIndentation("\t  \t ", spaces), "         ");
    EXPECT_EQ(ConvertIndentation("      ", tabs), "\t  ");
    EXPECT_EQ(ConvertAllIndentation("\tinst\r\n\t\r\n\t \n  a\tb\n\tend", spaces),
              "    inst\r\n\t\r\n\t \n  a\tb\n    end");
    EXPECT_EQ(ConvertAllIndentation("", tabs), "");
    // Texts over several lines stay as they are. Where one may be open, everything may be such a text.
    EXPECT_EQ(ConvertAllIndentation("\touts \"a\n\tb\"\n\tanim [1\n\t2]", spaces),
              "    outs \"a\n\tb\"\n    anim [1\n\t2]");
    EXPECT_EQ(ConvertAllIndentation("\touts \"a\n\tb", spaces), "\touts \"a\n\tb");
}

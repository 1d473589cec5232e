#include "editor/Indentation.h"

#include <gtest/gtest.h>

TEST(EditorIndentation, TextsStayInTheirColumns) {
    const IndentationStyle spaces{4, false}, tabs{4, true};
    EXPECT_EQ(ConvertIndentation("\t  \t ", spaces), "         ");
    EXPECT_EQ(ConvertIndentation("      ", tabs), "\t  ");
    EXPECT_EQ(ConvertAllIndentation("\tinst\r\n\t\r\n\t \n  a\tb\n\tend", spaces),
              "    inst\r\n\t\r\n\t \n  a\tb\n    end");
    EXPECT_EQ(ConvertAllIndentation("", tabs), "");
}

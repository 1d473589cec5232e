/*
 * Checks how a typed line is split into a name and arguments.
 */
#include "commandline/SlashLine.h"

TEST(CommandlineSlashLine, QuotesKeepBlanksWithinAWord) {
    const auto words = [](const char* line) {
        const SlashLine slashLine(line);
        std::string text = slashLine.name.utf8_string() + ":";
        for (const wxString& argument : slashLine.arguments)
            text += "[" + argument.utf8_string() + "]";
        return text;
    };
    EXPECT_EQ(words("/help"), "help:");
    // Quotes may open inside a word, an empty pair still makes an argument, and an unclosed quote
    // runs to the end of the line with its blanks.
    EXPECT_EQ(words("/ help"), ":[help]");
    EXPECT_EQ(words("/say \"two  words\"\t\"\" a\"b c\"d \n\"open end "),
              "say:[two  words][][ab cd][open end ]");
}

TEST(CommandlineSlashLine, GivesTheTextAsItWasTyped) {
    const SlashLine line("/add  hi  outs \"x  y\"");
    EXPECT_EQ(line.TypedFrom(1), "outs \"x  y\"");
    // The arguments have the indexes 0 to 2, so 3 is past the end.
    EXPECT_EQ(line.TypedFrom(3), "");
}

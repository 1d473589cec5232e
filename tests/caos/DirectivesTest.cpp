/*
 * Runs small script headers through the PRAY and COB directive checkers and compares the complete
 * list of findings with the expected one. A case is a text plus the strings that Describe makes of
 * its diagnostics, so position, length, wording and order all count. Lines and columns start at 1.
 * Findings about single directives come first, in line order, and those about the header as a
 * whole follow. Each call builds a new checker, so no case can influence the next.
 */
#include "caos/CAOS2COBDirectives.h"
#include "caos/CAOS2PRAYDirectives.h"
#include "caos/Findings.h"

namespace {

constexpr auto C1 = GameVersion::C1;
constexpr auto C2 = GameVersion::C2;

// What every good header needs, on lines 1 and 2.
const std::string pray = "*# Pray-File a.agents\n*# DS-Name \"A\"\n";
const std::string cob1 = "*# C1-Name \"A\"\n*# Cob File = a.cob\n";
const std::string cob2 = "*# C2-Name \"A\"\n*# Cob File = a.cob\n";

Findings CheckPray(const std::string& text) {
    return Describe(CAOS2PRAYDirectives().Check(text));
}

Findings CheckCob(const std::string& text, GameVersion game) {
    return Describe(CAOS2COBDirectives().Check(text, game));
}

} // namespace

// The header ends at the first line of code: a Pray-File directive behind "inst" does not count,
// and the missing one is reported at the first directive of the header. VAR, CLASS and SCRIPT
// lines are no PRAY directives, so a text with only those needs neither a file nor a name.
TEST(CaosDirectives, HeaderOfPrayScripts) {
    const std::string noFile = " CAOS2PRAY: No 'Pray-File' directive found";
    const std::string noName = " CAOS2PRAY: No agent name directive found (e.g. DS-Name, C3-Name)";
    const std::pair<std::string, Findings> cases[] = {
        {"", {}},
        {"\n* a\n*#VAR va00 a\n*# class 1 2 3\n*#\tSCRIPT-1\n*\n**#\nouts \"*#\"\n*# a", {}},
        {"*########\n*# \t VAR\n*### a ###\ninst", {}},
        {pray + "\n\n * a\n*# variables = 5\ninst", {}},
        {"\t*#\r\n", {"1:2+2 Empty CAOS2PRAY directive", "1:2+2" + noFile, "1:2+2" + noName}},
        {"* a\n *#DS-Name \"A\"\ninst\n*# Pray-File a", {"2:2+2" + noFile}},
        {"*# pray-file = 5\n*# -name a", {"1:1+2" + noFile, "1:1+2" + noName}},
        {"*# DS-Name a\n*# Pray-File a\n*# PRAY-FILE \n*#Pray-File b",
         {"3:4+9 Duplicate 'Pray-File' directive (first at line 2)",
          "3:4+9 Pray-File requires a filename argument",
          "4:3+9 Duplicate 'Pray-File' directive (first at line 2)"}},
        {pray + "*# ds-name a\n*# C3-Name\n*# Ds-Name b",
         {"4:4+7 'C3-Name' requires a name argument", "3:1+7 Duplicate 'ds-name' directive",
          "5:1+7 Duplicate 'Ds-Name' directive", "5:1+7 Duplicate 'Ds-Name' directive"}},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(CheckPray(text), expected) << text;
}

// The value rules are tried on a tag called "a", behind a header that is complete, so that no
// finding about a missing file or name gets mixed in.
TEST(CaosDirectives, ValuesAndArgumentsOfPrayScripts) {
    const std::string noInteger = " Tag value must be an integer or quoted string";
    const std::string openString = " Unterminated quoted string";
    // Columns include the "*# " that the loop puts in front: in "a =  " the equals sign is the
    // third character, so it is found at column 6. In the search for the equals sign a backslash
    // does not protect a quote, which is why the case with two equals signs takes its value from
    // column 11 on. Inside a value or an argument it does, so "b\" stays open there.
    const std::pair<const char*, Findings> lines[] = {
        {"a = 12  ", {}},
        {"a=-7", {}},
        {"a = \"b\\\"c\" d", {}},
        {"\"a = 1\" b", {}},
        {"a =  ", {"3:6+1 Tag value missing after '='"}},
        {"a = \t+5", {"3:9+2" + noInteger}},
        {"a = 5a", {"3:8+2" + noInteger}},
        {"a = -", {"3:8+1" + noInteger}},
        {"a = \"", {"3:8+1" + openString}},
        {"a = \"b\\\"", {"3:8+4" + openString}},
        {"\"a\\\" = 1\" b = 2", {"3:11+8" + noInteger}},
        {"a b\"c \"d\" \"e\\\" f\"", {}},
        {"a \"b\"\"c d", {"3:9+4" + openString}},
        {"a \"b\\", {"3:6+3" + openString}},
    };
    for (const auto& [line, expected] : lines) {
        EXPECT_EQ(CheckPray(pray + "*# " + line), expected) << line;
        // A Windows line end must change nothing: the carriage return belongs neither to the value
        // nor to the reported length.
        EXPECT_EQ(CheckPray(pray + "*# " + line + "\r\n"), expected) << line;
    }
}

// COB rules depend on the name directive read so far and on the game that is set. A conflict
// between name and game is reported at column 1 of the name's line, a missing directive at the
// start of the first one.
TEST(CaosDirectives, HeaderOfCobScripts) {
    const std::string noName = " CAOS2COB: No name directive found (C1-Name or C2-Name)";
    const std::string noFile = " CAOS2COB: No 'Cob File' directive found";
    const std::string both = " CAOS2COB: Cannot have both C1-Name and C2-Name directives";
    const std::tuple<std::string, GameVersion, Findings> cases[] = {
        {"*#VAR a", C2, {}},
        {cob1, C1, {}},
        {cob2, C2, {}},
        {cob1, C2, {"1:1+7 C1-Name used but game is set to Creatures 2"}},
        {"*# Cob File a\n*# C2-Name = \"a\"", C2, {"1:1+2" + noName, "1:1+2" + noFile}},
        {cob2 + "*# cob file = a\n*# Cob File  = b",
         C2,
         {"3:4+8 Duplicate 'Cob File' directive (first at line 2)",
          "4:4+8 Duplicate 'Cob File' directive (first at line 2)"}},
        {cob1 + "*# c2-name\n*# Quantity Used = 5\n*# Version = 5",
         C1,
         {"3:4+7 'c2-name' requires a name argument",
          "4:4+13 'Quantity Used' is a C1-only directive but C2-Name was used", "1:1+2" + both,
          "3:1+7 C2-Name used but game is set to Creatures 1"}},
        {"*# Version = 1\n" + cob1 +
             "*# Version = a\n*# Author  Name = a\n*# INCLUDE\n*# inst\n*# link a \"b",
         C1,
         {"4:4+7 'Version' is a C2-only directive but C1-Name was used",
          "4:14+1 'Version' value must be an integer",
          "6:4+7 'INCLUDE' is a C2-only directive but C1-Name was used",
          "6:4+7 'INCLUDE' requires at least one file argument",
          "7:4+4 'inst' requires at least one file argument", "8:11+2 Unterminated quoted string"}},
    };
    for (const auto& [text, game, expected] : cases)
        EXPECT_EQ(CheckCob(text, game), expected) << text;
}

// Dates are checked by shape and range, not by calendar: 2024-02-31 passes, and 2024-13-00 gets
// one finding for the month and one for the day. A blank behind an unquoted date is part of the
// value, so ten characters become eleven and the format fails.
TEST(CaosDirectives, ValuesOfCobScripts) {
    const std::string noDate = " Date must be in YYYY-MM-DD format";
    const std::pair<const char*, Findings> lines[] = {
        {"Expiry Date \t= 2024-02-31", {}},
        {"Expiry Date = \"2024-02-01\" a", {}},
        {"Expiry Date = 2024-13-00",
         {"3:18+10 Invalid month in date (must be 01-12)", "3:18+10 Invalid day in date (must be 01-31)"}},
        {"Expiry Date = 2024-1-05", {"3:18+9" + noDate}},
        {"Expiry Date = 2024-01-05 ", {"3:18+11" + noDate}},
        {"Expiry Date = \"", {"3:18+1" + noDate}},
        {"Expiry Date = \"2024-01-05", {"3:18+11 Unterminated quoted string"}},
        {"Version = 5  ", {}},
        {"Version = \"5\"", {"3:14+3 'Version' expects an integer value, not a string"}},
        {"Author Name = a \"b", {}},
        {"Author Name = \"a", {"3:18+2 Unterminated quoted string"}},
    };
    for (const auto& [line, expected] : lines)
        EXPECT_EQ(CheckCob(cob2 + "*# " + line, C2), expected) << line;
}

// One finding for each pair would grow with the square of the count: 50,001 equal names make
// 1,250,025,000 pairs. The checker has to stop adding findings long before that, or the memory
// runs out.
TEST(CaosDirectives, ManyEqualNamesMakeNoFlood) {
    std::string text = pray;
    for (int i = 0; i < 50'000; ++i)
        text += "*# DS-Name a\n";
    EXPECT_LE(CheckPray(text).size(), 500'000u);
}

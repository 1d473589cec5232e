/*
 * Compares the scrx lines behind rscr with the event scripts of the same text, in both directions.
 * A script without a scrx is reported at the last rscr, a scrx without a script at its own place.
 */
#include "caos/RemoveScriptCheck.h"

#include "caos/Findings.h"

TEST(CaosRemoveScriptCheck, ComparesTheRemovalSectionWithTheEventScripts) {
    const std::string missing = " Removal section is missing scrx ";
    const std::string unmatched = " does not match any event script in this file";
    // Without rscr nothing is compared. Missing scripts are listed once each in ascending order,
    // but a stray scrx each time it occurs. Numbers count by value, so "+2" and "04" match 2 and
    // 4.
    const std::pair<const char*, Findings> cases[] = {
        {"scrp 1 2 3 4\nendm\nscrx 5 5 5 5", {}},
        {"scrx 9 9 9 9\nSCRP,1 +2,3 04 * a\r\nendm\n, rscr\nScrx 1 2 3 4 outv\r\n* scrx 8 8 8 8", {}},
        {"scrp 2 3 4 9\nscrp 1 5 6 7\nscrp 1 5 6 7\nrscr\n\nrscr",
         {"6:1+4" + missing + "1 5 6 7", "6:1+4" + missing + "2 3 4 9"}},
        // A script below the removal section counts, but no "scrx" behind it.
        {"rscr\nendm\nscrp 1 2 3 4\nscrx 1 2 3 4", {"1:1+4" + missing + "1 2 3 4"}},
        {"dde: scrp 1 2 3 4\nrscr\ndde: scrp 5 6 7 8", {}},
        {"rscr\nscrp 1 2 3 x\n\t scrx 1 2 3 4\n,scrx 1 2 3 4\nscrx 1 2 3\nscrx 1 2 3 4000000000\nouts \"\" "
         "scrx 1 1 1 1",
         {"3:3+4 scrx 1 2 3 4" + unmatched, "4:1+4 scrx 1 2 3 4" + unmatched}},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Describe(CheckRemoveScript(text)), expected) << text;
}

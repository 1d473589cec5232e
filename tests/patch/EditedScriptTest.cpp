/*
 * Checks what happens when a script that already contains a patch operation is edited again.
 * ReworkOperation has to give one operation that does the work of the old one and of the new edit,
 * and FindLeftOutVersion the script for an old change that the new edit would lose. Two tests use
 * tables of scripts; the third simulates days of random editing and applies the resulting patch to
 * the script of the first day.
 */
#include "patch/EditedScript.h"

#include <random>

#include "patch/OperationMatcher.h"
#include "patch/PatchOperationText.h"

using namespace WorldPatch;

namespace {

const ScriptTuple egg{2, 3, 4, 9};

} // namespace

TEST(PatchEditedScript, WhatReplacesAnOperationDoesTheWorkOfBoth) {
    const PatchOperation add{OperationKind::Add, egg, {}, "snde aaa1,endm"};
    const PatchOperation edit{OperationKind::Edit, egg, {{"a,b,c", "a,B,c"}, {"x,y", "x,Y"}}};
    // Its new text is empty, so nothing in an edited script marks the place where "b," has to go
    // back.
    const PatchOperation deletion{OperationKind::Edit, egg, {{"b,", ""}}};
    const PatchOperation brief{OperationKind::Edit, egg, {{"b 1", "b 2"}}};
    // An edit whose fragments have all cancelled out consists of its heading alone.
    const std::string doesNotFit = "(none)", nothingIsLeft = "edit 2 3 4 9\n";
    // start is the script as fetched from the game, with or without the old operation in it, and
    // text is what the user made of it.
    struct Case {
        const PatchOperation& old;
        std::string start, text, expected;
    };
    const Case cases[] = {
        {add, "snde aaa1,endm", "snde aaa2,endm", "add 2 3 4 9\nsnde aaa2\nendm\n"},
        {add, "snde other,endm", "snde aaa2,endm", "add 2 3 4 9\nsnde aaa2\nendm\n"},
        {add, "", "snde aaa1,endm", BuildOperationText(add)},
        {edit, "a,B,c,d,x,Y,endm", "a,B,c,D,x,Y,endm",
         "edit 2 3 4 9\n- a,b,c,d,x,y,endm\n+ a,B,c,D,x,Y,endm\n"},
        {edit, "a,B,c,d,e,x,y,endm", "a,b,c,d,e,x,Z,endm", "edit 2 3 4 9\n- x,y\n+ x,Z\n"},
        {edit, "a,b,c,d,e,x,y,endm", "a,b,c,d,e,x,y,endm", nothingIsLeft},
        {edit, "a,B,c,d,e,x,Y,endm", "a,b,c,d,e,x,y,endm", nothingIsLeft},
        {edit, "a,B,c,d,e,endm", "a,b,c,d,E,endm", doesNotFit},
        {edit, "", "a,B,c,endm", doesNotFit},
        {edit, "a B c,d,e,x, y,endm", "a,B,c,d,E,x,y,endm",
         "edit 2 3 4 9\n- a,b,c\n+ a,B,c\n- d,e,x\n+ d,E,x\n"},
        {deletion, "a,c,endm", "a,c,d,endm", doesNotFit},
        // Texts that fit several worlds stay as short as they are, whatever an add-on has put beside them.
        {brief, "a,b 2,addon,c,d,endm", "a,b 3,addon,c,d,endm", "edit 2 3 4 9\n- b 1\n+ b 3\n"},
        {brief, "a,b 1,addon,c,d,e,endm", "a,b 2,addon,c,d,E,endm",
         "edit 2 3 4 9\n- b 1\n+ b 2\n- d,e,endm\n+ d,E,endm\n"},
        {brief, "a,b 1,addon,b 4,endm", "a,b 4,addon,b 4,endm",
         "edit 2 3 4 9\n- a,b 1,addon\n+ a,b 4,addon\n"}, // "b 4" could not be taken back
        {brief, "a,b 2,addon,c,endm", "a,addon,c,endm", "edit 2 3 4 9\n- a,b 1,addon\n+ a,addon\n"},
        {{OperationKind::Remove, egg}, "a,endm", "b,endm", "edit 2 3 4 9\n- a,endm\n+ b,endm\n"},
    };
    for (const Case& c : cases) {
        // The old operation is taken back from the start before the new edit is worked out. With
        // "a,B,c,d,e,x,y,endm" the start becomes "a,b,c,d,e,x,y,endm"; the edited text also has
        // the small b, so "x,y" to "x,Z" is all that remains.
        const auto reworked = ReworkOperation(c.old, {egg, c.start, c.text});
        const std::string text = reworked ? BuildOperationText(reworked->generated.operation) : doesNotFit;
        EXPECT_EQ(text, c.expected) << c.start;
    }
}

TEST(PatchEditedScript, AChangeThatOnlyTheOldOperationMakesIsLeftOut) {
    // The second fragment has new text that contains its old text twice over, "x,y 1,y" for "x,y",
    // so the two states must be told apart by the whole fragment.
    const PatchOperation edit{OperationKind::Edit, egg, {{"a 1,b 1,c", "a 1,b 2,c"}, {"x,y", "x,y 1,y"}}};
    const std::string none = "(none)";
    struct Case {
        std::string start, text, expected;
    };
    // In the third case the game has b 2 but lacks "y 1", and the user's text lacks it too, so the
    // expected script is the game's with the whole operation applied. If the text makes the
    // missing change itself, as in the fourth case, nothing is left out.
    const Case cases[] = {
        {"a 1,b 2,c,x,y 1,y,endm", "a 1,b 2,c,x,y 1,y,z,endm", none}, // the game holds all
        {"a 1 b 2 c x y 1 y endm", "a 1,b 2,c,x,y 1,y,z,endm", none},
        {"a 1,b 2,c,x,y,endm", "a 1,b 3,c,x,y,endm", "a 1,b 2,c,x,y 1,y,endm"},
        {"a 1,b 2,c,x,y,endm", "a 1,b 3,c,x,y 1,y,endm", none},                         // made there, too
        {"a 1,b 1,c,x,y,endm", "a 1,b 3,c,x,z,y,endm", none},                           // both made anew
        {"a 1,b 1,c,x,y 1,y,endm", "a 2,b 1,d,x,y 1,y,endm", "a 1,b 2,c,x,y 1,y,endm"}, // lines beside it
        {"a 1,b 1,c,x,y ENDM", "a 1,b 2,c,x,Y,endm", "a 1,b 2,c,x,y 1,y ENDM"},
        {"a 9,c,x,y,endm", "a 8,c,x,y,endm", none}, // the operation is for another version
    };
    for (const Case& c : cases)
        EXPECT_EQ(FindLeftOutVersion(edit, {egg, c.start, c.text}).value_or(none), c.expected) << c.text;
    EXPECT_EQ(FindLeftOutVersion({OperationKind::Remove, egg}, {egg, "a,endm", "b,endm"}), std::nullopt);

    const PatchOperation add{OperationKind::Add, egg, {}, "a 1,b 2,endm"};
    // The version is built on the game's own script, so its spacing and its "ENDM" stay and just b
    // changes.
    EXPECT_EQ(FindLeftOutVersion(add, {egg, "a 1,b 1 ENDM", "a 2,b 1,endm"}), "a 1,b 2 ENDM");
    EXPECT_EQ(FindLeftOutVersion(add, {egg, "a 1,b 2 ENDM", "a 2,b 2,endm"}), std::nullopt);
    EXPECT_EQ(FindLeftOutVersion(add, {egg, "", "a 2,b 1,endm"}), std::nullopt); // written anew
}

// Each day the script is fetched with yesterday's tests in it, edited in several steps, tried out and saved
// into the same patch.
TEST(PatchEditedScript, DaysOfWorkStayOnePatchForOtherWorlds) {
    // A fixed seed repeats the same edits in each run, so a failure can be found again by its
    // round and day.
    std::mt19937 random(1);
    // The limit must not be 0. The script therefore keeps at least one statement below.
    const auto below = [&](std::size_t limit) { return random() % limit; };
    const auto statement = [&] {
        return "setv va0" + std::to_string(below(9)) + " " + std::to_string(below(9));
    };
    const auto join = [](const std::vector<std::string>& script) {
        std::string text;
        for (const std::string& each : script)
            text += each + ",";
        return text + "endm";
    };
    int refused = 0, saved = 0;
    for (int round = 0; round < 300; ++round) {
        std::vector<std::string> script;
        for (std::size_t count = 3 + below(30); count > 0; --count)
            script.push_back(statement());
        // In a quarter of the rounds the game has no script at first, so the patch has to be one
        // that adds it.
        const bool isNew = below(4) == 0;
        const std::string first = isNew ? "" : join(script);
        std::string game = first;
        std::optional<PatchOperation> patch;
        for (int day = 0; day < 3; ++day) {
            // The day begins with what the last one left in the game, the patch included.
            std::string start = game;
            for (std::size_t step = 1 + below(3); step > 0; --step) {
                const auto place = script.begin() + static_cast<std::ptrdiff_t>(below(script.size()));
                if (below(3) == 0 && script.size() > 1)
                    script.erase(place);
                else if (below(2) == 0)
                    script.insert(place, statement());
                else
                    *place = statement();
                game = join(script);
                const EditedScript edited{egg, start, game};
                GeneratedOperation generated = GenerateOperation(edited);
                // The steps so far have cancelled out against the start, so there is nothing to
                // save.
                if (generated.unchanged) continue;
                if (patch) {
                    const auto reworked = ReworkOperation(*patch, edited);
                    if (!reworked) {
                        // A refused step leaves the patch as it was, while the edited text stays
                        // and goes into the next step.
                        ++refused;
                        continue;
                    }
                    // Later steps of the day are compared with the script without the old
                    // operation, since the saved patch now covers everything from there on.
                    start = reworked->start;
                    generated = reworked->generated;
                }
                ++saved;
                patch = generated.operation;
                // The edits have undone the patch altogether; the next change starts a new one.
                if (generated.unchanged) patch.reset();
                // The one patch, applied to the script of the first day, must give the present
                // script, whatever steps lay between. Without a patch the script must be back at
                // its beginning.
                const std::string result = patch ? MatchOperation(*patch, first).resultText : first;
                ASSERT_EQ(result, game) << round << " " << day;
            }
        }
    }
    // Fewer than one refusal in fifty saved steps is tolerated, because an old operation can't be
    // taken back in every case.
    EXPECT_LT(refused, saved / 50) << saved;
}

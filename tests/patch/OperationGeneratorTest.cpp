/*
 * Checks the fragments that GenerateEdit derives from a game script and its edited form, and the
 * messages for edits that can't become a patch. A table covers the chosen cases. A random test
 * then applies each generated operation with MatchOperation, forwards to reach the edited script
 * and reversed to reach the game's script again.
 */
#include "patch/OperationGenerator.h"

#include <random>

#include "patch/OperationMatcher.h"

using namespace WorldPatch;

namespace {

// Puts each fragment on its own line as "old > new", so an operation without fragments gives an
// empty string.
std::string Fragments(const PatchOperation& operation) {
    std::string text;
    for (const auto& [oldText, newText] : operation.fragments)
        text += oldText + " > " + newText + "\n";
    return text;
}

} // namespace

TEST(PatchOperationGenerator, EditsNameOnlyWhatChanged) {
    const char* lineBreak = "the script holds a line break, which a patch file can't hold";
    const char* ambiguous = "no part of the script around the change can be found exactly once";
    // The defaults stand for success. A case that is refused names its error and has no fragments;
    // unchanged is set along with an error as well.
    struct Case {
        const char* game;
        const char* edited;
        const char* fragments;
        const char* error = "";
        bool unchanged = false;
    };
    // A fragment takes in neighbouring statements until its old text occurs once. In
    // "a,x,b,a,x,b,c" the part "a,x,b" occurs twice, so the fragment grows to "a,x,b,a". Changes
    // that share a neighbour become one fragment: B and D around c are joined, while B and E with
    // c and d between them stay apart.
    const Case cases[] = {
        {"doif va00 eq 1,setv va01 2,endi,endm", "doif  va00 eq 1, setv va01 3,endi,endm",
         "doif va00 eq 1,setv va01 2,endi > doif va00 eq 1, setv va01 3,endi\n"},
        {"a,x,b,a,x,b,c", "a,y,b,a,x,b,c", "a,x,b,a > a,y,b,a\n"},
        {"a,b,c,d,e,f,endm", "a,B,c,d,E,f,endm", "a,b,c > a,B,c\nd,e,f > d,E,f\n"},
        {"a,b,c,d,e,endm", "a,B,c,D,e,endm", "a,b,c,d,e > a,B,c,D,e\n"},
        {"a,b,endm", "b,endm", "a,b > b\n"},
        {"a,endm", "a,endm", "", "the edited script is the same as the game's", true},
        {"a b,endm", " a  b,endm", "", "the edited script differs from the game's only in spacing", true},
        {"dde: puts[a b],endm", "dde: puts[a, b],endm", "dde: puts[a b],endm > dde: puts[a, b],endm\n"},
        {"setv va00 1 wait 5 endm", "setv va00 1,wait 5,endm", "",
         "the edited script differs from the game's only in spacing", true},
        {"setv va00 1 wait 5 stop endm", "setv va00 2,wait 5,stop,endm",
         "setv va00 1 wait 5 stop endm > setv va00 2,wait 5 stop endm\n"},
        {"puts \"a  b\",endm", "puts \"a b\",endm", "puts \"a  b\",endm > puts \"a b\",endm\n"},
        {",a,,b,endm", "a,b,endm", "", "the edited script differs from the game's only in spacing", true},
        {"a,,b,endm", "b,endm", "a,,b > b\n"},
        {"inst,setv va00 1 ", "inst,setv va00 2", "", ambiguous},
        {"a,b\nc,endm", "a,d\ne,endm", "", lineBreak},
        {"", "a", "", "the game has no script to edit"},
    };
    for (const Case& c : cases) {
        const GeneratedOperation generated = GenerateEdit({2, 3, 4, 9}, c.game, c.edited);
        EXPECT_EQ(Fragments(generated.operation), c.fragments) << c.game;
        // Differences in spacing outside strings don't count, and a space can stand for a comma
        // between statements. Within quotes or brackets each character counts, so "a  b" and "a b"
        // differ.
        EXPECT_EQ(generated.error, c.error) << c.game;
        EXPECT_EQ(generated.unchanged, c.unchanged) << c.game;
    }
    EXPECT_EQ(GenerateAdd({}, "").error, "the script is empty");
    EXPECT_EQ(GenerateAdd({}, "inst,endm").error, "");
}

// Small edits of scripts whose statements repeat: the operation leads from one script to the other and back.
TEST(PatchOperationGenerator, RandomEditsLeadThereAndBack) {
    // The few statements repeat often, which makes unique fragments hard to find. Some have odd
    // spacing, a comma in brackets or a space in quotes, where a careless split would go wrong.
    const char* const statements[] = {"inst",        "doif va00 eq 1", "endi",
                                      "setv va00 1", "setv va00 2",    "anim [1 2,3]",
                                      "wait  5",     " pose 1",        "sndf \"a b\""};
    // The fixed seed gives the same 500 rounds each time.
    std::mt19937 random(1);
    const auto below = [&](std::size_t limit) { return random() % limit; };
    const auto join = [](const std::vector<std::string>& script) {
        std::string text;
        for (const std::string& statement : script)
            text += statement + ",";
        return text + "endm";
    };
    int refused = 0;
    for (int round = 0; round < 500; ++round) {
        std::vector<std::string> script;
        // Gives between 3 and 32 statements.
        for (std::size_t count = 3 + below(30); count > 0; --count)
            script.push_back(statements[below(std::size(statements))]);
        const std::string game = join(script);
        for (std::size_t changes = 1 + below(3); changes > 0; --changes) {
            const auto place = script.begin() + static_cast<std::ptrdiff_t>(below(script.size()));
            // The last statement is not erased, as the next change needs a place to pick.
            if (below(3) == 0 && script.size() > 1)
                script.erase(place);
            else if (below(2) == 0)
                script.insert(place, statements[below(std::size(statements))]);
            else
                *place = "setv va01 " + std::to_string(below(9));
        }
        const GeneratedOperation generated = GenerateEdit({2, 3, 4, 9}, game, join(script));
        // A change may put back an equal statement or undo an earlier one, and then there is no
        // operation to apply.
        if (generated.unchanged) continue;
        if (!generated.error.empty()) {
            ++refused;
            continue;
        }
        // The script that the generator promises, the one that the matcher produces and the edited
        // text must agree to the character, odd spacing included.
        EXPECT_EQ(generated.producedScript, join(script));
        EXPECT_EQ(MatchOperation(generated.operation, game).resultText, join(script));
        // Reversing swaps the direction of the operation, so it has to fit the edited script and
        // restore the game's script exactly.
        EXPECT_EQ(MatchOperation(ReverseOperation(generated.operation), join(script)).resultText, game);
    }
    // Refusals are counted instead of failing at once, but none is accepted.
    EXPECT_EQ(refused, 0);
}

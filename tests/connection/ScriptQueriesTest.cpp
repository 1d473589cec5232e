/*
 * Covers both directions of the script queries: the CAOS text built for each kind of game, and the
 * parsing of what comes back. Creatures 1 and 2 get "dde:" commands and may put pipe characters
 * into replies, while the newer engines send strings with their length in front. The cases that
 * need a whole GameConnection give it a RecordingConnection with a prepared reply.
 */
#include "connection/ScriptQueries.h"

#include "connection/GameConnection.h"
#include "connection/RecordingConnection.h"

using Strings = std::vector<std::string>;

TEST(ConnectionScriptQueries, Texts) {
    EXPECT_EQ(BuildListQuery(GameVersion::C3, {}), "gids root");
    // The number of classifier parts picks the level: none asks for "root", two for "gnus", three
    // for "spcs".
    EXPECT_EQ(BuildListQuery(GameVersion::C3, {2, 15, 7}), "gids spcs 2 15 7");
    EXPECT_EQ(BuildListQuery(GameVersion::C2, {2, 15}), "dde: gids gnus 2 15");
    EXPECT_EQ(BuildGetScriptQuery(GameVersion::C2, 1, 2, 3, 4), "dde: scrp 1 2 3 4");
    EXPECT_EQ(BuildGetScriptQuery(GameVersion::CV, 1, 2, 3, 4),
              "sets va00 sorc 1 2 3 4\noutv strl va00\nouts \" \"\nouts va00");
}

TEST(ConnectionScriptQueries, CountedStrings) {
    using namespace std::string_literals;
    struct Case {
        std::string reply;
        std::size_t count;
        bool good;
        Strings strings;
    };
    // A length may include a closing line break or blank, which is dropped: in "1 a2 b 3 c d" the
    // second string is the two characters "b ", giving "b". Text left over, a missing blank after
    // the number and a length beyond the end are refused.
    const Case cases[] = {
        {"5 inst\n", 1, true, {"inst"}},
        {"4 inst\0"s, 1, true, {"inst"}},
        {"4 inst outv", 1, false, {"inst"}},
        {"1 a2 b 3 c d", 3, true, {"a", "b", "c d"}},
        {"0 ", 1, true, {""}},
        {"5 inst", 1, false, {}},
        {"12", 1, false, {}},
        {"", 1, false, {}},
        {"", 0, true, {}},
        {"4inst", 1, false, {}},
        {"-1 a", 1, false, {}},
        {"99999999999999999999999 a", 1, false, {}},
    };
    for (const auto& [reply, count, good, strings] : cases) {
        // The old entry must be gone after a good parse, so the results replace the list instead
        // of being added to it.
        Strings out{"old"};
        EXPECT_EQ(ParseCountedStrings(GameVersion::C3, reply, count, out), good) << reply;
        if (!good) continue;
        EXPECT_EQ(out, strings) << reply;
    }
    Strings out;
    // Creatures 1 sends no lengths: the whole reply, line break included, is the one string, so
    // asking for two must fail.
    EXPECT_TRUE(ParseCountedStrings(GameVersion::C1, "inst\n", 1, out));
    EXPECT_EQ(out, Strings{"inst\n"});
    EXPECT_FALSE(ParseCountedStrings(GameVersion::C1, "inst", 2, out));
}

TEST(ConnectionScriptQueries, PipeCharactersAreNoPartOfAReply) {
    EXPECT_EQ(StripPipeCharacters("|4||2|"), "42");
    EXPECT_EQ(PlainReply(GameVersion::C1, "44|"), "44");
    EXPECT_EQ(PlainReply(GameVersion::C3, "a|"), "a|");
    // A pipe between two numbers becomes a blank, so that 640 and 810 do not run together;
    // elsewhere it vanishes.
    EXPECT_EQ(ReadableReply(GameVersion::C2, "640|810|-5|"), "640 810 -5");
    EXPECT_EQ(ReadableReply(GameVersion::C2, "x=|4|, |2|"), "x=4, 2");
    EXPECT_EQ(ReadableReply(GameVersion::C3, "1|2"), "1|2");
    auto recording = std::make_unique<RecordingConnection>(CreatureConnection::SfcSocket);
    recording->reply = "|7 3 ";
    EXPECT_EQ(GameConnection(std::move(recording), GameVersion::C2).ListScriptFamilies(),
              (std::vector{3, 7}));
}

TEST(ConnectionScriptQueries, SortedIntegers) {
    EXPECT_EQ(ParseSortedIntegers("7 3 3 12"), (std::vector{3, 3, 7, 12}));
    // Reading stops at the first word that is no number, so the 2 is lost; duplicates, as above,
    // are kept.
    EXPECT_EQ(ParseSortedIntegers("9\n1 error 2"), (std::vector{1, 9}));
    EXPECT_TRUE(ParseSortedIntegers("").empty());
}

TEST(ConnectionScriptQueries, RemovingTellsWhyItFailed) {
    struct Case {
        bool answers;
        std::string reply;
        int code;
        std::string error;
    };
    // An error text comes from the engine's trimmed reply, or from the code if that leaves
    // nothing. A reply with code 0 is success whatever it says.
    const Case cases[] = {
        {true, "noise", 0, ""},
        {false, "", 0, "Communication error with game engine."},
        {true, " \n", 5, "Engine reported error 5."},
        {true, " script in use \n", 5, "script in use"},
    };
    for (const auto& [answers, reply, code, error] : cases) {
        auto recording = std::make_unique<RecordingConnection>();
        recording->answers = answers;
        recording->reply = reply;
        recording->resultCode = code;
        GameConnection connection(std::move(recording), GameVersion::C3);
        std::string text;
        EXPECT_EQ(connection.RemoveScript(2, 5, 3, 100, &text), error.empty());
        EXPECT_EQ(text, error);
        // The error text is optional; the result must be the same without it.
        EXPECT_EQ(connection.RemoveScript(2, 5, 3, 100), error.empty());
    }
}

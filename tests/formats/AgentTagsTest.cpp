/*
 * Checks how the fields of an agent become named tags and how tags become fields again.
 * AgentToTags and AgentFromTags are tested as a pair: what the second can't place in a field is
 * kept as a custom tag, and the first writes it again. The helpers turn tags into lines of text,
 * so that names, values and order are compared at once. The agent's type decides which names are
 * fields, so the same tags are read as two types.
 */
#include "formats/AgentTags.h"

#include <type_traits>

#include "formats/SampleAgents.h"

namespace {

// One line for each tag.
std::string Lines(const TagBlock& tags) {
    // Int tags use " = " and string tags ": ", so a tag that changed its kind shows up in the
    // comparison.
    std::string lines;
    for (const IntTag& tag : tags.intTags)
        lines += tag.name + " = " + std::to_string(tag.value) + "\n";
    for (const StringTag& tag : tags.stringTags)
        lines += tag.name + ": " + tag.value + "\n";
    return lines;
}

std::string Written(const AgentBlock& agent) {
    TagBlock tags;
    AgentToTags(agent, tags);
    return Lines(tags);
}

// The name "Pump" comes from outside the tags, as in a file, where it stands in the head of the
// chunk.
AgentBlock Read(const TagBlock& tags, AgentType type = AgentType::DSAG) {
    AgentBlock agent;
    wxString error;
    EXPECT_TRUE(AgentFromTags(tags, type, "Pump", agent, error)) << error;
    return agent;
}

// Returns an empty string when the tags are accepted, so a case that should be refused then fails
// with a readable difference.
std::string ErrorOf(const TagBlock& tags) {
    AgentBlock agent;
    wxString error;
    return AgentFromTags(tags, AgentType::DSAG, "Pump", agent, error) ? "" : error.utf8_string();
}

} // namespace

TEST(FormatsAgentTags, AreWrittenInTheirOrder) {
    // An agent without content still writes its type, both counts and an animation string, which
    // is "0" when the field is empty.
    EXPECT_EQ(Written({}),
              "Agent Type = 0\nDependency Count = 0\nScript Count = 0\nAgent Animation String: 0\n");
    // Custom tags come last within their kind: "Mine" behind the int tags and "My text" behind the
    // string tags.
    EXPECT_EQ(Written(PumpAgent()),
              "Agent Type = 1\nAgent Bioenergy Value = 2\nAgent Sprite First Image = 3\n"
              "Web Icon Base = 4\nDependency Count = 2\nDependency Category 1 = 2\n"
              "Dependency Category 2 = 1\nScript Count = 2\nMine = 5\n"
              "Agent Animation File: pump.c16\nAgent Animation Gallery: pump\n"
              "Agent Animation String: 1 2 255\nWeb Label: Home\nWeb URL: example.org\n"
              "Web Icon: icon\nWeb Icon Animation String: 6\n"
              "Agent Description: A pump\nAgent Description-de: Eine Pumpe\n"
              "Remove script: enum 1 2 3 kill targ next\n"
              "Dependency 1: pump.c16\nDependency 2: pump.wav\n"
              "Script 1: new: simp 1 2 3 \"pump\" 1 0 0\nScript 2: inst\nMy text: yes\n");
    // Eggs have no scripts, so there is no Script Count, not even a 0.
    EXPECT_EQ(Written(EggAgent()), "Agent Type = 0\nDependency Count = 1\nDependency Category 1 = 3\n"
                                   "Genetics File: norn*\nMother Genetics File: mum*\n"
                                   "Father Genetics File: dad*\nEgg Glyph File: eggs.c16\n"
                                   "Egg Glyph File 2: eggs2.c16\nEgg Gallery male: male\n"
                                   "Egg Gallery female: female\nEgg Animation String: 7\n"
                                   "Dependency 1: norn.gen\n");
}

TEST(FormatsAgentTags, FieldsComeBack) {
    for (const AgentBlock& agent : {PumpAgent(), EggAgent()}) {
        TagBlock tags;
        AgentToTags(agent, tags);
        // With both lists turned round, the fields can be found by name alone and not by their
        // place.
        std::ranges::reverse(tags.intTags);
        std::ranges::reverse(tags.stringTags);
        const AgentBlock again = Read(tags, agent.type);
        EXPECT_EQ(Written(again), Written(agent));
        // A tag that was wrongly kept as a custom one would still be written, so the number of
        // custom tags is compared too.
        EXPECT_EQ(again.customIntTags.size(), agent.customIntTags.size());
        EXPECT_EQ(again.customStringTags.size(), agent.customStringTags.size());
    }
}

// Surplus and repeated tags, tags of the wrong kind, those of another agent type.
TEST(FormatsAgentTags, UnknownTagsAreKept) {
    const TagBlock tags{{{"Web Label", 1},
                         {"Script Count", 0xFFFFFFFF},
                         {"Agent type", 2},
                         {"Agent Type", 3},
                         {"Agent Type", 4}},
                        {{"Script 1", "inst"},
                         {"Web URL", "first"},
                         {"Web URL", "second"},
                         {"Agent Description-pt", "Bomba"},
                         {"Genetics File", "norn"}}};
    // The first "Agent Type" and the first "Web URL" fill the fields, and the repeated ones are
    // kept. "Agent type" is another name because of its small letter, and "Web Label" is an int
    // here, not a text. The count 0xFFFFFFFF is read as no scripts, so "Script 1" becomes a custom
    // tag.
    EXPECT_EQ(Written(Read(tags)),
              "Agent Type = 3\nDependency Count = 0\nScript Count = 0\nWeb Label = 1\nAgent type = 2\n"
              "Agent Type = 4\nAgent Animation String: 0\nWeb URL: first\nScript 1: inst\nWeb URL: second\n"
              "Agent Description-pt: Bomba\nGenetics File: norn\n");
    // For eggs the Script Count is no field, so it keeps its full value, 4294967295. "Genetics
    // File" is a field now, and the web addresses are both custom tags.
    EXPECT_EQ(Written(Read(tags, AgentType::EGGS)),
              "Agent Type = 3\nDependency Count = 0\nWeb Label = 1\nScript Count = 4294967295\n"
              "Agent type = 2\nAgent Type = 4\nGenetics File: norn\nScript 1: inst\nWeb URL: first\n"
              "Web URL: second\nAgent Description-pt: Bomba\n");
}

TEST(FormatsAgentTags, CountsWithoutTheirTagsAreRefused) {
    // In the first case "Script 3" doesn't make up for the gap at 2. An empty text is no gap, as
    // "Script 1" shows. The huge count of the second case must end at the first missing tag, and
    // its missing script is reported before the missing dependency. A dependency needs two tags,
    // so the last two cases leave out one each.
    const struct {
        TagBlock tags;
        const char* error;
    } cases[] = {
        {{{{"Script Count", 2}}, {{"Script 1", ""}, {"Script 3", ""}}},
         "Agent 'Pump': Script Count is 2 but 'Script 2' tag is missing"},
        {{{{"Script Count", 0x7FFFFFFF}, {"Dependency Count", 1}}, {}},
         "Agent 'Pump': Script Count is 2147483647 but 'Script 1' tag is missing"},
        {{{{"Dependency Count", 1}}, {{"Dependency 1", "a"}}},
         "Agent 'Pump': Dependency Count is 1 but 'Dependency Category 1' tag is missing"},
        {{{{"Dependency Count", 1}, {"Dependency Category 1", 1}}, {}},
         "Agent 'Pump': Dependency Count is 1 but 'Dependency 1' tag is missing"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ErrorOf(c.tags), c.error);
}

// What the editor warns about when a custom tag takes such a name.
TEST(FormatsAgentTags, KnowsTheNamesOfItsFields) {
    for (const AgentBlock& agent : {PumpAgent(), EggAgent()}) {
        // Tells names that end in 1 or 2. If neither digit occurs, find_last_of gives npos, which
        // is not the last index of these names.
        const auto isNumbered = [](const std::string& name) {
            return name.find_last_of("12") == name.size() - 1;
        };
        TagBlock tags;
        AgentToTags(agent, tags);
        for (const IntTag& tag : tags.intTags)
            EXPECT_EQ(IsFixedIntTag(agent.type, tag.name), !isNumbered(tag.name) && tag.name != "Mine")
                << tag.name;
        for (const StringTag& tag : tags.stringTags) {
            // Numbered texts are skipped instead of being expected to fail, because "Egg Glyph
            // File 2" also ends in a digit.
            if (isNumbered(tag.name)) continue;
            EXPECT_EQ(IsFixedStringTag(agent.type, tag.name), tag.name != "My text") << tag.name;
        }
    }
    // The name alone isn't enough: "Web URL" is a text and belongs to agents that are no eggs.
    EXPECT_FALSE(IsFixedIntTag(AgentType::DSAG, "Web URL"));
    EXPECT_FALSE(IsFixedStringTag(AgentType::EGGS, "Web URL"));
    // Only the languages with a field of their own count, so "pt" is unknown although "de" passes
    // in the loop above.
    EXPECT_FALSE(IsFixedStringTag(AgentType::DSAG, "Agent Description-pt"));
}

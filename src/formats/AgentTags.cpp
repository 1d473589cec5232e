/*
 * Translates between an agent's fields and the two lists of named tags, numbers and texts, in
 * which a chunk stores them. Tables pair tag names with member pointers, and reading, writing and
 * the name queries run over the same tables, so a new row reaches all three. Reading takes the
 * known names out of a lookup and keeps the rest as custom tags, which writing puts at the end.
 * Eggs have properties of their own and no script fields, so both directions branch on the type. A
 * separate budget adds up bytes and tags over several agents.
 */
#include "formats/AgentTags.h"

#include "app/CreaturesText.h"
#include "app/Fail.h"

namespace {

constexpr const char* agentTypeTag = "Agent Type";
constexpr const char* dependencyCountTag = "Dependency Count";
constexpr const char* descriptionTag = "Agent Description";

// The tables stand in the order in which the tags are written.
struct OptionalNumber {
    const char* name;
    std::uint32_t AgentBlock::*value;
    // Kept apart from the value because 0 can be a real value: a present 0 is written, an absent
    // number is not.
    bool AgentBlock::*isPresent;
};
constexpr OptionalNumber optionalNumbers[] = {
    {"Agent Bioenergy Value", &AgentBlock::bioenergyValue, &AgentBlock::hasBioenergyValue},
    {"Agent Sprite First Image", &AgentBlock::spriteFirstImage, &AgentBlock::hasSpriteFirstImage},
    {"Web Icon Base", &AgentBlock::webIconBase, &AgentBlock::hasWebIconBase},
};

// Has no presence flag: an empty text counts as absent when the tags are written.
struct AgentText {
    const char* name;
    std::string AgentBlock::*text;
};
constexpr AgentText agentTexts[] = {
    {"Agent Animation File", &AgentBlock::animationFile},
    {"Agent Animation Gallery", &AgentBlock::animationGallery},
    {"Agent Animation String", &AgentBlock::animationString},
    {"Web Label", &AgentBlock::webLabel},
    {"Web URL", &AgentBlock::webUrl},
    {"Web Icon", &AgentBlock::webIcon},
    {"Web Icon Animation String", &AgentBlock::webIconAnimationString},
};

// Like AgentText, but the pointers lead into the egg properties inside the agent.
struct EggText {
    const char* name;
    std::string EggProperties::*text;
};
constexpr EggText eggTexts[] = {
    {"Genetics File", &EggProperties::geneticsFile},
    {"Mother Genetics File", &EggProperties::motherGeneticsFile},
    {"Father Genetics File", &EggProperties::fatherGeneticsFile},
    {"Egg Glyph File", &EggProperties::eggGlyphFile},
    {"Egg Glyph File 2", &EggProperties::eggGlyphFile2},
    {"Egg Gallery male", &EggProperties::eggGalleryMale},
    {"Egg Gallery female", &EggProperties::eggGalleryFemale},
    {"Egg Animation String", &EggProperties::eggAnimationString},
};

// Reading, writing and IsFixedStringTag all build the name here, so the three can't drift apart.
std::string DescriptionTagName(std::uint32_t language) {
    return std::string(descriptionTag) + DescriptionLanguageSuffix(language);
}

// Finds the first tag of a name. Tags that nobody took are the custom tags.
template <typename Tag>
class TagLookup {
public:
    // emplace keeps the first position of a name. With "Web URL" at 3 and again at 7, the lookup
    // finds 3, and 7 is never taken and so ends up among the custom tags.
    explicit TagLookup(const std::vector<Tag>& tags) : tags(tags), taken(tags.size()) {
        positions.reserve(tags.size());
        for (std::size_t i = 0; i < tags.size(); ++i)
            positions.emplace(tags[i].name, i);
    }

    // Null when no tag has the name. Taking a name again gives the same tag.
    const Tag* Take(std::string_view name) {
        const auto found = positions.find(name);
        if (found == positions.end()) return nullptr;
        taken[found->second] = true;
        return &tags[found->second];
    }

    // Keeps the order of the tags. Call it after the last Take, or known tags would be returned as
    // custom ones too.
    std::vector<Tag> Rest() const {
        std::vector<Tag> rest;
        for (std::size_t i = 0; i < tags.size(); ++i)
            if (!taken[i]) rest.push_back(tags[i]);
        return rest;
    }

private:
    // Neither copied nor owned: the keys of the map are views of the names in this list, so it
    // must outlive the lookup and stay unchanged.
    const std::vector<Tag>& tags;
    std::vector<bool> taken;
    std::unordered_map<std::string_view, std::size_t> positions;
};

class AgentReader {
public:
    AgentReader(const TagBlock& tags, AgentBlock& agent, wxString& error)
        : numbers(tags.intTags), texts(tags.stringTags), agent(agent), error(error) {}

    // The agent's type must be set before, as it decides which names are taken. For an egg "Script
    // Count" and its scripts are not asked for, so they stay custom tags. The rests come last,
    // when every known name has been taken.
    bool Read() {
        TakeNumber(agentTypeTag, agent.agentTypeValue);
        if (agent.type == AgentType::EGGS) {
            for (const EggText& egg : eggTexts)
                TakeText(egg.name, agent.egg.*egg.text);
        } else {
            ReadProperties();
            if (!ReadScripts()) return false;
        }
        if (!ReadDependencies()) return false;
        agent.customIntTags = numbers.Rest();
        agent.customStringTags = texts.Rest();
        return true;
    }

private:
    // Without the tag the value keeps what it had, here the default of the agent.
    bool TakeNumber(std::string_view name, std::uint32_t& value) {
        const IntTag* tag = numbers.Take(name);
        if (tag) value = tag->value;
        return tag;
    }
    bool TakeText(std::string_view name, std::string& text) {
        const StringTag* tag = texts.Take(name);
        if (tag) text = tag->value;
        return tag;
    }
    std::int32_t TakeCount(const char* name) {
        // A missing count tag means none. A count above 2147483647 turns negative in the cast, so
        // the loops over it do not run.
        std::uint32_t count = 0;
        TakeNumber(name, count);
        return static_cast<std::int32_t>(count);
    }

    void ReadProperties() {
        for (const AgentText& text : agentTexts)
            TakeText(text.name, agent.*text.text);
        for (const OptionalNumber& number : optionalNumbers)
            agent.*number.isPresent = TakeNumber(number.name, agent.*number.value);
        // The flag keeps an empty remove script apart from none at all.
        agent.hasRemoveScript = TakeText(removeScriptTag, agent.removeScript);
        // Goes by the language table, so the descriptions come out in its order whatever the order
        // of the tags, and at most one for each language.
        for (std::uint32_t language = 0; language < std::size(DescriptionLanguageNames); ++language) {
            AgentDescription description{language, ""};
            if (TakeText(DescriptionTagName(language), description.text))
                agent.descriptions.push_back(std::move(description));
        }
    }

    // Count 2 needs "Script 1" and "Script 2"; a "Script 3" beyond it stays a custom tag. Nothing
    // is reserved for the count, so a huge one just ends at the first missing tag.
    bool ReadScripts() {
        const std::int32_t count = TakeCount(scriptCountTag);
        for (std::int32_t number = 1; number <= count; ++number) {
            const std::string name = NumberedTagName("Script", number);
            std::string script;
            if (!TakeText(name, script)) return Missing(scriptCountTag, count, name);
            agent.scripts.push_back(std::move(script));
        }
        return true;
    }

    // Each dependency is split over both lists, its name among the texts and its category among
    // the numbers, and both must be there.
    bool ReadDependencies() {
        const std::int32_t count = TakeCount(dependencyCountTag);
        for (std::int32_t number = 1; number <= count; ++number) {
            const std::string name = NumberedTagName("Dependency", number);
            const std::string categoryName = NumberedTagName("Dependency Category", number);
            AgentDependency dependency;
            if (!TakeText(name, dependency.name)) return Missing(dependencyCountTag, count, name);
            if (!TakeNumber(categoryName, dependency.category))
                return Missing(dependencyCountTag, count, categoryName);
            agent.dependencies.push_back(std::move(dependency));
        }
        return true;
    }

    // Names the tag that the count promised. Returns the result of Fail, so that the loops can end
    // with it.
    bool Missing(const char* countName, std::int32_t count, const std::string& name) {
        return Fail(error, wxString::Format("Agent '%s': %s is %d but '%s' tag is missing",
                                            DecodeCreaturesText(agent.chunkName), countName, count, name));
    }

    TagLookup<IntTag> numbers;
    TagLookup<StringTag> texts;
    AgentBlock& agent;
    wxString& error;
};

// The categories count from 1 in list order, just as AppendTexts counts the names; the shared
// number is all that joins the two.
void AppendDependencyNumbers(const AgentBlock& agent, std::vector<IntTag>& tags) {
    tags.push_back({dependencyCountTag, static_cast<std::uint32_t>(agent.dependencies.size())});
    for (std::size_t i = 0; i < agent.dependencies.size(); ++i)
        tags.push_back({NumberedTagName("Dependency Category", i + 1), agent.dependencies[i].category});
}

void AppendNumbers(const AgentBlock& agent, std::vector<IntTag>& tags) {
    tags.push_back({agentTypeTag, agent.agentTypeValue});
    if (agent.type == AgentType::EGGS) {
        AppendDependencyNumbers(agent, tags);
    } else {
        for (const OptionalNumber& number : optionalNumbers)
            if (agent.*number.isPresent) tags.push_back({number.name, agent.*number.value});
        AppendDependencyNumbers(agent, tags);
        tags.push_back({scriptCountTag, static_cast<std::uint32_t>(agent.scripts.size())});
    }
    // Custom tags come last: since the lookup takes the first tag of a name, a field that was
    // written wins over a custom tag with the same name.
    tags.insert(tags.end(), agent.customIntTags.begin(), agent.customIntTags.end());
}

void AppendProperties(const AgentBlock& agent, std::vector<StringTag>& tags) {
    for (const AgentText& text : agentTexts) {
        // Comparing the member pointers finds the one row that is written even when empty. Read
        // back, its field holds "0" and no longer an empty text.
        const std::string& value = agent.*text.text;
        if (!value.empty())
            tags.push_back({text.name, value});
        else if (text.text == &AgentBlock::animationString) // never left out
            tags.push_back({text.name, "0"});
    }
    // Written even when the text is empty, because reading makes an entry for any description tag
    // that it finds.
    for (const AgentDescription& description : agent.descriptions)
        tags.push_back({DescriptionTagName(description.language), description.text});
    if (agent.hasRemoveScript) tags.push_back({removeScriptTag, agent.removeScript});
}

void AppendTexts(const AgentBlock& agent, std::vector<StringTag>& tags) {
    const bool isEgg = agent.type == AgentType::EGGS;
    if (isEgg) {
        for (const EggText& egg : eggTexts)
            if (!(agent.egg.*egg.text).empty()) tags.push_back({egg.name, agent.egg.*egg.text});
    } else {
        AppendProperties(agent, tags);
    }
    for (std::size_t i = 0; i < agent.dependencies.size(); ++i)
        tags.push_back({NumberedTagName("Dependency", i + 1), agent.dependencies[i].name});
    // The condition ends the loop at once for an egg, for which AppendNumbers writes no script
    // count either.
    for (std::size_t i = 0; !isEgg && i < agent.scripts.size(); ++i)
        tags.push_back({NumberedTagName("Script", i + 1), agent.scripts[i]});
    tags.insert(tags.end(), agent.customStringTags.begin(), agent.customStringTags.end());
}

// Takes any table whose rows have a name. The string_view makes this a comparison of the
// characters, not of pointers.
bool HasName(const auto& table, std::string_view name) {
    return std::any_of(std::begin(table), std::end(table), [&](const auto& row) { return row.name == name; });
}

} // namespace

// Adds first and compares then, so the limits themselves are still allowed. Agents of 20,000,000
// and 15,000,000 bytes fail at the second, as 35,000,000 is more than 33,554,432. The sums are not
// taken back, so after a refusal further calls are refused too.
bool AgentTagBudget::Take(const PrayChunk& agent, wxString& error) {
    constexpr std::size_t mostBytes = 0x2000000;
    constexpr std::size_t mostTags = 100000;
    bytes += agent.data.size();
    tags += CountTags(agent.data);
    if (bytes <= mostBytes && tags <= mostTags) return true;
    // When both limits are passed, the message speaks of the bytes.
    const bool isTooLarge = bytes > mostBytes;
    return Fail(error, wxString::Format("Refusing to load agent '%s': the file's agents hold more than "
                                        "%zu %s in total (likely malformed file)",
                                        DecodeCreaturesText(agent.name), isTooLarge ? mostBytes : mostTags,
                                        isTooLarge ? "bytes" : "tags"));
}

void AgentToTags(const AgentBlock& agent, TagBlock& tags) {
    tags = {};
    AppendNumbers(agent, tags.intTags);
    AppendTexts(agent, tags.stringTags);
}

bool AgentFromTags(const TagBlock& tags, AgentType type, const std::string& chunkName, AgentBlock& agent,
                   wxString& error) {
    // Clears the agent before the name is copied, so chunkName must not be the agent's own. Type
    // and name have to be set before Read, which branches on the one and puts the other into its
    // errors. After a failure the agent is filled in part.
    agent = {};
    agent.type = type;
    agent.chunkName = chunkName;
    return AgentReader(tags, agent, error).Read();
}

std::string NumberedTagName(std::string_view prefix, std::size_t number) {
    return std::string(prefix) + ' ' + std::to_string(number);
}

// Must agree with AppendNumbers: an egg writes no script count and no optional numbers, so those
// names are free for its custom tags.
bool IsFixedIntTag(AgentType type, std::string_view name) {
    if (name == agentTypeTag || name == dependencyCountTag) return true;
    return type != AgentType::EGGS && (name == scriptCountTag || HasName(optionalNumbers, name));
}

// The counterpart for AppendTexts; a text written there under a new fixed name has to be known
// here too.
bool IsFixedStringTag(AgentType type, std::string_view name) {
    if (type == AgentType::EGGS) return HasName(eggTexts, name);
    if (name == removeScriptTag || HasName(agentTexts, name)) return true;
    for (std::uint32_t language = 0; language < std::size(DescriptionLanguageNames); ++language)
        if (name == DescriptionTagName(language)) return true;
    return false;
}

/*
 * Changes an AgentDocument in memory: it adds agents and their items, keeps the names by which
 * agents refer to stored files in step with those files, and writes edited text back. Functions
 * that add an item give a NodeKey with its position, so a key taken before an agent was inserted
 * can lead elsewhere afterwards. The genome and rename functions rest on ListMentions, whose
 * pointers into the document hold only while no agent or dependency is added or removed. A rename
 * starts with FindMentions; its result then goes to RenameFile and KeepOthersListed, which need
 * the name that the file had at that time.
 */
#include "agenteditor/AgentDocumentEdits.h"

#include <wx/textbuf.h>

#include "agenteditor/AgentFileImport.h"
#include "agenteditor/AgentNodes.h"
#include "agenteditor/StoredFileNames.h"
#include "app/CreaturesText.h"
#include "caos/CosScripts.h"
#include "formats/AgentTags.h"

namespace {

const std::string installTemplate = "scrp 2 21 1 1\n"
                                    "* Edit me. Replace the classifier (2 21 1 1) and add your install\n"
                                    "* logic here.\n"
                                    "endm\n";
const std::string removeTemplate = "enum 2 21 1\n"
                                   "    kill targ\n"
                                   "next\n";

// The position must exist, as operator[] does not check it. The reference is lost once an agent is
// inserted or removed.
AgentBlock& AgentAt(AgentDocument& document, int agent) {
    return document.agents[static_cast<std::size_t>(agent)];
}

// Braces such as {name, 0} take no part in deducing Item, so the vector alone sets the type there.
// The key names the last place: behind three items the new one is item 3.
template <typename Item>
NodeKey Add(AgentNode::Kind kind, int agent, std::vector<Item>& items, Item item) {
    items.push_back(std::move(item));
    return {kind, agent, static_cast<int>(items.size()) - 1};
}

AgentBlock NewAgent(AgentType type) {
    AgentBlock agent;
    agent.type = type;
    if (type == AgentType::EGGS) {
        agent.chunkName = "New Eggs";
        agent.egg.eggAnimationString = "0";
    } else {
        agent.chunkName = "New Agent";
        // The outer braces are the list and the inner ones its single default description; one
        // pair alone would leave the list empty.
        agent.descriptions = {{}};
        agent.animationString = "0";
    }
    return agent;
}

// "Ball (DS)", then "Ball (DS) 2".
std::string NameForCopy(const AgentDocument& document, const AgentBlock& source, AgentType type) {
    // The suffix follows the type of the copy, not that of the source, and is added to one already
    // there: "Ball (DS)" copied to AGNT becomes "Ball (DS) (C3)".
    const std::string base = (source.chunkName.empty() ? "Agent" : source.chunkName) +
                             (type == AgentType::DSAG ? " (DS)" : " (C3)");
    // Only agents of the copy's own type block a name. If "Ball (DS)" and "Ball (DS) 2" are taken
    // among them, the loop below stops at "Ball (DS) 3".
    const auto isTaken = [&](const std::string& name) {
        return std::ranges::any_of(document.agents, [&](const AgentBlock& agent) {
            return agent.type == type && agent.chunkName == name;
        });
    };
    std::string name = base;
    for (int number = 2; isTaken(name); ++number)
        name = base + ' ' + std::to_string(number);
    return name;
}

// The new agent is written right behind the one before it.
void InsertIntoOrder(std::vector<ChunkOrderEntry>& order, int position) {
    // An empty order stays empty: an entry for the new agent alone would leave the agents before
    // it without one.
    if (order.empty()) return;
    // The later entries move up before the new one goes in, else two would have the same index.
    // With position 2, the agents 0 1 2 3 become 0 1 3 4, and 2 then goes in behind 1. If the
    // agent before it has no entry, the new one goes to the end.
    for (ChunkOrderEntry& entry : order)
        if (entry.kind == ChunkKind::Agent && entry.index >= position) ++entry.index;
    const auto before = std::ranges::find_if(order, [&](const ChunkOrderEntry& entry) {
        return entry.kind == ChunkKind::Agent && entry.index == position - 1;
    });
    order.insert(before == order.end() ? before : before + 1, {ChunkKind::Agent, position});
}

template <typename Tag>
const char* NameWarning(const std::vector<Tag>& tags, int position,
                        bool (*isFixed)(AgentType, std::string_view), AgentType type) {
    const Tag* tag = ItemAt(tags, position);
    if (!tag) return "";
    if (tag->name.empty()) return "Warning: Empty tag name - engine cannot look this up.";
    // The count includes the tag itself, so 1 means that no other tag in this list has the name.
    // Integer and string tags are separate lists and are not compared with each other. A name that
    // isFixed claims for this agent type counts as a duplicate even if it stands here once.
    const bool isUnique = std::ranges::count(tags, tag->name, &Tag::name) == 1 && !isFixed(type, tag->name);
    return isUnique ? "" : "Warning: Duplicate tag name - engine only reads the first match.";
}

bool HasDependency(const AgentBlock& agent, const std::string& name) {
    return std::ranges::find(agent.dependencies, name, &AgentDependency::name) != agent.dependencies.end();
}

// An empty name belongs to no single file, even if just one file has it.
bool IsNameOfOneFile(const AgentDocument& document, const std::string& name) {
    return !name.empty() && std::ranges::count(document.files, name, &BundledFile::name) == 1;
}

// Where an agent names a file. Galleries and genomes have the name without its extension.
struct Mention {
    enum class Kind { WholeName, Gallery, Genome };

    NodeKey key;
    // Points into the document, so that writing through it changes the agent itself.
    std::string* text;
    Kind kind;

    // How this field would write the name of the given file: a gallery turns "ball.c16" into
    // "ball", a genome turns "norn.gen" into "norn" but keeps a name with another extension whole.
    // A name without a dot also stays whole, since rfind then gives npos and substr takes
    // everything.
    std::string Naming(const std::string& file) const {
        const bool isShort =
            kind == Kind::Gallery || (kind == Kind::Genome && StoredFileExtension(file) == "gen");
        return isShort ? file.substr(0, file.rfind('.')) : file;
    }
};

// Each gallery stands behind the picture that it belongs to.
std::vector<Mention> ListMentions(AgentDocument& document) {
    std::vector<Mention> mentions;
    for (int i = 0; i < static_cast<int>(document.agents.size()); ++i) {
        AgentBlock& agent = AgentAt(document, i);
        EggProperties& egg = agent.egg;
        int item = 0;
        for (AgentDependency& dependency : agent.dependencies)
            mentions.push_back(
                {{AgentNode::Dependency, i, item++}, &dependency.name, Mention::Kind::WholeName});
        // The fields under Properties are numbered anew and on through the genomes: 0 to 5 are
        // pictures and galleries in turn, 6 to 8 the genomes. RenameFile finds mentions again by
        // these numbers, so the order must be the same in each call. Empty fields are listed too,
        // which keeps the numbers fixed.
        item = 0;
        for (const auto& [file, gallery] : {std::pair(&agent.animationFile, &agent.animationGallery),
                                            {&egg.eggGlyphFile, &egg.eggGalleryMale},
                                            {&egg.eggGlyphFile2, &egg.eggGalleryFemale}}) {
            mentions.push_back({{AgentNode::Properties, i, item++}, file, Mention::Kind::WholeName});
            mentions.push_back({{AgentNode::Properties, i, item++}, gallery, Mention::Kind::Gallery});
        }
        for (std::string* genome : {&egg.geneticsFile, &egg.motherGeneticsFile, &egg.fatherGeneticsFile})
            mentions.push_back({{AgentNode::Properties, i, item++}, genome, Mention::Kind::Genome});
    }
    return mentions;
}

// One agent can appear up to three times, once for each genome field. The comparison goes through
// Naming, so a field with "norn" matches the file "norn.gen".
std::vector<Mention> ListEggsOf(AgentDocument& document, const std::string& genome) {
    std::vector<Mention> mentions = ListMentions(document);
    std::erase_if(mentions, [&](const Mention& mention) {
        return mention.kind != Mention::Kind::Genome || *mention.text != mention.Naming(genome);
    });
    return mentions;
}

} // namespace

AgentDocument NewAgentDocument(AgentType type) {
    AgentDocument document;
    document.agents = {NewAgent(type)};
    return document;
}

// The new agent goes behind all others, so existing keys stay right.
NodeKey AddAgent(AgentDocument& document, AgentType type) {
    document.agents.push_back(NewAgent(type));
    return {AgentNode::Agent, static_cast<int>(document.agents.size()) - 1};
}

NodeKey DuplicateAgent(AgentDocument& document, int agent, const AgentBlock& source) {
    // Copied before the insertion, because `source` may be an element of the very list that the
    // insertion moves.
    AgentBlock copy = source;
    copy.type = source.type == AgentType::DSAG ? AgentType::AGNT : AgentType::DSAG;
    copy.chunkName = NameForCopy(document, source, copy.type);
    copy.headerRest = {};

    const int position = agent + 1;
    document.agents.insert(document.agents.begin() + position, std::move(copy));
    InsertIntoOrder(document.chunkOrder, position);
    return {AgentNode::Agent, position};
}

// With position 2, a key inside agent 2 goes to agent 3 and one inside agent 1 stays. Keys outside
// agents, such as those of files, do not change.
NodeKey KeyAfterInsertedAgent(NodeKey key, int position) {
    if (IsInsideAgent(key.kind) && key.agent >= position) ++key.agent;
    return key;
}

int FindAgentAgain(const std::vector<AgentBlock>& agents, const std::vector<AgentBlock>& before, int agent) {
    const AgentBlock* wanted = ItemAt(before, agent);
    // Reads `wanted` without a check, so it must run only after the test for null below.
    const auto isWanted = [&](const AgentBlock& each) {
        return each.type == wanted->type && each.chunkName == wanted->chunkName;
    };
    const AgentBlock* inItsPlace = ItemAt(agents, agent);
    // The old place comes first, so that among agents alike in type and name each keeps its own.
    // If [A, B] becomes [B, A], agent 1 is not in its place and is found at 0. Without a match the
    // old position comes back, which can lie past the end of a shorter list.
    if (!wanted || (inItsPlace && isWanted(*inItsPlace))) return agent;
    const auto found = std::ranges::find_if(agents, isWanted);
    return found == agents.end() ? agent : static_cast<int>(found - agents.begin());
}

bool HasDescription(const AgentBlock& agent, std::uint32_t language) {
    return std::ranges::find(agent.descriptions, language, &AgentDescription::language) !=
           agent.descriptions.end();
}

std::optional<NodeKey> AddDescription(AgentDocument& document, int agent) {
    const AgentBlock& block = document.agents[static_cast<std::size_t>(agent)];
    // Takes the lowest language number that the agent lacks: with 0 and 2 present it is 1. If that
    // number equals the count of language names, each of them has its description and nothing is
    // added.
    std::uint32_t language = 0;
    while (HasDescription(block, language))
        ++language;
    if (language == std::size(DescriptionLanguageNames)) return {};
    return Add(AgentNode::Description, agent, AgentAt(document, agent).descriptions, {language, ""});
}

NodeKey AddDependency(AgentDocument& document, int agent, const std::string& name) {
    return Add(AgentNode::Dependency, agent, AgentAt(document, agent).dependencies,
               {name, DependencyCategoryFromExtension(StoredFileExtension(name))});
}

NodeKey AddInstallScript(AgentDocument& document, int agent) {
    return Add(AgentNode::InstallScript, agent, AgentAt(document, agent).scripts, installTemplate);
}

// An agent has a single remove script, so the key carries no item number, and a script already
// there is replaced.
NodeKey AddRemoveScript(AgentDocument& document, int agent) {
    AgentBlock& block = AgentAt(document, agent);
    block.hasRemoveScript = true;
    block.removeScript = removeTemplate;
    return {AgentNode::RemoveScript, agent};
}

// The name is not checked here; CustomTagWarning tells of an empty or duplicate one.
NodeKey AddCustomTag(AgentDocument& document, int agent, bool isInt, const std::string& name) {
    AgentBlock& block = AgentAt(document, agent);
    if (isInt) return Add(AgentNode::IntTag, agent, block.customIntTags, {name, 0});
    return Add(AgentNode::StringTag, agent, block.customStringTags, {name, ""});
}

const char* CustomTagWarning(const AgentDocument& document, const NodeKey& tag) {
    const AgentBlock* agent = ItemAt(document.agents, tag.agent);
    if (!agent) return "";
    // Any kind but IntTag is looked up among the string tags, so the key must be that of a tag.
    return tag.kind == AgentNode::IntTag
               ? NameWarning(agent->customIntTags, tag.item, IsFixedIntTag, agent->type)
               : NameWarning(agent->customStringTags, tag.item, IsFixedStringTag, agent->type);
}

// Also false for a position without a file, for a file without a name and for a document without
// agents, as all_of holds for an empty list.
bool IsFileMissingFromDependencies(const AgentDocument& document, int file) {
    const BundledFile* stored = ItemAt(document.files, file);
    return stored && !stored->name.empty() &&
           !std::ranges::all_of(document.agents,
                                [&](const AgentBlock& agent) { return HasDependency(agent, stored->name); });
}

void AddFileToDependencies(AgentDocument& document, int file) {
    if (!IsFileMissingFromDependencies(document, file)) return;
    // This reference stays good through the loop, which adds to the agents' dependencies and
    // leaves the list of files alone.
    const std::string& name = document.files[static_cast<std::size_t>(file)].name;
    for (int i = 0; i < static_cast<int>(document.agents.size()); ++i)
        if (!HasDependency(document.agents[static_cast<std::size_t>(i)], name))
            AddDependency(document, i, name);
}

// Expects that the file has already left the document. If an egg still names "a.gen" and only
// "b.gen" is stored, the result is "b.gen"; with an unused "c.gen" beside it, the choice is open
// and the result empty.
std::string FindOtherGenome(AgentDocument& document, const std::string& removed) {
    if (ListEggsOf(document, removed).empty()) return {};
    std::string other;
    for (const BundledFile& file : document.files) {
        // Another file still has the removed name, so the eggs have what they ask for.
        if (file.name == removed) return {};
        if (StoredFileExtension(file.name) != "gen" || !ListEggsOf(document, file.name).empty()) continue;
        if (!other.empty()) return {}; // nobody knows which
        other = file.name;
    }
    return other;
}

// The matches are collected before the first is overwritten, and each field gets the new name in
// its own form: "b.gen" is written as "b".
void ReplaceGenome(AgentDocument& document, const std::string& removed, const std::string& other) {
    for (const Mention& mention : ListEggsOf(document, removed))
        *mention.text = mention.Naming(other);
}

// If the name is unique, every dependency, picture and genome with it is meant. If two files are
// called "ball.c16", each agent gives only its first dependency on that name, and its pictures and
// genomes are left out.
FileMentions FindMentions(AgentDocument& document, int file) {
    FileMentions found{document.files[static_cast<std::size_t>(file)].name, {}};
    const bool isOnlyOne = IsNameOfOneFile(document, found.name);
    // Several files with one name share an agent's dependencies on it.
    const auto hasItsShare = [&](int agent) {
        return !isOnlyOne && !found.keys.empty() && found.keys.back().agent == agent;
    };
    bool isPicture = false; // a gallery goes with its picture
    for (const Mention& mention : ListMentions(document)) {
        const bool isDependency = mention.key.kind == AgentNode::Dependency;
        const bool mayBeMeant = isDependency ? !hasItsShare(mention.key.agent) : isOnlyOne;
        const bool isMeant = mayBeMeant && *mention.text == mention.Naming(found.name);
        // A gallery name has no extension, so "ball" alone would fit any file of that stem. It
        // counts only if the picture just before it was meant; for other kinds this makes both
        // conditions the same.
        if (mention.kind != Mention::Kind::Gallery) isPicture = isMeant;
        if (isMeant && isPicture) found.keys.push_back(mention.key);
    }
    return found;
}

std::vector<NodeKey> RenameFile(AgentDocument& document, int file, const std::string& name,
                                const FileMentions& mentions) {
    std::string& stored = document.files[static_cast<std::size_t>(file)].name;
    // Pictures and genomes take no name that is empty or also another file's: once the page is left, nothing
    // would lead them back.
    const auto current = [&](const Mention& mention) {
        const bool follows = mention.key.kind == AgentNode::Dependency || IsNameOfOneFile(document, stored);
        return mention.Naming(follows ? stored : mentions.name);
    };
    std::vector<Mention> following = ListMentions(document);
    // Must run before the file gets its new name. A mention whose text was changed by other means
    // since FindMentions no longer matches and is left alone.
    std::erase_if(following, [&](const Mention& mention) {
        return std::ranges::find(mentions.keys, mention.key) == mentions.keys.end() ||
               *mention.text != current(mention);
    });
    stored = name;
    std::vector<NodeKey> renamed;
    for (const Mention& mention : following) {
        *mention.text = current(mention);
        renamed.push_back(mention.key);
    }
    return renamed;
}

bool KeepOthersListed(AgentDocument& document, const FileMentions& mentions) {
    if (std::ranges::find(document.files, mentions.name, &BundledFile::name) == document.files.end())
        return false;
    bool isAdded = false;
    // The check looks at the dependencies as they now are, so an agent with several keys gets one
    // new entry at most. New entries go to the end, which leaves the positions in these keys
    // right.
    for (const NodeKey& key : mentions.keys) {
        if (key.kind != AgentNode::Dependency || HasDependency(AgentAt(document, key.agent), mentions.name))
            continue;
        AddDependency(document, key.agent, mentions.name);
        isAdded = true;
    }
    return isAdded;
}

StoreResult StoreAgentText(AgentDocument& document, const NodeKey& key, const wxString& text,
                           wxString& error) {
    std::string* script = FindAgentScript(document, key);
    BundledFile* file = key.kind == AgentNode::File ? ItemAt(document.files, key.item) : nullptr;
    if (!script && !file) return StoreResult::Same;

    std::string bytes;
    wxString unsupported;
    // Scripts are kept with Unix line ends; the text of a stored file keeps those it came with.
    const wxString stored = script ? wxTextBuffer::Translate(text, wxTextFileType_Unix) : text;
    // Encoding comes before any change, so a refused text leaves the document as it was.
    if (!EncodeCreaturesText(stored, bytes, &unsupported)) {
        error = FormatUnsupportedCharsMessage(unsupported);
        return StoreResult::Refused;
    }
    // Done before the comparison, so that what is compared is what would be stored.
    if (key.kind == AgentNode::RemoveScript) bytes = WithoutSectionWord(bytes);
    if (script) {
        if (*script == bytes) return StoreResult::Same;
        *script = std::move(bytes);
    } else {
        // The cast matters where char is signed: the byte 0xE9 would be -23 there and never equal
        // the stored 233.
        if (std::ranges::equal(file->data, bytes, {}, {},
                               [](char c) { return static_cast<std::uint8_t>(c); }))
            return StoreResult::Same;
        file->data = std::vector<std::uint8_t>(bytes.begin(), bytes.end());
    }
    return StoreResult::Changed;
}

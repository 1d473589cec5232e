/*
 * Lists the scripts of agent and COB files under keys that name them, and finds a script again
 * after its file has changed. ListContainerScripts tells the layout from the first bytes and calls
 * the lister for it, which adds to the shared list and on failure leaves the reason in list.error.
 * The form of the keys must stay in step with what WriteContainerScript takes apart. ListOthers
 * notes what stood beside a script when it was read; FindScriptAgain uses that with a fresh list
 * to tell a moved script from its neighbours.
 */
#include "formats/ContainerScripts.h"

#include <algorithm>
#include <set>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "app/FileBytes.h"
#include "caos/CosScripts.h"
#include "caos/ScriptLayout.h"
#include "formats/AgentTags.h"
#include "formats/CobBytes.h"
#include "formats/CobReader.h"
#include "formats/ContainerLayout.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

// "Script", or "Script 2" when there are several. `index` counts from 0.
wxString NumberedLabel(const char* label, std::size_t index, std::size_t count) {
    return count == 1 ? wxString(label) : wxString::Format("%s %zu", label, index + 1);
}

// The titles of one agent begin with its name.
wxString TitlePrefix(const wxString& agentName) {
    return agentName.empty() ? "" : agentName + " - ";
}

// The numbered script tags by their number; of two with one number the first one counts.
std::map<std::int32_t, const StringTag*> NumberedScripts(const TagBlock& tags) {
    // The pointers lead into tags, which must outlive the map.
    std::map<std::int32_t, const StringTag*> scripts;
    for (const StringTag& tag : tags.stringTags) {
        const auto number = ParseInteger(std::string_view(tag.name).substr(tag.name.find(' ') + 1));
        // The number alone is not enough: "Picture 2" has one too, so the full name is compared.
        // The map keeps the scripts in rising order, however the tags are stored.
        if (number && *number > 0 && tag.name == NumberedTagName("Script", *number))
            scripts.try_emplace(*number, &tag);
    }
    return scripts;
}

std::int32_t ScriptCount(const TagBlock& tags) {
    const auto found = std::ranges::find(tags.intTags, scriptCountTag, &IntTag::name);
    return found == tags.intTags.end() ? 0 : static_cast<std::int32_t>(found->value);
}

void ListAgentScripts(ContainerScriptList& list, const PrayChunk& chunk, const TagBlock& tags,
                      const wxString& key) {
    const wxString prefix = TitlePrefix(DecodeCreaturesText(chunk.name));
    const std::int32_t count = ScriptCount(tags);
    // Tags numbered above the count are left out: with a count of 2, script 3 gets no row, and
    // without a count tag none does. The key carries the tag's own number, so gaps do no harm.
    for (const auto& [number, tag] : NumberedScripts(tags))
        if (number <= count)
            list.entries.push_back({prefix + NumberedLabel("Script", number - 1, count),
                                    DecodeCreaturesText(tag->value),
                                    key + wxString::Format("script:%d", number)});
    const auto removal = std::ranges::find_if(tags.stringTags, [](const StringTag& tag) {
        return tag.name == removeScriptTag && !tag.value.empty();
    });
    if (removal != tags.stringTags.end())
        list.entries.push_back(
            {prefix + "Removal Script", DecodeCreaturesText(removal->value), key + "remove"});
}

// Called after entries were added, so a list of exactly 10000 still passes. As one agent's scripts
// go in together, the list may be well past that when it is refused.
bool HasRoom(ContainerScriptList& list) {
    return list.entries.size() <= mostContainerScripts ||
           Fail(list.error, wxString::Format("The file holds more than %zu scripts (likely malformed file)",
                                             mostContainerScripts));
}

// Pictures and sounds stay packed.
bool ListPrayScripts(ContainerScriptList& list, const Bytes& bytes) {
    std::vector<PrayChunkPlace> places;
    if (!FindPrayChunks(bytes, places, list.error)) return false;
    std::map<std::pair<std::uint32_t, std::string>, int> equalNames;
    AgentTagBudget budget;
    for (const PrayChunkPlace& place : places) {
        AgentType type;
        if (!AgentTypeFromChunkType(place.type, type)) continue;
        // One chunk of this sort changes the kind of the whole file, which the first four bytes
        // cannot tell.
        if (IsSeaMonkeysType(type)) list.kind = SeaMonkeysContainer;
        PrayChunk chunk;
        TagBlock tags;
        if (!ReadPrayChunk(bytes, place, chunk, list.error) || !budget.Take(chunk, list.error) ||
            !ReadTagBlock(chunk.data, tags, list.error))
            return false;
        // The first agent of a type and name gets "pray:AGNT:Ball:", the second
        // "pray:AGNT2:Ball:". Without the number their keys would be equal, and saving would reach
        // only the first.
        const int copy = ++equalNames[{place.type, place.name}];
        const wxString typeText = DecodeCreaturesText(UnpackChunkType(place.type));
        ListAgentScripts(list, chunk, tags,
                         "pray:" + typeText + (copy > 1 ? wxString::Format("%d:", copy) : wxString(":")) +
                             DecodeCreaturesText(chunk.name) + ":");
        if (!HasRoom(list)) return false;
    }
    return true;
}

void ListCob2Agent(ContainerScriptList& list, const Cob2Agent& agent, std::size_t index) {
    const wxString prefix = TitlePrefix(Cob2AgentName(agent));
    const wxString key = "cob2:" + Cob2AgentKey(index, agent);
    const auto add = [&](const wxString& label, const std::string& script, const wxString& keyEnd) {
        if (!script.empty())
            list.entries.push_back({prefix + label, DecodeCreaturesText(script), key + keyEnd});
    };
    add("Install Script", agent.installScript, "install");
    add("Removal Script", agent.removeScript, "remove");
    // Empty scripts get no row but keep their place in the numbering, so "event:2" is the third
    // script of the block for the writer, too. Emptiness is checked before WithEndm, as the text
    // it gives may no longer be empty.
    for (std::size_t i = 0; i < agent.eventScripts.size(); ++i)
        if (!agent.eventScripts[i].empty())
            add(NumberedLabel("Event Script", i, agent.eventCount), WithEndm(agent.eventScripts[i]),
                wxString::Format("event:%zu", i));
}

bool ListCob2Scripts(ContainerScriptList& list, const Bytes& bytes) {
    ByteReader reader(bytes, 4);
    std::size_t agentIndex = 0;
    while (reader.Has(cob2BlockHeaderSize)) {
        Cob2Block block;
        if (!ReadCob2Block(reader, block))
            return Fail(list.error, wxString::Format("COB2 block '%s' extends past EOF",
                                                     DecodeCreaturesText(UnpackChunkType(block.type))));
        if (block.type != PackChunkType("agnt")) continue;
        if (block.payload.size() < Cob2Agent::fixedSize)
            return Fail(list.error, "agnt block too small for fixed header");
        // The index grows with agnt blocks only, the same way FindCob2Agent counts them.
        ListCob2Agent(list, Cob2Agent(block.payload), agentIndex++);
        if (!HasRoom(list)) return false;
    }
    return true;
}

bool ListCob1Scripts(ContainerScriptList& list, const Bytes& bytes) {
    if (bytes.size() < cob1HeaderSize) return Fail(list.error, "COB1 file too small for header");
    const Cob1Header header(bytes);
    if (header.version != 1)
        return Fail(list.error, wxString::Format("Unexpected COB1 version: %u", header.version));

    // The rows follow the file, where the object scripts come first. Keys count from 0 and titles
    // from 1: of 3 object scripts the first is "Object Script 1" with the key "cob1:object:0".
    const struct {
        std::size_t count;
        const char* label;
        const char* key;
        bool isEvent;
    } kinds[] = {{header.objectScripts, "Object Script", "cob1:object:%zu", true},
                 {header.installScripts, "Install Script", "cob1:install:%zu", false}};
    std::size_t position = cob1HeaderSize;
    std::string script;
    for (const auto& kind : kinds)
        for (std::size_t i = 0; i < kind.count; ++i) {
            if (!CobReader::Read(bytes, position, script, list.error)) return false;
            if (kind.isEvent) script = WithEndm(std::move(script));
            list.entries.push_back({NumberedLabel(kind.label, i, kind.count), DecodeCreaturesText(script),
                                    wxString::Format(kind.key, i)});
            if (!HasRoom(list)) return false;
        }
    return true;
}

bool BeginsWithEvent(const wxString& text) {
    std::size_t end = 0;
    return ToLowerCopy(NextCosToken(text.utf8_string(), end)) == "scrp";
}

// A script of an agent file can hold many.
std::set<ScriptTuple> EventsOf(const wxString& text) {
    std::set<ScriptTuple> events;
    for (const CosScriptBlock& script : SplitCosScripts(text.utf8_string()))
        if (script.kind == CosScriptKind::Event) events.insert(script);
    return events;
}

// Scripts that are numbered together have a group in common; each other one is alone in its own.
wxString GroupOf(const wxString& key) {
    // "cob1:object:3" belongs to "cob1:object", while a key that ends in ":remove" is a group of
    // its own.
    return key.AfterLast(':').IsNumber() ? key.BeforeLast(':') : key;
}

std::size_t HashOf(const wxString& text) {
    // A std::hash value is only sure to stay the same within one run of the program, so these
    // numbers are not fit to be stored.
    return std::hash<wxString>()(text);
}

std::vector<const ContainerScriptEntry*> ListGroup(const ContainerScriptList& list, const wxString& group) {
    // The pointers lead into list.entries and are void once that vector is refilled.
    std::vector<const ContainerScriptEntry*> scripts;
    for (const ContainerScriptEntry& entry : list.entries)
        if (GroupOf(entry.key) == group) scripts.push_back(&entry);
    return scripts;
}

// Without those that the others are now.
std::vector<const ContainerScriptEntry*> ListCandidates(const ContainerScriptList& list, const wxString& key,
                                                        const OtherScripts& others) {
    std::vector<const ContainerScriptEntry*> scripts = ListGroup(list, GroupOf(key));
    std::map<std::size_t, int> added; // how many more scripts have a text than others had it
    for (const std::size_t text : others)
        --added[text];
    // A text that was there twice and still is comes to 0, and its scripts drop out. With a third
    // one it comes to 1, and all three stay, since nothing tells which is new.
    for (const ContainerScriptEntry* script : scripts)
        ++added[HashOf(script->text)];
    std::erase_if(scripts,
                  [&](const ContainerScriptEntry* script) { return added[HashOf(script->text)] <= 0; });
    return scripts;
}

} // namespace

NamedGame GameForContainer(ContainerKind kind, const NamedGame& agents) {
    if (kind == Cob1Container) return GameVersion::C1;
    if (kind == Cob2Container) return GameVersion::C2;
    return kind == SeaMonkeysContainer ? GameVersion::SM : agents;
}

bool MayBeRemoverFor(const wxString& path, GameVersion game) {
    return wxFileName(path).GetExt().IsSameAs("rcb", false) &&
           (game == GameVersion::C1 || game == GameVersion::C2);
}

bool IsContainerName(const wxString& path) {
    const wxArrayString extensions = wxSplit(wxString(cobExtensions) + ";" + agentExtensions, ';');
    return extensions.Index(wxFileName(path).GetExt().Lower()) != wxNOT_FOUND;
}

NamedGame GameOfScriptKey(const wxString& key) {
    if (key.StartsWith("cob1:")) return GameVersion::C1;
    if (key.StartsWith("cob2:")) return GameVersion::C2;
    AgentType type;
    const std::string code = key.Mid(strlen("pray:"), 4).utf8_string();
    // A chunk type has four bytes. A key that is too short fails the test on the size, and so do
    // four characters that take more bytes in UTF-8.
    const bool isAgent = code.size() == 4 && AgentTypeFromChunkType(PackChunkType(code.c_str()), type);
    return isAgent ? GameOfType(type) : NamedGame();
}

bool IsRemoveScriptKey(const wxString& key) {
    return key.EndsWith(":remove");
}

bool ListContainerScripts(ContainerScriptList& list, const wxString& path) {
    // Clearing first lets a list be used again. After a failure it may still hold the entries
    // found before the error.
    list.entries.clear();
    list.error.clear();
    Bytes bytes;
    if (!ReadFileBytes(path, bytes, list.error)) return false;
    if (!TellContainerKind(bytes, list.kind, list.error)) return false;
    if (list.kind == PrayContainer) return ListPrayScripts(list, bytes);
    return list.kind == Cob2Container ? ListCob2Scripts(list, bytes) : ListCob1Scripts(list, bytes);
}

OtherScripts ListOthers(const ContainerScriptList& list, const wxString& key) {
    OtherScripts others;
    for (const ContainerScriptEntry* script : ListGroup(list, GroupOf(key)))
        if (script->key != key) others.push_back(HashOf(script->text));
    return others;
}

// Goes from the surest sign to the weakest: key and text together, the text elsewhere, a shared
// event at the key, a shared event elsewhere, and last the key alone. Each step counts on those
// before it having failed, so their order matters. The result points into list.entries.
const ContainerScriptEntry* FindScriptAgain(const ContainerScriptList& list, const wxString& key,
                                            const wxString& text, const OtherScripts& others) {
    const auto hasKey = [&](const ContainerScriptEntry& entry) { return entry.key == key; };
    const auto unmoved = std::ranges::find_if(list.entries, hasKey);
    if (unmoved != list.entries.end() && unmoved->text == text) return &*unmoved;

    const std::vector<const ContainerScriptEntry*> candidates = ListCandidates(list, key, others);
    const auto find = [&](auto isWanted) {
        const auto found =
            std::ranges::find_if(candidates, [&](const auto* entry) { return isWanted(*entry); });
        return found == candidates.end() ? nullptr : *found;
    };
    const bool isOneOfEquals = std::ranges::count(others, HashOf(text)) > 0; // then the text tells nothing
    if (!isOneOfEquals)
        if (const auto* moved = find([&](const auto& entry) { return entry.text == text; })) return moved;

    const std::set<ScriptTuple> events = BeginsWithEvent(text) ? EventsOf(text) : std::set<ScriptTuple>();
    const auto hasSameEvent = [&](const ContainerScriptEntry& entry) {
        return std::ranges::any_of(EventsOf(entry.text),
                                   [&](const ScriptTuple& event) { return events.contains(event); });
    };
    // Null also when the script at that key now is taken for one of the others.
    const ContainerScriptEntry* there = find(hasKey);
    if (there && hasSameEvent(*there)) return there;
    if (const auto* moved = find(hasSameEvent)) return moved;

    // Written anew in its place, unless that may be another one's now.
    const bool hasOneGone = ListGroup(list, GroupOf(key)).size() <= others.size();
    // A script at the key with events of its own, none of them shared with the old text, counts as
    // another script.
    const bool isOtherEvent = there && !events.empty() && !EventsOf(there->text).empty();
    return hasOneGone || isOtherEvent ? nullptr : there;
}

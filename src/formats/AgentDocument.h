#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "GameVersion.h"
#include "formats/PrayFile.h"
#include "formats/TagBlock.h"

// What an agent file holds, as its editor shows it. All texts are bytes of Creatures text.

enum class AgentType : std::uint32_t { AGNT, DSAG, CVAG, LIVE, MACH, MONK, HAND, EGGS };

struct AgentDescription {
    std::uint32_t language = 0; // position in DescriptionLanguageNames
    std::string text;

    bool operator==(const AgentDescription&) const = default;
};

// A file that the agent needs.
struct AgentDependency {
    std::string name;
    std::uint32_t category = 0;

    bool operator==(const AgentDependency&) const = default;
};

// The files of an egg layer.
struct EggProperties {
    std::string geneticsFile;
    std::string motherGeneticsFile;
    std::string fatherGeneticsFile;
    std::string eggGlyphFile;
    std::string eggGlyphFile2;
    std::string eggGalleryMale;
    std::string eggGalleryFemale;
    std::string eggAnimationString;

    bool operator==(const EggProperties&) const = default;
};

struct AgentBlock {
    AgentType type = AgentType::DSAG;
    std::string chunkName;
    bool compressed = true;

    std::uint32_t agentTypeValue = 0; // the tag "Agent Type", which has nothing to do with `type`
    std::vector<AgentDescription> descriptions;
    std::string animationFile;
    std::string animationGallery;
    std::string animationString;
    std::uint32_t spriteFirstImage = 0;
    bool hasSpriteFirstImage = false;
    std::uint32_t bioenergyValue = 0;
    bool hasBioenergyValue = false;
    std::string webLabel;
    std::string webUrl;
    std::string webIcon;
    std::string webIconAnimationString;
    std::uint32_t webIconBase = 0;
    bool hasWebIconBase = false;
    std::string removeScript;
    bool hasRemoveScript = false;
    std::vector<std::string> scripts;
    std::vector<AgentDependency> dependencies;
    EggProperties egg; // for the type EGGS only
    std::vector<IntTag> customIntTags;
    std::vector<StringTag> customStringTags;

    // The chunk as loaded, or empty. Saving writes it back as it is while it says the same as the fields.
    ChunkContent rawChunk;
    PrayHeaderRest headerRest;

    bool operator==(const AgentBlock&) const = default;
};

// A stored file: the agent file carries it, and the game installs it under this name.
struct BundledFile {
    std::string name;
    bool compressed = false;
    ChunkContent data{};
    PrayHeaderRest headerRest{};
};

enum class ChunkKind : std::uint32_t { Agent, File, Preserved };

struct ChunkOrderEntry {
    ChunkKind kind = ChunkKind::Agent;
    std::int32_t index = 0; // in the document's list of that kind
};

struct AgentDocument {
    std::vector<AgentBlock> agents;
    std::vector<BundledFile> files;
    std::vector<PrayChunk> preservedChunks; // of other types, held as read
    // The order in the file. What was added since has no entry and is written last.
    std::vector<ChunkOrderEntry> chunkOrder;
    bool modified = false;
};

// The codes and labels of agent types, in the order of AgentType.
inline constexpr const char* AgentTypeCodes[] = {"AGNT", "DSAG", "CVAG", "LIVE",
                                                 "MACH", "MONK", "HAND", "EGGS"};
inline constexpr const char* AgentTypeLabels[] = {"AGNT (Creatures 3)",         "DSAG (Docking Station)",
                                                  "CVAG (Creatures Village)",   "LIVE (Sea-Monkeys creature)",
                                                  "MACH (Sea-Monkeys machine)", "MONK (Sea-Monkeys monkey)",
                                                  "HAND (Sea-Monkeys hand)",    "EGGS (Egg Layer)"};

// The names of dependency categories, which are numbered from 1.
inline constexpr const char* DependencyCategoryNames[] = {
    "Invalid",   "Sounds",  "Images",  "Genetics",  "Body Data", "Overlays", "Backgrounds",
    "Catalogue", "Invalid", "Invalid", "Creatures", "PRAY File", "Shaders"};
inline constexpr std::uint32_t SelectableDependencyCategories[] = {1, 2, 3, 4, 5, 6, 7, 10, 11, 12};

// By AgentDescription::language.
inline constexpr const char* DescriptionLanguageNames[] = {"English", "German",  "Spanish",
                                                           "French",  "Italian", "Dutch"};
inline constexpr const char* DescriptionLanguageSuffixes[] = {"", "-de", "-es", "-fr", "-it", "-nl"};

// These also name numbers that stand outside of the tables.
const char* AgentTypeCode(AgentType type);
const char* DependencyCategoryName(std::uint32_t category);
const char* DescriptionLanguageName(std::uint32_t language);
const char* DescriptionLanguageSuffix(std::uint32_t language);

// Agents of Sea-Monkeys never share a document with those of the other games.
constexpr bool IsSeaMonkeysType(AgentType type) {
    return type >= AgentType::LIVE && type <= AgentType::HAND;
}
bool IsSeaMonkeysDocument(const AgentDocument& document);

NamedGame GameOfType(AgentType type); // None for egg layers
// The one game that the types of its agents name; None when they name several or none. Those for Creatures 3
// and for Docking Station together name their version.
NamedGame GameOfTypes(const AgentDocument& document);

// Whether the user may choose this game for agents whose type names another one or none.
constexpr bool MayAgentsBeFor(GameVersion named, GameVersion wanted) {
    const bool namesSome = named == GameVersion::C3 || named == GameVersion::CV;
    return (namesSome || named == GameVersion::None) && IsC3Era(wanted);
}

// False for a chunk that holds no agent.
bool AgentTypeFromChunkType(std::uint32_t chunkType, AgentType& type);

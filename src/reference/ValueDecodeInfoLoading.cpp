/*
 * Fills the name tables for a game and finds a table by its number. Load reads one text file for
 * each table, except for the agent categories, which are built in for some games. It replaces
 * those as well, so names given to SetAgentCategories must come after it, and again after each
 * further load.
 */
#include "caos/DataFile.h"
#include "reference/ValueDecodeInfo.h"

namespace {

// Ties a file to the member that it fills, so that a new table needs just one more row in the list
// below.
struct TableFile {
    const char* name;
    ValueDecodeInfo::NameMap ValueDecodeInfo::*table;
    bool isC3EraOnly;
};

const TableFile tableFiles[] = {
    {"chemicals.txt", &ValueDecodeInfo::chemicals, false},
    {"stimuli.txt", &ValueDecodeInfo::stimuli, false},
    {"drives.txt", &ValueDecodeInfo::drives, false},
    {"script_events.txt", &ValueDecodeInfo::scriptEvents, false},
    {"messages.txt", &ValueDecodeInfo::messages, false},
    {"ca_channels.txt", &ValueDecodeInfo::caChannels, true},
    {"nouns.txt", &ValueDecodeInfo::nouns, true},
    {"verbs.txt", &ValueDecodeInfo::verbs, true},
};

const ValueDecodeInfo::NameMap c3Categories = {
    {0, "self"},       {1, "hand"},          {2, "door"},        {3, "seed"},        {4, "plant"},
    {5, "weed"},       {6, "leaf"},          {7, "flower"},      {8, "fruit"},       {9, "manky"},
    {10, "detritus"},  {11, "food"},         {12, "button"},     {13, "bug"},        {14, "pest"},
    {15, "critter"},   {16, "beast"},        {17, "nest"},       {18, "animal egg"}, {19, "weather"},
    {20, "bad"},       {21, "toy"},          {22, "incubator"},  {23, "dispenser"},  {24, "tool"},
    {25, "potion"},    {26, "elevator"},     {27, "teleporter"}, {28, "machinery"},  {29, "creature egg"},
    {30, "norn home"}, {31, "grendel home"}, {32, "ettin home"}, {33, "gadget"},     {34, "portal"},
    {35, "vehicle"},   {36, "norn"},         {37, "grendel"},    {38, "ettin"},      {39, "something"},
};

// Some numbers have no name here, such as 5, 17 to 19 and 27; FormatValue shows those as
// "(unknown)".
const ValueDecodeInfo::NameMap cvCategories = {
    {0, "self"},         {1, "hand"},           {2, "toy"},          {3, "big toy"},  {4, "stuff"},
    {6, "atmos thing"},  {7, "creepy thing"},   {8, "carryable"},    {9, "lift"},     {10, "slide"},
    {11, "instrument"},  {12, "hive & bball"},  {13, "assorted"},    {14, "egg etc"}, {15, "rotten fruit"},
    {16, "animal"},      {20, "bird"},          {21, "door"},        {22, "cheese"},  {23, "cake"},
    {24, "carb"},        {25, "cake tin"},      {26, "clothing"},    {28, "cloud"},   {29, "helper"},
    {30, "educational"}, {31, "nasty critter"}, {32, "bits & bobs"}, {33, "weather"}, {34, "friend"},
    {35, "machine"},     {36, "male norn"},     {37, "female norn"}, {38, "ettin"},   {39, "unclassified"},
};

const ValueDecodeInfo::NameMap smCategories = {
    {0, "Pointer"}, {1, "male sea monkey"}, {2, "female sea monkey"}, {3, "friendly dwellers"},
    {4, "pearls"},  {5, "nasty evil fish"}, {6, "happy devices"},     {7, "food"},
    {8, "oxygen"},  {9, "snail"},           {10, "hot makers"},
};

// Returns a copy, so the names of an object can be replaced without touching the built-in ones.
// Games without a case get an empty table.
ValueDecodeInfo::NameMap BuiltInCategories(GameVersion version) {
    switch (version) {
    case GameVersion::C3:
        return c3Categories;
    case GameVersion::CV:
        return cvCategories;
    case GameVersion::SM:
        return smCategories;
    default:
        return {};
    }
}

} // namespace

void ValueDecodeInfo::Load(GameVersion version, const FileResolver& resolve) {
    loadedGame = version;
    // A table that the game does not have is emptied, not skipped; otherwise the nouns of a C3-era
    // game would remain after a change to C1. Its file is not even asked for.
    for (const TableFile& file : tableFiles)
        this->*file.table =
            file.isC3EraOnly && !IsC3Era(version) ? NameMap() : LoadTableFile(resolve(file.name));
    agentCategories = BuiltInCategories(version);
}

// Reads lines of the form "12|name". If a number comes twice, the later line wins; a file that
// yields no lines gives an empty table.
ValueDecodeInfo::NameMap ValueDecodeInfo::LoadTableFile(const std::filesystem::path& path) {
    NameMap names;
    std::vector<std::string> lines;
    ReadDataFileLines(wxString::FromUTF8(path.string()), lines);
    for (const std::string& line : lines) {
        // Only the first bar divides the line, so a name may contain others.
        const std::size_t bar = line.find('|');
        // A line with nothing after the bar is left out: in "12|" the bar is at 2 and the size is
        // 3. The number then counts as unknown instead of having an empty name.
        if (bar == std::string::npos || bar + 1 == line.size()) continue;
        if (const auto number = ReadLeadingNumber(std::string_view(line).substr(0, bar)))
            names[*number] = line.substr(bar + 1);
    }
    return names;
}

void ValueDecodeInfo::SetAgentCategories(NameMap names) {
    agentCategories = std::move(names);
}

const ValueDecodeInfo::NameMap* ValueDecodeInfo::NameTable(int tableId) const {
    // In the order of DecodeTableRef::NameListId; decisions have the names of verbs.
    constexpr NameMap ValueDecodeInfo::*tables[] = {
        &ValueDecodeInfo::chemicals,       &ValueDecodeInfo::stimuli,  &ValueDecodeInfo::drives,
        &ValueDecodeInfo::scriptEvents,    &ValueDecodeInfo::messages, &ValueDecodeInfo::caChannels,
        &ValueDecodeInfo::nouns,           &ValueDecodeInfo::verbs,    &ValueDecodeInfo::verbs,
        &ValueDecodeInfo::agentCategories,
    };
    // The range check below relies on this count. An id added without its entry here stops the
    // build instead of reading past the end.
    static_assert(std::size(tables) == DecodeTableRef::nameListCount);
    // Ids 0 to 9 are valid, and 7 and 8 both give the verbs. The pointer leads to a member of this
    // object, so it sees later loads and must not outlive the object.
    return tableId >= 0 && tableId < DecodeTableRef::nameListCount ? &(this->*tables[tableId]) : nullptr;
}

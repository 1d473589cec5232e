#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "GameVersion.h"
#include "reference/DecodeTableRef.h"
#include "reference/FlagTable.h"

// Says that one argument of a command is a number out of one table, in some of the games.
struct DecodeRule {
    // Lower case, its words joined by one blank.
    const char* command;
    int argIndex;
    int gameMask;
    DecodeTableKind kind;
    int tableId;
    const char* displayName;

    DecodeTableRef Ref() const { return {kind, tableId}; }
};

struct DecodeTableInfo {
    int tableId;
    std::string displayName;
};

struct DecodeTableUsage {
    std::string command;
    int argIndex;
};

// The bit that stands for a game in `DecodeRule::gameMask`; 0 for an unknown game.
int GameFamilyMask(GameVersion version);

// What the numbers in CAOS mean: chemicals, stimuli, flags and so on, with the names of one game loaded.
// Commands are given in lower case, their words joined by one blank. All texts are UTF-8.
class ValueDecodeInfo {
public:
    using TableKind = DecodeTableKind;
    using TableRef = DecodeTableRef;
    using NameMap = std::unordered_map<std::int32_t, std::string>;
    using FileResolver = std::function<std::filesystem::path(const std::string& fileName)>;

    // Replaces all name tables. `resolve` finds a table's file; a table without a file stays empty.
    void Load(GameVersion version, const FileResolver& resolve);
    static NameMap LoadTableFile(const std::filesystem::path& path);
    // Names that the game's own catalogue gives; the next load brings the built-in ones back.
    void SetAgentCategories(NameMap names);

    static std::span<const DecodeRule> Rules();
    // Null when the argument has no table.
    static const DecodeRule* FindTableRef(std::string_view command, int argIndex, GameVersion version);

    // The name under which a table is shown; empty when there is none.
    std::string TableNameFor(std::string_view command, int argIndex, GameVersion version) const;
    std::string TableName(const TableRef& table, GameVersion version) const;
    // The tables of a command's arguments, each once, in the order of the arguments.
    std::vector<TableRef> TableRefsForCommand(std::string_view command, GameVersion version) const;
    std::vector<DecodeTableInfo> ListTables(TableKind kind, GameVersion version) const;
    std::vector<DecodeTableUsage> ListUsages(TableKind kind, int tableId, GameVersion version) const;

    // What an argument's value means; empty when the argument has no table.
    std::string FormatValue(std::string_view command, int argIndex, std::int32_t value,
                            GameVersion version) const;

    // Null for an unknown table; the other two give an empty table then.
    const NameMap* NameTable(int tableId) const;
    FlagTable BitfieldTable(int tableId) const;
    static FlagTable EnumTable(int tableId, GameVersion version);
    // A table of any kind in the order in which it is shown. The texts last until the next load.
    std::vector<FlagRow> TableRows(const TableRef& table, GameVersion version) const;

    NameMap chemicals;
    NameMap stimuli;
    NameMap drives;
    NameMap scriptEvents;
    NameMap messages;
    NameMap caChannels;
    NameMap nouns;
    NameMap verbs;
    NameMap agentCategories;
    // The game whose names are loaded.
    GameVersion loadedGame = GameVersion::None;
};

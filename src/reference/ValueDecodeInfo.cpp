/*
 * Turns a number in a command's argument into readable text and answers which tables belong to
 * which arguments. Every lookup walks the rules in their order and keeps those that hold for the
 * game; a rule then leads to a table of flags, of fixed values or of loaded names. The version
 * given to a method chooses the rules and the fixed values, but names and flags come from the game
 * that was loaded last, so the two should be the same game.
 */
#include "reference/ValueDecodeInfo.h"

#include <algorithm>
#include <set>

namespace {

// A mask of 6 covers C2 (2) and the C3 era (4), but not C1, as 6 & 1 is 0. An unknown game has no
// bit and so fits no rule.
bool HoldsFor(const DecodeRule& rule, GameVersion version) {
    return (rule.gameMask & GameFamilyMask(version)) != 0;
}

const char* const unknownValue = "(unknown)";

} // namespace

int GameFamilyMask(GameVersion version) {
    if (IsC3Era(version)) return 4;
    if (version == GameVersion::C2) return 2;
    return version == GameVersion::C1 ? 1 : 0;
}

const DecodeRule* ValueDecodeInfo::FindTableRef(std::string_view command, int argIndex, GameVersion version) {
    // The first rule that fits wins, so the order of the rules matters where two cover the same
    // argument and game.
    for (const DecodeRule& rule : Rules())
        if (rule.argIndex == argIndex && HoldsFor(rule, version) && command == rule.command) return &rule;
    return nullptr;
}

std::string ValueDecodeInfo::TableNameFor(std::string_view command, int argIndex, GameVersion version) const {
    const DecodeRule* rule = FindTableRef(command, argIndex, version);
    return rule ? rule->displayName : "";
}

std::string ValueDecodeInfo::TableName(const TableRef& table, GameVersion version) const {
    for (const DecodeRule& rule : Rules())
        if (rule.Ref() == table && HoldsFor(rule, version)) return rule.displayName;
    return "";
}

std::vector<DecodeTableRef> ValueDecodeInfo::TableRefsForCommand(std::string_view command,
                                                                 GameVersion version) const {
    std::vector<const DecodeRule*> found;
    for (const DecodeRule& rule : Rules())
        if (HoldsFor(rule, version) && command == rule.command) found.push_back(&rule);
    // A stable sort keeps rules for the same argument in their order. If arguments 0 and 2 use one
    // table, the loop below lists it once, at the place of argument 0.
    std::ranges::stable_sort(found, {}, &DecodeRule::argIndex);

    std::vector<TableRef> tables;
    for (const DecodeRule* rule : found)
        if (std::ranges::find(tables, rule->Ref()) == tables.end()) tables.push_back(rule->Ref());
    return tables;
}

std::vector<DecodeTableInfo> ValueDecodeInfo::ListTables(TableKind kind, GameVersion version) const {
    std::vector<DecodeTableInfo> tables;
    // A table that several rules share is listed once, under the display name of the first that
    // fits.
    std::set<int> listed;
    for (const DecodeRule& rule : Rules())
        if (rule.kind == kind && HoldsFor(rule, version) && listed.insert(rule.tableId).second)
            tables.push_back({rule.tableId, rule.displayName});
    return tables;
}

std::vector<DecodeTableUsage> ValueDecodeInfo::ListUsages(TableKind kind, int tableId,
                                                          GameVersion version) const {
    std::vector<DecodeTableUsage> usages;
    for (const DecodeRule& rule : Rules())
        if (rule.Ref() == TableRef{kind, tableId} && HoldsFor(rule, version))
            usages.push_back({rule.command, rule.argIndex});
    return usages;
}

std::string ValueDecodeInfo::FormatValue(std::string_view command, int argIndex, std::int32_t value,
                                         GameVersion version) const {
    const DecodeRule* rule = FindTableRef(command, argIndex, version);
    if (!rule) return "";

    const std::string name = rule->displayName;
    const std::string number = std::to_string(value);
    if (rule->kind == TableKind::Bitfield)
        return name + " = " + number + "\n\n" + FormatFlags(value, BitfieldTable(rule->tableId));

    const std::string start = name + " " + number + " = ";
    if (rule->kind == TableKind::Enum) {
        const FlagTable table = EnumTable(rule->tableId, version);
        // Searched by value, not by position: a table can start at -1 or 1.
        const auto row = std::ranges::find(table, value, &FlagRow::value);
        if (row == table.end()) return start + unknownValue;
        return start + row->name + (row->description ? "\n" + std::string(row->description) : "");
    }

    const NameMap* names = NameTable(rule->tableId);
    if (!names) return start;
    const auto entry = names->find(value);
    return start + (entry == names->end() ? unknownValue : entry->second);
}

std::vector<FlagRow> ValueDecodeInfo::TableRows(const TableRef& table, GameVersion version) const {
    if (table.kind != TableKind::NameList) {
        const bool isBitfield = table.kind == TableKind::Bitfield;
        const FlagTable rows = isBitfield ? BitfieldTable(table.tableId) : EnumTable(table.tableId, version);
        return {rows.begin(), rows.end()};
    }
    std::vector<FlagRow> rows;
    // The rows keep pointers to the names, so the loop must refer to the map's own strings; a copy
    // would be gone after each turn.
    if (const NameMap* names = NameTable(table.tableId))
        for (const auto& [value, name] : *names)
            rows.push_back({value, name.c_str()});
    // An unordered map has no order of its own. The flags and fixed values above stay as their
    // tables list them.
    std::ranges::sort(rows, {}, &FlagRow::value);
    return rows;
}

// Writes one line for each flag that is set, then the bits that no row covers as one number. With
// rows 1 to 64, the value 129 gives " 1" with its name and "128" with "(unknown bits)".
std::string FormatFlags(std::int32_t value, FlagTable table) {
    std::int32_t largest = 0;
    for (const FlagRow& row : table)
        largest = std::max(largest, row.value);
    const std::size_t width = std::to_string(largest).size();

    std::string text;
    const auto addLine = [&](std::int32_t bits, const char* meaning) {
        const std::string number = std::to_string(bits);
        // The number of the unknown bits can be wider than the column; without the minimum, the
        // unsigned difference would wrap round to a huge count of blanks.
        text.append(width - std::min(width, number.size()), ' ');
        text += number + "  " + meaning + "\n";
    };

    std::int32_t rest = value;
    for (const FlagRow& row : table) {
        if (value & row.value) addLine(row.value, row.name);
        // Taken out whether set or not, so what stays at the end is just the bits outside the
        // table.
        rest &= ~row.value;
    }
    if (text.empty()) text = "(none)\n";
    if (rest != 0) addLine(rest, "(unknown bits)");
    return text;
}

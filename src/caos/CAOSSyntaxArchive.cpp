/*
 * Reads the dictionary from an engine's compressed archive. LoadArchive inflates the bytes, checks
 * the version and walks through the payload with ArchiveReader, which keeps one position for all
 * its reads, so their order is the file format. Single words go into the dictionary first; then
 * the tables of second words are joined with the prefixes that point to them. Categories and the
 * extension file have to be read before that, because EntryBuilder looks both up for its entries.
 */
#include "caos/CAOSSyntax.h"

#include <charconv>
#include <optional>

#include <wx/filename.h>
#include <zlib.h>

#include "app/AsciiText.h"
#include "caos/DataFile.h"
#include "platform/FileLookup.h"

namespace {

constexpr std::int32_t archiveVersion = 6;
// Limits on counts read from the file, so that a damaged count is turned down before it leads to
// long loops or large allocations.
constexpr std::uint32_t maxStrings = 10000;
constexpr std::int32_t maxTables = 200;
constexpr std::uint32_t maxRecords = 5000;

// The tables of single words; those behind them hold the second words of multi-word names.
struct TableKind {
    CAOSSyntaxKind kind;
    bool returnsString;
    char editionKey;
};
// The position is the table's number in the archive, so tables 0 to 5 hold the single words. The
// order also matters to AddEntry: commands come first and keep their names.
constexpr TableKind wordTables[] = {
    {CAOSSyntaxKind::Command, false, 'C'},  {CAOSSyntaxKind::RValue, false, 'V'},
    {CAOSSyntaxKind::Variable, false, 'V'}, {CAOSSyntaxKind::RValue, false, 'V'},
    {CAOSSyntaxKind::RValue, true, 'S'},    {CAOSSyntaxKind::ObjRef, false, 'V'},
};
constexpr int wordTableCount = std::size(wordTables);

constexpr std::string_view flowWords[] = {"doif", "elif", "else", "endi", "enum", "esee", "etch",
                                          "epas", "econ", "escn", "ermn", "next", "nscn", "elst",
                                          "reps", "repe", "loop", "untl", "ever", "subr", "retn",
                                          "goto", "gsub", "scrp", "endm", "iscr", "rscr"};

struct ArchiveRecord {
    std::string name;
    std::string argumentTypes;
    std::int32_t flowFlag = 0;
    std::int32_t subTableNumber = 0;
    std::string parameterText;
    std::int32_t categoryIndex = 0;
    std::string description;

    bool IsPrefix() const { return argumentTypes == "*"; }
};
using ArchiveTable = std::vector<ArchiveRecord>;

// The word that a table of second words belongs to.
struct TablePrefix {
    std::string name;
    // Index into `wordTables`, from which the second words take their kind.
    int wordTable;
};

// Reads the archive's values one after the other. A read beyond the end gives an empty value and fails for
// good.
class ArchiveReader {
public:
    // Keeps a view, so the payload has to outlive the reader and stay unchanged.
    explicit ArchiveReader(std::string_view payload) : rest(payload) {}

    bool Failed() const { return failed; }

    std::int32_t Integer() {
        std::uint32_t value = 0;
        const std::string_view bytes = Take(4);
        for (std::size_t i = 0; i < bytes.size(); ++i)
            value |= std::uint32_t{static_cast<unsigned char>(bytes[i])} << (8 * i);
        return static_cast<std::int32_t>(value);
    }

    // A negative length turns into one of at least 2^31, which is more than an inflated payload
    // can have, so Take fails.
    std::string String() { return std::string(Take(static_cast<std::uint32_t>(Integer()))); }

    std::vector<std::string> StringList() {
        const auto count = static_cast<std::uint32_t>(Integer());
        if (count > maxStrings) failed = true;
        std::vector<std::string> strings;
        while (!failed && strings.size() < count)
            strings.push_back(String());
        return strings;
    }

    ArchiveRecord Record() {
        ArchiveRecord record;
        // The integers at the start and the end aren't kept, but have to be read to bring the
        // position to the next value.
        Integer();
        record.name = String();
        record.argumentTypes = String();
        record.flowFlag = Integer();
        record.subTableNumber = Integer();
        record.parameterText = String();
        record.categoryIndex = Integer();
        record.description = String();
        Integer();
        return record;
    }

    // Nothing when the table claims more records than any engine has.
    std::optional<ArchiveTable> Table() {
        const auto count = static_cast<std::uint32_t>(Integer());
        // This doesn't set `failed`: ReadTables stops here and LoadArchive goes on with the tables
        // read so far.
        if (count > maxRecords) return std::nullopt;
        ArchiveTable table;
        while (!failed && table.size() < count)
            table.push_back(Record());
        return table;
    }

private:
    std::string_view Take(std::size_t count) {
        if (failed || count > rest.size()) {
            failed = true;
            return {};
        }
        const std::string_view taken = rest.substr(0, count);
        rest.remove_prefix(count);
        return taken;
    }

    std::string_view rest;
    bool failed = false;
};

// The engines' own files have less than one megabyte.
constexpr std::size_t largestPayload = 64 << 20;

bool Inflate(std::string_view compressed, std::string& payload) {
    z_stream stream = {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(compressed.data()));
    stream.avail_in = static_cast<uInt>(compressed.size());
    if (inflateInit(&stream) != Z_OK) return false;
    int status = Z_OK;
    // The size is checked before each block, so the payload can pass the limit by one block at
    // most. Input that ends early makes inflate return Z_BUF_ERROR, which ends the loop too.
    while (status == Z_OK && payload.size() <= largestPayload) {
        char block[16384];
        stream.next_out = reinterpret_cast<Bytef*>(block);
        stream.avail_out = sizeof block;
        status = inflate(&stream, Z_NO_FLUSH);
        payload.append(block, sizeof block - stream.avail_out);
    }
    inflateEnd(&stream);
    // Running into the size limit leaves Z_OK, so that counts as a failure just as damaged or cut
    // off input does.
    return status == Z_STREAM_END;
}

std::vector<ArchiveTable> ReadTables(ArchiveReader& reader, std::int32_t count) {
    std::vector<ArchiveTable> tables(count);
    for (ArchiveTable& table : tables) {
        std::optional<ArchiveTable> read = reader.Table();
        // The tables not reached stay empty but keep their numbers, because prefixes refer to
        // tables by number.
        if (!read || reader.Failed()) break;
        table = std::move(*read);
    }
    return tables;
}

std::map<int, TablePrefix> FindPrefixes(const std::vector<ArchiveTable>& tables) {
    std::map<int, TablePrefix> prefixes;
    // Numbers below 6 are the single-word tables and can't hold second words. If two prefixes name
    // the same table, the later one keeps it.
    for (int i = 0; i < wordTableCount && i < std::ssize(tables); ++i)
        for (const ArchiveRecord& record : tables[i])
            if (record.IsPrefix() && record.subTableNumber >= wordTableCount)
                prefixes[record.subTableNumber] = {ToLowerCopy(record.name), i};
    return prefixes;
}

// Turns records into the dictionary's entries.
struct EntryBuilder {
    const CAOSSyntax& syntax;

    CAOSSyntaxEntry Build(std::string name, const ArchiveRecord& record, const TableKind& table) const {
        CAOSSyntaxEntry entry;
        entry.name = std::move(name);
        // A leading '-' isn't kept as an argument: "-ii" becomes "ii".
        entry.argumentTypes = record.argumentTypes.substr(record.argumentTypes.starts_with('-') ? 1 : 0);
        entry.parameterText = record.parameterText;
        if (record.categoryIndex >= 0 && record.categoryIndex < std::ssize(syntax.categories))
            entry.category = ToLowerCopy(syntax.categories[record.categoryIndex]);
        entry.description = record.description;
        entry.kind = table.kind;
        entry.returnsString = table.returnsString;
        entry.isEditionCommand = IsEditionCommand(table.editionKey, entry.name);
        return entry;
    }

    CAOSSyntaxEntry BuildPrefix(std::string name, const ArchiveRecord& record) const {
        CAOSSyntaxEntry entry = Build(std::move(name), record, {CAOSSyntaxKind::Prefix, false, 'C'});
        // The "*" of a prefix is a mark, not an argument type.
        entry.argumentTypes.clear();
        entry.parameterText.clear();
        return entry;
    }

    bool IsEditionCommand(char key, const std::string& name) const {
        // Older supplements list string functions among the other values.
        if (key == 'S' && syntax.editionVersion < 2) key = 'V';
        // Braces make a string of the two characters, such as "V " before the name; parentheses
        // would take the key as a repeat count.
        return syntax.editionCommands.contains(std::string{key, ' '} + name);
    }
};

bool IsFlowRecord(const ArchiveRecord& record, std::string_view name) {
    return record.flowFlag != 0 || std::ranges::find(flowWords, name) != std::end(flowWords);
}

void AddSingleWords(CAOSSyntax& syntax, const std::vector<ArchiveTable>& tables) {
    const EntryBuilder builder{syntax};
    for (int i = 0; i < wordTableCount && i < std::ssize(tables); ++i) {
        for (const ArchiveRecord& record : tables[i]) {
            const std::string name = ToLowerCopy(record.name);
            if (name.find(' ') != name.npos) continue;
            CAOSSyntaxEntry entry = record.IsPrefix() ? builder.BuildPrefix(name, record)
                                                      : builder.Build(name, record, wordTables[i]);
            // Prefixes have their own kind by now, so a prefix stays one even when its flow flag
            // is set.
            if (entry.kind == CAOSSyntaxKind::Command && IsFlowRecord(record, name))
                entry.kind = CAOSSyntaxKind::Flow;
            syntax.AddEntry(entry);
        }
    }
}

void AddLongerNames(CAOSSyntax& syntax, const std::vector<ArchiveTable>& tables) {
    const EntryBuilder builder{syntax};
    for (const auto& [number, prefix] : FindPrefixes(tables)) {
        if (number >= std::ssize(tables)) continue;
        // The record "simp" in the table of the prefix "new:" becomes "new: simp", with the kind
        // of the table that the prefix came from.
        for (const ArchiveRecord& record : tables[number])
            syntax.AddEntry(builder.Build(prefix.name + ' ' + ToLowerCopy(record.name), record,
                                          wordTables[prefix.wordTable]));
    }
}

} // namespace

bool CAOSSyntax::LoadArchive(std::string_view compressed, const wxString& path) {
    std::string payload;
    if (!Inflate(compressed, payload)) return false;
    ArchiveReader reader(payload);
    reader.Integer();
    if (reader.Integer() != archiveVersion || reader.Failed()) return false;
    LoadExtensions(path);

    reader.String();
    categories = reader.StringList();
    reader.StringList();
    const std::int32_t tableCount = reader.Integer();
    if (reader.Failed() || tableCount < 1 || tableCount > maxTables) return false;
    const std::vector<ArchiveTable> tables = ReadTables(reader, tableCount);
    // No entry has been added so far, so a cut off archive leaves `entries` as they were, though
    // `categories` and the extensions may have changed.
    if (reader.Failed()) return false;

    AddSingleWords(*this, tables);
    AddLongerNames(*this, tables);
    // An operator displaces nothing, so a word that the tables already have keeps its entry.
    for (const char* word : {"eq", "ne", "gt", "lt", "ge", "le", "and", "or"})
        AddEntry({.name = word, .kind = CAOSSyntaxKind::Operator});
    if (const auto subr = entries.find("subr"); subr != entries.end() && subr->second.argumentTypes.empty())
        subr->second.argumentTypes = "#";
    return true;
}

void CAOSSyntax::LoadExtensions(const wxString& syntaxPath) {
    std::string content;
    // The archive loads without this file too, so the result isn't checked.
    ReadDataFile(FindPathIgnoringCase(wxPathOnly(syntaxPath), "caos.oe"), content);
    for (std::string_view line : SplitLines(content)) {
        if (line.starts_with('#')) continue;
        const std::string_view word = TakeWord(line);
        const std::string_view value = TakeWord(line);
        if (word == "cmd" && (value == "C" || value == "V" || value == "S")) {
            // The name is the whole rest of the line and may contain blanks: "cmd C new: simp" is
            // stored as "C new: simp".
            const auto name = line.find_first_not_of(' ');
            if (name != line.npos)
                editionCommands.insert(std::string(value) + ' ' + std::string(line.substr(name)));
        } else if (word == "syn" && !value.empty()) {
            syntaxFeatures.emplace(value);
        } else if (word == "version") {
            // Text that doesn't begin with a number leaves `editionVersion` unchanged.
            std::from_chars(value.data(), value.data() + value.size(), editionVersion);
        }
    }
}

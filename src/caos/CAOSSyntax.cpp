/*
 * Stores the words of the language in three maps and answers lookups by name, kind and block role.
 * AddEntry files an entry by its kind, so one name can have a command in `entries`, a function in
 * `functions` and a string function in `stringFunctions` at the same time. The Find methods lower
 * the case of the word and return pointers into these maps. The IsBlock methods read sets that
 * FillBlockWords has to fill first, whereas BlockFamily searches the fixed table itself.
 */
#include "caos/CAOSSyntax.h"

#include <algorithm>
#include <array>

#include "app/AsciiText.h"

namespace {

// Stands in the order of CAOSSyntaxKind's values, because both conversions below use the position
// as the number. A new kind needs its word at the same place.
constexpr std::array syntaxKindWords = {"unknown",  "command", "flow",   "rvalue",  "lvalue",
                                        "variable", "objref",  "prefix", "operator"};

struct BlockWord {
    std::string_view word;
    // The same for all words that open, divide or close one kind of block: both "untl" and "ever"
    // close a "loop".
    const char* family;
    BlockRole role;
};

constexpr BlockWord blockWords[] = {
    {"doif", "doif", BlockRole::Opener}, {"else", "doif", BlockRole::Middle},
    {"elif", "doif", BlockRole::Middle}, {"endi", "doif", BlockRole::Closer},
    {"reps", "reps", BlockRole::Opener}, {"repe", "reps", BlockRole::Closer},
    {"loop", "loop", BlockRole::Opener}, {"untl", "loop", BlockRole::Closer},
    {"ever", "loop", BlockRole::Closer}, {"enum", "enum", BlockRole::Opener},
    {"econ", "enum", BlockRole::Opener}, {"epas", "enum", BlockRole::Opener},
    {"esee", "enum", BlockRole::Opener}, {"etch", "enum", BlockRole::Opener},
    {"escn", "enum", BlockRole::Opener}, {"ermn", "enum", BlockRole::Opener},
    {"elst", "enum", BlockRole::Opener}, {"next", "enum", BlockRole::Closer},
    {"nscn", "enum", BlockRole::Closer}, {"subr", "subr", BlockRole::Opener},
    {"retn", "subr", BlockRole::Closer}, {"scrp", "scrp", BlockRole::Opener},
    {"endm", "scrp", BlockRole::Closer},
};

template <class Map>
const CAOSSyntaxEntry* FindIn(const Map& map, std::string_view name) {
    const auto found = map.find(name);
    return found == map.end() ? nullptr : &found->second;
}

bool IsFunctionKind(CAOSSyntaxKind kind) {
    return kind == CAOSSyntaxKind::RValue || kind == CAOSSyntaxKind::Variable ||
           kind == CAOSSyntaxKind::ObjRef;
}

bool IsCommandKind(CAOSSyntaxKind kind) {
    return kind == CAOSSyntaxKind::Command || kind == CAOSSyntaxKind::Flow;
}

// Whether a later entry takes the place of the one that the primary map holds.
bool Displaces(CAOSSyntaxKind newer, CAOSSyntaxKind older) {
    // A command or flow word that came first stays, so the order in which entries are added
    // matters.
    if (IsCommandKind(older)) return false;
    // A command or a prefix takes over from a function or an operator, but not from a prefix.
    if (IsCommandKind(newer) || newer == CAOSSyntaxKind::Prefix) return older != CAOSSyntaxKind::Prefix;
    return newer == CAOSSyntaxKind::LValue && older == CAOSSyntaxKind::RValue;
}

bool MentionsClassifier(const std::string& text) {
    const std::string lower = ToLowerCopy(text);
    return lower.find("family") != lower.npos && lower.find("genus") != lower.npos &&
           lower.find("species") != lower.npos;
}

bool MentionsEvent(const std::string& text) {
    return ToLowerCopy(text).find("event") != std::string::npos;
}

} // namespace

const char* SyntaxKindWord(CAOSSyntaxKind kind) {
    const auto number = static_cast<std::size_t>(kind);
    return syntaxKindWords[number < syntaxKindWords.size() ? number : 0];
}

CAOSSyntaxKind SyntaxKindFromWord(std::string_view word) {
    const auto found = std::find(syntaxKindWords.begin(), syntaxKindWords.end(), word);
    return found == syntaxKindWords.end() ? CAOSSyntaxKind::Unknown
                                          : static_cast<CAOSSyntaxKind>(found - syntaxKindWords.begin());
}

void CAOSSyntax::AddEntry(const CAOSSyntaxEntry& entry) {
    allNames.insert(entry.name);

    if (entry.kind == CAOSSyntaxKind::LValue) {
        // An assignable function fills a gap but never replaces, so an RValue that returns no
        // string wins over it in either order.
        functions.try_emplace(entry.name, entry);
    } else if (IsFunctionKind(entry.kind)) {
        const CAOSSyntaxEntry* older = FindIn(functions, entry.name);
        // A string function doesn't push out one that returns something else. A string RValue is
        // still kept in `stringFunctions` below, where FindAny looks first.
        if (!older || !entry.returnsString || older->returnsString)
            functions.insert_or_assign(entry.name, entry);
    }
    if (entry.kind == CAOSSyntaxKind::RValue && entry.returnsString)
        stringFunctions.insert_or_assign(entry.name, entry);

    const auto [stored, isNew] = entries.try_emplace(entry.name, entry);
    if (!isNew && Displaces(entry.kind, stored->second.kind)) stored->second = entry;
}

// Changes the entry passed in. Copies that AddEntry has made stay as they are, so this has to run
// before the entry is added.
void CAOSSyntax::ClassifyEntry(CAOSSyntaxEntry& entry) {
    const std::string& types = entry.argumentTypes;
    // Counts the leading integers: "iiis" gives 3, and "iiii" gives 4 because the failed search is
    // cut down to the length.
    auto integers = std::min(types.find_first_not_of('i'), types.size());
    if (entry.kind == CAOSSyntaxKind::LValue) ++integers; // the assigned value

    const bool isHeader = entry.name == "scrp" || entry.name == "scrx" || entry.name == "dde: scrp";
    if (integers < 3 ||
        !(isHeader || MentionsClassifier(entry.description) || MentionsClassifier(entry.parameterText)))
        return;
    const bool hasEvent = isHeader || MentionsEvent(entry.description) || MentionsEvent(entry.parameterText);
    entry.isClassifierCommand = true;
    entry.isScriptHeader = isHeader;
    // With "iiii" and a text that mentions an event the count is 4. Without that mention the
    // fourth integer isn't part of the classifier and the count is 3.
    entry.classifierArgumentCount = integers > 3 && hasEvent ? 4 : 3;
}

const CAOSSyntaxEntry* CAOSSyntax::FindCommand(std::string_view name) const {
    return FindIn(entries, ToLowerCopy(name));
}

const CAOSSyntaxEntry* CAOSSyntax::FindFunction(std::string_view name) const {
    return FindIn(functions, ToLowerCopy(name));
}

const CAOSSyntaxEntry* CAOSSyntax::FindAny(std::string_view name) const {
    const std::string lower = ToLowerCopy(name);
    const CAOSSyntaxEntry* entry = FindIn(stringFunctions, lower);
    return entry ? entry : FindIn(functions, lower);
}

const CAOSSyntaxEntry* CAOSSyntax::FindClassifierCommand(std::string_view name) const {
    // The entry in `functions` gets its turn when the command is missing or is no classifier
    // command, so a command of the same name doesn't hide it.
    for (const CAOSSyntaxEntry* entry : {FindCommand(name), FindFunction(name)})
        if (entry && entry->isClassifierCommand) return entry;
    return nullptr;
}

CAOSSyntaxKind CAOSSyntax::GetTokenKind(std::string_view name) const {
    const CAOSSyntaxEntry* entry = FindCommand(name);
    return entry ? entry->kind : CAOSSyntaxKind::Unknown;
}

bool CAOSSyntax::IsMultiWordPrefix(std::string_view words) const {
    // The added blank makes the match end at a whole word. Names are sorted, so a longer name, if
    // there is one, stands right at the lower bound: "new:" becomes "new: ", which matches "new:
    // simp".
    const std::string start = ToLowerCopy(words) + ' ';
    const auto next = entries.lower_bound(start);
    return next != entries.end() && next->first.starts_with(start);
}

bool CAOSSyntax::IsBlockOpener(std::string_view word) const {
    return blockOpeners.contains(ToLowerCopy(word));
}

bool CAOSSyntax::IsBlockCloser(std::string_view word) const {
    return blockClosers.contains(ToLowerCopy(word));
}

bool CAOSSyntax::IsBlockMiddle(std::string_view word) const {
    return blockMiddles.contains(ToLowerCopy(word));
}

BlockFamilyInfo CAOSSyntax::BlockFamily(std::string_view word) {
    const std::string lower = ToLowerCopy(word);
    for (const BlockWord& block : blockWords)
        if (block.word == lower) return {block.family, block.role};
    return {};
}

void CAOSSyntax::FillBlockWords() {
    for (const BlockWord& block : blockWords) {
        auto& words = block.role == BlockRole::Opener   ? blockOpeners
                      : block.role == BlockRole::Closer ? blockClosers
                                                        : blockMiddles;
        words.emplace(block.word);
    }
}

std::set<std::string> CAOSSyntax::NamedVariableWords() const {
    std::set<std::string> words = NamedVariableFunctions();
    for (const auto& [name, entry] : functions)
        if (entry.kind == CAOSSyntaxKind::Variable && entry.argumentTypes == "m") words.insert(name);
    return words;
}

std::set<std::string> CAOSSyntax::NamedVariableFunctions() const {
    std::set<std::string> words;
    for (const auto& [name, entry] : functions)
        if (entry.kind == CAOSSyntaxKind::Variable && entry.argumentTypes == "s") words.insert(name);
    return words;
}

std::set<std::string> CAOSSyntax::VariableArgumentWords() const {
    std::set<std::string> words;
    // Looks through `entries`, not `functions`, so commands count too, and where a command
    // displaced a function the command's arguments decide.
    for (const auto& [name, entry] : entries)
        if (entry.argumentTypes.starts_with('v')) words.insert(name);
    return words;
}

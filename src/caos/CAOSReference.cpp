/*
 * Builds the documentation of a language's words and answers lookups in it. Load reads sections
 * from a file and adds the dictionary's facts to them, while MergeSyntax makes every entry from
 * the dictionary alone. Both fill the same map, replacing what it held, and both attach the
 * function form of a word that is a command as well. Find and Search hand out pointers into that
 * map. Keys have to be lower case, because both lower the text they are asked for but not the
 * keys.
 */
#include "caos/CAOSReference.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "caos/DataFile.h"

namespace {

// Dictionary words with this description are not documented.
constexpr std::string_view hiddenDescription = "X";

// The text between the brackets of a section's header line.
bool IsSectionHeader(std::string_view line, std::string_view& name) {
    // The first closing bracket counts, and only blanks may follow it, so "[a] b" is ordinary
    // text. "[] " passes with an empty name, and finishSection then drops the section.
    const auto end = line.find(']');
    if (line.size() < 3 || line.front() != '[' || end == line.npos ||
        line.find_first_not_of(" \t\r", end + 1) != line.npos)
        return false;
    name = line.substr(1, end - 1);
    return true;
}

bool IsSyntaxLine(std::string_view line) {
    // Seven characters for the mark and at least two more, so a bare "Syntax:" goes to the
    // description.
    return line.size() >= 9 && ToLowerCopy(line.substr(0, 7)) == "syntax:";
}

// Text before the first header belongs to a section without a name and is lost. Of two sections
// with the same name the later one wins.
std::map<std::string, CAOSReferenceEntry> ReadSections(std::string_view content) {
    std::map<std::string, CAOSReferenceEntry> sections;
    CAOSReferenceEntry section;
    const auto finishSection = [&] {
        // With nothing but blanks the search gives npos, and adding 1 wraps it to 0, so the whole
        // text is erased.
        section.description.erase(section.description.find_last_not_of("\n\r ") + 1);
        if (!section.name.empty()) sections[section.name] = section;
        section = {};
    };
    for (std::string_view line : SplitLines(content)) {
        std::string_view name;
        if (line.starts_with('#')) continue;
        if (IsSectionHeader(line, name)) {
            // Has to come before the new name is set, since it stores the old section and empties
            // it.
            finishSection();
            // A header "[DOIF]" is stored under "doif".
            section.name = ToLowerCopy(name);
        } else if (section.syntax.empty() && IsSyntaxLine(line)) {
            // Only the first such line of a section gets here; a second one becomes part of the
            // description. One blank behind the colon is dropped, further ones stay.
            line.remove_prefix(7);
            section.syntax = line.substr(line.starts_with(' ') ? 1 : 0);
        } else {
            // Empty lines ahead of the description vanish, because no break is added while it is
            // empty.
            if (!section.description.empty()) section.description += '\n';
            section.description += line;
        }
    }
    finishSection();
    return sections;
}

// Leaves name, syntax and description alone, so an entry read by Load keeps the file's own texts
// beside the dictionary's plain description.
void TakeDictionaryFacts(CAOSReferenceEntry& entry, const CAOSSyntaxEntry& word) {
    entry.kindName = SyntaxKindWord(word.kind);
    entry.argumentTypes = word.argumentTypes;
    entry.category = word.category;
    entry.tickBehaviour = word.tickBehaviour;
    entry.plainDescription = DescriptionToPlainText(word.description);
}

std::string SyntaxLine(const std::string& name, const std::string& parameters) {
    return parameters.empty() ? ToUpperCopy(name) : ToUpperCopy(name) + ' ' + parameters;
}

constexpr std::string_view namesMark = "Parameters: ";

// The names in a description that ends with "Parameters: agent, message."; empty when their number is wrong.
std::string NamesInDescription(const CAOSSyntaxEntry& word) {
    const std::size_t start = word.description.rfind(namesMark);
    if (start == std::string::npos || !word.description.ends_with('.')) return {};
    std::string names = word.description.substr(start + namesMark.size());
    // There is a character to remove: the mark ends with a blank, so the final full stop lies
    // behind it.
    names.pop_back();
    std::erase(names, ',');
    const auto blanks = static_cast<std::size_t>(std::ranges::count(names, ' '));
    // "agent, message" has become "agent message" with one blank, which fits two argument types. A
    // name of two words upsets the count, and ParametersOf then falls back to the type letters.
    return blanks + 1 == word.argumentTypes.size() ? names : "";
}

// The parameters' names, or else the letters of their types.
std::string ParametersOf(const CAOSSyntaxEntry& word) {
    if (word.argumentTypes.empty()) return {};
    const std::string names = word.parameterText.empty() ? NamesInDescription(word) : word.parameterText;
    return names.empty() ? word.argumentTypes : names;
}

// The description less the names that the syntax line shows already.
std::string DescriptionOf(const CAOSSyntaxEntry& word) {
    // Must agree with ParametersOf on where the names come from: they are cut off here only when
    // the syntax line took them from the description.
    if (!word.parameterText.empty() || NamesInDescription(word).empty()) return word.description;
    return std::string(
        TrimAscii(std::string_view(word.description).substr(0, word.description.rfind(namesMark))));
}

// The word's other form, when it is both a command and a documented function.
const CAOSSyntaxEntry* FunctionForm(const CAOSSyntax& syntax, const CAOSSyntaxEntry& word) {
    const CAOSSyntaxEntry* function = syntax.FindFunction(word.name);
    // An equal kind means that there is no second form to show.
    return function && function->kind != word.kind && !function->description.empty() ? function : nullptr;
}

void AttachFunctionForm(CAOSReferenceEntry& entry, const CAOSSyntaxEntry& function,
                        const std::string& parameters) {
    entry.functionSyntax = SyntaxLine(entry.name, parameters);
    entry.functionDescription = DescriptionOf(function);
    entry.functionKindName = SyntaxKindWord(function.kind);
    entry.functionArgumentTypes = function.argumentTypes;
}

CAOSReferenceEntry EntryFromDictionary(const CAOSSyntax& syntax, const CAOSSyntaxEntry& word) {
    CAOSReferenceEntry entry;
    entry.name = word.name;
    entry.syntax = SyntaxLine(word.name, ParametersOf(word));
    entry.description = DescriptionOf(word);
    entry.isEditionCommand = word.isEditionCommand;
    TakeDictionaryFacts(entry, word);
    const CAOSSyntaxEntry* function = FunctionForm(syntax, word);
    // The hidden mark is tested for the function as well, since MergeSyntax tests only the word
    // itself.
    if (function && function->description != hiddenDescription) {
        AttachFunctionForm(entry, *function, ParametersOf(*function));
        // One form that belongs to an edition is enough to mark the whole entry.
        entry.isEditionCommand |= function->isEditionCommand;
    }
    return entry;
}

} // namespace

bool CAOSReference::Load(const wxString& path, const CAOSSyntax& syntax) {
    *this = CAOSReference();
    std::string content;
    if (!ReadDataFile(path, content)) return false;
    entries = ReadSections(content);
    for (auto& [name, entry] : entries) {
        const CAOSSyntaxEntry* word = syntax.FindCommand(name);
        // A section that the dictionary does not know stays, with the file's texts only.
        if (!word) continue;
        TakeDictionaryFacts(entry, *word);
        if (const CAOSSyntaxEntry* function = FunctionForm(syntax, *word))
            AttachFunctionForm(entry, *function, function->argumentTypes);
    }
    loaded = true;
    return true;
}

void CAOSReference::MergeSyntax(const CAOSSyntax& syntax) {
    entries.clear();
    for (const auto& [name, word] : syntax.entries)
        if (word.description != hiddenDescription) entries[name] = EntryFromDictionary(syntax, word);
    loaded = true;
}

const CAOSReferenceEntry* CAOSReference::Find(const std::string& name) const {
    const auto found = entries.find(ToLowerCopy(name));
    return found == entries.end() ? nullptr : &found->second;
}

std::vector<const CAOSReferenceEntry*> CAOSReference::Search(const std::string& query,
                                                             bool searchDefinitions) const {
    const std::string wanted = ToLowerCopy(query);
    const auto holds = [&](const std::string& text) { return ToLowerCopy(text).find(wanted) != text.npos; };
    std::vector<const CAOSReferenceEntry*> found;
    // The results come in the map's order, by name. The texts of the function form are not
    // searched. An empty query is found at position 0 of any name and so matches everything.
    for (const auto& [name, entry] : entries)
        if (name.find(wanted) != name.npos ||
            (searchDefinitions &&
             (holds(entry.description) || holds(entry.plainDescription) || holds(entry.syntax))))
            found.push_back(&entry);
    return found;
}

// Copies the text while dropping link markers and simple tags. "a<BR>b" becomes two lines, and
// "@#DOIF@" becomes DOIF.
std::string DescriptionToPlainText(const std::string& description) {
    constexpr std::size_t longestTag = 1000;
    std::string plain;
    std::size_t position = 0;
    while (position < description.size()) {
        const char c = description[position];
        if (c == '@') {
            const std::size_t start = position + (description.compare(position, 2, "@#") == 0 ? 2 : 1);
            // A marker that is never closed runs to the end of the text.
            const std::size_t end = std::min(description.find('@', start), description.size());
            plain.append(description, start, end - start);
            position = end + 1;
            continue;
        }
        // The limit keeps a text full of '<' without '>' from being searched to its end each time.
        const std::string_view rest = std::string_view(description).substr(position, longestTag);
        // When no '>' is found, npos + 1 wraps to 0, and the '<' is copied as ordinary text.
        const std::size_t length = c == '<' ? rest.find('>') + 1 : 0;
        if (length > 0) {
            const std::string tag = ToLowerCopy(rest.substr(0, length));
            // Only the first character decides: "big", "pre" and all closing tags go too, while an
            // opening "table" or "a" stays. Index 1 exists, as the shortest match is "<>".
            if (std::string_view("bip/").find(tag[1]) != std::string_view::npos) {
                plain += tag == "<p>" ? "\n\n" : tag == "<br>" || tag == "<br/>" ? "\n" : "";
                position += length;
                continue;
            }
        }
        plain += c;
        ++position;
    }
    return plain;
}

/*
 * Collects agent and category names from a folder's catalogue files. ReadAll lists the files,
 * keeps one language variant of each catalogue and gives each file its own CatalogueReader.
 * ReadFile then pulls tokens in a loop: TAG or ARRAY starts a new block through ReadBlockHeader,
 * and each string after it goes to StoreString, which decides by the block's name and the string's
 * index whether it is wanted. All files write into the same maps, so names from earlier files stay
 * unless a later block overrides them.
 */
#include "caos/CatalogueReader.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <filesystem>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "caos/DataFile.h"

namespace fs = std::filesystem;

namespace {

// In lower case, since names are converted before they are compared with it.
constexpr std::string_view extension = ".catalogue";

// A file name such as "Norn-en-GB.catalogue". The variants of one catalogue differ only in their language.
struct CatalogueFile {
    // "Norn-en-GB.catalogue" gives the catalogue "Norn.catalogue", the language "en" and a region;
    // "Norn-en.catalogue" has no second dash, so secondDash becomes the stem's size and hasRegion
    // stays false. The name must contain a dot, or substr would throw; IsCatalogueName sees to
    // that.
    explicit CatalogueFile(const std::string& name) : name(name) {
        const auto dot = name.find('.');
        const std::string stem = name.substr(0, dot);
        const auto dash = stem.find('-');
        catalogue = stem.substr(0, dash) + name.substr(dot);
        if (dash == stem.npos) return;
        const auto secondDash = std::min(stem.find('-', dash + 1), stem.size());
        language = stem.substr(dash + 1, secondDash - dash - 1);
        hasRegion = secondDash + 1 < stem.size();
    }

    // The smaller, the better for an English reader.
    int Rank() const {
        if (language == "en" && !hasRegion) return 0;
        if (language.empty() && !hasRegion) return 1;
        if (language == "EN") return hasRegion ? 3 : 2;
        return 4;
    }

    std::string name;
    std::string catalogue;
    std::string language;
    bool hasRegion = false;
};

bool IsCatalogueName(const std::string& name) {
    // The size test refuses a file that is called just ".catalogue".
    return name.size() > extension.size() && ToLowerCopy(name).ends_with(extension);
}

// In the same order on every machine.
bool ListCatalogues(const fs::path& folder, std::vector<std::string>& names) {
    std::error_code error;
    // With an error code the iterator does not throw: a failure ends the loop and makes the result
    // false, though names may already hold some files.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        // An entry whose type cannot be found out counts as no directory and stays in the list.
        std::error_code ignored;
        const std::string name = entry->path().filename().string();
        if (IsCatalogueName(name) && !entry->is_directory(ignored)) names.push_back(name);
    }
    // The name itself is the second key, so that names differing only in case have a fixed order
    // too.
    std::ranges::sort(names, {}, [](const std::string& name) { return std::pair(ToLowerCopy(name), name); });
    return !error;
}

std::set<std::string> ChooseVariants(const std::vector<std::string>& names) {
    std::map<std::string, CatalogueFile> chosen;
    for (const std::string& name : names) {
        const CatalogueFile file(name);
        const auto [best, isNew] = chosen.try_emplace(file.catalogue, file);
        // Only a strictly better rank replaces the choice; among equals the first in the sorted
        // list stays.
        if (!isNew && file.Rank() < best->second.Rank()) best->second = file;
    }
    // The set orders by bytes, and this is the order in which ReadAll reads the files. It matters,
    // because without OVERRIDE the first name for a key wins.
    std::set<std::string> files;
    for (const auto& [catalogue, file] : chosen)
        files.insert(file.name);
    return files;
}

// "Agent Help 2 21 30000" names an agent's classifier.
bool ReadAgentHelpName(std::string_view name, std::tuple<int, int, int>& classifier) {
    constexpr std::string_view start = "Agent Help";
    if (!name.starts_with(start)) return false;
    name.remove_prefix(start.size());
    std::array<int, 3> numbers;
    for (int& number : numbers) {
        // Wants exactly one space and then a digit, which also keeps from_chars from accepting a
        // minus sign.
        if (name.size() < 2 || name[0] != ' ' || !IsAsciiDigit(name[1])) return false;
        const auto [end, error] = std::from_chars(name.data() + 1, name.data() + name.size(), number);
        // A number too large for an int ends up here.
        if (error != std::errc()) return false;
        name.remove_prefix(end - name.data());
    }
    // Already written when trailing text makes the result false, so use it only after true.
    classifier = {numbers[0], numbers[1], numbers[2]};
    return name.empty();
}

template <class Map, class Key>
void StoreName(Map& names, const Key& key, const std::string& text, bool overrides) {
    if (overrides || !names.contains(key)) names[key] = DecodeCreaturesText(text).utf8_string();
}

// What a backslash and this character stand for; nothing when it is no escape.
std::optional<char> Unescape(char c) {
    // The same index in both strings pairs a letter with its character: 'n' is at 4, and so is the
    // line feed. The length 7 is needed because the zero byte would otherwise end the second
    // string.
    constexpr std::string_view escapes = "\"'\\0nrt", characters("\"'\\\0\n\r\t", 7);
    const auto index = escapes.find(c);
    if (index == escapes.npos) return std::nullopt;
    return characters[index];
}

} // namespace

// Digits are tried before words, so "12ab" gives the number 12 and then the word "ab", while "-5"
// is a word. A word runs on through any visible ASCII character, quotes included. A byte that fits
// nothing gives Error without moving position, so the next call would fail in the same way.
CatalogueToken CatalogueReader::Tokenize(std::string& text) {
    text.clear();
    while (position < content.size() &&
           (IsAsciiBlank(content[position]) || content[position] == '#' || content[position] == '*')) {
        const bool isComment = !IsAsciiBlank(content[position]);
        // A comment is skipped up to its line feed, or to the end of the content when there is
        // none.
        position = isComment ? std::min(content.find('\n', position), content.size()) : position + 1;
    }
    if (position == content.size()) return CatalogueToken::End;

    const auto takeWhile = [&](auto isPart) {
        while (position < content.size() && isPart(content[position]))
            text += content[position++];
    };
    if (content[position] == '"') return ReadString(text);
    takeWhile(IsAsciiDigit);
    if (!text.empty()) return CatalogueToken::Number;
    takeWhile([](char c) { return c >= '!' && c <= '~'; });
    return text.empty() ? CatalogueToken::Error : CatalogueToken::Word;
}

CatalogueToken CatalogueReader::ReadString(std::string& text) {
    // A string must close on its own line; a bare line feed or the end of the content gives Error.
    for (++position; position < content.size() && content[position] != '\n'; ++position) {
        if (content[position] == '"') {
            ++position;
            return CatalogueToken::String;
        }
        if (content[position] != '\\') {
            text += content[position];
            continue;
        }
        // A backslash as the very last byte has nothing to escape and is an error as well.
        ++position;
        const auto character = position < content.size() ? Unescape(content[position]) : std::nullopt;
        if (!character) return CatalogueToken::Error;
        text += *character;
    }
    return CatalogueToken::Error;
}

// Everything after the word "TAG" or "ARRAY" up to the first string of the block.
bool CatalogueReader::ReadBlockHeader(bool isArray) {
    // Starting afresh also sets the string counter back to zero, on which StoreString relies.
    block = {.name = {}, .isArray = isArray};
    CatalogueToken token = Tokenize(block.name);
    // Only the bare word counts; a quoted "OVERRIDE" comes as a String and is the block's name.
    if (token == CatalogueToken::Word && block.name == "OVERRIDE") {
        block.overrides = true;
        token = Tokenize(block.name);
    }
    std::string count;
    // The count of an array has to be there, but its value is not used.
    return token == CatalogueToken::String && (!isArray || Tokenize(count) == CatalogueToken::Number);
}

// Names stored before an error stay in the maps even though the result is false. Words other than
// TAG and ARRAY are passed over, and a number outside a block header ends the reading.
bool CatalogueReader::ReadFile(SpeciesNames& speciesNames, CategoryNames* categories) {
    std::string text;
    for (;;) {
        switch (Tokenize(text)) {
        case CatalogueToken::End:
            return true;
        case CatalogueToken::Number:
        case CatalogueToken::Error:
            return false;
        case CatalogueToken::Word:
            if ((text == "TAG" || text == "ARRAY") && !ReadBlockHeader(text == "ARRAY")) return false;
            break;
        case CatalogueToken::String:
            StoreString(text, speciesNames, categories);
        }
    }
}

void CatalogueReader::StoreString(const std::string& text, SpeciesNames& speciesNames,
                                  CategoryNames* categories) {
    std::tuple<int, int, int> classifier;
    // Only the first string of an "Agent Help" block is the agent's name.
    if (block.strings == 0 && ReadAgentHelpName(block.name, classifier))
        StoreName(speciesNames, classifier, text, block.overrides);
    // The position in the array is the category's key: the third string gets 2.
    if (categories && block.isArray && block.name == "Agent Categories")
        StoreName(*categories, block.strings, text, block.overrides);
    ++block.strings;
}

bool CatalogueReader::ReadAll(const wxString& folder, SpeciesNames& speciesNames, CategoryNames* categories) {
    std::vector<std::string> names;
    if (!ListCatalogues(fs::path(folder.utf8_string()), names)) return false;
    bool hasRead = false;
    for (const std::string& name : ChooseVariants(names)) {
        std::string content;
        if (ReadDataFile(folder + "/" + wxString::FromUTF8(name), content))
            hasRead |= CatalogueReader(std::move(content)).ReadFile(speciesNames, categories);
    }
    return hasRead;
}

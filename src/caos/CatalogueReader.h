#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <tuple>
#include <unordered_map>
#include <vector>

#include <wx/string.h>

enum class CatalogueToken { String, Number, Word, End, Error };

// Reads the names of agents and of agent categories from the catalogue files of a game.
class CatalogueReader {
public:
    using SpeciesNames = std::map<std::tuple<int, int, int>, std::string>;
    using CategoryNames = std::unordered_map<int, std::string>;

    explicit CatalogueReader(std::string content) : content(std::move(content)) {}

    // The next token of the file; `text` receives its text.
    CatalogueToken Tokenize(std::string& text);

    // Adds the names of one language variant of every catalogue file of the folder. False when no file could
    // be read to its end.
    static bool ReadAll(const wxString& folder, SpeciesNames& speciesNames, CategoryNames* categories);

    // The catalogue folders that belong to a game's folder or to a folder directly inside it.
    static std::vector<wxString> CatalogueDirectories(const wxString& folder);

private:
    // A named list of strings; an "OVERRIDE" one replaces names that are there already.
    struct Block {
        std::string name;
        bool isArray = false;
        bool overrides = false;
        int strings = 0;
    };

    bool ReadFile(SpeciesNames& speciesNames, CategoryNames* categories);
    bool ReadBlockHeader(bool isArray);
    CatalogueToken ReadString(std::string& text);
    void StoreString(const std::string& text, SpeciesNames& speciesNames, CategoryNames* categories);

    std::string content;
    std::size_t position = 0;
    Block block;
};

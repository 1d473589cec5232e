#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include <wx/string.h>

enum class CAOSSyntaxKind : std::int32_t {
    Unknown = 0,
    Command = 1,
    Flow = 2,     // block keywords, script headers, goto, gsub
    RValue = 3,   // a function that yields a value
    LValue = 4,   // a function that can also be assigned
    Variable = 5, // such as va00
    ObjRef = 6,   // a function that yields an agent
    Prefix = 7,   // first word of multi-word commands and functions
    Operator = 8, // comparisons, "and", "or"
};

// The kind's word in data files and in the reference, such as "command"; "unknown" for any other value.
const char* SyntaxKindWord(CAOSSyntaxKind kind);
CAOSSyntaxKind SyntaxKindFromWord(std::string_view word);

struct CAOSSyntaxEntry {
    std::string name{};          // lower case; "new: simp" is one name
    std::string argumentTypes{}; // one letter per argument
    std::string parameterText{}; // the parameters' names, from an engine's archive only
    std::string category{};
    std::string tickBehaviour{}; // "same" or "next"; empty when nothing set it
    std::string description{};
    CAOSSyntaxKind kind = CAOSSyntaxKind::Unknown;
    bool isClassifierCommand = false;         // begins with family, genus, species and perhaps event
    std::int32_t classifierArgumentCount = 0; // 3 or 4 for a classifier command
    bool isScriptHeader = false;
    bool isEditionCommand = false; // known to the Orvane Edition engine only
    bool returnsString = false;
};

enum class BlockRole : std::int32_t { None = 0, Opener = 1, Middle = 2, Closer = 3 };

struct BlockFamilyInfo {
    std::string family; // the word that names the kind of block, such as "doif"; empty for other words
    BlockRole role = BlockRole::None;
};

// Every word of one game's language. Readers only read; a worker thread takes a copy of its own.
// Lookups ignore the case of A to Z; an entry stays valid until the next load.
class CAOSSyntax {
public:
    // Reads a "caos.syntax", the program's own text or an engine's archive. When it fails, `loaded` is false.
    bool Load(const wxString& path);
    // Whether it has some words that every game knows. An empty, damaged or cut off file has not.
    bool HasWords() const;

    void AddEntry(const CAOSSyntaxEntry& entry);
    static void ClassifyEntry(CAOSSyntaxEntry& entry);

    const CAOSSyntaxEntry* FindCommand(std::string_view name) const; // an entry of any kind, commands first
    const CAOSSyntaxEntry* FindFunction(std::string_view name) const;
    const CAOSSyntaxEntry* FindAny(std::string_view name) const; // a function, the string-valued one first
    const CAOSSyntaxEntry* FindClassifierCommand(std::string_view name) const;
    CAOSSyntaxKind GetTokenKind(std::string_view name) const;

    // Whether a longer name begins with these words.
    bool IsMultiWordPrefix(std::string_view words) const;

    bool IsBlockOpener(std::string_view word) const;
    bool IsBlockCloser(std::string_view word) const;
    bool IsBlockMiddle(std::string_view word) const;
    static BlockFamilyInfo BlockFamily(std::string_view word);

    std::set<std::string> NamedVariableWords() const;     // variables named by a string or a bareword
    std::set<std::string> NamedVariableFunctions() const; // variables named by a string
    std::set<std::string> VariableArgumentWords() const;  // words whose first argument is a variable

    std::map<std::string, CAOSSyntaxEntry, std::less<>> entries;
    std::map<std::string, CAOSSyntaxEntry, std::less<>> functions;
    std::map<std::string, CAOSSyntaxEntry, std::less<>> stringFunctions;
    std::set<std::string, std::less<>> allNames;
    std::set<std::string, std::less<>> blockOpeners;
    std::set<std::string, std::less<>> blockClosers;
    std::set<std::string, std::less<>> blockMiddles;
    std::vector<std::string> categories;
    std::set<std::string, std::less<>> editionCommands; // "C", "V" or "S", a blank and the name
    std::set<std::string, std::less<>> syntaxFeatures;  // words for what only that engine accepts
    std::int32_t editionVersion = 0;
    bool loaded = false;

private:
    void FillBlockWords();
    void ReadText(std::string_view content);
    bool LoadArchive(std::string_view compressed, const wxString& path);
    void LoadExtensions(const wxString& syntaxPath);
};

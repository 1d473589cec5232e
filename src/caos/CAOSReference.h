#pragma once

#include <map>
#include <string>
#include <vector>

#include <wx/string.h>

#include "caos/CAOSSyntax.h"

// What the reference tells about one name. Texts are the 8-bit texts of their source.
struct CAOSReferenceEntry {
    std::string name;          // lower case
    std::string syntax;        // the name as written, then the parameters
    std::string description;   // may hold "<br>", "<p>" and command links
    std::string kindName;      // the dictionary's word for its kind
    std::string argumentTypes; // one letter per parameter
    std::string category;
    std::string tickBehaviour;    // "same", "next" or empty
    std::string plainDescription; // the dictionary's description without markup
    bool isEditionCommand = false;

    // The same name used as a function, when the dictionary has both; otherwise empty.
    std::string functionSyntax;
    std::string functionDescription;
    std::string functionKindName;
    std::string functionArgumentTypes;
};

// The documentation of one game's language. Entries that it hands out stay valid until the next fill.
class CAOSReference {
public:
    // Reads a "caos.reference" and completes it from the dictionary. When the file cannot be opened, the
    // reference is empty and not loaded.
    bool Load(const wxString& path, const CAOSSyntax& syntax);
    // Takes everything from the dictionary.
    void MergeSyntax(const CAOSSyntax& syntax);

    const CAOSReferenceEntry* Find(const std::string& name) const;
    // Entries whose name holds the query or, with `searchDefinitions`, whose texts do; all for an empty
    // query.
    std::vector<const CAOSReferenceEntry*> Search(const std::string& query, bool searchDefinitions) const;

    std::map<std::string, CAOSReferenceEntry> entries; // by name
    bool loaded = false;
};

// Line breaks for "<br>" and "<p>", bare names for command links, and no other simple tags.
std::string DescriptionToPlainText(const std::string& description);

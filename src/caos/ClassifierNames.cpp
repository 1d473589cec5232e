/*
 * Keeps the names of families, genera and species in three maps, and puts them together with event
 * names into script titles. Load sorts each line into one of the maps by which of its numbers are
 * empty. The lookups by number go through NameOf, while Search walks all three maps. Event names
 * depend on gameVersion, which Load does not set.
 */
#include "caos/ClassifierNames.h"

#include "app/AsciiText.h"
#include "app/Utf8Text.h"
#include "caos/DataFile.h"
#include "caos/ScriptEventNames.h"

namespace {

template <class Map, class Key>
std::string NameOf(const Map& names, const Key& key) {
    // Uses find, as the subscript operator would insert an empty name and cannot be used on a
    // const map.
    const auto found = names.find(key);
    return found == names.end() ? std::string() : found->second;
}

} // namespace

bool ClassifierNames::Load(const wxString& path) {
    std::vector<std::string> lines;
    if (!ReadDataFileLines(path, lines)) return false;
    for (std::string_view line : lines) {
        // Empty numbers stand for a name of the whole family or genus.
        std::string_view familyText, genusText, speciesText, name;
        if (!TakeField(line, familyText) || !TakeField(line, genusText) || !TakeField(line, speciesText) ||
            !TakeField(line, name))
            continue;
        // The texts are kept beside the numbers because an empty field and an unreadable one
        // differ: "2||" with a name is a family name, but a genus text that holds no number stores
        // nothing.
        const auto family = ReadLeadingNumber(familyText);
        const auto genus = ReadLeadingNumber(genusText);
        const auto species = ReadLeadingNumber(speciesText);
        if (!family) continue;
        if (genusText.empty())
            familyNames[*family] = name;
        else if (genus && speciesText.empty())
            genusNames[{*family, *genus}] = name;
        else if (genus && species)
            speciesNames[{*family, *genus, *species}] = name;
    }
    return true;
}

std::string ClassifierNames::FamilyName(int family) const {
    return NameOf(familyNames, family);
}

std::string ClassifierNames::GenusName(int family, int genus) const {
    return NameOf(genusNames, std::pair(family, genus));
}

std::string ClassifierNames::SpeciesName(int family, int genus, int species) const {
    return NameOf(speciesNames, std::tuple(family, genus, species));
}

std::string ClassifierNames::EventName(int event) const {
    return ScriptEventName(gameVersion, event);
}

wxString ClassifierNames::ScriptTitle(const ScriptTuple& script) const {
    std::string title = ClassifierText(script);
    // An unknown name comes back empty, and its brackets are then left out too.
    const std::string species = SpeciesName(script.family, script.genus, script.species);
    if (!species.empty()) title += " (" + species + ")";
    const std::string event = EventName(script.event);
    if (!event.empty()) title += " [" + event + "]";
    return DecodeUtf8Text(title);
}

std::vector<ClassifierMatch> ClassifierNames::Search(const std::string& text) const {
    // Every name contains the empty text, so without this an empty search would list them all.
    if (text.empty()) return {};
    std::vector<ClassifierMatch> matches;
    // The wanted text is converted once, when the lambda is made, and each name at its comparison.
    const auto addIfMatching = [&, wanted = ToLowerCopy(text)](int family, int genus, int species,
                                                               const std::string& name) {
        if (ToLowerCopy(name).find(wanted) != name.npos) matches.push_back({family, genus, species, name});
    };
    // Within each level the map's order makes the matches ascend by number.
    for (const auto& [family, name] : familyNames)
        addIfMatching(family, -1, -1, name);
    for (const auto& [key, name] : genusNames)
        addIfMatching(key.first, key.second, -1, name);
    for (const auto& [key, name] : speciesNames)
        addIfMatching(std::get<0>(key), std::get<1>(key), std::get<2>(key), name);
    return matches;
}

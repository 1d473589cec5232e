#include "caos/ClassifierNames.h"

#include <array>

#include "app/AsciiText.h"
#include "caos/DataFile.h"
#include "caos/ScriptEventNames.h"

namespace {

template <class Map, class Key>
std::string NameOf(const Map& names, const Key& key) {
    const auto found = names.find(key);
    return found == names.end() ? std::string() : found->second;
}

// family|genus|species|name; empty numbers stand for a name of the whole family or genus.
bool SplitFields(std::string_view line, std::array<std::string_view, 4>& fields) {
    for (std::string_view& field : fields) {
        if (line.empty()) return false;
        const auto bar = line.find('|');
        field = line.substr(0, bar);
        line.remove_prefix(bar == line.npos ? line.size() : bar + 1);
    }
    return true;
}

} // namespace

bool ClassifierNames::Load(const wxString& path) {
    std::vector<std::string> lines;
    if (!ReadDataFileLines(path, lines)) return false;
    for (const std::string& line : lines) {
        std::array<std::string_view, 4> fields;
        if (!SplitFields(line, fields)) continue;
        const auto& [familyText, genusText, speciesText, name] = fields;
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

std::vector<ClassifierMatch> ClassifierNames::Search(const std::string& text) const {
    if (text.empty()) return {};
    std::vector<ClassifierMatch> matches;
    const auto addIfMatching = [&, wanted = ToLowerCopy(text)](int family, int genus, int species,
                                                               const std::string& name) {
        if (ToLowerCopy(name).find(wanted) != name.npos) matches.push_back({family, genus, species, name});
    };
    for (const auto& [family, name] : familyNames)
        addIfMatching(family, -1, -1, name);
    for (const auto& [key, name] : genusNames)
        addIfMatching(key.first, key.second, -1, name);
    for (const auto& [key, name] : speciesNames)
        addIfMatching(std::get<0>(key), std::get<1>(key), std::get<2>(key), name);
    return matches;
}

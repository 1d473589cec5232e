/*
 * Builds one HTML page as a string: a title, an index, a table per command, then the value tables
 * and a count. CollectGuideEntries merges the reference and the dictionary into a map sorted by
 * name, and both generators walk that map. GuideWriter holds the map and the growing page. Parts
 * are appended as they come, so the calls must follow the order of the page: index links,
 * EndIndex, entry tables with their headings, Finish.
 */
#include "reference/CAOSGuideGenerator.h"

#include <algorithm>
#include <vector>

#include "app/AsciiText.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSReferenceHtml.h"
#include "caos/HtmlText.h"
#include "reference/CAOSGuideTables.h"

namespace {

using GuideEntries = std::map<std::string, CAOSReferenceEntry>;

// The class names are those that the functions below write into their tags, so the two must change
// together. The HTML comment hides the rules from browsers that know no style sheets.
constexpr char styleSheet[] = R"(<style type="text/css"><!--
body { background-color: #ffffff; font-size: 100%; }
a:link { background: transparent; color: #0000ff; }
a:visited { color: #000088; }
a:active { color: #ff0000; }
p { color: #000000; }
h1 { font-size: 150%; font-weight: bolder; }
h2 { font-size: 110%; font-weight: bold; }
td.command { background-color: #f8f8ff; text-align: left; }
td.description { background-color: #ffffff; text-align: left; }
span.vartype { vertical-align: sub; font-size: smaller; font-style: italic; text-transform: lowercase; }
span.command { text-transform: uppercase; font-family: monospace; font-weight: 900; font-size: larger; color: navy; }
span.varname { text-transform: uppercase; }
th { background-color: #f0f0f0; text-align: left; padding: 4px 8px; }
td { padding: 2px 8px; }
--></style>
)";

// The reference's commands and those that only the dictionary knows.
GuideEntries CollectGuideEntries(const CAOSReference& reference, const CAOSSyntax& syntax) {
    // The reference goes in first and wins: try_emplace leaves an existing entry as it is, so the
    // dictionary only fills the gaps.
    GuideEntries entries = reference.entries;
    for (const std::string& name : syntax.allNames) {
        const CAOSSyntaxEntry* word = syntax.FindCommand(name);
        if (!word) continue;
        const auto [place, isNew] = entries.try_emplace(name);
        if (!isNew) continue;
        CAOSReferenceEntry& entry = place->second;
        entry.name = name;
        // The syntax gets the form that UsageToHtml takes apart, first the words of the command
        // and then the parameters.
        entry.syntax = ToUpperCopy(name);
        if (!word->argumentTypes.empty()) entry.syntax += ' ' + word->argumentTypes;
        entry.description = entry.plainDescription = word->description;
        entry.kindName = SyntaxKindWord(word->kind);
        entry.argumentTypes = word->argumentTypes;
        entry.category = word->category;
    }
    return entries;
}

std::string TypeSpan(const std::string& word) {
    return "<span class=\"vartype\">(" + EscapeHtmlQuoted(word) + ")</span> ";
}

// Names are shown only when every parameter has one.
std::string ParametersToHtml(std::string_view names, const std::string& argumentTypes) {
    std::vector<std::string_view> words;
    // TakeWord cuts the word it returns off the front of names, and an empty word means the end.
    for (std::string_view word = TakeWord(names); !word.empty(); word = TakeWord(names))
        words.push_back(word);
    std::string html;
    for (std::size_t i = 0; i < argumentTypes.size(); ++i) {
        // With a word too many or too few, a name could stand at the wrong parameter. For two
        // parameters, "x y" shows both names, but "x" alone gives just the two types.
        if (words.size() == argumentTypes.size())
            html += "<span class=\"varname\">" + EscapeHtmlQuoted(std::string(words[i])) + "</span> ";
        html += TypeSpan(ParamTypeName(argumentTypes[i]));
    }
    return html;
}

std::string UsageToHtml(const CAOSReferenceEntry& entry) {
    std::string_view rest = entry.syntax;
    std::string command{TakeWord(rest)};
    if (command.empty()) return "<span class=\"command\">" + EscapeHtmlQuoted(entry.name) + "</span>";
    // The name tells how many words belong to the command: "new: simp" has one blank, so one more
    // word is taken after the first. What stays in rest is the parameters.
    for (auto blanks = std::ranges::count(entry.name, ' '); blanks > 0; --blanks)
        if (const std::string_view word = TakeWord(rest); !word.empty()) command.append(" ").append(word);

    std::string html = "<span class=\"command\">" + EscapeHtmlQuoted(command) + "</span>\n";
    if (!entry.kindName.empty()) html += TypeSpan(entry.kindName);
    return html + ParametersToHtml(rest, entry.argumentTypes);
}

std::string Anchor(const std::string& name) {
    return "<a name=\"" + EscapeHtmlQuoted(name) + "\">";
}

// What both orders do alike; they add the index and the headings between the commands.
class GuideWriter {
public:
    GuideWriter(const CAOSReference& reference, const CAOSSyntax& syntax, const ValueDecodeInfo& info,
                GameVersion game)
        : entries(CollectGuideEntries(reference, syntax)), info(info), game(game) {
        const std::string title =
            EscapeHtmlQuoted("CAOS Documentation - " + std::string(GameDisplayName(game)));
        page = "<html><head>\n" + std::string(styleSheet) + "<title>" + title +
               "</title></head>\n<body><h1>" + title + "</h1>\n";
    }

    void EndIndex() {
        page += "<p>\n";
        WriteTableIndex(page, info, game);
    }

    void WriteEntryTable(const CAOSReferenceEntry& entry, const std::string& letterAnchor) {
        page += "<p><table align=center border=1 cellpadding=3 cellspacing=0 width=\"99%\">"
                "<tr><td class=\"command\">\n" +
                Anchor(entry.name) + "\n";
        if (!letterAnchor.empty()) page += Anchor(letterAnchor) + "\n";
        const std::string& description =
            entry.description.empty() ? entry.plainDescription : entry.description;
        // Both orders write a table for every entry, so a name found in entries has an anchor on
        // this page that a description can link to.
        const auto isKnown = [this](const std::string& name) { return entries.contains(name); };
        page += UsageToHtml(entry) + "</td></tr>\n<tr><td class=\"description\">" +
                (description.empty() ? "(No description available)"
                                     : PlainDescriptionToHtml(description, isKnown, "#")) +
                "</td></tr></table>\n";
    }

    std::string Finish() {
        WriteReferenceTables(page, info, game);
        page += "<p>" + std::to_string(entries.size()) + " documented commands\n</body></html>\n";
        // A member is not moved on return by itself, hence the explicit move. Finish is the last
        // call, as the writer has given its page away.
        return std::move(page);
    }

    const GuideEntries entries;
    std::string page;

private:
    // Held by reference, so it must outlive the writer, while the entries are the writer's own
    // copy.
    const ValueDecodeInfo& info;
    const GameVersion game;
};

// Empty when the name begins with no letter.
std::string FirstLetter(const std::string& name) {
    return !name.empty() && IsAsciiLetter(name[0]) ? std::string(1, ToUpperAscii(name[0])) : "";
}

// "World/Map" for "world/map"
std::string TitleCase(std::string text) {
    bool isStart = true;
    for (char& c : text) {
        if (isStart) c = ToUpperAscii(c);
        isStart = c == ' ' || c == '/';
    }
    return text;
}

// Commands and value tables can have the same name.
std::string CategoryAnchor(const std::string& category) {
    return "category " + category;
}

} // namespace

std::string CAOSGuideGenerator::GenerateAlphabetical(const CAOSReference& reference, const CAOSSyntax& syntax,
                                                     const ValueDecodeInfo& info, GameVersion game) {
    GuideWriter guide(reference, syntax, info, game);
    std::map<std::string, std::string> firstNames; // by letter
    // The map runs in name order and emplace keeps what is there, so a letter holds its first
    // name: of "abba" and "absv", A gets "abba".
    for (const auto& [name, entry] : guide.entries)
        if (const std::string letter = FirstLetter(name); !letter.empty()) firstNames.emplace(letter, name);
    for (const auto& [letter, name] : firstNames)
        guide.page += GuideLink(letter, letter);
    guide.EndIndex();
    for (const auto& [name, entry] : guide.entries) {
        const std::string letter = FirstLetter(name);
        // The loop above has put every letter that occurs into firstNames, so the lookup adds
        // nothing.
        const bool isFirst = !letter.empty() && firstNames[letter] == name;
        guide.WriteEntryTable(entry, isFirst ? letter : "");
    }
    return guide.Finish();
}

std::string CAOSGuideGenerator::GenerateCategorical(const CAOSReference& reference, const CAOSSyntax& syntax,
                                                    const ValueDecodeInfo& info, GameVersion game) {
    GuideWriter guide(reference, syntax, info, game);
    // The pointers lead into guide.entries, which is const and lives as long as guide.
    std::map<std::string, std::vector<const CAOSReferenceEntry*>> categories;
    // Walking the entries by name leaves the list of each category in name order. Commands without
    // a category join those whose category is "other".
    for (const auto& [name, entry] : guide.entries)
        categories[entry.category.empty() ? "other" : entry.category].push_back(&entry);
    for (const auto& [category, entries] : categories)
        guide.page += GuideLink(CategoryAnchor(category), TitleCase(category));
    guide.EndIndex();
    for (const auto& [category, entries] : categories) {
        // The anchor must be made in the same way as for the index, or the links there lead
        // nowhere.
        guide.page += GuideHeading(CategoryAnchor(category), TitleCase(category)) + "\n\n";
        for (const CAOSReferenceEntry* entry : entries)
            guide.WriteEntryTable(*entry, "");
    }
    return guide.Finish();
}

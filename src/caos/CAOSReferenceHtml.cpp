/*
 * Turns syntax lines and descriptions into HTML for a view that bears only simple markup. A
 * description with line break or paragraph tags has its command links expanded and is then
 * checked; if it fails, it is reduced to plain text. Any other description is escaped first and
 * gets its links afterwards, so the link tags themselves are not escaped.
 */
#include "caos/CAOSReferenceHtml.h"

#include <algorithm>
#include <set>
#include <string_view>
#include <vector>

#include "app/AsciiText.h"
#include "caos/CAOSReference.h"
#include "caos/HtmlText.h"

namespace {

std::vector<std::string> SplitWords(std::string_view text) {
    std::vector<std::string> words;
    for (std::string_view word = TakeWord(text); !word.empty(); word = TakeWord(text))
        words.emplace_back(word);
    return words;
}

std::string InBrackets(const std::string& text) {
    return " <i>(" + EscapeHtmlQuoted(text) + ")</i>";
}

bool Holds(const std::string& text, const char* part) {
    return text.find(part) != text.npos;
}

// The lower-case name behind a '<', such as "br" of "<BR/>". `isEnd` tells a closing tag.
std::string TagName(std::string_view html, bool& isEnd) {
    isEnd = html.starts_with('/');
    if (isEnd) html.remove_prefix(1);
    // Cuts at the first blank, slash or '>', so attributes do not matter.
    return ToLowerCopy(html.substr(0, html.find_first_of(" \t\r\n/>")));
}

// The toolkit's view can crash or freeze at tables, quotes and other tags, and at too many of any. Each
// nested list doubles the time that it takes.
bool CanBeShown(std::string_view html) {
    static const std::set<std::string> harmless = {
        "a",  "b",  "big", "br",  "cite", "code",  "em",     "font",   "h1",  "h2",  "hr", "i", "kbd",
        "li", "ol", "p",   "pre", "samp", "small", "strike", "strong", "sub", "sup", "tt", "u", "ul"};
    static const std::set<std::string> slow = {"ol", "pre", "ul"};
    constexpr int mostTags = 1000;
    constexpr int mostSlowTags = 5;
    int tags = 0;
    int slowTags = 0;
    for (std::size_t at = html.find('<'); at != html.npos; at = html.find('<', at + 1)) {
        bool isEnd = false;
        const std::string name = TagName(html.substr(at + 1), isEnd);
        // A '<' followed by a blank has an empty name and fails here, so "a < b" is enough to
        // refuse the text.
        if (!harmless.contains(name)) return false;
        ++tags;
        // Closing tags count towards all tags but not towards the slow ones. Five lists or "pre"
        // blocks pass, a sixth does not.
        slowTags += !isEnd && slow.contains(name);
    }
    return tags <= mostTags && slowTags <= mostSlowTags;
}

} // namespace

// Case matters: 'I' is a token, 'i' an integer.
std::string ParamTypeName(char letter) {
    switch (letter) {
    case '#':
        return "label";
    case '*':
        return "subcommand";
    case 'I':
    case 'S':
        return "token";
    case 'a':
        return "agent";
    case 'b':
        return "byte-string";
    case 'c':
        return "condition";
    case 'd':
        return "decimal";
    case 'f':
        return "float";
    case 'i':
        return "integer";
    case 'm':
        return "anything";
    case 'p':
        return "object";
    case 's':
        return "string";
    case 'v':
        return "variable";
    default:
        return "unknown";
    }
}

std::string SyntaxToHtml(const std::string& syntax, const std::string& name, const std::string& kindName,
                         const std::string& argumentTypes, int highlight, const std::string& colour) {
    const std::vector<std::string> words = SplitWords(syntax);
    if (words.empty()) return EscapeHtmlQuoted(syntax);

    // A name with two blanks takes three words. The cap at the number of words keeps the
    // subtraction below from wrapping around when the syntax line is shorter than the name.
    const std::size_t nameWords = std::min<std::size_t>(1 + std::ranges::count(name, ' '), words.size());
    std::string html = EscapeHtmlQuoted(words[0]);
    for (std::size_t i = 1; i < nameWords; ++i)
        html += ' ' + EscapeHtmlQuoted(words[i]);
    if (!kindName.empty()) html += InBrackets(kindName);

    // For "SETV var value" with two types, two words are left behind the name and each is shown
    // with its type. When the numbers differ, only the types are shown, since no word can be
    // matched to its type.
    const bool everyParameterHasAName = words.size() - nameWords == argumentTypes.size();
    for (std::size_t i = 0; i < argumentTypes.size(); ++i) {
        std::string parameter = InBrackets(ParamTypeName(argumentTypes[i]));
        if (everyParameterHasAName) parameter = ' ' + EscapeHtmlQuoted(words[nameWords + i]) + parameter;
        const bool isHighlighted = static_cast<int>(i) == highlight && !colour.empty();
        html += isHighlighted ? "<font color=\"" + colour + "\">" + parameter + "</font>" : parameter;
    }
    return html;
}

// Escapes nothing, so the text must already be HTML. With "doif" known, "@#DOIF@" becomes a link
// to cmd:doif that still reads DOIF.
std::string ExpandCommandLinks(const std::string& text, const CommandLinkTest& isKnown,
                               const std::string& linkStart) {
    std::string html;
    html.reserve(2 * text.size());
    for (std::size_t position = 0; position < text.size(); ++position) {
        if (text[position] != '@') {
            html += text[position];
            continue;
        }
        const bool isLink = text.compare(position, 2, "@#") == 0;
        const std::size_t start = position + (isLink ? 2 : 1);
        const std::size_t end = std::min(text.find('@', start), text.size());
        const std::string name = text.substr(start, end - start);
        const std::string target = ToLowerCopy(name);
        html += isLink && isKnown(target) ? "<a href=\"" + linkStart + target + "\">" + name + "</a>" : name;
        // Rests on the closing marker, which the loop's increment then skips.
        position = end;
    }
    return html;
}

std::string EntryDescriptionToHtml(const std::string& description, const CommandLinkTest& isKnown) {
    // The tags are sought in lower case only; a description that has them just in capitals is
    // shown as plain text.
    if (!Holds(description, "<br>") && !Holds(description, "<p>"))
        return PlainDescriptionToHtml(description, isKnown);
    const std::string html = ExpandCommandLinks(description, isKnown); // which can put tags together
    // The check comes after the expansion, so each link adds two tags: 600 links exceed the limit
    // of 1000. The plain text has lost its link markers, so the names in it are not linked.
    return CanBeShown(html) ? html : PlainDescriptionToHtml(DescriptionToPlainText(description), isKnown);
}

std::string PlainDescriptionToHtml(const std::string& description, const CommandLinkTest& isKnown,
                                   const std::string& linkStart) {
    std::string html;
    for (const char c : EscapeHtmlQuoted(description)) {
        if (c == '\n')
            html += "<br>";
        else
            html += c;
    }
    // Without a "@#" the text is left alone, so a single '@' survives. With one, each '@' in the
    // text is read as a marker.
    return Holds(html, "@#") ? ExpandCommandLinks(html, isKnown, linkStart) : html;
}

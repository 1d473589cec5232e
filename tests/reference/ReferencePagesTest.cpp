/*
 * Checks the HTML built for value tables, single commands and whole guides by looking for exact
 * fragments in it. Most tests use small hand-made entries, so that escaping, links and missing
 * fields can be provoked one at a time; the last one runs over the shipped data of two games. The
 * pages are plain strings, which is why no window is needed.
 */
#include "caos/CAOSReference.h"
#include "caos/HtmlText.h"
#include "reference/CAOSGuideGenerator.h"
#include "reference/CommandPage.h"
#include "reference/DecodeTablePage.h"
#include "support/ShippedGame.h"

namespace {

using enum DecodeTableKind;

// A table id counts only within its kind: 0 is a bitfield or a name list depending on the kind
// beside it.
constexpr int attr = 0;
constexpr int chemical = 0;
constexpr int verbs = 8;

// The search goes on one character after each hit, so overlapping matches count as well.
std::size_t Count(const std::string& text, const std::string& part) {
    std::size_t count = 0;
    for (std::size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1))
        ++count;
    return count;
}

void ExpectParts(const std::string& text, const std::vector<std::string>& parts) {
    // Each missing part fails by itself, and the text is cut at 5000 characters to keep the
    // message readable.
    for (const std::string& part : parts)
        EXPECT_NE(text.find(part), text.npos) << part << "\nin " << text.substr(0, 5000);
}

DecodeTablePage PageOf(const ValueDecodeInfo& info, DecodeTableRef table, std::optional<int> marked = {}) {
    // The colours are mere words, so a fragment shows which of them went where.
    return MakeDecodeTablePage(info, info.loadedGame, table, marked, {"#BACK", "#TEXT", "#GRID", "#MARK"});
}

ValueDecodeInfo InfoFor(GameVersion game) {
    ValueDecodeInfo info;
    // The path leads nowhere, so name lists that come from files start empty, while flags and
    // enumerations have their rows without files.
    info.Load(game, [](const std::string&) { return "/nowhere"; });
    return info;
}

CAOSReferenceEntry Entry(const std::string& name, const std::string& syntax, const std::string& types) {
    CAOSReferenceEntry entry;
    entry.name = name;
    entry.syntax = syntax;
    entry.argumentTypes = types;
    entry.kindName = "command";
    return entry;
}

} // namespace

TEST(ReferencePages, ShowAValueTableWithItsMarkedRows) {
    ValueDecodeInfo info = InfoFor(GameVersion::C1);
    // 1 | 4 | 16 is 21, which marks three rows. Only the first of them carries the anchor, since a
    // page can scroll to just one place.
    const DecodeTablePage flags = PageOf(info, {Bitfield, attr}, 1 | 4 | 16);
    EXPECT_TRUE(flags.hasMark);
    EXPECT_EQ(Count(flags.html, "bgcolor=\"#MARK\""), 3U);
    EXPECT_EQ(Count(flags.html, "<a name="), 1U);
    ExpectParts(flags.html,
                {"<html><body bgcolor=\"#BACK\" text=\"#TEXT\"><h3>ATTR</h3><b>Type:</b> Bitfield<br>"
                 "<b>Used by:</b> ATTR param 0<br><br>",
                 "<td><a name=\"value\"></a>1</td><td>Carryable</td><td>Creature can pick up object</td>"});

    EXPECT_NE(PageOf(info, {NameList, chemical}).html.find("<i>(empty)</i>"), std::string::npos);
    // The rows come out by number, -1, 4, 35, whatever the order here, and markup characters in
    // names are escaped.
    info.chemicals = {{35, "A<T>P"}, {-1, "\"none\""}, {4, "four"}};
    const DecodeTablePage names = PageOf(info, {NameList, chemical}, 35);
    ExpectParts(names.html, {"<td>-1</td><td>&quot;none&quot;</td></tr><tr bgcolor=\"#BACK\"><td>4</td>",
                             "<tr bgcolor=\"#MARK\"><td><a name=\"value\"></a>35</td><td>A&lt;T&gt;P</td>",
                             "CHEM param 0, STIM SHOU param 4, "});
    // 36 has no row, so nothing is marked and there is no anchor to scroll to.
    EXPECT_FALSE(PageOf(info, {NameList, chemical}, 36).hasMark);

    ValueDecodeInfo later = InfoFor(GameVersion::C3);
    later.verbs = {{1, "Push"}};
    ExpectParts(PageOf(later, {NameList, verbs}).html, {"<h3>Decision</h3>", "<td>Push</td>"});
}

TEST(ReferencePages, ShowACommandInBothItsForms) {
    CAOSReferenceEntry entry = Entry("targ", "TARG agent", "a");
    // The name between @# and @ is looked up in lower case. A known one becomes a link, an unknown
    // one loses only its marks.
    entry.description = "Chooses <it>.\nSee @#OWNR@ and @#nope@.";
    const auto isKnown = [](const std::string& name) { return name == "ownr"; };
    // The lambda holds the entry by reference, so each later call shows the fields as changed in
    // between.
    const auto page = [&] { return MakeCommandPage(entry, isKnown, {}); };
    EXPECT_EQ(page(), "<html><body><b>TARG <i>(command)</i> agent <i>(agent)</i></b><br><br>"
                      "Chooses &lt;it&gt;.<br>See <a href=\"cmd:ownr\">OWNR</a> and nope.</body></html>");

    entry.tickBehaviour = "next";
    entry.isEditionCommand = true;
    // Setting the function fields adds the second form below a rule. The <p> in its text stays
    // markup, whereas <it> above was escaped.
    entry.functionKindName = "objref";
    entry.functionSyntax = "TARG";
    entry.functionDescription = "One<p>two";
    ExpectParts(page(), {"</b> <font color=\"#D2691E\"><b>[OE only]</b></font><br>", "<td>Category: </td>",
                         "<i>yields</i>", "<hr><b>TARG <i>(objref)</i></b><br><br>One<p>two</body>"});
    entry.category = "a&b";
    entry.tickBehaviour = "same";
    ExpectParts(page(),
                {"<td>Category: a&amp;b</td>", "<i>same tick</i>", "<br>Category: a&amp;b<br><br>One"});
    // With colours the body tag gets attributes; the empty ones above left it bare.
    EXPECT_TRUE(MakeCommandPage(entry, isKnown, {"#1E1E1E", "#D4D4D4", "#FF0000"})
                    .starts_with("<html><body bgcolor=\"#1E1E1E\" text=\"#D4D4D4\" link=\"#FF0000\"><b>"));
}

TEST(ReferencePages, AGuideHoldsEveryCommandAndItsIndexesMeetTheirAnchors) {
    CAOSReference reference;
    const auto add = [&](CAOSReferenceEntry entry, const std::string& category, const std::string& text) {
        entry.category = category;
        entry.description = text;
        reference.entries[entry.name] = entry;
    };
    // "ai" pairs with the words after the name: creature is an agent and strength an integer.
    // "gone" has no entry and so gets no link.
    add(Entry("stim writ", "STIM WRIT creature strength", "ai"), "world/map", "See @#TARG@, @#gone@.\n<b>");
    // An empty category puts the command under "Other". In "mail@home@" no # follows the @, so the
    // text stays as it is.
    add(Entry("targ", "TARG", "a"), "", "mail@home@");
    add(Entry("_it_", "", ""), "", "");
    CAOSSyntax syntax;
    // A word known only to the syntax joins the guide, and its type letter stands in for the
    // missing argument name.
    syntax.AddEntry(
        {.name = "wait", .argumentTypes = "i", .category = "time", .kind = CAOSSyntaxKind::Command});
    // This word is in the reference too, so it is not listed twice, and "hidden" does not become a
    // category: stim writ, targ, _it_ and wait make 4.
    syntax.AddEntry({.name = "targ", .category = "hidden", .kind = CAOSSyntaxKind::Command});
    const ValueDecodeInfo info = InfoFor(GameVersion::C2);

    const std::string byName =
        CAOSGuideGenerator::GenerateAlphabetical(reference, syntax, info, GameVersion::C2);
    // The first command of a letter also carries that letter's anchor. "_it_" begins with none, so
    // the index shows just S, T and W.
    ExpectParts(
        byName,
        {"<title>CAOS Documentation - Creatures 2</title>",
         "<a href=\"#S\">S</a> <a href=\"#T\">T</a> <a href=\"#W\">W</a> <p>\n<a href=\"#Chemicals\">",
         "<a name=\"stim writ\">\n<a name=\"S\">\n<span class=\"command\">STIM WRIT</span>\n"
         "<span class=\"vartype\">(command)</span> <span class=\"varname\">creature</span> "
         "<span class=\"vartype\">(agent)</span> <span class=\"varname\">strength</span> ",
         "See <a href=\"#targ\">TARG</a>, gone.<br>&lt;b&gt;</td>", "mail@home@",
         "<span class=\"command\">TARG</span>\n<span class=\"vartype\">(command)</span> "
         "<span class=\"vartype\">(agent)</span> </td>",
         "<span class=\"command\">_it_</span></td>", "(No description available)",
         "<span class=\"varname\">i</span> <span class=\"vartype\">(integer)</span> ",
         "<a href=\"#ATTR Bits\">ATTR Bits</a>", "<a name=\"ATTR Bits\">ATTR Bits</a></h2></div>\n<table",
         "<td class=\"description\">-1</td><td class=\"description\">Invalid</td></tr>",
         "<p>4 documented commands\n</body></html>\n"});
    EXPECT_EQ(byName.find("<a name=\"Chemicals\">"), std::string::npos); // the table is empty

    const std::string byCategory =
        CAOSGuideGenerator::GenerateCategorical(reference, syntax, info, GameVersion::C2);
    // Anchors of categories start with "category ", which keeps them apart from the anchors of
    // commands. The shown name has a capital after the slash as well.
    ExpectParts(byCategory, {"<a href=\"#category other\">Other</a> <a href=\"#category time\">Time</a> "
                             "<a href=\"#category world/map\">World/Map</a> <p>\n",
                             "<h2><a name=\"category world/map\">World/Map</a></h2></div>\n\n<p><table",
                             "<p>4 documented commands\n"});
}

// Whoever follows a link finds what it promises, and nothing else.
TEST(ReferencePages, LinksOfTheGuidesLeadToOnePlace) {
    for (const GameVersion game : {GameVersion::C1, GameVersion::C2})
        for (const auto generate :
             {CAOSGuideGenerator::GenerateAlphabetical, CAOSGuideGenerator::GenerateCategorical}) {
            const ShippedGame& data = ShippedGame::Of(game);
            const std::string guide = generate(data.reference, data.syntax, data.decodeInfo, game);
            const std::string mark = "<a href=\"#";
            // The name runs up to the next quote. No anchor would mean a dead link, and two would
            // leave the target open, so exactly one is asked for.
            for (std::size_t at = guide.find(mark); at != guide.npos; at = guide.find(mark, at + 1)) {
                const std::size_t start = at + mark.size();
                const std::string name = guide.substr(start, guide.find('"', start) - start);
                EXPECT_EQ(Count(guide, "<a name=\"" + name + "\">"), 1U) << name;
            }
        }
}

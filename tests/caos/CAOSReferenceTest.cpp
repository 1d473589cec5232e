/*
 * Covers the command reference, from its sources to what is shown of it. Entries come from a
 * reference file joined with the dictionary, or from the dictionary alone, and are then looked up
 * with Find and Search. The later tests need no loaded reference: they pass descriptions and
 * syntax lines to the functions that make plain text or HTML of them, with a callback that says
 * which commands may become links.
 */
#include "caos/CAOSReference.h"
#include "caos/CAOSReferenceHtml.h"
#include "support/TestFolder.h"

using enum CAOSSyntaxKind;

namespace {

using Strings = std::vector<std::string>;

// The order is kept, so a comparison also checks how a search sorts its results.
Strings NamesOf(const std::vector<const CAOSReferenceEntry*>& entries) {
    Strings names;
    for (const CAOSReferenceEntry* entry : entries)
        names.push_back(entry->name);
    return names;
}

// targ and wait stand here twice, once as a command and once as a function, and an entry of the
// reference joins both. The description of secret is just X, which keeps it out of the reference.
CAOSSyntax SmallDictionary() {
    CAOSSyntax syntax;
    syntax.AddEntry({.name = "targ",
                     .argumentTypes = "a",
                     .category = "agents",
                     .tickBehaviour = "same",
                     .description = "Choose<br>an @#TARG@",
                     .kind = Command});
    syntax.AddEntry({.name = "targ", .description = "The chosen agent", .kind = ObjRef});
    syntax.AddEntry({.name = "wait", .argumentTypes = "i", .parameterText = "ticks", .kind = Command});
    syntax.AddEntry({.name = "wait", .argumentTypes = "i", .kind = RValue});
    syntax.AddEntry({.name = "send",
                     .argumentTypes = "ai",
                     .description = "Sends. Parameters: receiver, message.",
                     .kind = Command});
    syntax.AddEntry({.name = "secret", .description = "X", .kind = Command});
    return syntax;
}

} // namespace

TEST(CaosReference, ReadsSectionsOfItsFile) {
    const TestFolder folder;
    CAOSReference reference;
    // A header is a bracketed name with nothing but white space behind it, so the line with
    // [other] stays text of targ. An empty name ends the section and starts none, and a repeated
    // name replaces the earlier section. Lines that begin with # are dropped.
    ASSERT_TRUE(reference.Load(folder.Write("caos.reference", "ignored\r\n"
                                                              "[TARG] \t\r\n"
                                                              "\r\n"
                                                              "SYNTAX:  TARG agent\r\n"
                                                              "First.\r\n"
                                                              "# comment\r\n"
                                                              "\r\n"
                                                              "syntax: second\r\n"
                                                              "[other] no header\t \r\n"
                                                              "\r\n"
                                                              "[] \n"
                                                              "ignored\n"
                                                              "[twice]\nsyntax: TWICE\nold\n"
                                                              "[twice]\nsyntax:x\n"),
                               SmallDictionary()));
    // The file decides which entries exist: send and wait are in the dictionary but have no
    // section, so they are missing here.
    EXPECT_EQ(NamesOf(reference.Search("", false)), (Strings{"targ", "twice"}));
    const CAOSReferenceEntry* targ = reference.Find("Targ");
    ASSERT_TRUE(targ);
    // One blank belongs to the marker and the second is kept. Just the first syntax line counts,
    // so the later one is part of the description.
    EXPECT_EQ(targ->syntax, " TARG agent");
    EXPECT_EQ(targ->description, "First.\n\nsyntax: second\n[other] no header\t");
    EXPECT_EQ(targ->kindName, "command");
    EXPECT_EQ(targ->category, "agents");
    // The text of the file and that of the dictionary are kept side by side, the latter without
    // its markup.
    EXPECT_EQ(targ->plainDescription, "Choose\nan TARG");
    EXPECT_EQ(targ->functionKindName, "objref");
    EXPECT_EQ(targ->functionSyntax, "TARG");
    EXPECT_EQ(reference.Find("twice")->syntax, "");
    // Without a blank after the colon the line is no syntax line and becomes description.
    EXPECT_EQ(reference.Find("twice")->description, "syntax:x");
    EXPECT_EQ(reference.Find("twice")->kindName, "");

    // A failed load also empties what was loaded before, although the dictionary given to it is
    // sound.
    EXPECT_FALSE(reference.Load(folder.Path("missing"), SmallDictionary()));
    EXPECT_FALSE(reference.loaded);
    EXPECT_TRUE(reference.entries.empty());
}

TEST(CaosReference, TakesEverythingFromADictionary) {
    CAOSReference reference;
    reference.MergeSyntax(SmallDictionary());
    EXPECT_TRUE(reference.loaded);
    EXPECT_EQ(NamesOf(reference.Search("", false)), (Strings{"send", "targ", "wait"}));
    // Without parameter names the type letters stand in. wait has names of its own, and those of
    // send are taken from the sentence after Parameters:, which is then cut from its description.
    EXPECT_EQ(reference.Find("targ")->syntax, "TARG a");
    EXPECT_EQ(reference.Find("targ")->functionDescription, "The chosen agent");
    EXPECT_EQ(reference.Find("wait")->syntax, "WAIT ticks");
    EXPECT_EQ(reference.Find("send")->syntax, "SEND receiver message");
    EXPECT_EQ(reference.Find("send")->description, "Sends.");
    // The function entry of wait has no description and adds nothing, unlike that of targ.
    EXPECT_EQ(reference.Find("wait")->functionKindName, "");

    // Names match in part and in either case, so AI finds wait. The flag widens the search beyond
    // names: ticks occurs only in the syntax of wait.
    EXPECT_EQ(NamesOf(reference.Search("AI", false)), Strings{"wait"});
    EXPECT_EQ(NamesOf(reference.Search("Choose", false)), Strings{});
    EXPECT_EQ(NamesOf(reference.Search("TICKS", true)), Strings{"wait"});
    EXPECT_EQ(NamesOf(reference.Search("targ", true)), Strings{"targ"});
}

TEST(CaosReference, TurnsDescriptionsIntoPlainText) {
    // The link marks go and their text stays, even if the closing mark is missing. A p tag leaves
    // an empty line, a font tag with an attribute is kept, and a lone less-than sign is not taken
    // for a tag.
    const std::map<std::string, std::string> cases = {
        {"a @#Link@ and @plain@ name", "a Link and plain name"},
        {"open @#link to the end", "open link to the end"},
        {"one<BR>two<br/>three<p>four<br />five", "one\ntwo\nthree\n\nfourfive"},
        {"<b>bold</b> <i>x</i> <font size=1>", "bold x <font size=1>"},
        {"1 < 2", "1 < 2"},
        {"<", "<"},
    };
    for (const auto& [description, plain] : cases)
        EXPECT_EQ(DescriptionToPlainText(description), plain);
}

TEST(CaosReference, ShowsSyntaxWithTypes) {
    // The words of the name are skipped before parameters are counted, so new: simp uses up two.
    // The index counts from 0, which makes 1 the genus, and its type is the second letter of is.
    EXPECT_EQ(SyntaxToHtml("NEW: SIMP  family <genus>", "new: simp", "command", "is", 1, "#112233"),
              "NEW: SIMP <i>(command)</i> family <i>(integer)</i>"
              "<font color=\"#112233\"> &lt;genus&gt; <i>(string)</i></font>");
    // The single word vd equals the type letters, so it is split into two parameters that show
    // their types alone. The index -1 highlights none.
    EXPECT_EQ(SyntaxToHtml("SETV vd", "setv", "", "vd", -1, "#112233"),
              "SETV <i>(variable)</i> <i>(decimal)</i>");
    // Parameter 0 is the current one here, but with an empty colour no font tag is written.
    EXPECT_EQ(SyntaxToHtml("WAIT i", "wait", "", "i", 0, ""), "WAIT i <i>(integer)</i>");
    EXPECT_EQ(SyntaxToHtml("  ", "wait", "command", "i", 0, "red"), "  ");
}

TEST(CaosReference, LinksTheCommandsThatItKnows) {
    // The test gets the name in lower case, as does the address of the link, while the visible
    // text keeps its spelling. Unknown names become plain text.
    const CommandLinkTest isKnown = [](const std::string& name) { return name == "targ"; };
    EXPECT_EQ(ExpandCommandLinks("@#TARG@, @#ownr@, @targ@, @#@, @#rest", isKnown),
              "<a href=\"cmd:targ\">TARG</a>, ownr, targ, , rest");
    // Text without tags is escaped and its line ends become br tags. Text that has tags passes
    // with its markup, as the i tag below shows.
    EXPECT_EQ(EntryDescriptionToHtml("a<b\n@#targ@", isKnown), "a&lt;b<br><a href=\"cmd:targ\">targ</a>");
    EXPECT_EQ(EntryDescriptionToHtml("mail@home@", isKnown), "mail@home@");
    EXPECT_EQ(EntryDescriptionToHtml("<i>a</i><br>@b@", isKnown), "<i>a</i><br>b");
}

TEST(CaosReference, DescriptionsWithMoreMarkupThanAViewBearsBecomeText) {
    // With no command known, no link tags are made that the searches below would find.
    const CommandLinkTest isKnown = [](const std::string&) { return false; };
    const auto description = [&](const std::string& tag, int count) {
        // The leading br tag has the description treated as markup. It is four characters long, so
        // a search from position 4 finds tags behind it and skips the tag itself.
        std::string text = "<br>";
        for (int i = 0; i < count; ++i)
            text += tag;
        return EntryDescriptionToHtml(text + "end", isKnown);
    };
    // 20,000 nested tags are too many and are dropped, while 900 are kept.
    EXPECT_EQ(description("<b>", 20000), "<br>end");
    EXPECT_TRUE(description("<b>", 900).starts_with("<br><b><b>"));
    // Five nested lists or pre blocks pass and six do not. The last tag becomes ul only once its
    // link marks are gone, so the limit has to hold for the expanded text.
    for (const std::string tag : {"<ul><li>", "<OL>", "<pre>", "<@#u@l>"}) {
        EXPECT_EQ(description(tag, 6).find("<", 4), std::string::npos) << tag;
        EXPECT_NE(description(tag, 5).find("<", 4), std::string::npos) << tag;
    }
    // A single one of these is enough to lose the markup, also as a closing tag or with a blank
    // before its name.
    for (const std::string tag : {"<table>", "<BLOCKQUOTE>", "</div>", "< table>", "<!-- a -->"})
        EXPECT_EQ(description(tag, 1).find("<", 4), std::string::npos) << tag;
    EXPECT_EQ(description("<BR/><Font color=\"red\">a</Font\n>", 1),
              "<br><BR/><Font color=\"red\">a</Font\n>end");
}

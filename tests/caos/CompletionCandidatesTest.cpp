/*
 * Checks completion without a window, in its two steps. FindCompletionWord takes the text up to
 * the caret and finds the word being typed, its kind and the word before it. FindCompletions turns
 * that into names, from the dictionary or, on the command line, from the built-in names and the
 * snippet store.
 */
#include "caos/CompletionCandidates.h"

#include "app/SnippetStore.h"
#include "support/SmallSyntax.h"
#include "support/TestFolder.h"

namespace {

// Every completion of the text's last word, in bars.
wxString Complete(const std::string& text, const CompletionSources& sources = {},
                  bool commandLineMode = false) {
    // Built once and shared by all calls, which only read it.
    static const CAOSSyntax syntax = SmallSyntax();
    wxString result;
    for (const wxString& name : FindCompletions(FindCompletionWord(text, commandLineMode), &syntax, sources))
        result << name << "|";
    return result;
}

} // namespace

TEST(CaosCompletionCandidates, TheWordAtTheCaret) {
    struct Case {
        const char* text;
        bool commandLineMode;
        // The enumerator as a number: 0 for a word of the language, 1 after a slash, 2 after a
        // dollar sign. The last two occur only in command line mode.
        int kind;
        const char* word;
        const char* previous;
    };
    // A colon belongs to the word, as in "new:si", and names after a slash may hold hyphens and
    // dots. The brackets in "[1]" don't count as a previous word.
    const Case cases[] = {
        {"", false, 0, "", ""},
        {"setv va00", false, 0, "va00", "setv"},
        {"new: \t", false, 0, "", "new:"},
        {"[1] new:si", false, 0, "new:si", ""},
        {"/he", false, 0, "he", ""},
        {"a $he", false, 0, "he", ""},
        {"a $he", true, 2, "he", ""},
        {"$", true, 2, "", ""},
        {"/he", true, 1, "he", ""},
        {" /my-sn.", true, 1, "my-sn.", ""},
        {"/say he", true, 0, "he", "say"},
    };
    for (const Case& c : cases) {
        const CompletionCandidate word = FindCompletionWord(c.text, c.commandLineMode);
        EXPECT_EQ(static_cast<int>(word.kind), c.kind) << c.text;
        EXPECT_EQ(word.word, c.word) << c.text;
        EXPECT_EQ(word.previousWord, c.previous) << c.text;
        // The word ends at the caret, so its start follows from the lengths. For "/he" that is 3 -
        // 2 = 1, behind the slash.
        EXPECT_EQ(word.wordStart, static_cast<int>(strlen(c.text) - strlen(c.word))) << c.text;
    }
}

TEST(CaosCompletionCandidates, CaosWords) {
    // After "new:" the whole "new: simp" is offered, but once a space and a letter follow, only
    // "simp" is, as the prefix is already there. "dde: g" leaves out gsub, which doesn't follow
    // dde:. A complete word or an empty one gives nothing.
    const std::pair<const char*, const char*> cases[] = {
        {"NE", "new:|next|"},
        {"new", "new:|"},
        {"new:", "new: simp|"},
        {"new: s", "simp|"},
        {"dde: g", "getb|"},
        {"x se", "seta|sets|setv|"},
        {"setv", ""},
        {"", ""},
        {"zzz", ""},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Complete(text), expected) << text;
    EXPECT_TRUE(FindCompletions(FindCompletionWord("se", false), nullptr, {}).empty());
}

TEST(CaosCompletionCandidates, TheCommandLinesOwnNames) {
    const TestFolder folder;
    SnippetStore store;
    store.baseFolder = folder.Path();
    wxString error;
    for (const char* name : {"heal", "Hello-all"})
        ASSERT_TRUE(store.SaveSnippet(name, "inst", true, error)) << error;
    for (const char* name : {"me", "all"})
        ASSERT_TRUE(store.SaveSubstitution(name, "1", true, error)) << error;
    // The snippet heal was saved before its name became a built-in one. From here on it is no
    // longer offered, whatever the case of its letters.
    store.SetBuiltinNames({"HEAL", "help"});
    const std::vector<wxString> builtin = {"help", "clear"};
    const CompletionSources sources{&builtin, &store};

    EXPECT_EQ(Complete("/HE", sources, true), "Hello-all|help|");
    // Snippets and built-in names are merged into one order, in which capitals precede small
    // letters.
    EXPECT_EQ(Complete("/", sources, true), "Hello-all|clear|help|");
    EXPECT_EQ(Complete("outv $", sources, true), "all|me|");
    EXPECT_EQ(Complete("outv $M", sources, true), "me|");
    // Sources without a store are allowed and give no names.
    EXPECT_EQ(Complete("$", {}, true), "");
}

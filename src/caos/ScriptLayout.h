#pragma once

#include <string>
#include <string_view>

#include <wx/string.h>

#include "ScriptTuple.h"

class CAOSSyntax;
class Preferences;

// What the user has set for the layout of scripts. Threads get a copy.
struct ScriptLayout {
    ScriptLayout() = default;
    explicit ScriptLayout(const Preferences& preferences);
    // Of scripts in agent and COB files: one width, whatever the user has set.
    static ScriptLayout OfFiles(const Preferences& preferences);

    int indentWidth = 4;
    bool indentComments = false;
    bool useTabs = false;
};

// The lines of a script without a classifier, which can come in a single line. Any thread may call it.
wxString LayOutScript(const wxString& text, const CAOSSyntax& syntax, const ScriptLayout& layout);
// The same for a script of an agent or COB file. One that has lines keeps its blank ones.
wxString LayOutStoredScript(const wxString& text, const CAOSSyntax& syntax, const Preferences& preferences);

// The whole script from "scrp" to "endm" as the editor shows it. The text may come with or without these
// lines, and in a single line. Any thread may call both.
wxString LayOutEventScript(const wxString& text, const ScriptTuple& script, const CAOSSyntax& syntax,
                           const ScriptLayout& layout);
// The text of a script as an engine has sent it.
wxString DecodeFetchedScript(const std::string& bytes);
// The same as LayOutEventScript for such bytes.
wxString LayOutFetchedScript(const std::string& bytes, const ScriptTuple& script, const CAOSSyntax& syntax,
                             const ScriptLayout& layout);

// Where the last word of an event script begins, behind which comments may follow; npos when it has no
// "endm".
std::size_t FindEndm(std::string_view script);
// An event script of a COB file with that word, which such files may leave out. Zero bytes go.
std::string WithEndm(std::string script);

// A text as COB files store it: the lines without their indentation, in one line when no comment needs an
// end. A literal over several lines then gets blanks, as when it is injected. An "iscr" or "rscr" before all
// other code goes, as then, too.
wxString JoinCobLines(const wxString& text);

// The code of a script alone, without its frame, its comments and its layout: the same for all forms in which
// games and editors hold it.
std::string BareScript(std::string_view script);

// The bytes of a script as Creatures 1 or 2 keeps it, in one line up to its "endm". Empty when the game has
// none.
std::string StoredScript(const std::string& reply);

#pragma once

#include <map>
#include <string>
#include <vector>

#include <wx/string.h>

#include "ScriptTuple.h"
#include "window/IAppFrame.h"

struct ScriptBlock;

// The event scripts that the Scriptorium shows without a running engine: those of a script file or of the
// .cos files of a bootstrap folder. All texts are UTF-8 with line feeds alone.
class OfflineScripts {
public:
    struct Script {
        // The lines between "scrp" and "endm". A script file's are joined into a single line of code.
        std::string text;
        std::string header; // the comments above a bootstrap script
        wxString file;      // that holds a bootstrap script
    };
    enum class Outcome { Loaded, NoFile, NoScripts };

    // Both replace everything when they find scripts, and change nothing otherwise.
    Outcome LoadFile(const wxString& file);
    Outcome LoadFolder(const wxString& folder);
    void Clear() { *this = {}; }

    // Reads the script file again, or a bootstrap file, also a new one. True when it has gained or lost
    // scripts.
    bool ReadFileAgain(const wxString& file);

    // A bootstrap script as its file has it, with its comments, its "scrp" line and its "endm".
    std::string TextWithHeader(const ScriptTuple& script) const;
    // Empty unless the script stands in a bootstrap folder.
    wxString FindBootstrapFile(const ScriptTuple& script) const;

    // These write bootstrap files. A failure changes nothing. A removed script can still be there: the next
    // one with its numbers takes its place.
    bool AddScript(const ScriptBlock& script, const wxString& file, wxString& error);
    bool RemoveScript(const ScriptTuple& script, wxString& error);

    ScriptoriumSource source = ScriptoriumSource::Engine;
    wxString path; // of the script file or the folder
    std::map<ScriptTuple, Script> scripts;

private:
    void ReadScripts(const wxString& file, const std::string& text);
    bool ReadScriptFileAgain();
    bool IsInFolder(const wxString& file) const; // of the bootstrap, also when it holds no script yet
};

// The .cos files of a folder and of those inside it: inner folders first, each by name. Follows links, but
// visits a folder only once.
std::vector<wxString> CollectCosFiles(const wxString& folder);

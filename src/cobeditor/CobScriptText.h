#pragma once

#include <map>
#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/CobDocument.h"
#include "window/NodeKey.h"

class CAOSSyntax;

// Scripts stand in COB files in a form of their own, often in one line with commas and without "endm". In a
// tab they look like any other script.

// The script of a key as its tab and its page show it. The script itself stays as it is.
wxString LayOutCobScript(const std::string& script, const NodeKey& key, const CAOSSyntax& syntax);

// All scripts of a document.
using CobScripts = std::map<NodeKey, std::string>;
CobScripts CollectCobScripts(const CobDocument& document);
// The same of a document that was just saved. `before` are those of its file until then. An event script that
// got into the file without its "endm" only now is left out: one that is typed later has to stay there.
CobScripts CollectSavedScripts(const CobDocument& document, const CobScripts& before);

// Puts the text of a tab into the script that the key names. One that says the same as the script in `file`
// or in the document, or still looks like it, gets its old bytes back. False when the games cannot store the
// text: `error` then names the characters. A key that names nothing changes nothing.
bool StoreCobText(CobDocument& document, const CobScripts& file, const NodeKey& key, const wxString& text,
                  const CAOSSyntax& syntax, wxString& error);

// Those that hold further scripts, as when a whole script file was pasted. Games take only the first. What
// the file had `before` stays unmentioned: old COBs work as they are.
std::vector<NodeKey> ListScriptsWithOthers(const CobDocument& document, const CobScripts& before);
// In the same way, event scripts that have code but no "scrp". No game can use them.
std::vector<NodeKey> ListScriptsWithoutHeader(const CobDocument& document, const CobScripts& before);

// Whether it has neither a command nor a comment. A tab shows a new event script as "endm" below an empty
// line.
bool IsEmptyScript(const std::string& script);

// Whether both have the same commands. Scripts with comments count as different.
bool SayTheSame(const std::string& script, const std::string& other);

#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"
#include "window/NodeKey.h"

// The category under which agents list a file as a dependency.
std::uint32_t DependencyCategoryFromExtension(const wxString& extension);

// A CAOS file as the two scripts that an agent keeps of it. Either can be empty. Event scripts behind the
// removal are installed, too.
struct AgentScripts {
    std::string install;
    std::string removal;
};
AgentScripts CutAtRemoveScript(const std::string& fileText);

// Puts a part at the end of a script, on a line of its own. No "endm" stays in front of it: the part would
// never run.
void AppendToScript(std::string& script, const std::string& part);

// Puts what script files remove into the remove script of an agent that has these scripts. Newer versions of
// the files mostly remove all that the older ones did, and more: they take the older ones' place. So they do
// when their agents got other numbers, as those of others can have the old ones. But beside scripts that the
// agent had before, a number that none of them names can be that of an earlier release.
void AddRemovals(std::string& removeScript, const std::vector<std::string>& removals,
                 const std::vector<std::string>& scripts, bool areAllNew);

// Whether the remove script removes agents that only the install scripts to be removed name, none of those
// that stay. It goes on to do so without them: the numbers can be those of others.
bool RemovesAgentsOnlyOf(const std::vector<std::string_view>& removed,
                         const std::vector<std::string_view>& staying, const std::string& removeScript);

// Who gets added scripts: the agent of the current row, else the one whose row was shown last, else the first
// one. Egg layers have no scripts. -1 when there is none.
int AgentForScripts(const AgentDocument& document, const std::optional<NodeKey>& current, int lastShown);

struct AgentImport {
    std::optional<NodeKey> last;       // the last item that came in; none when nothing changed
    std::vector<std::string> removals; // that AddRemovals has used; an open tab needs them, too
    bool hadScripts = false;           // the agent, before these came
    std::vector<wxString> failures;    // for a BulletList
};
// Adds files from disk: CAOS files as scripts of one agent, all others as stored files on which every agent
// then depends.
AgentImport ImportAgentFiles(AgentDocument& document, const std::vector<wxString>& paths, int scriptAgent,
                             bool allAreScripts);

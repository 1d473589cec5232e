#pragma once

#include <optional>
#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"
#include "window/NodeKey.h"

// The changes of an agent document that are more than a field of a page, but for removals (AgentRemoval) and
// files from disk (AgentFileImport). Agents and files are named by their positions, which must exist. What
// gives a key gives that of the new item.

AgentDocument NewAgentDocument(AgentType type);

NodeKey AddAgent(AgentDocument& document, AgentType type);
// Only for agents of Creatures 3 and Docking Station: puts a copy for the other game behind the agent.
// `source` is the agent as it is to be copied: it can hold texts that its tabs have not saved.
NodeKey DuplicateAgent(AgentDocument& document, int agent, const AgentBlock& source);
// Where a key leads once an agent was inserted at a position.
NodeKey KeyAfterInsertedAgent(NodeKey key, int position);

// Where an agent stands once others have taken the place of all: known by type and name, else by its place.
int FindAgentAgain(const std::vector<AgentBlock>& agents, const std::vector<AgentBlock>& before, int agent);

// None when the agent has a description in every language.
std::optional<NodeKey> AddDescription(AgentDocument& document, int agent);
bool HasDescription(const AgentBlock& agent, std::uint32_t language);

// Names are bytes of Creatures text.
NodeKey AddDependency(AgentDocument& document, int agent, const std::string& name);
NodeKey AddInstallScript(AgentDocument& document, int agent);
NodeKey AddRemoveScript(AgentDocument& document, int agent);
NodeKey AddCustomTag(AgentDocument& document, int agent, bool isInt, const std::string& name);

// What the games make of a tag's name; empty when they find the tag.
const char* CustomTagWarning(const AgentDocument& document, const NodeKey& tag);

// Whether some agent lacks a dependency on the stored file; and what gives it to all of these.
bool IsFileMissingFromDependencies(const AgentDocument& document, int file);
void AddFileToDependencies(AgentDocument& document, int file);

// Eggs go on naming a genome that was removed. What can take its place is the only stored one that no egg
// names yet; empty when there is no need or no such file. Both are names of files.
std::string FindOtherGenome(AgentDocument& document, const std::string& removed);
void ReplaceGenome(AgentDocument& document, const std::string& removed, const std::string& other);

// Where agents name a file: their dependencies, and as {AgentNode::Properties, agent, n} their pictures and
// genomes. Which of several files with one name these mean, nobody knows.
struct FileMentions {
    std::string name; // of the file when they were found
    std::vector<NodeKey> keys;
};
FileMentions FindMentions(AgentDocument& document, int file);
// Renames a stored file, and with it those of the mentions that still have its name. Gives these.
std::vector<NodeKey> RenameFile(AgentDocument& document, int file, const std::string& name,
                                const FileMentions& mentions);
// Another file can still have the name that a renamed one had: the agents go on depending on it, too. True
// when some needed a new dependency.
bool KeepOthersListed(AgentDocument& document, const FileMentions& mentions);

enum class StoreResult { Same, Changed, Refused };
// Puts the text of a tab into the script or file that the key names. Refused when the games cannot store it:
// `error` then names the characters. A key that names nothing changes nothing.
StoreResult StoreAgentText(AgentDocument& document, const NodeKey& key, const wxString& text,
                           wxString& error);

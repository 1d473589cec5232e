#pragma once

#include <wx/string.h>

#include "formats/CobDocument.h"
#include "window/NodeKey.h"

// The changes of a COB document's structure. Agents are named by their positions, which must exist. What adds
// an item gives its key.

CobDocument NewCobDocument(CobGame game);

NodeKey AddAgent(CobDocument& document);
NodeKey AddEventScript(CobDocument& document, int agent);
NodeKey AddInstallScript(CobDocument& document, int agent);
NodeKey AddRequiredFile(CobDocument& document, int agent, CobRequiredFile file);
// The agents whose scripts name the file then require it, too. `scripts` has the document's agents with the
// texts that count.
NodeKey AddEmbeddedFile(CobDocument& document, CobEmbeddedFile file, const std::vector<CobAgent>& scripts);

// What the user is asked before an item goes, or before another script takes the place of a remove script.
// Without a text nobody needs to be asked: the item holds nothing, or is quickly made again.
struct CobRemovalQuestion {
    wxString title;
    wxString text;
};
CobRemovalQuestion AskAboutRemoval(const CobDocument& document, const NodeKey& key);

// Removes what CanRemoveCobItem allows. Gives the key to select next: the following item, the last one, or
// their group.
NodeKey RemoveCobItem(CobDocument& document, const NodeKey& key);
// Whether `key` names the removed item or something inside of it.
bool GoesWith(const NodeKey& removed, const NodeKey& key);
// Where an item that stays is found afterwards.
NodeKey KeyAfterRemoval(const NodeKey& removed, NodeKey key);

/*
 * Checks how a COB document is turned into tree rows, tab titles and menus. All of them are worked
 * out from the document and a NodeKey, so the tests need no window: they flatten the results to
 * text and compare. What is offered depends on the game, on the kind of row and on whether an item
 * may be removed.
 */
#include "cobeditor/CobNodes.h"

#include "cobeditor/CobDocumentEdits.h"
#include "cobeditor/CobMenus.h"
#include "cobeditor/PumpCob.h"

namespace {

// Writes one line per row, indented by two spaces per level. The marks show whether a row starts
// open and whether CanRemoveCobItem allows its removal.
std::string Rows(const CobDocument& document) {
    std::string rows;
    for (const DocumentNode& node : ListCobNodes(document))
        rows += std::string(2 * static_cast<std::size_t>(node.depth), ' ') + node.label.utf8_string() +
                (node.isOpenAtFirst ? " (open)" : "") +
                (CanRemoveCobItem(document, node.key) ? " (removable)\n" : "\n");
    return rows;
}

// A row without a label is a separator and appears as "-".
std::string Labels(const MenuRows& rows) {
    std::string labels;
    for (const MenuRow& row : rows)
        labels += (row.label.empty() ? "-" : row.label.utf8_string()) + ";";
    return labels;
}

// Starts from a new document, so there is exactly one agent, and only the number of install
// scripts varies.
CobDocument Creatures1Cob(std::size_t installScripts) {
    CobDocument document = NewCobDocument(CobGame::Creatures1);
    document.agents[0].installScripts.resize(installScripts);
    return document;
}

} // namespace

// The only agent of a document cannot be removed, while both agents of the first COB can. A
// Creatures 1 COB has numbered install scripts and no rows for author, remove script, required or
// embedded files.
TEST(CobeditorCobNodes, ShowWhatEachGameHas) {
    EXPECT_EQ(Rows(PumpCob()), R"(Author Info
Agent: Pump (open) (removable)
  Properties
  Install Script
  Remove Script
  Event Scripts (2) (open)
    Event 1 (removable)
    Event 2 (removable)
  Picture
  Required Files (2)
    [S16] pump.s16 (removable)
    [WAV] gat2.wav (removable)
Agent: Agent 2 (open) (removable)
  Properties
  Install Script
  Remove Script
  Event Scripts (0)
  Picture
  Required Files (0)
Embedded Files (1)
  [WAV] gat2.wav (removable)
)");
    EXPECT_EQ(Rows(Creatures1Cob(2)), R"(Agent: New Agent (open)
  Properties
  Install Script 1 (removable)
  Install Script 2 (removable)
  Event Scripts (0)
  Picture
)");
}

// Keys count from 0 and titles from 1, so event script 1 is "Event Script 2". An agent beyond the
// end gives "<invalid>", and FindCobScript gives null for a missing script or a row that is no
// script.
TEST(CobeditorCobNodes, NameTheScriptsOfTabs) {
    const CobDocument document = PumpCob();
    EXPECT_EQ(CobScriptTitle(document, {CobNode::InstallScript, 0}), "Pump - Install Script");
    EXPECT_EQ(CobScriptTitle(document, {CobNode::RemoveScript, 1}), "Agent 2 - Remove Script");
    EXPECT_EQ(CobScriptTitle(document, {CobNode::EventScript, 0, 1}), "Pump - Event Script 2");
    EXPECT_EQ(CobScriptTitle(document, {CobNode::EventScript, 2, 0}), "<invalid>");
    EXPECT_EQ(CobScriptTitle(Creatures1Cob(2), {CobNode::InstallScript, 0, 0}),
              "New Agent - Install Script 1");
    EXPECT_FALSE(FindCobScript(document, {CobNode::EventScript, 0, 2}));
    EXPECT_FALSE(FindCobScript(document, {CobNode::Picture, 0}));
}

// An empty text means that the row has no menu at all.
TEST(CobeditorCobMenus, OfferWhatFitsTheRow) {
    const CobDocument two = PumpCob();
    const CobDocument one = NewCobDocument(CobGame::Creatures2);
    const CobDocument old = Creatures1Cob(1);
    const struct {
        const CobDocument& document;
        NodeKey key;
        const char* labels;
    } cases[] = {
        {two, {CobNode::Agent, 1}, "Add Event Script;Remove Agent;"},
        {one, {CobNode::Agent}, "Add Event Script;"},
        {old, {CobNode::Agent}, "Add Event Script;Add Install Script;"},
        {two, {CobNode::InstallScript}, "Open in Editor;"},
        {old, {CobNode::InstallScript}, "Open in Editor;Remove Install Script;"},
        {two,
         {CobNode::RemoveScript},
         "Open in Editor;-;Export Remover as RCB...;Import Remover from RCB...;"},
        {two, {CobNode::EventScript}, "Open in Editor;Remove Event Script;"},
        {two, {CobNode::RequiredFiles}, "Add Required File;"},
        {two, {CobNode::EmbeddedFile}, "Remove Embedded File;"},
        {two, {CobNode::Picture}, ""},
        {two, {CobNode::Author}, ""},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Labels(CobItemMenu(each.document, each.key)), each.labels);
}

// A picture row belongs to an agent, so items for that agent come first. The embedded files belong
// to none, which leaves only items for the whole document. Creatures 1 lacks even those, so
// without a row its menu is empty.
TEST(CobeditorCobMenus, AddToTheAgentOfTheRow) {
    const CobDocument document = PumpCob();
    EXPECT_EQ(Labels(CobAddMenu(document, NodeKey{CobNode::Picture, 1})),
              "Event Script to this agent;Required File to this agent;-;New Agent;New Embedded File...;");
    EXPECT_EQ(Labels(CobAddMenu(document, NodeKey{CobNode::EmbeddedFiles})),
              "New Agent;New Embedded File...;");
    EXPECT_EQ(Labels(CobAddMenu(Creatures1Cob(1), NodeKey{CobNode::Agent})),
              "Event Script to New Agent;Install Script to New Agent;");
    EXPECT_EQ(Labels(CobAddMenu(Creatures1Cob(1), std::nullopt)), "");
}

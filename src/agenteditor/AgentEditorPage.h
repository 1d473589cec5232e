#pragma once

#include "formats/AgentDocument.h"
#include "window/DocumentPage.h"

class CAOSSyntax;
class IAppFrame;
class PropertyForm;
class ScriptTabs;
class wxSimplebook;

// What a page knows of the agent editor around it.
class IAgentEditor {
public:
    virtual ~IAgentEditor() = default;

    virtual AgentDocument& GetDocument() = 0;
    virtual IAppFrame& GetFrame() = 0;
    virtual ScriptTabs& GetTabs() = 0;
    virtual const CAOSSyntax& GetSyntax(const NodeKey& text) const = 0; // of the game that it is for

    // Each change of the document ends with one of these: the second, when others have taken the place of all
    // agents. The page stays in view.
    virtual void MarkModified() = 0;
    virtual void AgentsReplaced(const std::vector<AgentBlock>& before) = 0;
    virtual void SourceEdited() = 0; // the PRAY source has other unapplied edits, which are unsaved work, too

    virtual void RenewLabel(const NodeKey& key) = 0; // of its row in the tree
    virtual void RenewRows() = 0;                    // after some came; the page stays as it is
    virtual void SelectKey(const NodeKey& key) = 0;  // shows its page, too

    // Scripts, catalogues and shader packs have tabs. One opens when the current event is through.
    virtual bool CanOpenInTab(const NodeKey& key) = 0;
    virtual void OpenInTab(const NodeKey& key) = 0;
};

// One page of the editor's book.
class AgentEditorPage : public DocumentPage {
public:
    AgentEditorPage(wxWindow* book, IAgentEditor& editor);

protected:
    // The rows of the page or of one of its sections.
    PropertyForm* NewForm();

    IAgentEditor& editor;
};

// The pages by their places in the book.
namespace AgentPages {
enum Index : std::size_t { Empty, Agent, Description, Dependency, Script, File, Chunk, Tag, Egg, PraySource };
void AddTo(wxSimplebook& book, IAgentEditor& editor);
} // namespace AgentPages

#pragma once

#include <string>

#include <wx/scrolwin.h>

#include "formats/AgentDocument.h"
#include "window/NodeKey.h"

class IAppFrame;
class PropertyForm;
class ScriptTabs;
class wxSimplebook;
class wxTextEntry;

// What a page knows of the agent editor around it.
class IAgentEditor {
public:
    virtual ~IAgentEditor() = default;

    virtual AgentDocument& GetDocument() = 0;
    virtual IAppFrame& GetFrame() = 0;
    virtual ScriptTabs& GetTabs() = 0;

    // Each change of the document ends with one of these: the first, when it concerns no field of an agent;
    // the last, when the whole list of agents is another one. The page stays in view.
    virtual void MarkModified() = 0;
    virtual void AgentChanged(int agent) = 0;
    virtual void AgentsReplaced() = 0;

    virtual void RenewLabel(const NodeKey& key) = 0; // of its row in the tree
    virtual void SelectKey(const NodeKey& key) = 0;  // shows its page, too

    // Scripts, catalogues and shader packs have tabs. One opens when the current event is through.
    virtual bool CanOpenInTab(const NodeKey& key) = 0;
    virtual void OpenInTab(const NodeKey& key) = 0;
};

// One page of the editor's book. It is made once, remembers what it shows, and writes each change into the
// document at once. When the window is too low for it, it scrolls.
class AgentEditorPage : public wxScrolledWindow {
public:
    AgentEditorPage(wxWindow* book, IAgentEditor& editor);

    virtual void ShowItem(const NodeKey& key) = 0;
    // The editor came to the front, or a tab was saved or closed: what the page only shows can be another
    // one.
    virtual void RefreshItem() {}
    void FocusFirstField();

protected:
    // The rows of the page or of one of its sections.
    PropertyForm* NewForm();
    // A choice or number would take another value when the user scrolls the page over it.
    void KeepFromWheel(wxWindow& control);

    // After the user changed a field: whether the stored text is another one now. Names have a single line,
    // even if more were pasted.
    bool ReadText(wxTextEntry& field, std::string& text);
    bool ReadName(wxTextEntry& field, std::string& name);

    IAgentEditor& editor;
};

// The pages by their places in the book.
namespace AgentPages {
enum Index : std::size_t { Empty, Agent, Description, Dependency, Script, File, Chunk, Tag, Egg, PraySource };
void AddTo(wxSimplebook& book, IAgentEditor& editor);
} // namespace AgentPages

#pragma once

#include <optional>

#include "formats/CobDocument.h"
#include "window/DocumentPage.h"

class CAOSSyntax;
class IAppFrame;
class PropertyForm;
class ScriptTabs;
class wxSimplebook;

// What a page knows of the COB editor around it.
class ICobEditor {
public:
    virtual ~ICobEditor() = default;

    virtual CobDocument& GetDocument() = 0;
    virtual wxString GetCobPath() const = 0; // empty for an untitled document
    virtual IAppFrame& GetFrame() = 0;
    virtual ScriptTabs& GetTabs() = 0;
    virtual const CAOSSyntax& GetSyntax() const = 0; // of the game that the document is for

    virtual void MarkModified() = 0;                 // ends each change of the document
    virtual void RenewLabel(const NodeKey& key) = 0; // of its row in the tree
    virtual void OpenInTab(const NodeKey& key) = 0;  // when the current event is through

    // These keep the page in view. Each asks the user what it must, and gives none when nothing changed.
    virtual std::optional<NodeKey> AskForRequiredFile(int agent) = 0; // the new one
    virtual std::optional<NodeKey> Remove(const NodeKey& key) = 0;    // the next one
    // This shows the page of the new file.
    virtual void ChooseEmbeddedFile() = 0;
};

// One page of the editor's book.
class CobEditorPage : public DocumentPage {
public:
    CobEditorPage(wxWindow* book, ICobEditor& editor) : DocumentPage(book), editor(editor) {}

protected:
    PropertyForm* NewForm();
    ICobEditor& editor;
};

// The pages by their places in the book.
namespace CobPages {
enum Index : std::size_t { Empty, Agent, Author, Picture, RequiredFiles, EmbeddedFiles, Script, File };
void AddTo(wxSimplebook& book, ICobEditor& editor);
} // namespace CobPages

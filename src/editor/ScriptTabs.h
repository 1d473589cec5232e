#pragma once

#include <functional>
#include <vector>

#include <wx/event.h>
#include <wx/weakref.h>

#include "editor/IScriptOwner.h"
#include "window/NodeKey.h"

class IAppFrame;
class wxStyledTextEvent;

// The editor tabs that hold texts of one agent or COB document. The main window owns them; each is known by
// the key of its text. Their document closes them before its own window goes.
class ScriptTabs : public wxEvtHandler, public IScriptOwner {
public:
    // What the tabs ask of their document, and what it hears of them.
    class Document {
    public:
        virtual ~Document() = default;
        virtual wxString GetDocumentPath() const = 0;
        virtual wxString GetTabTitle(const NodeKey& key) const = 0;
        virtual wxString GetUnsavedName() const { return {}; } // empty when its file has all changes
        // As IDocument has them, for one of its texts; the key of none stands for the document itself.
        virtual NamedGame GetGameOfText(const NodeKey& key) const = 0;
        virtual bool MayTextBeFor(const NodeKey&, GameVersion) const { return false; }
        virtual void SetGameOfText(const NodeKey&, const NamedGame&) {}
        virtual bool IsRemoveScript(const NodeKey& key) const = 0;
        virtual std::vector<NodeKey> ListScripts() const = 0;
        virtual wxString LayOutText(const NodeKey& key) const = 0; // as a new tab shows it
        virtual NodeKey NeedRemoveScript(int agent) = 0;           // makes it when there is none
        virtual void OpenTab(const NodeKey& key) = 0;              // or brings it to the front
        // The user saved in a tab, or the document is about to be saved.
        virtual bool StoreText(const NodeKey& key, const wxString& text, wxString& error) = 0;
        virtual void TabEdited() = 0; // its text or its mark of unsaved changes is another one
        virtual void TabClosed() = 0;
    };
    using Choice = std::function<bool(const NodeKey&)>;
    using Store = std::function<bool(const NodeKey& key, const wxString& text, wxString& error)>;

    ScriptTabs(IAppFrame& frame, Document& document) : frame(frame), document(document) {}
    ~ScriptTabs() override;
    ScriptTabs(const ScriptTabs&) = delete;
    ScriptTabs& operator=(const ScriptTabs&) = delete;

    CaosEditorPanel* Find(const NodeKey& key) const; // null when the text has no tab
    bool BringToFront(const NodeKey& key);           // false when the text has no tab
    void Add(CaosEditorPanel* tab, const NodeKey& key);
    int Count() const { return static_cast<int>(tabs.size()); }

    // Texts that their tabs have not saved. `store` gets each of them, also after one was refused; the error
    // is that of the first one, with the title of its tab.
    bool HasUnsaved() const;
    bool StoreUnsaved(const Store& store, wxString& error) const;
    bool StoreUnsaved(wxString& error); // in the document; the tabs still count as modified
    void MarkSaved();

    // The question of each chosen tab with unsaved text. False: the user cancelled, or saving failed.
    bool Confirm(const Choice& isChosen);
    void Close(const Choice& isChosen); // asks nothing and drops unsaved text, the newest tab first
    void CloseAll();

    // After items were added to the document or removed from it: where each text is now.
    void Renumber(const std::function<NodeKey(const NodeKey&)>& newKey);
    void UpdateTitles();

    // For the tabs.
    bool StoreTab(CaosEditorPanel& tab, const wxString& text, wxString& error) override;
    void TabModified(CaosEditorPanel& tab, bool modified) override;
    void TabClosed(CaosEditorPanel& tab) override;
    wxString OwnerPath() const override { return document.GetDocumentPath(); }
    wxString GetUnsavedName() const override { return document.GetUnsavedName(); }
    NamedGame GetIntendedGame(const CaosEditorPanel& tab) const override;
    bool MayBeFor(const CaosEditorPanel& tab, GameVersion game) const override;
    void SetGame(const CaosEditorPanel& tab, const NamedGame& game) override;
    bool IsRemoveScript(const CaosEditorPanel& tab) const override;
    std::vector<std::string> GetInstallingScripts(const CaosEditorPanel& tab) const override;
    CaosEditorPanel* OpenRemoveScript(const CaosEditorPanel& tab) override;

private:
    struct Tab {
        wxWeakRef<CaosEditorPanel> editor;
        NodeKey key;
    };
    const NodeKey* KeyOf(const CaosEditorPanel& tab) const; // null when it is none of these tabs
    NodeKey KeyForGame(const CaosEditorPanel& tab) const;   // of a new tab: that of the document
    std::vector<Tab> ChosenTabs(const Choice& isChosen) const;
    void Close(CaosEditorPanel* tab);
    void OnTextChanged(wxStyledTextEvent& event);
    void AnnounceEdit();

    IAppFrame& frame;
    Document& document;
    std::vector<Tab> tabs; // in the order in which they were opened
};

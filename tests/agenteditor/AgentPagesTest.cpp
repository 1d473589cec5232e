/*
 * Drives the pages of the agent editor without the panel that normally surrounds them: a test
 * opens a page on a sample document, works its controls through events, then compares the document
 * and the labels on screen. Editor stands in for the panel; it owns the document, lends frame,
 * syntax and tabs to the pages, and records what they report back. The fixture owns the window and
 * finds controls by id or label, so the numbers in the tests have to match the ids of the pages.
 * Dialogs are answered by a ModalAnswers object, which must exist before the action that raises
 * them.
 */
#include <gtest/gtest.h>

#include <wx/simplebook.h>
#include <wx/spinctrl.h>
#include <wx/stc/stc.h>
#include <wx/uiaction.h>
#include <wx/wx.h>

#include "agenteditor/AgentNodes.h"
#include "agenteditor/AgentPage.h"
#include "agenteditor/AgentSource.h"
#include "agenteditor/ChunkPage.h"
#include "agenteditor/DependencyPage.h"
#include "agenteditor/DescriptionPage.h"
#include "agenteditor/EggPage.h"
#include "agenteditor/FilePage.h"
#include "agenteditor/PraySourcePage.h"
#include "agenteditor/ScriptPage.h"
#include "agenteditor/StoredFileNames.h"
#include "agenteditor/TagPage.h"
#include "app/AsciiText.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "editor/ScriptTabs.h"
#include "formats/SampleAgents.h"
#include "formats/SampleSprites.h"
#include "support/AppFrameStub.h"
#include "support/FakeEngine.h"
#include "support/ModalAnswers.h"
#include "support/SmallSyntax.h"
#include "support/Waiting.h"
#include "window/Clipboard.h"
#include "window/FieldHistory.h"

namespace {

// Lets ScriptTabs close a tab without a real application frame. TabClosed receives a reference to
// the tab, so it has to run before Destroy. owner must be set before a tab closes, which Editor
// does in its constructor.
struct Frame : AppFrameStub {
    void CloseCaosEditor(CaosEditorPanel* tab) override {
        owner->TabClosed(*tab);
        tab->Destroy();
    }
    IScriptOwner* owner = nullptr;
};

// The panel around the pages: keeps what they tell it.
class Editor : public IAgentEditor, public ScriptTabs::Document {
public:
    // The tests address agents and files by their index here: agent 0 is the pump and agent 1 the
    // egg layer, file 0 a sprite stored compressed, file 2 the catalogue, and file 3 a name with
    // no data, which serves as the empty file. The pointers in frame are filled in before a page
    // or tab can use them.
    Editor() {
        document.agents = {PumpAgent(), EggAgent()};
        document.files = {{"pump.c16", true, Bytes(C16Sprite(c16Lines))},
                          {"norn.gen", false, Bytes("dna")},
                          {"pump.catalogue", false, Bytes("TAG")},
                          {"pump.wav"}};
        document.preservedChunks = {{PackChunkType("GLST"), "list", Bytes("abc")}};
        frame.syntax = &syntax;
        frame.gameConnection = &game;
        frame.owner = &tabs;
    }

    AgentDocument& GetDocument() override { return document; }
    IAppFrame& GetFrame() override { return frame; }
    ScriptTabs& GetTabs() override { return tabs; }
    const CAOSSyntax& GetSyntax(const NodeKey&) const override { return syntax; }
    // Counts the reports rather than setting a flag, so that a test can tell one change from two.
    void MarkModified() override { ++changes; }
    // The label is built from the document at the moment of the call, so a page has to store its
    // edit first and renew the label afterwards.
    void RenewLabel(const NodeKey& key) override { label = AgentNodeLabel(document, key); }
    void RenewRows() override {}
    void AgentsReplaced(const std::vector<AgentBlock>&) override { areReplaced = true; }
    void SourceEdited() override {}
    void SelectKey(const NodeKey& key) override { selected = key; }
    // Goes by the current name of the file, so renaming it in a page can switch the answer. at()
    // throws for a key whose file does not exist.
    bool CanOpenInTab(const NodeKey& key) override {
        return key.kind == AgentNode::File &&
               IsCatalogueName(document.files.at(static_cast<std::size_t>(key.item)).name);
    }
    void OpenInTab(const NodeKey& key) override { opened = key; }

    wxString GetDocumentPath() const override { return ""; }
    wxString GetTabTitle(const NodeKey&) const override { return ""; }
    NamedGame GetGameOfText(const NodeKey&) const override { return {}; }
    bool IsRemoveScript(const NodeKey&) const override { return false; }
    std::vector<NodeKey> ListScripts() const override { return {}; }
    wxString LayOutText(const NodeKey&) const override { return ""; }
    NodeKey NeedRemoveScript(int) override { return {}; }
    void OpenTab(const NodeKey&) override {}
    // Reports success and stores nothing, so text from a tab that turns up in the document was not
    // put there by this call.
    bool StoreText(const NodeKey&, const wxString&, wxString&) override { return true; }
    void TabEdited() override {}
    void TabClosed() override {}

    AgentDocument document;
    CAOSSyntax syntax = SmallSyntax();
    GameConnection game;
    Frame frame;
    // Is built from frame and this object, and therefore declared after frame, as members are
    // constructed in the order of their declaration.
    ScriptTabs tabs{frame, *this};
    int changes = 0;
    wxString label; // the last one that a page renewed
    bool areReplaced = false;
    // Kind -1 equals none of the keys that the tests expect, so a page that reports nothing fails
    // the comparison.
    NodeKey selected{-1};
    NodeKey opened{-1};
};

struct AgenteditorAgentPages : testing::Test {
    // The frame must be visible, because Shows asks IsShownOnScreen, which is false for every
    // child of a hidden window.
    AgenteditorAgentPages() { window->Show(); }
    // The book, its pages and the tabs are children of this window and are deleted along with it,
    // which is why the tests create them with new and never delete them.
    ~AgenteditorAgentPages() override { window->Destroy(); }

    // Selects the new page as it adds it, so that its labels count as shown on screen. The check
    // needs a count of 0 on entry: a test that has caused changes must reset the counter before it
    // opens another page.
    template <typename Page>
    Page& Open(const NodeKey& key) {
        auto* page = new Page(book, editor);
        book->AddPage(page, "", true);
        page->ShowItem(key);
        EXPECT_EQ(editor.changes, 0) << "Showing a page changes nothing.";
        return *page;
    }

    // Gives the item at key an open tab whose text can differ from what the document holds. The
    // counter is reset at the end because Open, which is usually called next, expects it to be 0.
    CaosEditorPanel& OpenTab(const NodeKey& key, const char* text) {
        auto* tab = new CaosEditorPanel(window, &editor.frame, editor.syntax, 1);
        tab->SetTitle("tab");
        tab->control->AppendText(text);
        editor.tabs.Add(tab, key);
        editor.changes = 0;
        return *tab;
    }

    template <typename Control>
    Control& Get(int id) {
        // Searches the window with all its descendants. A missing control and one of the wrong
        // type both end in the exception, which GoogleTest reports as a failed test, so callers
        // can use the reference at once.
        auto* control = dynamic_cast<Control*>(wxWindow::FindWindowById(id, window));
        if (!control) throw std::logic_error("no control " + std::to_string(id));
        return *control;
    }
    // Delivers the event that wxWidgets leaves out when a program, not a user, changes a choice,
    // check box or spin control. It carries only the id and the control, so a handler has to read
    // the new value from the control itself.
    void Send(int id, wxEventType type) {
        wxCommandEvent event(type, id);
        event.SetEventObject(&Get<wxWindow>(id));
        Get<wxWindow>(id).ProcessWindowEvent(event);
    }
    // Works for text fields and combo boxes alike, as both derive from wxTextEntry. No Send is
    // needed here, since SetValue of a text entry raises wxEVT_TEXT on its own.
    void Type(int id, const wxString& text) { dynamic_cast<wxTextEntry&>(Get<wxWindow>(id)).SetValue(text); }
    void Choose(int id, int item) {
        Get<wxChoice>(id).SetSelection(item);
        Send(id, wxEVT_CHOICE);
    }
    void Tick(int id) {
        Get<wxCheckBox>(id).SetValue(!Get<wxCheckBox>(id).GetValue());
        Send(id, wxEVT_CHECKBOX);
    }
    void Press(const char* label) {
        wxWindow* button = wxWindow::FindWindowByLabel(label, window);
        // A failed ASSERT leaves only this helper: the test is marked as failed but carries on
        // behind the call.
        ASSERT_TRUE(button) << label;
        wxCommandEvent event(wxEVT_BUTTON, button->GetId());
        event.SetEventObject(button);
        button->ProcessWindowEvent(event);
    }
    // The text must equal the whole label. False means that no window has the label or that the
    // one found is hidden, so the negative checks accept both.
    bool Shows(const wxString& text) {
        const wxWindow* label = wxWindow::FindWindowByLabel(text, window);
        return label && label->IsShownOnScreen();
    }

    // The lines of the agents' source that an edit has changed, as they read now.
    std::string ChangedLines(const std::function<void()>& edit) {
        // Each line of the new source that did not occur in the old one is followed by "|", so an
        // edit of a single tag gives something like "group DSAG \"new 11101\"|". Lines that vanish
        // are not reported, so a test for a removed tag has to search the source itself. The lines
        // are views into before and after, which must outlive the loop.
        const std::string before = WriteAgentSource(editor.document.agents);
        edit();
        const std::string after = WriteAgentSource(editor.document.agents);
        const auto old = SplitLines(before);
        std::string changed;
        for (const std::string_view line : SplitLines(after))
            if (std::ranges::find(old, line) == old.end()) changed.append(line) += "|";
        return changed;
    }

    Editor editor;
    wxFrame* window = new wxFrame(nullptr, wxID_ANY, "", wxDefaultPosition, {900, 700});
    // Needs window as its parent and so has to be declared after it.
    wxSimplebook* book = new wxSimplebook(window);
};

} // namespace

TEST_F(AgenteditorAgentPages, AnotherAgentIsShownFromTheTop) {
    // Makes the window smaller than the page, so that there is something to scroll; FitInside then
    // works out the scrollable size.
    window->SetClientSize(300, 200);
    auto& page = Open<AgentPage>({AgentNode::Properties, 0});
    page.FitInside();
    page.Scroll(0, 5);
    ASSERT_EQ(page.GetViewStart().y, 5);
    page.TurnTo({AgentNode::Properties, 1});
    EXPECT_EQ(page.GetViewStart().y, 0);
    page.Scroll(0, 5);
    page.TurnTo({AgentNode::Properties, 1});
    EXPECT_EQ(page.GetViewStart().y, 5) << "the same agent stays where it is";
}

TEST_F(AgenteditorAgentPages, EachFieldOfAnAgentEditsItsTag) {
    Open<AgentPage>({AgentNode::Properties, 0});
    const std::pair<int, const char*> texts[] = {{11101, "group DSAG \"new 11101\""},
                                                 {11103, "\"Agent Animation File\" \"new 11103\""},
                                                 {11104, "\"Agent Animation Gallery\" \"new 11104\""},
                                                 {11105, "\"Agent Animation String\" \"new 11105\""},
                                                 {11110, "\"Web Label\" \"new 11110\""},
                                                 {11111, "\"Web URL\" \"new 11111\""},
                                                 {11112, "\"Web Icon\" \"new 11112\""},
                                                 {11113, "\"Web Icon Animation String\" \"new 11113\""}};
    // Comparing with exactly one line also proves that an edit leaves the other tags alone. Typing
    // 11101 into the first field, for example, may change only the group line.
    for (const auto& [id, line] : texts) {
        EXPECT_EQ(ChangedLines([&, id = id] { Type(id, wxString::Format("new %d", id)); }),
                  std::string(line) + "|");
    }
    EXPECT_EQ(editor.label, "DSAG: new 11101");

    const std::pair<int, const char*> numbers[] = {{11107, "\"Agent Sprite First Image\" 77"},
                                                   {11109, "\"Agent Bioenergy Value\" 77"},
                                                   {11115, "\"Web Icon Base\" 77"}};
    for (const auto& [id, line] : numbers) {
        EXPECT_EQ(ChangedLines([&, id = id] {
                      Get<wxSpinCtrl>(id).SetValue(77);
                      Send(id, wxEVT_TEXT);
                  }),
                  std::string(line) + "|");
        // The check box of an optional number has the id just below its spin control, such as
        // 11106 for 11107. Clearing it disables the number and takes the line out of the source;
        // ticking it again brings the line back with 77, so the number survives being switched
        // off.
        Tick(id - 1);
        EXPECT_FALSE(Get<wxSpinCtrl>(id).IsEnabled());
        EXPECT_EQ(WriteAgentSource(editor.document.agents).find(line), std::string::npos);
        EXPECT_EQ(ChangedLines([&, id = id] { Tick(id - 1); }), std::string(line) + "|");
    }

    // The type is part of the label, so choosing another one has to renew the label as well as the
    // document.
    Choose(11102, 2);
    EXPECT_EQ(editor.document.agents[0].type, AgentType::CVAG);
    EXPECT_EQ(editor.label, "CVAG: new 11101");
}

TEST_F(AgenteditorAgentPages, EachFieldOfAnEggLayerEditsItsTag) {
    Open<EggPage>({AgentNode::Properties, 1});
    const std::pair<int, const char*> texts[] = {{11128, "group EGGS \"new 11128\""},
                                                 {11129, "\"Genetics File\" \"new 11129\""},
                                                 {11130, "\"Mother Genetics File\" \"new 11130\""},
                                                 {11131, "\"Father Genetics File\" \"new 11131\""},
                                                 {11132, "\"Egg Glyph File\" \"new 11132\""},
                                                 {11133, "\"Egg Gallery male\" \"new 11133\""},
                                                 {11134, "\"Egg Glyph File 2\" \"new 11134\""},
                                                 {11135, "\"Egg Gallery female\" \"new 11135\""},
                                                 {11136, "\"Egg Animation String\" \"new 11136\""}};
    for (const auto& [id, line] : texts) {
        EXPECT_EQ(ChangedLines([&, id = id] { Type(id, wxString::Format("new %d", id)); }),
                  std::string(line) + "|");
    }
    // The suggestions come from the bundled files, with endings as the tag needs them: norn.gen is
    // offered as "norn" and pump.c16 as a gallery "pump", but a glyph file keeps its full name.
    // The texts typed above have not been added to the lists.
    const auto names = [&](int id) { return Get<wxComboBox>(id).GetStrings(); };
    EXPECT_EQ(names(11129), wxArrayString(1, std::data({wxString("norn")})));
    EXPECT_EQ(names(11132), wxArrayString(1, std::data({wxString("pump.c16")})));
    EXPECT_EQ(names(11135), wxArrayString(1, std::data({wxString("pump")})));
}

TEST_F(AgenteditorAgentPages, AgentsOfSeaMonkeysStayAmongThemselves) {
    // Set before the page opens, because the types on offer depend on the type the agent already
    // has.
    editor.document.agents[0].type = AgentType::MONK;
    Open<AgentPage>({AgentNode::Properties, 0});
    const auto& choice = Get<wxChoice>(11102);
    EXPECT_EQ(choice.GetCount(), 4u);
    EXPECT_EQ(choice.GetStringSelection(), "MONK (Sea-Monkeys monkey)");
}

TEST_F(AgenteditorAgentPages, NamesTakeOneLineOfStorableText) {
    Open<AgentPage>({AgentNode::Properties, 0});
    Type(11101, "two\nlines");
    EXPECT_EQ(editor.document.agents[0].chunkName, "twolines");
    // The first name was a real change and has been counted, so the counter starts afresh for the
    // text that must be refused.
    editor.changes = 0;
    ModalAnswers answers{wxID_OK};
    Type(11111, L"\u4e2d");
    // Lets pending events run, so that the refusal is over before the field is compared. Both the
    // field and the document must then have the old address again.
    wxYield();
    EXPECT_EQ(editor.document.agents[0].webUrl, "example.org");
    EXPECT_EQ(Get<wxTextCtrl>(11111).GetValue(), "example.org");
    EXPECT_EQ(editor.changes, 0);
}

TEST_F(AgenteditorAgentPages, ALineBreakBehindANameLeavesItsUndo) {
    // Called for its effect alone, ahead of the page, so that the history exists before the name
    // field takes the focus.
    FieldHistory::Get();
    Open<AgentPage>({AgentNode::Properties, 0});
    auto& name = Get<wxTextCtrl>(11101);
    name.SetFocus();
    ASSERT_TRUE(WaitUntil([&] { return FieldHistory::Get().Undo(name); })); // it follows the field
    const wxString before = name.GetValue();
    name.SetValue("new");
    // The page drops the line break again, and that correction must not become an undo step: a
    // single Undo has to lead from "new" straight to the text before it.
    name.AppendText("\n");
    EXPECT_EQ(name.GetValue(), "new");
    FieldHistory::Get().Undo(name);
    EXPECT_EQ(name.GetValue(), before);
}

TEST_F(AgenteditorAgentPages, APasteThatTheGamesCannotStoreLeavesTheDescription) {
    editor.document.agents[0].descriptions[0].text = "a red\r\nball";
    Open<DescriptionPage>({AgentNode::Description, 0, 0});
    auto& text = Get<wxTextCtrl>(11117);
    // Replaces the characters from..to by way of the real clipboard, then waits, as the paste and
    // the reaction of the page may need the event loop. A range of 0 to -1 covers the whole text.
    const auto pasteOver = [&](long from, long to, const wxString& pasted) {
        CopyToClipboard(pasted);
        text.SetSelection(from, to);
        text.Paste();
        Wait(100);
    };
    ModalAnswers answers{wxID_OK};
    // In "a red\nball" the range 2 to 5 is "red". The narrow space U+202F cannot be stored, so the
    // whole paste is undone, and the cursor ends at 5, behind the word that was selected.
    pasteOver(2, 5, L"rouge\u202F!");
    EXPECT_EQ(text.GetValue(), "a red\nball");
    EXPECT_EQ(text.GetInsertionPoint(), 5);
    EXPECT_EQ(editor.document.agents[0].descriptions[0].text, "a red\r\nball");
    EXPECT_EQ(editor.changes, 0);

    // The field works with "\n" while the document has "\r\n", so the pasted break and the old one
    // must both be stored as "\r\n". Replacing a selection takes a deletion and an insertion, yet
    // has to count as one change.
    pasteOver(2, 5, "big\r\nred");
    EXPECT_EQ(editor.document.agents[0].descriptions[0].text, "a big\r\nred\r\nball")
        << "as its line ends are";
    EXPECT_EQ(editor.changes, 1);
    // After this step the description has no line break left from which its style could be told.
    // The next paste must still be stored with "\r\n".
    pasteOver(0, -1, "ball");
    pasteOver(0, -1, "a\nball");
    EXPECT_EQ(editor.document.agents[0].descriptions[0].text, "a\r\nball");
}

TEST_F(AgenteditorAgentPages, EachLanguageHasOneDescription) {
    Open<DescriptionPage>({AgentNode::Description, 0, 1});
    Type(11117, "Neu");
    EXPECT_EQ(editor.label, "German: Neu");
    Choose(11116, 4);
    EXPECT_EQ(editor.label, "Italian: Neu");
    ModalAnswers answers{wxID_OK};
    // Language 0 is taken by the other description of the agent. The page has to put the choice
    // back to 4, or it would show a language that the document does not have.
    Choose(11116, 0);
    EXPECT_EQ(answers.messages[0],
              "This agent already has a description in English. Choose a different language.");
    EXPECT_EQ(Get<wxChoice>(11116).GetSelection(), 4);
    EXPECT_EQ(editor.document.agents[0].descriptions[1].language, 4u);
}

TEST_F(AgenteditorAgentPages, ADependencyShowsItsFile) {
    Open<DependencyPage>({AgentNode::Dependency, 0, 0});
    EXPECT_TRUE(Shows("Preview: pump.c16"));
    EXPECT_TRUE(Shows("Frame 0  (3x2)"));
    Press("Jump to File");
    EXPECT_EQ(editor.selected, (NodeKey{AgentNode::File, 0, 0}));
    Choose(11119, 7);
    EXPECT_EQ(editor.label, "pump.c16 (Creatures)");
    // The bundled file is called pump.c16 and no game is connected, so the new spelling finds
    // nothing. The old frame must disappear along with the preview title.
    Type(11118, "PUMP.c16");
    EXPECT_EQ(editor.label, "PUMP.c16 (Creatures)");
    EXPECT_TRUE(
        Shows("No preview for 'PUMP.c16'. Bundle the file with the agent or connect to a game that has it."));
    EXPECT_FALSE(Shows("Frame 0  (3x2)"));
    Type(11118, "");
    EXPECT_TRUE(Shows("No file referenced."));
}

TEST_F(AgenteditorAgentPages, ADependencyIsShownFromTheConnectedGame) {
    const FakeEngine engine;
    std::filesystem::create_directories(engine.Folder() / "Images");
    std::ofstream(engine.Folder() / "machine.cfg")
        << "\"Game Name\" \"Docking Station\"\n\"Images Directory\" Images\n";
    // The stream is a temporary and closes at the end of the statement, so the file is complete
    // before the page reads it. Its capital letter differs from the dependency "theirs.s16" on
    // purpose of the check: the page must find it and show the path as it is on disk.
    std::ofstream(engine.Folder() / "Images/Theirs.s16") << S16Sprite();
    ASSERT_TRUE(editor.game.Connect(GameVersion::C3));
    editor.document.agents[0].dependencies = {{"theirs.s16", 2}};
    Open<DependencyPage>({AgentNode::Dependency, 0, 0});
    EXPECT_TRUE(Shows("Preview: theirs.s16\nPreviewing from the connected game (not in this bundle):\n" +
                      wxString((engine.Folder() / "Images/Theirs.s16").string())));
    EXPECT_TRUE(Shows("S16  2 frames  (28 bytes)"));
    // Another category means another place to look in the game, so the preview must go although
    // the name is unchanged.
    Choose(11119, 0);
    EXPECT_FALSE(Shows("S16  2 frames  (28 bytes)"));
}

TEST_F(AgenteditorAgentPages, AFileTakesItsDependenciesAlong) {
    Open<FilePage>({AgentNode::File, 0, 0});
    EXPECT_TRUE(Shows("32 bytes"));
    EXPECT_TRUE(Shows("C16  1 frame  (32 bytes)"));
    EXPECT_FALSE(Get<wxButton>(11123).IsShown());
    // The ending decides what the page offers: Editor lets a catalogue open in a tab, so the
    // button appears, and the sprite preview disappears.
    Type(11124, "pump.catalogue");
    EXPECT_TRUE(Get<wxButton>(11123).IsShown());
    EXPECT_FALSE(Shows("C16  1 frame  (32 bytes)"));
    Type(11124, "pipe.c16");
    EXPECT_EQ(editor.label, "FILE: pipe.c16 (32 bytes)");
    // The dependency has followed the file through both renames, so it still points to it.
    EXPECT_EQ(editor.document.agents[0].dependencies[0].name, "pipe.c16");
    // Plants a packed copy, so that the last check can tell whether clearing the box throws it
    // away. Kept, it would no longer fit a file that is to be stored uncompressed.
    editor.document.files[0].data.SetPacked({1});
    // The box is found by its label and given an id, as Tick looks controls up by id. It starts
    // ticked because the first file is compressed.
    wxWindow::FindWindowByLabel("Store compressed (zlib)", window)->SetId(1);
    Tick(1);
    EXPECT_FALSE(editor.document.files[0].compressed);
    EXPECT_TRUE(editor.document.files[0].data.Packed().empty());
}

TEST_F(AgenteditorAgentPages, ATextFileOpensInATab) {
    FilePage& page = Open<FilePage>({AgentNode::File, 0, 2});
    Press("Open in Editor Tab");
    EXPECT_EQ(editor.opened, (NodeKey{AgentNode::File, 0, 2}));
    // Changes the data behind the page's back, from 3 bytes to 4; RefreshItem has to read the
    // document again.
    editor.document.files[2].data = Bytes("TAGS");
    page.RefreshItem();
    EXPECT_TRUE(Shows("4 bytes"));

    page.ShowItem({AgentNode::File, 0, 3});
    EXPECT_TRUE(Shows("This file is empty. To replace it, remove it and add the file again."));
    // Must be in place before the press, as a modal dialog without an answer would hold up the
    // test.
    ModalAnswers answers{wxID_OK};
    Press("Export to file...");
}

TEST_F(AgenteditorAgentPages, AScriptIsLaidOutForReading) {
    ScriptPage& page = Open<ScriptPage>({AgentNode::RemoveScript, 0});
    EXPECT_TRUE(Shows("Pump - Remove Script (read-only preview)"));
    // There is no install script at this index, and the page has to say so instead of reading past
    // the list.
    page.ShowItem({AgentNode::InstallScript, 0, 2});
    EXPECT_TRUE(Shows("(missing)"));
    page.ShowItem({AgentNode::InstallScript, 0, 1});
    Press("Open in Editor Tab");
    EXPECT_EQ(editor.opened, (NodeKey{AgentNode::InstallScript, 0, 1}));
}

TEST_F(AgenteditorAgentPages, ATagHasANameAndAValueOfItsKind) {
    // Is larger than a spin control can hold, so the page shows the largest int, 2147483647. Open
    // checks that showing this does not write the smaller number back.
    editor.document.agents[0].customIntTags[0].value = 4000000000;
    TagPage& page = Open<TagPage>({AgentNode::IntTag, 0, 0});
    EXPECT_EQ(Get<wxSpinCtrl>(11127).GetValue(), 2147483647);
    EXPECT_FALSE(Get<wxTextCtrl>(11126).IsShown());
    // The agent already has a tag of this name, so the page has to warn. The warning belongs to
    // the item and must be gone once another tag is shown.
    Type(11125, "Agent Type");
    EXPECT_TRUE(Shows("Warning: Duplicate tag name - engine only reads the first match."));
    Get<wxSpinCtrl>(11127).SetValue(3);
    Send(11127, wxEVT_TEXT);
    EXPECT_EQ(editor.label, "(int) Agent Type = 3");

    page.ShowItem({AgentNode::StringTag, 0, 0});
    EXPECT_FALSE(Get<wxSpinCtrl>(11127).IsShown());
    EXPECT_FALSE(Shows("Warning: Duplicate tag name - engine only reads the first match."));
    Type(11126, "no");
    Type(11125, "");
    EXPECT_EQ(editor.label, "(str)  = 'no'");
    EXPECT_TRUE(Shows("Warning: Empty tag name - engine cannot look this up."));
}

TEST_F(AgenteditorAgentPages, ATextThatIsTooLongForItsFieldIsNotCut) {
    std::string& value = editor.document.agents[0].customStringTags[0].value;
    // Both this value and the later "two\nlines" contain a line break, so it is the length that
    // makes the difference: the long value must survive typing in the field, the short one is
    // replaced.
    const std::string whole = std::string(70000, 't') + "\nend";
    value = whole;
    TagPage& page = Open<TagPage>({AgentNode::StringTag, 0, 0});
    Type(11126, "typed");
    EXPECT_EQ(value, whole);
    value = "two\nlines";
    page.ShowItem({AgentNode::StringTag, 0, 0});
    Type(11126, "typed");
    EXPECT_EQ(value, "typed");
}

TEST_F(AgenteditorAgentPages, OtherChunksAreDumped) {
    Open<ChunkPage>({AgentNode::OtherChunk});
    EXPECT_TRUE(Shows("Type: GLST"));
    EXPECT_TRUE(Shows("Name: list"));
    EXPECT_TRUE(Shows("Size: 3 bytes (uncompressed on disk)"));
}

TEST_F(AgenteditorAgentPages, TheSourceReplacesTheAgents) {
    // Gives the document an order of chunks that refers to agents by index. Applying replaces the
    // agents, so the order must be empty afterwards.
    editor.document.chunkOrder = {{ChunkKind::Agent, 1}};
    Open<PraySourcePage>({});
    auto* source = static_cast<wxStyledTextCtrl*>(book->GetCurrentPage()->GetChildren()[0]);
    EXPECT_TRUE(Shows("4 bundled files preserved on Apply"));
    Press("Apply Changes");
    EXPECT_TRUE(Shows("No changes to apply."));

    wxString text = source->GetValue();
    text.Replace("\"Mine\" 5", "\"Mine\" 6");
    // The é takes two bytes in UTF-8, and the editor control counts positions in bytes. A position
    // counted in characters would come out one short of the end of "nonsense", which lies just
    // before the last line break.
    source->ChangeValue(L"# caf\u00e9\n" + text + "nonsense\n");
    Press("Apply Changes");
    EXPECT_EQ(editor.changes, 0);
    EXPECT_EQ(source->GetCurrentPos(), source->GetLength() - 1) << "behind the mistake";

    source->ChangeValue(text);
    Press("Apply Changes");
    EXPECT_TRUE(Shows("Applied 2 agent blocks."));
    EXPECT_EQ(editor.document.agents[0].customIntTags[0].value, 6u);
    EXPECT_EQ(editor.document.files.size(), 4u);
    EXPECT_TRUE(editor.document.chunkOrder.empty());
    EXPECT_TRUE(editor.areReplaced);
}

TEST_F(AgenteditorAgentPages, AKeyLeadsFromTheSourceToItsButtons) {
    auto& page = Open<PraySourcePage>({});
    page.GetChildren()[0]->SetFocus();
    Wait(100);
    // Simulates a real key press, which goes to whichever window has the focus; hence the wait
    // before it. The key must move on to the button and not put a tab into the source.
    wxUIActionSimulator().Char(WXK_TAB);
    EXPECT_TRUE(WaitUntil([] {
        wxWindow* focused = wxWindow::FindFocus();
        return focused && focused->GetLabel() == "Apply Changes";
    }));
}

TEST_F(AgenteditorAgentPages, TheSourceKeepsWhatWasTypedAndOverwritesNothingUnasked) {
    auto& page = Open<PraySourcePage>({});
    auto* source = static_cast<wxStyledTextCtrl*>(page.GetChildren()[0]);
    // The reference stays valid through the test because no Apply goes through, so the agents are
    // not replaced.
    AgentBlock& agent = editor.document.agents[0];
    agent.scripts[0] = "inst * stored from its tab";
    page.RefreshItem();
    EXPECT_TRUE(source->GetValue().Contains("stored from its tab"));

    // From here on the text has edits of its own, so neither ShowItem nor RefreshItem may generate
    // it anew, even when the agents change underneath.
    source->AppendText("# typed");
    EXPECT_TRUE(Shows("Not applied yet."));
    page.DocumentSaved();
    EXPECT_TRUE(Shows("The file was saved without the changes in this text. Apply them first."));
    page.ShowItem({});
    EXPECT_TRUE(source->GetValue().EndsWith("# typed"));
    agent.scripts[0] = "inst * newer";
    page.RefreshItem();
    EXPECT_TRUE(source->GetValue().EndsWith("# typed"));
    ModalAnswers answers{wxID_NO};
    Press("Apply Changes");
    EXPECT_EQ(answers.messages.at(0),
              "The agents have changed since this text was made. Apply it and lose those changes?");
    EXPECT_EQ(agent.scripts[0], "inst * newer");
    {
        // Answers in place of the outer object until the block ends. A refused Regenerate must
        // leave the typed text alone.
        const ModalAnswers keep{wxID_NO};
        Press("Regenerate");
        EXPECT_TRUE(source->GetValue().EndsWith("# typed"));
    }
    const ModalAnswers lose{wxID_YES};
    Press("Regenerate");
    EXPECT_TRUE(source->GetValue().Contains("newer"));
    source->AppendText("# typed");
    source->Undo();
    Press("Regenerate"); // nothing to ask about
}

TEST_F(AgenteditorAgentPages, OpenTabsShowTheirTextAndGoWithTheOldAgents) {
    OpenTab({AgentNode::InstallScript, 0, 1}, "typed");
    CaosEditorPanel& catalogue = OpenTab({AgentNode::File, 0, 2}, "TAG");
    auto& script = Open<ScriptPage>({AgentNode::InstallScript, 0, 1});
    // The page has to show what is in the open tab, not the script stored in the document. Its
    // text control is its last child.
    EXPECT_EQ(static_cast<wxTextCtrl*>(script.GetChildren().GetLast()->GetData())->GetValue(), "typed");

    Open<PraySourcePage>({});
    auto* source = static_cast<wxStyledTextCtrl*>(book->GetCurrentPage()->GetChildren()[0]);
    source->AppendText("# new");
    {
        ModalAnswers answers{wxID_NO};
        Press("Apply Changes");
        EXPECT_EQ(answers.messages[0], "Apply the PRAY source edits and close 2 related editor tabs? Unsaved "
                                       "changes in them will be lost.");
        EXPECT_TRUE(Shows("Apply cancelled."));
    }
    // A character that cannot be stored has to stop Apply even after a yes: both tabs stay open
    // and the agents are not replaced, so nothing typed is lost.
    catalogue.control->AppendText(L" \u4e2d");
    {
        ModalAnswers answers{wxID_YES};
        Press("Apply Changes");
        EXPECT_EQ(editor.tabs.Count(), 2);
        EXPECT_FALSE(editor.areReplaced);
    }
    catalogue.control->SetText("TAG \"a\"");
    ModalAnswers answers{wxID_YES};
    Press("Apply Changes");
    EXPECT_EQ(editor.tabs.Count(), 0);
    EXPECT_TRUE(editor.areReplaced);
    EXPECT_EQ(Text(editor.document.files[2].data), "TAG \"a\"")
        << "The files stay, and what was typed into them.";
}

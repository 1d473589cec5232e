/*
 * Checks how the main window treats its documents when it knows them only through IDocument: file
 * commands, closing, and documents that cannot be made. A toy document appends a word to the
 * fixture's string for the calls under test, and the tests compare that string after a command.
 * Since the words pile up, TakeEvents empties the string, so that a comparison covers only what
 * came after the previous one. Every test runs once with child windows and once docked.
 */
#include <wx/testing.h>

#include "app/CommandIds.h"
#include "support/MainWindowTest.h"
#include "support/TestFolder.h"
#include "window/IDocument.h"
#include "window/MdiChildFrame.h"

namespace {

// A document as other kinds are. Its events go to a list that outlives it.
class OtherDocument : public wxPanel, public IDocument {
public:
    OtherDocument(wxWindow* parent, DocumentKind kind, std::string& events)
        : wxPanel(parent), kind(kind), events(events) {}

    DocumentKind GetKind() const override { return kind; }
    wxWindow* GetPanel() override { return this; }
    wxString GetDocumentTitle() const override { return modified ? "toy *" : "toy"; }
    bool LoadFile(const wxString&, wxString&) override { return true; }
    wxString GetDocumentPath() const override { return "/toy"; }
    std::vector<DocumentFile> GetFiles() const override { return {{"/toy", {}}}; }
    bool IsModified() const override { return modified; }
    // A shader is the one kind that says no here; the test of the passed-over shader rests on it.
    bool UsesFileMenu() const override { return kind != DocumentKind::Shader; }
    // Save All passes false, so the two words tell which command led here.
    void Save(bool mayAsk) override { events += mayAsk ? "save " : "save all "; }
    void SaveAs() override { events += "save as "; }
    void Reload(bool) override { events += "reload "; }
    // The question is noted even when the answer is no, so a refused close still leaves "ask "
    // without "close ".
    bool ConfirmClose() override {
        events += "ask ";
        return mayClose;
    }
    void CameToFront() override { events += "front "; }
    void WindowWillClose() override { events += "close "; }
    void MarkModified() override { modified = true; }

    const DocumentKind kind;
    std::string& events;
    bool modified = false;
    bool mayClose = true;
};

class Documents : public MainWindowTest, public testing::WithParamInterface<Layout> {
protected:
    Documents() : MainWindowTest(GetParam()) {}

    // The frame supplies the parent, so the document is built in a callback and handed out through
    // the captured local. The callback must therefore run before Add returns.
    OtherDocument* Add(DocumentKind kind) {
        OtherDocument* made = nullptr;
        frame->AddDocument(
            [&](wxWindow* parent, int) { return made = new OtherDocument(parent, kind, events); }, true);
        Settle();
        return made;
    }
    std::string TakeEvents() { return std::exchange(events, ""); }
    // Asks as wxWidgets does when it updates a menu. The event starts out disabled, so a command
    // that no handler enables counts as disabled.
    bool IsEnabled(int command) {
        wxUpdateUIEvent event(command);
        frame->ProcessWindowEvent(event);
        return event.GetEnabled();
    }

    std::string events;
};

// The layout becomes part of the test's name, which GoogleTest allows only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(FrameLayout, Documents, testing::Values(ChildWindows, Docked),
                         [](const auto& layout) {
                             return std::string(layout.param == Docked ? "Docked" : "ChildWindows");
                         });

} // namespace

TEST_P(Documents, TheFileMenuServesAllKinds) {
    OtherDocument* document = Add(DocumentKind::Cob);
    frame->NewCaosScript("script", true);
    // With child windows the script is listed before the toy although it was opened later, so the
    // toy has index 1 there and 0 when docked.
    const bool byKind = GetParam() == ChildWindows;
    EXPECT_EQ(OpenTitles(), byKind ? "script;toy;" : "toy;script;");
    TakeEvents();
    frame->ActivateDocument(byKind ? 1 : 0);
    Settle();
    EXPECT_EQ(TakeEvents(), "front ");
    for (const int command : {CommandId::FileSave, CommandId::FileSaveAs, CommandId::FileReload})
        Choose(command);
    EXPECT_EQ(TakeEvents(), "save save as reload ");
    EXPECT_TRUE(IsEnabled(CommandId::FileReload));
    // The toy is unmodified the first time and modified the second, so two Save All commands leave
    // a single "save all ".
    Choose(CommandId::FileSaveAll);
    document->modified = true;
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(TakeEvents(), "save all ");

    // A document that refuses keeps its window, and it also keeps the whole program open when the
    // main window is closed by force: one question for each attempt.
    document->mayClose = false;
    Choose(CommandId::FileClose);
    frame->Close(true); // without a veto
    Settle();
    ASSERT_TRUE(frame);
    EXPECT_EQ(TakeEvents(), "ask ask ");
    document->mayClose = true;
    Choose(CommandId::FileClose);
    EXPECT_EQ(TakeEvents(), "ask close ");
    EXPECT_EQ(OpenTitles(), "script;");
}

// Commands for the document in front must not reach a shader, whereas Save All and Close All
// include it.
TEST_P(Documents, TheFileMenuPassesOverShaders) {
    OtherDocument* shader = Add(DocumentKind::Shader);
    TakeEvents();
    EXPECT_FALSE(IsEnabled(CommandId::FileSave));
    for (const int command :
         {CommandId::FileSave, CommandId::FileSaveAs, CommandId::FileReload, CommandId::FileClose})
        Choose(command);
    EXPECT_EQ(TakeEvents(), "");
    shader->modified = true;
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(TakeEvents(), "save all ");
    Choose(CommandId::FileCloseAll);
    EXPECT_EQ(TakeEvents(), "ask close ");
    EXPECT_EQ(frame->GetDocumentCount(), 0);
    EXPECT_EQ(frame->NewCaosScript("", true)->GetCaption(), "Untitled 1"); // the first script, all the same
}

// A script without an origin has nothing to reload from. An origin in a bootstrap folder is enough
// for Reload, but not for the comparison with the saved text.
TEST_P(Documents, AScriptThatIsPartOfAFileCanBeReloadedToo) {
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    EXPECT_FALSE(IsEnabled(CommandId::FileReload));
    ScriptOrigin origin;
    origin.kind = ScriptOrigin::BootstrapFolder;
    origin.path = "/creator.cos";
    editor->SetOrigin(origin);
    EXPECT_TRUE(IsEnabled(CommandId::FileReload));
    EXPECT_FALSE(IsEnabled(CommandId::ToolsCompareWithSaved));
}

TEST_P(Documents, ANarrowWindowHasRoomForAllButtons) {
    const TestFolder folder;
    // Scaled by FromDIP, so the window is equally narrow on screens of higher density.
    frame->SetSize(frame->FromDIP(wxSize(720, 600)));
    Choose(CommandId::FileNewShader);
    frame->OpenFile(folder.Write("1.patch", "add 2 3 4 10\r\ninst\r\nendm\r\n"));
    Settle();
    ASSERT_EQ(frame->GetDocumentCount(), 2);
    for (int i = 0; i < 2; ++i) {
        // Each document is brought to the front and settled first, so that its buttons are
        // measured in their final layout.
        frame->ActivateDocument(i);
        Settle();
        const wxWindow* panel = frame->GetDocument(i)->GetPanel();
        for (const wxWindow* child : panel->GetChildren()) {
            // Only buttons directly on the panel are measured. Contains wants the whole button
            // inside, so one that is cut off fails too.
            if (!dynamic_cast<const wxButton*>(child)) continue;
            EXPECT_TRUE(wxRect(panel->GetClientSize()).Contains(child->GetRect())) << child->GetLabel();
        }
    }
}

TEST_P(Documents, WhatCannotBeOpenedLeavesNoWindow) {
    CaosEditorPanel* first = frame->NewCaosScript("", true);
    frame->NewCaosScript("", true);
    // The first script goes in front so that a fallback to the one opened last would be noticed.
    frame->ActivateCaosChild(first);
    frame->AddDocument([](wxWindow*, int) { return nullptr; }, true);
    Settle();
    EXPECT_EQ(frame->GetDocumentCount(), 2);
    EXPECT_EQ(frame->GetActiveCaosEditor(), first);
}

TEST_P(Documents, AnUnansweredQuestionKeepsTheChildWindow) {
    // Docked documents have no child window to close.
    if (GetParam() == Docked) return;
    OtherDocument* document = Add(DocumentKind::Agent);
    MdiChildFrame* window = MdiChildFrame::Around(document);
    EXPECT_EQ(window->GetPosition(), wxPoint(0, 0));
    // Three quarters of the room: an area 1000 wide gives a window 750 wide.
    EXPECT_EQ(window->GetSize(), window->GetParent()->GetClientSize() * 3 / 4);
    document->mayClose = false;
    // Even a forced close has to respect the document's refusal.
    window->Close(true);
    EXPECT_EQ(frame->GetDocumentCount(), 1);
    document->mayClose = true;
    window->Close();
    EXPECT_EQ(frame->GetDocumentCount(), 0);
}

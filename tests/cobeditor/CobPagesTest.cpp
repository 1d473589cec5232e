/*
 * Puts single pages of the COB editor into a bare window, works their controls with events sent by
 * hand and checks the document behind them. Editor owns that document and records what a page
 * reports: changes, renewed labels and removals. A page loads its controls in ShowItem, so a test
 * changes the document before Show or calls ShowItem again afterwards. Controls are found by label
 * or by their order on the page, and both are thus part of what is tested.
 */
#include <filesystem>
#include <fstream>

#include <wx/simplebook.h>
#include <wx/spinctrl.h>
#include <wx/wx.h>

#include "DataDirectoryManager.h"
#include "caos/CAOSSyntax.h"
#include "cobeditor/CobAgentPage.h"
#include "cobeditor/CobAuthorPage.h"
#include "cobeditor/CobEmbeddedFilesPage.h"
#include "cobeditor/CobFilePage.h"
#include "cobeditor/CobNodes.h"
#include "cobeditor/CobPicturePage.h"
#include "cobeditor/CobRequiredFilesPage.h"
#include "cobeditor/PumpCob.h"
#include "connection/GameConnection.h"
#include "editor/ScriptTabs.h"
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "formats/SampleSprites.h"
#include "support/AppFrameStub.h"
#include "support/FileDialogAnswer.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

namespace {

// The panel around the pages: keeps what they tell it.
class Editor : public ICobEditor, public ScriptTabs::Document {
public:
    // The frame keeps a plain pointer to the connection. The connection is declared before the
    // frame and so outlives it.
    Editor() { frame.gameConnection = &game; }

    CobDocument& GetDocument() override { return document; }
    wxString GetCobPath() const override { return path; }
    IAppFrame& GetFrame() override { return frame; }
    ScriptTabs& GetTabs() override { return tabs; }
    const CAOSSyntax& GetSyntax() const override { return syntax; }
    void MarkModified() override { ++changes; }
    void RenewLabel(const NodeKey& key) override { label = CobNodeLabel(document, key); }
    void OpenInTab(const NodeKey&) override {}
    // Adds a file without asking. The returned index 2 is right only for the first agent, which
    // starts with two required files.
    std::optional<NodeKey> AskForRequiredFile(int agent) override {
        document.agents[static_cast<std::size_t>(agent)].requiredFiles.push_back({CobSound, "more.wav"});
        return NodeKey{CobNode::RequiredFile, agent, 2};
    }
    // Only notes the key and leaves the document alone, so a test can see what the page wanted
    // removed.
    std::optional<NodeKey> Remove(const NodeKey& key) override { return removed = key; }
    void ChooseEmbeddedFile() override {}

    wxString GetDocumentPath() const override { return path; }
    wxString GetTabTitle(const NodeKey&) const override { return ""; }
    NamedGame GetGameOfText(const NodeKey&) const override { return {}; }
    bool IsRemoveScript(const NodeKey&) const override { return false; }
    std::vector<NodeKey> ListScripts() const override { return {}; }
    wxString LayOutText(const NodeKey&) const override { return ""; }
    NodeKey NeedRemoveScript(int) override { return {}; }
    void OpenTab(const NodeKey&) override {}
    bool StoreText(const NodeKey&, const wxString&, wxString&) override { return true; }
    void TabEdited() override {}
    void TabClosed() override {}

    CobDocument document = PumpCob();
    wxString path;
    GameConnection game;
    AppFrameStub frame;
    CAOSSyntax syntax;
    // Takes references to the frame and to this object, so it has to be declared after the frame.
    ScriptTabs tabs{frame, *this};
    int changes = 0;
    wxString label; // the last one that a page renewed
    // No row has kind -1, so this value means that nothing was removed yet.
    NodeKey removed{-1};
};

struct CobeditorCobPages : testing::Test {
    CobeditorCobPages() { window->Show(); }
    // wxWidgets wants top-level windows closed with Destroy and not deleted. The pages are
    // children of this window and go with it.
    ~CobeditorCobPages() override { window->Destroy(); }

    // The window owns the new page, so nobody deletes it. The reference is good for the rest of
    // the test.
    template <typename Page>
    Page& Show(const NodeKey& key) {
        auto* page = new Page(window, editor);
        page->ShowItem(key);
        return *page;
    }
    // Looks at direct children only and keeps their order, on which the indexes used in the tests
    // depend. Controls of derived classes are found too.
    template <typename Control>
    static std::vector<Control*> All(const wxWindow& page) {
        std::vector<Control*> controls;
        for (wxWindow* child : page.GetChildren())
            if (auto* control = dynamic_cast<Control*>(child)) controls.push_back(control);
        return controls;
    }
    // Finds hidden controls as well, so tests check IsShown where it matters. If none matches, it
    // records a failure and returns the first control, which lets the test run on; a call without
    // using the result is thus a check by itself.
    static wxControl& Labelled(const wxWindow& page, const char* label) {
        for (auto* control : All<wxControl>(page))
            if (control->GetLabelText() == label) return *control;
        ADD_FAILURE() << label;
        return *All<wxControl>(page)[0];
    }
    // SetValue sends no event, so the box is switched first and the event sent after it, in the
    // order a handler would see with a real click.
    static void Click(const wxWindow& page, const char* label) {
        wxControl& control = Labelled(page, label);
        auto* checkBox = dynamic_cast<wxCheckBox*>(&control);
        if (checkBox) checkBox->SetValue(!checkBox->GetValue());
        wxCommandEvent event(checkBox ? wxEVT_CHECKBOX : wxEVT_BUTTON, control.GetId());
        event.SetEventObject(&control);
        control.ProcessWindowEvent(event);
    }
    // The event carries no number, so the page has to read the value from the control, which must
    // be set first.
    static void SetNumber(wxSpinCtrl& spin, int value) {
        spin.SetValue(value);
        wxSpinEvent event(wxEVT_SPINCTRL, spin.GetId());
        spin.ProcessWindowEvent(event);
    }
    // The whole document as it would be saved, which shows a change in any stored field at once.
    std::string File() {
        std::vector<std::uint8_t> bytes;
        wxString error;
        EXPECT_TRUE(WriteCob(editor.document, bytes, error)) << error;
        return Text(bytes);
    }

    wxFrame* window = new wxFrame(nullptr, wxID_ANY, "");
    Editor editor;
};

} // namespace

TEST_F(CobeditorCobPages, EachFieldOfAnAgentChangesItsOwnValue) {
    CobAgent& agent = editor.document.agents[0];
    // Too large for the int of a spin control, whose limit is 2147483647. Showing the page or
    // editing another field must not cut it down; only a new number in its own field may replace
    // it.
    agent.reuseDelay = 4000000000;
    agent.expiryYear = 2000;
    agent.lastInjection = 7;
    // Line ends are a similar trap: a text control may hand them back as "\n" alone, so the
    // description must not be written when only the name changes.
    agent.description = "one\r\ntwo";
    const std::string before = File();
    auto& page = Show<CobAgentPage>({CobNode::Agent, 0});
    EXPECT_EQ(File(), before);
    EXPECT_EQ(editor.changes, 0);
    EXPECT_FALSE(Labelled(page, "Inject all units at once (sprinkle)").IsEnabled());
    EXPECT_TRUE(Labelled(page, "time_t 7").IsShown());

    const auto texts = All<wxTextCtrl>(page);
    ASSERT_GE(texts.size(), 2u);
    texts[0]->SetValue("Bump");
    EXPECT_EQ(agent.name, "Bump");
    EXPECT_EQ(editor.label, "Agent: Bump");
    EXPECT_EQ(agent.description, "one\r\ntwo");

    // In order: quantity, reuse delay, then day, month and year of expiry.
    const auto numbers = All<wxSpinCtrl>(page);
    ASSERT_EQ(numbers.size(), 5u);
    SetNumber(*numbers[0], 300);
    EXPECT_EQ(agent.quantity, 300);
    EXPECT_EQ(agent.reuseDelay, 4000000000);
    SetNumber(*numbers[1], 5);
    EXPECT_EQ(agent.reuseDelay, 5u);
    EXPECT_EQ(agent.expiryDay, 0u);
    SetNumber(*numbers[3], 12);
    EXPECT_EQ(agent.expiryMonth, 12u);

    // Switching the date off clears it in the document, but the controls keep their numbers, so
    // switching it on brings 2000 back. The day was 0 and comes back as 1, since a date needs a
    // day.
    Click(page, "Has expiration date");
    EXPECT_EQ(agent.expiryMonth + agent.expiryYear, 0u);
    EXPECT_FALSE(numbers[2]->IsEnabled());
    Click(page, "Has expiration date");
    EXPECT_EQ(agent.expiryDay, 1u);
    EXPECT_EQ(agent.expiryYear, 2000u);
    // With no year to bring back, the page has to choose one after the current year, or the agent
    // would have expired already.
    SetNumber(*numbers[4], 0);
    Click(page, "Has expiration date");
    Click(page, "Has expiration date");
    EXPECT_GT(agent.expiryYear, static_cast<unsigned>(wxDateTime::GetCurrentYear())) << "not yet over";
    Click(page, "Reset");
    EXPECT_EQ(agent.lastInjection, 0u);
}

TEST_F(CobeditorCobPages, TheAuthorBlockComesAndGoes) {
    auto& page = Show<CobAuthorPage>({CobNode::Author});
    // In order, the first two are month and day, and the last is the revision. They stay disabled
    // until the block is present.
    const auto numbers = All<wxSpinCtrl>(page);
    ASSERT_EQ(numbers.size(), 5u);
    EXPECT_FALSE(numbers[0]->IsEnabled());
    Click(page, "Include author info block");
    EXPECT_TRUE(editor.document.author.present);
    EXPECT_TRUE(numbers[0]->IsEnabled());
    SetNumber(*numbers[0], 12);
    SetNumber(*numbers[1], 31);
    SetNumber(*numbers[4], 255);
    EXPECT_EQ(editor.document.author.month, 12);
    EXPECT_EQ(editor.document.author.day, 31);
    EXPECT_EQ(editor.document.author.revision, 255);
}

TEST_F(CobeditorCobPages, PicturesComeAndGo) {
    const TestFolder folder;
    auto& page = Show<CobPicturePage>({CobNode::Picture, 0});
    EXPECT_FALSE(Labelled(page, "Export...").IsEnabled());
    wxTEST_DIALOG(Click(page, "Import..."), FileDialogAnswer(folder.Write("in.png", Png(3, 2, 200))));
    EXPECT_EQ(editor.document.agents[0].picture.width, 3);
    EXPECT_TRUE(Labelled(page, "3 x 2 pixels").IsShown());
    // The ending of the name decides the format, in capitals too.
    for (const char* name : {"out.png", "out.BMP"}) {
        wxTEST_DIALOG(Click(page, "Export..."), FileDialogAnswer(folder.Path(name)));
        EXPECT_EQ(wxImage(folder.Path(name)).GetSize(), wxSize(3, 2)) << name;
    }
    // An ending that stands for no picture format leads to a message, and the file that was there
    // must stay whole.
    folder.Write("old.xyz", "old");
    wxTEST_DIALOG(Click(page, "Export..."), FileDialogAnswer(folder.Path("old.xyz"), 1),
                  wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_EQ(folder.Read("old.xyz"), "old");
    ModalAnswers answers{wxID_NO, wxID_YES};
    Click(page, "Clear");
    EXPECT_FALSE(editor.document.agents[0].picture.IsEmpty());
    Click(page, "Clear");
    EXPECT_TRUE(editor.document.agents[0].picture.IsEmpty());
    // The import and the confirmed Clear count. Exports and the refused Clear change nothing.
    EXPECT_EQ(editor.changes, 2);
}

// Transparency becomes all or nothing on import: alpha 100 turns to 0 and 200 to 255. Saving and
// reading back must then give the very same pixels, so the user sees the result before saving.
TEST_F(CobeditorCobPages, APictureOfCreatures2LooksAsItWillBeSaved) {
    auto& page = Show<CobPicturePage>({CobNode::Picture, 0});
    wxImage glow(2, 1);
    glow.InitAlpha();
    glow.SetRGB({0, 0, 2, 1}, 255, 101, 0);
    glow.SetAlpha(0, 0, 100);
    glow.SetAlpha(1, 0, 200);
    const TestFolder folder;
    glow.SaveFile(folder.Path("glow.png"), wxBITMAP_TYPE_PNG);
    wxTEST_DIALOG(Click(page, "Import..."), FileDialogAnswer(folder.Path("glow.png")));
    const std::vector<std::uint32_t> shown = editor.document.agents[0].picture.pixels;
    // Alpha is the top byte of a pixel.
    EXPECT_EQ(shown[0] >> 24, 0u);
    EXPECT_EQ(shown[1] >> 24, 255u);

    wxString error;
    CobDocument saved;
    ASSERT_TRUE(SaveCob(folder.Path("a.cob"), editor.document, error)) << error;
    ASSERT_TRUE(ReadCob(folder.Path("a.cob"), saved, error)) << error;
    EXPECT_EQ(saved.agents[0].picture.pixels, shown);
}

TEST_F(CobeditorCobPages, OnlyItsOwnSpritesNeedNoColoursOfCreatures1) {
    const TestFolder folder;
    editor.document.game = CobGame::Creatures1;
    const CobAgent& agent = editor.document.agents[0];
    auto& page = Show<CobPicturePage>({CobNode::Picture, 0});
    // One frame of 2 by 1 pixels. Its bytes '1' and '2' are colour numbers already and are stored
    // as they are, with no need for a palette.
    const wxString sprite = folder.Write("in.spr", Number(1, 2) + FrameEntry(10, 2, 1) + "12");
    wxTEST_DIALOG(Click(page, "Import..."), FileDialogAnswer(sprite));
    EXPECT_EQ(agent.c1PictureIndices, (std::vector<std::uint8_t>{'1', '2'}));
    EXPECT_EQ(agent.c1PictureWord, 2) << "the width again, as in the game's files";

    // A PNG has colours that must be matched to the palette. Without one the import ends in a
    // message, and the sprite of width 2 stays.
    const wxString picture = folder.Write("in.png", Png(3, 2, 200));
    wxTEST_DIALOG(Click(page, "Import..."), FileDialogAnswer(picture),
                  wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_EQ(agent.picture.width, 2);
    // Exporting without a palette asks first. No writes nothing; Yes uses each colour number as
    // its shade of grey, so '1' gives a red value of 49.
    const wxString exported = folder.Path("out.png");
    wxTEST_DIALOG(Click(page, "Export..."), wxExpectModal<wxMessageDialog>(wxID_NO));
    EXPECT_FALSE(wxFileExists(exported));
    wxTEST_DIALOG(Click(page, "Export..."), wxExpectModal<wxMessageDialog>(wxID_YES),
                  FileDialogAnswer(exported));
    EXPECT_EQ(wxImage(exported).GetRed(0, 0), '1') << "in shades of grey";

    const std::filesystem::path palette =
        DataDirectoryManager::UserDataFile(GameVersion::C1, "c1_palette.dta").utf8_string();
    std::filesystem::create_directories(palette.parent_path());
    // A palette of 256 colours in 768 bytes, all black but for number 7, whose red is 0x32, or 50.
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before the next export reads it.
    std::ofstream(palette) << std::string(3 * 7, '\0') << "\x32" << std::string(768 - 3 * 7 - 1, '\0');
    // The same sprite again: colour 49 is black in the new palette, so red falls from 49 to 0. The
    // page must not hold on to its earlier finding that there was no palette.
    wxTEST_DIALOG(Click(page, "Export..."), FileDialogAnswer(exported, 1));
    EXPECT_EQ(wxImage(exported).GetRed(0, 0), 0) << "in the colours that have come since";
    wxTEST_DIALOG(Click(page, "Import..."), FileDialogAnswer(picture));
    // All 3 * 2 pixels go to number 7, the only colour that is not black. Its six-bit 50 widens to
    // 4 * 50 + 3 = 203, which is the 0xCB in the low byte.
    EXPECT_EQ(agent.c1PictureIndices, std::vector<std::uint8_t>(6, 7));
    EXPECT_EQ(agent.picture.pixels, std::vector<std::uint32_t>(6, 0xFF0000CB)) << "as the game will show it";
    // The palette lies in the user's data folder and not in the test folder, so it would otherwise
    // still be there for later tests.
    std::filesystem::remove(palette);
}

TEST_F(CobeditorCobPages, RequiredFilesAreEditedInTheirList) {
    auto& page = Show<CobRequiredFilesPage>({CobNode::RequiredFiles, 0});
    const auto& files = editor.document.agents[0].requiredFiles;
    wxListBox& list = *All<wxListBox>(page).at(0);
    wxTextCtrl& name = *All<wxTextCtrl>(page).at(0);
    EXPECT_EQ(name.GetValue(), "pump.s16");
    name.SetValue("pomp.s16");
    EXPECT_EQ(files[0].name, "pomp.s16");
    EXPECT_EQ(list.GetString(0), "[S16] pomp.s16");
    // The page selects the row whose key AskForRequiredFile returned and loads that file's name
    // into the field.
    Click(page, "Add");
    EXPECT_EQ(list.GetSelection(), 2);
    EXPECT_EQ(name.GetValue(), "more.wav");
    Click(page, "Remove");
    EXPECT_EQ(editor.removed, (NodeKey{CobNode::RequiredFile, 0, 2}));

    // The field may show only part of such a name. Typing must not write that part back over the
    // full name in the document.
    const std::string longName(70000, 'x'); // more than the field can hold
    editor.document.agents[0].requiredFiles[0].name = longName;
    page.ShowItem({CobNode::RequiredFiles, 0});
    name.WriteText("y");
    EXPECT_TRUE(files[0].name == longName);
}

TEST_F(CobeditorCobPages, FilesAreShownAsTheirTypeSays) {
    const TestFolder folder;
    folder.Write("pump.s16", S16Sprite());
    auto& page = Show<CobFilePage>({CobNode::RequiredFile, 0, 0});
    EXPECT_TRUE(Labelled(page, "File not found").IsShown());
    EXPECT_FALSE(Labelled(page, "Export...").IsEnabled());

    // A required file is looked for beside the COB. Until the document has a path, the file counts
    // as missing although it exists.
    editor.path = folder.Path("pump.cob");
    page.ShowItem({CobNode::RequiredFile, 0, 0});
    EXPECT_TRUE(Labelled(page, "Required: pump.s16").IsShown());
    const auto texts = All<wxStaticText>(page);
    EXPECT_TRUE(std::ranges::any_of(texts, [&](const wxStaticText* text) {
        return text->IsShown() && text->GetLabelText().EndsWith(folder.Path("pump.s16"));
    }));
    Labelled(page, "S16  2 frames  (28 bytes)");
    Labelled(page, "Frame 0  (2x1)");
    Click(page, ">");
    Labelled(page, "Frame 1  (1x1)");
    // Frame 1 is the last of two, so there is no next one. Play is for sounds and stays disabled
    // for a sprite.
    EXPECT_FALSE(Labelled(page, ">").IsEnabled());
    EXPECT_FALSE(Labelled(page, "Play").IsEnabled());

    // The embedded file is just the 4 bytes "RIFF". Its type makes it a sound, so Play is enabled
    // and fails only when clicked, while Export writes the bytes unchanged.
    page.ShowItem({CobNode::EmbeddedFile});
    Labelled(page, "Embedded: gat2.wav");
    Labelled(page, "WAV (unparseable header)  4 bytes");
    EXPECT_TRUE(Labelled(page, "Play").IsEnabled());
    {
        ModalAnswers answers{wxID_OK};
        Click(page, "Play");
        EXPECT_EQ(answers.messages.at(0), "Failed to load WAV file for playback");
    }
    wxTEST_DIALOG(Click(page, "Export..."), FileDialogAnswer(folder.Path("out.wav")));
    EXPECT_EQ(folder.Read("out.wav"), "RIFF");
}

TEST_F(CobeditorCobPages, EmbeddedFilesAreListedWithTheirSize) {
    auto& page = Show<CobEmbeddedFilesPage>({CobNode::EmbeddedFiles});
    wxListBox& list = *All<wxListBox>(page).at(0);
    EXPECT_EQ(list.GetString(0), "[WAV] gat2.wav (4 bytes)");
    // No row is selected at first, so Remove must not report anything.
    Click(page, "Remove");
    EXPECT_EQ(editor.removed, NodeKey{-1});
    list.SetSelection(0);
    Click(page, "Remove");
    EXPECT_EQ(editor.removed, (NodeKey{CobNode::EmbeddedFile}));
}

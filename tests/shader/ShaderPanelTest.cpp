/*
 * Drives the shader tab of a running main window the way a user would, through its buttons, text
 * fields, dialogs and menu commands, then checks the editor text, the log, the tab titles and the
 * files on disk. The fixture finds the controls by type, read-only state or label among the
 * panel's children, so the tests depend on those staying distinct. Compiling goes on beside the
 * test: a press returns before the build is done, and what the build reports has to be awaited
 * through the log before the next check. Files go into a temporary folder, and the shader tools
 * come from the PATH that the fixture sets.
 */
#include "shader/ShaderPanel.h"

#include <wx/button.h>
#include <wx/stc/stc.h>
#include <wx/testing.h>
#include <wx/textctrl.h>

#include "app/CommandIds.h"
#include "formats/PrayFile.h"
#include "formats/ShaderPack.h"
#include "shader/ShaderToolsHere.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"

namespace {

constexpr char plain[] = "vec4 shade(vec4 texel, vec2 uv) { return texel; }";

class ShaderEditor : public MainWindowTest {
protected:
    // Null when the document in front is of another type, hence the ASSERT_TRUE before the first
    // use.
    ShaderPanel* Active() {
        return dynamic_cast<ShaderPanel*>(frame->GetDocument(frame->GetActiveDocumentIndex()));
    }
    ShaderPanel* New() {
        Choose(CommandId::FileNewShader);
        return Active();
    }
    // Gives the tab that is in front afterwards. That may be one that was open already, and after
    // a failed open it says nothing about the path.
    ShaderPanel* Open(const wxString& path) {
        frame->OpenFile(path);
        Settle();
        return Active();
    }

    // The panel has two styled text controls, and the log is the read-only one. Making the source
    // read-only, or the log editable, would mix them up here.
    wxStyledTextCtrl& View(ShaderPanel* panel, bool isLog) {
        return *Find<wxStyledTextCtrl>(panel->GetChildren(), [&](const wxStyledTextCtrl& view) {
            return const_cast<wxStyledTextCtrl&>(view).GetReadOnly() == isLog;
        });
    }
    wxStyledTextCtrl& Source(ShaderPanel* panel) { return View(panel, false); }
    std::string Log(ShaderPanel* panel) { return GetCodeBytes(View(panel, true)); }
    // Waits for what a thread has to say first.
    bool Logs(ShaderPanel* panel, const wxString& text) {
        // Looks through the whole log, so a message still there from an earlier step counts too.
        // Wait for a text that the current step alone can bring.
        const auto isThere = [&] { return View(panel, true).GetText().Contains(text); };
        // The comma expression records the failure together with the whole log and then gives
        // false, so callers can wrap this in EXPECT_TRUE or ASSERT_TRUE.
        return WaitUntil(isThere, 20000) || (ADD_FAILURE() << text << " is not in:\n" << Log(panel), false);
    }
    // Any wxTextCtrl will do, because the two code views are wxStyledTextCtrl, which does not
    // derive from it.
    wxTextCtrl& Name(ShaderPanel* panel) {
        return *Find<wxTextCtrl>(panel->GetChildren(), [](const wxTextCtrl&) { return true; });
    }

    // The label has to match exactly, with its dots: "Save Pack..." and not "Save Pack".
    wxButton& Button(ShaderPanel* panel, const wxString& label) {
        return *Find<wxButton>(panel->GetChildren(),
                               [&](const wxButton& button) { return button.GetLabel() == label; });
    }
    // Asks the update handlers for the state now. Without it the button would show what was
    // decided at the last idle time, before the test's latest step.
    bool IsEnabled(ShaderPanel* panel, const wxString& label) {
        Button(panel, label).UpdateWindowUI();
        return Button(panel, label).IsEnabled();
    }
    // Runs the click handler before it returns, but does not look at whether the button is
    // enabled. Tests check that on their own with IsEnabled.
    void Press(ShaderPanel* panel, const wxString& label) {
        wxButton& button = Button(panel, label);
        wxCommandEvent event(wxEVT_BUTTON, button.GetId());
        event.SetEventObject(&button);
        button.ProcessWindowEvent(event);
    }

    // Changes the PATH for as long as the fixture lives. Its destructor also ends the hanging that
    // one test switches on.
    const ShaderToolsHere tools;
    const TestFolder folder;
};

std::vector<std::uint8_t> Bytes(std::string_view text) {
    return {text.begin(), text.end()};
}

// A pack with nothing in it but the GLSL source; the other six parts stay empty.
std::string PackOf(std::string_view source) {
    const auto pack = WriteShaderPack(Bytes(source), {}, {}, {}, {}, {}, {});
    return {pack.begin(), pack.end()};
}

} // namespace

TEST_F(ShaderEditor, SourcesAndPacksOpen) {
    // The byte order mark has to go, while the line end \r\n has to stay. The "e" is written as
    // \x65 because a hex escape takes in every hex digit that follows: "\x9Fe" would be one number
    // too large for a char.
    const wxString path = folder.Write("Glow.FRAG", "\xEF\xBB\xBF// gr\xC3\xB6\xC3\x9F\x65r\r\n");
    ShaderPanel* panel = Open(path);
    ASSERT_TRUE(panel);
    EXPECT_EQ(GetCodeBytes(Source(panel)), "// gr\xC3\xB6\xC3\x9F\x65r\r\n");
    // The name comes from the file name without its extension, in lower case: "Glow.FRAG" gives
    // "glow".
    EXPECT_EQ(Name(panel).GetValue(), "glow");
    EXPECT_EQ(OpenTitles(), "Glow.FRAG;");
    EXPECT_FALSE(panel->IsModified());

    panel = Open(folder.Write("a.OESHAD", PackOf("in a pack")));
    EXPECT_EQ(GetCodeBytes(Source(panel)), "in a pack");
    // A pack does not count as the tab's file, since edited source is not written back into it.
    EXPECT_TRUE(panel->GetFiles().empty());
    // The path is open already, so its tab comes to the front and the count stays at 2.
    EXPECT_EQ(Open(path)->GetDocumentTitle(), "Glow.FRAG");
    EXPECT_EQ(frame->GetDocumentCount(), 2);

    // The pack itself can be read, but with an empty source there is nothing to edit, so no tab
    // appears.
    Open(folder.Write("empty.oeshad", PackOf("")));
    EXPECT_EQ(ErrorOutput(), "Failed to open shader pack '" + folder.Path("empty.oeshad") +
                                 "'. This shader pack contains no editable GLSL source.");
    // The next check looks at how the output starts, so the first message has to be gone.
    frame->ClearErrorOutput();
    Open(folder.Path("missing.glsl"));
    EXPECT_TRUE(
        wxString(ErrorOutput()).StartsWith("Failed to open shader source '" + folder.Path("missing.glsl")));
    EXPECT_EQ(frame->GetDocumentCount(), 2);
}

TEST_F(ShaderEditor, AnotherFileTakesThePlaceOfThisOne) {
    const wxString first = folder.Write("first.glsl", "1");
    const wxString second = folder.Write("second.glsl", "2");
    ShaderPanel* panel = Open(first);
    {
        // A file that cannot be read must leave the text and the title of the tab as they were.
        wxTEST_DIALOG(Press(panel, "Open..."), FileDialogAnswer(folder.Write("bad.oeshad", "x")));
        EXPECT_TRUE(Logs(panel, "Not a valid shader pack: file is too small to be a .oeshad container"));
        EXPECT_EQ(GetCodeBytes(Source(panel)), "1");
        EXPECT_EQ(OpenTitles(), "first.glsl;");
    }
    wxTEST_DIALOG(Press(panel, "Open..."), FileDialogAnswer(second));
    EXPECT_EQ(GetCodeBytes(Source(panel)), "2");
    EXPECT_EQ(OpenTitles(), "second.glsl;");

    ShaderPanel* other = Open(first);
    // The second file is already open in the other tab. That tab comes to the front, and this one
    // keeps its own text.
    wxTEST_DIALOG(Press(other, "Open..."), FileDialogAnswer(second));
    Settle();
    EXPECT_EQ(Active(), panel);
    EXPECT_EQ(GetCodeBytes(Source(other)), "1");
}

TEST_F(ShaderEditor, ReloadingAsksBeforeItDropsChanges) {
    ShaderPanel* panel = Open(folder.Write("glow.glsl", "old"));
    Source(panel).AppendText(" typed");
    // Used up in order: the first reload is refused and keeps "old typed", the second is allowed
    // and brings back "old".
    ModalAnswers answers{wxID_NO, wxID_YES};
    panel->Reload(true);
    EXPECT_EQ(GetCodeBytes(Source(panel)), "old typed");
    panel->Reload(true);
    EXPECT_EQ(GetCodeBytes(Source(panel)), "old");
    EXPECT_EQ(answers.messages[0],
              "The current shader has unsaved changes. Reload from disk and discard changes?");
}

TEST_F(ShaderEditor, SavesWhereTheSourceLies) {
    ShaderPanel* panel = Open(folder.Write("pack.oeshad", PackOf("source")));
    Source(panel).AppendText(" new");
    // A tab that came from a pack has no GLSL file yet, so saving everything passes it over and it
    // stays modified.
    Choose(CommandId::FileSaveAll);
    EXPECT_TRUE(panel->IsModified());
    const wxString path = folder.Path("mine.glsl");
    wxTEST_DIALOG(Press(panel, "Save GLSL..."), FileDialogAnswer(path));
    EXPECT_EQ(folder.Read("mine.glsl"), "source new");
    EXPECT_EQ(folder.Read("pack.oeshad"), PackOf("source"));
    EXPECT_EQ(OpenTitles(), "mine.glsl;");
    // Saving has made the new path the tab's own, so opening it finds this tab instead of making a
    // second one.
    EXPECT_EQ(Open(path), panel);
    EXPECT_EQ(frame->GetDocumentCount(), 1);

    Source(panel).AppendText("er");
    // "Mine" differs from the file's name "mine" in case alone, so the file still belongs to this
    // shader and is written without a question.
    Name(panel).SetValue("Mine");
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(folder.Read("mine.glsl"), "source newer");

    // Changes the file behind the tab's back, after the tab last wrote it.
    folder.Write("mine.glsl", "by somebody else");
    Source(panel).AppendText("!");
    {
        // Yes to the first question and no to the second: the tab must not close, and the other
        // text must stay on disk.
        ModalAnswers answers{wxID_YES, wxID_NO};
        EXPECT_FALSE(panel->ConfirmClose());
        EXPECT_EQ(folder.Read("mine.glsl"), "by somebody else");
    }
    Name(panel).SetValue("other name");
    // With false it drops the changes without asking. The source comes from disk again, but the
    // name that was typed stays.
    panel->Reload(false);
    EXPECT_EQ(GetCodeBytes(Source(panel)), "by somebody else");
    EXPECT_EQ(Name(panel).GetValue(), "other name");
}

TEST_F(ShaderEditor, AShaderWithANewNameLeavesTheFirstFileAlone) {
    const wxString first = folder.Write("ripple.glsl", "blue");
    ShaderPanel* panel = Open(first);
    // The name no longer fits "ripple.glsl", so Save All must not write the red shader over the
    // blue one.
    Name(panel).SetValue("ripple_red");
    Source(panel).SetText("red");
    Choose(CommandId::FileSaveAll);
    {
        // The first cancel ends the file dialog of the button. The yes and the second cancel
        // belong to ConfirmClose: saving is wanted, no path is chosen, so the tab stays open.
        ModalAnswers answers{wxID_CANCEL, wxID_YES, wxID_CANCEL};
        Press(panel, "Save GLSL...");
        EXPECT_FALSE(panel->ConfirmClose());
    }
    EXPECT_EQ(folder.Read("ripple.glsl"), "blue");
    wxTEST_DIALOG(Press(panel, "Save GLSL..."), FileDialogAnswer(folder.Path("ripple_red.glsl")));
    Source(panel).AppendText("der");
    // Name and file agree again after the save as "ripple_red.glsl", so this press writes without
    // a file dialog.
    Press(panel, "Save GLSL...");
    EXPECT_EQ(folder.Read("ripple_red.glsl"), "redder");
    EXPECT_EQ(GetCodeBytes(Source(Open(first))), "blue");
    EXPECT_EQ(OpenTitles(), "ripple_red.glsl;ripple.glsl;");
}

TEST_F(ShaderEditor, BuildsAgainAfterAnEdit) {
    ShaderPanel* panel = New();
    EXPECT_FALSE(panel->IsModified());
    for (const char* label : {"Install to Game", "Save Pack...", "Export Agent..."})
        EXPECT_FALSE(IsEnabled(panel, label)) << label;
    Press(panel, "Compile");
    // A second build cannot be started while the first one runs.
    EXPECT_FALSE(IsEnabled(panel, "Compile"));
    ASSERT_TRUE(Logs(panel, "Compiled OK: "));
    EXPECT_TRUE(IsEnabled(panel, "Save Pack..."));
    // A good build is enough to save a pack; installing needs a connected game as well.
    EXPECT_FALSE(IsEnabled(panel, "Install to Game"));

    // Edit and undo bring back the text that was compiled, and the name is no part of it, so the
    // finished build can be saved as it is.
    Source(panel).AppendText("// edited\n");
    Source(panel).Undo();
    Name(panel).SetValue(" MyGlow.OESHAD ");
    wxTEST_DIALOG(Press(panel, "Save Pack..."), FileDialogAnswer(folder.Path("first.oeshad")));
    EXPECT_TRUE(Log(panel).starts_with("Compiling...\nCompiled OK: ")) << "it was built again";

    Source(panel).AppendText("// edited\n");
    // The text has changed, so the export builds first and asks for a path later. The comma keeps
    // the wait inside the macro, so that the answer is still in place when the dialog comes.
    wxTEST_DIALOG((Press(panel, "Export Agent..."), Logs(panel, "Exported agent: ")),
                  FileDialogAnswer(folder.Path("a.agents")));
    std::vector<PrayChunk> chunks;
    wxString error;
    ASSERT_TRUE(LoadPrayFile(folder.Path("a.agents"), chunks, error)) << error;
    ASSERT_EQ(chunks.size(), 2u);
    // " MyGlow.OESHAD " loses its spaces, its extension and its capitals, which leaves "myglow"
    // for both chunk names.
    EXPECT_EQ(chunks[0].name, "myglow shader");
    EXPECT_EQ(chunks[1].name, "myglow.oeshad");
    const ShaderPack pack = ReadShaderPack(chunks[1].data);
    EXPECT_EQ(std::string(pack.glslSource.begin(), pack.glslSource.end()), GetCodeBytes(Source(panel)));

    // A stray "!" after the last line is an error in GLSL. The build that saving starts fails, and
    // that takes the earlier permission to save away again.
    Source(panel).AppendText("!");
    Press(panel, "Save Pack...");
    EXPECT_TRUE(Logs(panel, "The shader has errors:\nthe shader failed to compile\nspliced.frag:10: error"));
    // After errors the log stands at its first line, where the message begins.
    EXPECT_EQ(View(panel, true).GetCurrentLine(), 0);
    EXPECT_FALSE(IsEnabled(panel, "Save Pack..."));
}

TEST_F(ShaderEditor, SaysWhichToolsAreMissing) {
    // Has to come before the PATH is replaced, as its constructor remembers the value that its
    // destructor puts back.
    const ShaderToolsHere nested; // brings the PATH back
    // The test's folder is empty, so none of the four tools can be found through the PATH.
    wxSetEnv("PATH", folder.Path());
    ShaderPanel* panel = New();
    Press(panel, "Compile");
    EXPECT_TRUE(Logs(panel,
                     "\nMissing: glslc, spirv-cross, dxc, vkd3d-compiler. Put them into the PATH or into the "
                     "folder \"shadertools\" beside the program."));
    EXPECT_TRUE(IsEnabled(panel, "Compile"));
}

TEST_F(ShaderEditor, AToolThatHangsKeepsTheTabButNotTheProgram) {
    ShaderPanel* panel = Open(folder.Write("a.glsl", plain));
    // Set before the build starts, because a tool gets its environment when it is launched.
    ShaderToolsHere::LetThemHang(true);
    Press(panel, "Compile");
    Wait(500);
    {
        // Closing the tab is refused with a message while the build runs, so the document is still
        // there.
        ModalAnswers answers{wxID_OK};
        Choose(CommandId::FileCloseAll);
        EXPECT_EQ(answers.messages[0], "The shader is still compiling. Try again once it has finished.");
        EXPECT_EQ(frame->GetDocumentCount(), 1);
    }
    // Closing the whole window must go through although the tool still hangs; `frame` tests as
    // false once the window is gone.
    frame->Close();
    EXPECT_TRUE(WaitUntil([this] { return !frame; }));
}

TEST_F(ShaderEditor, InstallsIntoTheRunningGame) {
    FakeEngine engine;
    const auto& game = engine.Folder();
    // The folder is "Main" but the configuration says "main". Installing must find the existing
    // folder regardless of case, and the check for "main" further down proves that no second one
    // was made.
    std::filesystem::create_directories(game / "Main");
    std::ofstream(game / "machine.cfg") << "\"Game Name\" \"Docking Station\"\n\"Main Directory\" \"main\"\n";
    frame->SetGameVersion(GameVersion::C3);
    ASSERT_TRUE(frame->EnsureConnected());
    ShaderPanel* panel = Open(folder.Write("first.glsl", plain));
    Press(panel, "Compile");
    ASSERT_TRUE(Logs(panel, "Compiled OK: "));
    ASSERT_TRUE(IsEnabled(panel, "Install to Game"));

    // The name becomes a file name in the game's folder, so one with a path in it is refused.
    Name(panel).SetValue("../x");
    Press(panel, "Install to Game");
    EXPECT_TRUE(Logs(panel, "A shader name can't contain"));
    Name(panel).SetValue("Glow");
    wxTEST_DIALOG(Press(panel, "Save GLSL..."), FileDialogAnswer(folder.Path("glow.glsl")));
    std::filesystem::create_directories(game / "Main/Shaders");
    std::ofstream(game / "Main/Shaders/glow.oeshad") << "another one";
    // No has to come first, as yes replaces the file that the question is about. After no the file
    // still has the 11 bytes of "another one"; after yes its size is that of the pack.
    for (const int answer : {wxID_NO, wxID_YES}) {
        ModalAnswers answers{answer};
        Press(panel, "Install to Game");
        EXPECT_EQ(answers.messages.at(0),
                  "A file named \"glow.oeshad\" already exists. Do you want to replace it?");
        EXPECT_EQ(file_size(game / "Main/Shaders/glow.oeshad") == strlen("another one"), answer == wxID_NO);
    }
    EXPECT_TRUE(Logs(
        panel, "Installed 'glow' and reloaded in-game. Agents using shdr \"glow\" now show the update."));
    EXPECT_TRUE(exists(game / "Main/Shaders/glow.oeshad"));
    EXPECT_FALSE(exists(game / "main"));
    // The reload is the last thing that the game was asked for, after the file was in place.
    EXPECT_EQ(engine.Requests().back(), "execute\ndbg: shdr");

    // From here on the engine answers the reload with error 7. The pack is installed all the same,
    // and the log has to say both.
    engine.Answer("dbg: shdr", "no such word", 7);
    Press(panel, "Install to Game");
    EXPECT_TRUE(Logs(panel, "Installed, but reloading in-game reported error 7: no such word"));
    // The engine ends on this request instead of answering, which has to read differently from an
    // error that the game reports.
    engine.AnswerWith("dbg: shdr", {.fault = FakeEngine::Fault::Die});
    Press(panel, "Install to Game");
    EXPECT_TRUE(Logs(panel, "Naro couldn't contact the game to reload it."));
}

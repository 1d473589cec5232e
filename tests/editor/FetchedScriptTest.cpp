/*
 * Opens a script as fetched from the running game and reloads it, with a frame stub that hands out
 * the fixture's editor. The editor shows the code laid out between scrp and endm, while its
 * versions remember the text as it was fetched.
 */
#include "editor/FetchedScript.h"

#include "caos/ClassifierNames.h"
#include "editor/EditorFixture.h"

namespace {

// Its one editor serves as the new one.
class FetchingFrame : public EditorFrameStub {
public:
    // The base class gets a pointer to a member, so the names live as long as the frame.
    FetchingFrame() { classifierNames = &names; }
    CaosEditorPanel* NewCaosScriptWithText(const wxString& title, const wxString& text, int family, int genus,
                                           int species, int event, bool) override {
        editor->SetTitle(title);
        editor->SetScriptClassifier(family, genus, species, event);
        editor->LoadText(text);
        return editor;
    }
    ClassifierNames names;
};

} // namespace

using EditorFetchedScript = EditorFixture;

TEST_F(EditorFetchedScript, AFetchedScriptKeepsTheBytesOfTheEngine) {
    FetchingFrame fetching;
    fetching.editor = editor;
    ASSERT_EQ(OpenFetchedScript(fetching, {2, 15, 1000, 9}, "inst slow", true), editor);
    EXPECT_EQ(editor->GetCaption(), "2 15 1000 9 [Timer]");
    EXPECT_EQ(Text(), "scrp 2 15 1000 9\n    inst\n    slow\nendm");
    const ScriptOfGame script{fetching.GetGameVersion(), {2, 15, 1000, 9}};
    EXPECT_TRUE(editor->versions.HasFetchedLast(script, "inst slow"));
    EXPECT_EQ(editor->GetOrigin().kind, ScriptOrigin::RunningEngine);

    // The reload has to replace this addition too and leave the document unmodified.
    control->AppendText("\nstop");
    ReloadFetchedScript(*editor, "stop");
    EXPECT_EQ(Text(), "scrp 2 15 1000 9\n    stop\nendm");
    EXPECT_EQ(editor->versions.GetStart(script), "stop,endm");
    EXPECT_FALSE(editor->IsModified());
}

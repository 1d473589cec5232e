/*
 * Opens a script window in a stub document area and drives it through activation and closing.
 * Activation must put the script's path in the frame's status, and closing with changes must first
 * ask, with the frame told of the panel only once the answer lets it go.
 */
#include "editor/CaosChildFrame.h"

#include <wx/stc/stc.h>
#include <wx/testing.h>

#include "editor/CaosEditorPanel.h"
#include "support/AppFrameStub.h"
#include "support/MdiAreaStub.h"
#include "support/SmallSyntax.h"

namespace {

class Frame : public AppFrameStub {
public:
    Frame() { syntax = &words; }
    void CloseCaosEditor(CaosEditorPanel* editor) override { closed = editor; }
    void SetSecondaryStatus(const wxString& text) override { status = text; }

    CAOSSyntax words = SmallSyntax();
    CaosEditorPanel* closed = nullptr;
    wxString status;
};

} // namespace

TEST(EditorCaosChildFrame, ClosesOnlyWhenItsChangesMayGo) {
    Frame frame;
    auto* area = new MdiAreaStub;
    auto* child = new CaosChildFrame(*area, frame, "Untitled 1", 1);
    child->panel->filePath = "/toy.cos";
    child->Activate();
    MdiAreaStub::Settle();
    EXPECT_EQ(frame.status, "/toy.cos");
    EXPECT_EQ(child->panel->title, "Untitled 1");

    // Typing makes the text modified, so both calls of Close below have to ask.
    child->panel->control->AppendText("stop");
    wxTEST_DIALOG(EXPECT_FALSE(child->Close()), wxExpectModal<wxMessageDialog>(wxID_CANCEL));
    EXPECT_EQ(frame.closed, nullptr);
    wxTEST_DIALOG(EXPECT_TRUE(child->Close()), wxExpectModal<wxMessageDialog>(wxID_NO));
    EXPECT_EQ(frame.closed, child->panel);
    delete area;
}

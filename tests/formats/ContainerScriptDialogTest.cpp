/*
 * Drives the dialog that offers a container's scripts, pressing its buttons through events and
 * reading the ticks back from its list.
 */
#include "formats/ContainerScriptDialog.h"

#include <gtest/gtest.h>

#include <wx/wx.h>

namespace {

struct FormatsContainerScriptDialog : testing::Test {
    // Destroy puts off deleting a top-level frame, so the dialog member goes before its parent.
    ~FormatsContainerScriptDialog() override { window->Destroy(); }

    // Sends the event straight to the button, so the dialog need not be shown.
    void Click(const wxString& label) {
        wxWindow* button = wxWindow::FindWindowByLabel(label, &dialog);
        ASSERT_TRUE(button) << label;
        wxCommandEvent event(wxEVT_BUTTON, button->GetId());
        event.SetEventObject(button);
        button->ProcessWindowEvent(event);
    }
    std::vector<int> Checked() {
        wxArrayInt rows;
        dialog.checkList->GetCheckedItems(rows);
        return {rows.begin(), rows.end()};
    }

    wxFrame* window = new wxFrame(nullptr, wxID_ANY, "");
    // Declared after window, which must exist first as its parent. Two titles are equal, so rows
    // must be told apart by index.
    ContainerScriptDialog dialog{
        window, "toy.agents", {{"Toy - Script", "", ""}, {"Toy - Script", "", ""}, {"A & B", "", ""}}};
};

} // namespace

TEST_F(FormatsContainerScriptDialog, OffersEveryScript) {
    EXPECT_EQ(dialog.GetTitle(), "Open Scripts from toy.agents");
    EXPECT_TRUE(wxWindow::FindWindowByLabel("Select scripts to open (3 available):", &dialog));
    EXPECT_EQ(dialog.checkList->GetString(2), "A & B");
    EXPECT_EQ(Checked(), (std::vector{0, 1, 2}));
    Click("Select None");
    EXPECT_EQ(Checked(), std::vector<int>());
    dialog.checkList->Check(1);
    EXPECT_EQ(Checked(), std::vector{1});
    Click("Select All");
    EXPECT_EQ(Checked(), (std::vector{0, 1, 2}));
}

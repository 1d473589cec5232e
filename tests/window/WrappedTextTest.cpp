#include "window/WrappedText.h"

#include <gtest/gtest.h>

#include <wx/wx.h>

#include "support/Waiting.h"

// Where a word has no room beside the scroll bar, the toolkit leaves all others in its line: the page is high
// enough without the bar, and then it isn't.
TEST(WindowWrappedText, SettlesInEachWidthOfAScrolledPage) {
    auto* frame = new wxFrame(nullptr, wxID_ANY, "", wxDefaultPosition, {500, 300});
    auto* page =
        new wxScrolledWindow(new wxPanel(frame), wxID_ANY, wxDefaultPosition, wxDefaultSize, wxVSCROLL);
    page->SetScrollRate(0, 10);
    auto* text = new WrappedText(page);
    text->ShowText("Select an item in the tree to edit it.");
    page->SetSizer(new wxBoxSizer(wxVERTICAL));
    page->GetSizer()->Add(text, 0, wxEXPAND);
    frame->Show();
    const auto countLines = [&](int width) {
        page->SetSize(width, 70);
        Wait(20);
        return text->GetLabel().Freq('\n') + 1;
    };
    for (int width = 80; width > 30; --width)
        countLines(width);
    EXPECT_EQ(countLines(400), 1);
    EXPECT_GT(countLines(120), 1);
    EXPECT_EQ(countLines(400), 1);
    frame->Destroy();
}

/*
 * Drags files and text onto fields with a simulated mouse and checks where they end up. Files go
 * to the callback given to TakeFilesFromFields, which notes them in opened, while text goes into
 * the field. The fixture shows a frame with a source panel beside two fields, and Drag carries out
 * one whole drag between them. The mouse works with places on the screen, so the frame must be
 * shown and in front first.
 */
#include "platform/FieldDrops.h"

#include <gtest/gtest.h>

#include <wx/dnd.h>
#include <wx/uiaction.h>
#include <wx/wx.h>

#include "support/Waiting.h"

namespace {

// A window from which something is dragged onto fields beside it.
class PlatformFieldDrops : public testing::Test {
protected:
    PlatformFieldDrops() {
        auto* row = new wxBoxSizer(wxHORIZONTAL);
        for (wxWindow* window : std::initializer_list<wxWindow*>{source, line, lines})
            row->Add(window, 1, wxEXPAND);
        frame.SetSizer(row);
        TakeFilesFromFields(frame, [this](const wxArrayString& paths) { opened = wxJoin(paths, ';'); });
        frame.Show();
        WaitUntil([&] { return frame.IsActive(); });
        Wait(200);
    }

    // DoDragDrop does not return before the button is let go, so a timer moves the mouse
    // meanwhile: seven moves of one pixel, then the release at the eighth tick, after about 400
    // ms. Each call binds one more handler. The newest runs first and must not skip the event,
    // since the older ones refer to variables that are gone.
    void Drag(wxDataObject& data, wxWindow& field) {
        source->Bind(wxEVT_LEFT_DOWN, [&](wxMouseEvent&) {
            wxTimer hand;
            int step = 0;
            hand.Bind(wxEVT_TIMER, [&](wxTimerEvent&) {
                const int last = 8;
                if (++step < last) return (void)user.MouseMove(Middle(field) + wxPoint(step, 0));
                user.MouseUp();
                hand.Stop();
            });
            hand.Start(50);
            wxDropSource(data, source).DoDragDrop(wxDrag_CopyOnly);
        });
        user.MouseMove(Middle(*source));
        user.MouseDown();
        Wait(1000);
    }

    // The frame must come before the controls, which are created as its children. It also deletes
    // them, so they are plain pointers.
    wxFrame frame{nullptr, wxID_ANY, "", wxPoint(50, 50), wxSize(600, 200)};
    wxPanel* source = new wxPanel(&frame);
    wxTextCtrl* line = new wxTextCtrl(&frame, wxID_ANY, "line");
    wxTextCtrl* lines =
        new wxTextCtrl(&frame, wxID_ANY, "lines", wxDefaultPosition, wxDefaultSize, wxTE_MULTILINE);
    wxString opened;
    wxUIActionSimulator user;

private:
    static wxPoint Middle(const wxWindow& window) {
        return window.GetScreenPosition() + window.GetSize() / 2;
    }
};

} // namespace

TEST_F(PlatformFieldDrops, FilesAreOpenedAndTextIsWritten) {
    for (wxTextCtrl* field : {line, lines}) {
        const wxString before = field->GetValue();
        wxDataObjectComposite files;
        auto* paths = new wxFileDataObject;
        paths->AddFile("/tmp/a ball.cob");
        // The same path is offered as files and as text, with files preferred. A field that took
        // the text would fail the check of its value. The composite owns both objects.
        files.Add(paths, true);
        files.Add(new wxTextDataObject("/tmp/a ball.cob"));
        Drag(files, *field);
        EXPECT_EQ(opened, "/tmp/a ball.cob");
        EXPECT_EQ(field->GetValue(), before);
        opened.clear();

        wxTextDataObject text(" of text");
        Drag(text, *field);
        EXPECT_EQ(opened, "");
        user.Char('s'); // goes on there
        Wait(100);
        // The letter lands behind the dropped text, as in "line of texts", so the field has both
        // the focus and the caret in the right place.
        EXPECT_EQ(field->GetValue(), before + " of texts");
    }
}

TEST_F(PlatformFieldDrops, TypingGoesOnBehindTextThatWasMovedInItsLine) {
    line->SetValue("moved before that, which has room");
    line->SetFocus();
    line->SetSelection(0, 5);
    // This point lies within the selected "moved", so pressing there starts a drag and not a new
    // selection.
    const wxPoint start = line->GetScreenPosition() + wxPoint(25, line->GetSize().y / 2);
    user.MouseMove(start);
    user.MouseDown();
    for (int x = 0; x <= 90; x += 15) {
        user.MouseMove(start + wxPoint(x, 0));
        Wait(50);
    }
    user.MouseUp();
    Wait(300);
    user.Char('s');
    Wait(100);
    // Find gives -1 when nothing is found and 0 when the word is still at the start. Above 0 it
    // was moved, with the s right behind it.
    EXPECT_GT(line->GetValue().Find("moveds"), 0) << line->GetValue();
}

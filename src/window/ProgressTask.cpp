#include "window/ProgressTask.h"

#include <algorithm>
#include <thread>

#include <wx/progdlg.h>
#include <wx/utils.h>
#include <wx/weakref.h>
#include <wx/window.h>

#include "platform/KeyboardFocus.h"
#include "window/DialogsInFront.h"

namespace {

constexpr int pollInterval = 50;

// The dialog disables all other windows, which takes the keyboard from their controls.
struct KeepsFocus {
    const std::function<void()> giveBackToAll = RememberFocusInAllWindows();
    const wxWeakRef<wxWindow> focused = wxWindow::FindFocus();
    ~KeepsFocus() {
        giveBackToAll();
        if (focused) FocusAsItWas(*focused);
    }
};

} // namespace

bool RunWithProgress(wxWindow* parent, const ProgressTexts& texts,
                     const std::function<void(TaskProgress&)>& work) {
    const KeepsFocus keepsFocus;
    const NothingStaysOnTop rule; // the toolkit doesn't tell of this dialog
    wxProgressDialog dialog(texts.title, texts.preparing, 100, parent,
                            wxPD_CAN_ABORT | wxPD_APP_MODAL | wxPD_SMOOTH);
    TaskProgress progress;
    std::atomic<bool> finished = false;
    std::jthread thread([&](const std::stop_token& stop) {
        progress.stop = stop;
        work(progress);
        finished = true;
    });
    bool isCancelled = false;
    while (!finished) {
        const int total = progress.total;
        const int done = progress.done;
        if (isCancelled) {
            dialog.Pulse("Cancelling..."); // a request under way comes to its end
        } else if (total < 1) {
            isCancelled = !dialog.Pulse(texts.preparing);
        } else {
            // At 100 the dialog would wait for a click.
            const int percent = std::min(99, done * 100 / total);
            isCancelled = !dialog.Update(percent, wxString::Format(texts.counting, done, total));
        }
        if (isCancelled) thread.request_stop();
        wxMilliSleep(pollInterval);
    }
    return !isCancelled;
}

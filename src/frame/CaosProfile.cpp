/*
 * Starts the engine's profiler, and later fetches its report and saves it to a file. Both
 * functions put their command to the game with AskGame and show an error box when no reply comes.
 * The report is fetched before the user is asked for a path, so a failure shows up before the file
 * dialog.
 */
#include "frame/CaosProfile.h"

#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "app/FileBytes.h"
#include "app/LogCollector.h"
#include "connection/GameConnection.h"
#include "inspect/WatchedGame.h"
#include "platform/FileDialogs.h"
#include "window/IAppFrame.h"

namespace {

void ShowProfileError(IAppFrame& appFrame, const char* text) {
    wxMessageBox(text, "Profile Error", wxOK | wxICON_ERROR, appFrame.GetFrameWindow());
}

} // namespace

void StartCaosProfile(IAppFrame& appFrame) {
    const auto reply = AskGame(appFrame, "dbg: cpro");
    // The command writes nothing itself.
    if (!reply || appFrame.GetGameConnection().ReplyReportsError(0, *reply))
        return ShowProfileError(appFrame, "Failed to start profile.");
    appFrame.AppendScriptOutput("Profile started.");
}

void SaveCaosProfile(IAppFrame& appFrame) {
    const auto report = AskGame(appFrame, "dbg: prof");
    if (!report) return ShowProfileError(appFrame, "Failed to finish profile.");
    const wxString path = ChooseFileToSave(
        appFrame.GetFrameWindow(),
        {"Save Profile Report", "CSV Files (*.csv)|*.csv|All Files (*.*)|*.*", "", "profile.csv"});
    // The user has cancelled: the fetched report is dropped without a message.
    if (path.empty()) return;
    // Must exist before the write, so that what is logged meanwhile can be added to the error
    // text.
    const LogCollector log;
    wxString error;
    if (AtomicWriteFile(path, *report, error))
        appFrame.AppendScriptOutput("Profile report saved to " + path);
    else
        appFrame.ReportError("Could not save the profile report to " + path + "." + log.messages);
}

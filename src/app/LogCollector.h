#pragma once

#include <wx/log.h>

// Keeps what the toolkit logs during its life. Otherwise the reason why a file cannot be written comes up in
// a dialog of its own, over the one that says what failed. User-interface thread only.
class LogCollector : private wxLog {
public:
    LogCollector() : previous(SetActiveTarget(this)) {}
    ~LogCollector() override { SetActiveTarget(previous); }

    // Each message on a line of its own, after a line feed.
    wxString messages;
    // Of the first failure in the system's words, such as "No space left on device".
    wxString reason;

private:
    void DoLogRecord(wxLogLevel, const wxString& message, const wxLogRecordInfo& info) override {
        messages += "\n" + message;
        wxUIntPtr code = 0;
        if (reason.empty() && info.GetNumValue(wxLOG_KEY_SYS_ERROR_CODE, &code))
            reason = wxSysErrorMsgStr(code);
    }

    wxLog* const previous;
};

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

private:
    void DoLogRecord(wxLogLevel, const wxString& message, const wxLogRecordInfo&) override {
        messages += "\n" + message;
    }

    wxLog* const previous;
};

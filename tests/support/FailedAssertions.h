#pragma once

#include <gtest/gtest.h>

#include <wx/debug.h>
#include <wx/string.h>

// A test in which the toolkit complains about its caller fails, where a user would see a dialog.
inline void ReportFailedAssertions() {
    wxSetAssertHandler([](const wxString& file, int line, const wxString& function, const wxString& condition,
                          const wxString& message) {
        ADD_FAILURE_AT(file.utf8_string().c_str(), line) << function << ": " << condition << " " << message;
    });
}

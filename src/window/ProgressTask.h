#pragma once

#include <atomic>
#include <functional>
#include <stop_token>

#include <wx/string.h>

class wxWindow;

// How far a task is; its thread writes it.
struct TaskProgress {
    std::stop_token stop;       // requested when the user cancels
    std::atomic<int> total = 0; // 0 while nobody knows
    std::atomic<int> done = 0;
};

struct ProgressTexts {
    wxString title;
    wxString preparing; // while the total is not known
    wxString counting;  // with two "%d"
};

// Runs the work on a thread of its own while a dialog shows its progress. Returns once it has ended; false
// when the user cancelled, so that its result does not count.
bool RunWithProgress(wxWindow* parent, const ProgressTexts& texts,
                     const std::function<void(TaskProgress&)>& work);

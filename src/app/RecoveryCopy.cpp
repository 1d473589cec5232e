#include "app/RecoveryCopy.h"

#include <algorithm>
#include <utility>

#include <wx/stopwatch.h>

#include "app/Autosave.h"
#include "app/Preferences.h"

namespace {

constexpr long usualDelay = 3000;
constexpr long smallestPause = 10;   // times as long as the writing, during which the window stands still
constexpr long longestDelay = 60000; // the clock may have jumped, or the computer slept, during the writing

} // namespace

RecoveryCopy::RecoveryCopy(Writer write, Reporter report)
    : write(std::move(write)), report(std::move(report)), delay(usualDelay) {
    timer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) {
        if (CurrentPreferences().autoRecoveryEnabled)
            Write();
        else
            timer.StartOnce(delay); // the user may turn it on
    });
}

RecoveryCopy::~RecoveryCopy() {
    timer.Stop();
    Remove();
}

wxString RecoveryCopy::PlaceFor(const wxString& usualPath) const {
    return basePath.StartsWith(usualPath) ? basePath : Autosave::FreePath(usualPath);
}

void RecoveryCopy::Changed() {
    if (!timer.IsRunning()) timer.StartOnce(delay);
}

void RecoveryCopy::Saved() {
    timer.Stop();
    Remove();
}

void RecoveryCopy::TakeOver(const wxString& path) {
    if (path != basePath && !basePath.empty()) {
        Autosave::Flush(path); // else a power cut could leave neither of them
        Remove();
    }
    basePath = path;
}

void RecoveryCopy::Keep() {
    if (timer.IsRunning()) Write();
    timer.Stop();
    basePath.clear();
}

void RecoveryCopy::Write() {
    const wxStopWatch watch;
    const wxString written = write();
    delay = static_cast<int>(std::clamp(smallestPause * watch.Time(), usualDelay, longestDelay));
    if (written.empty()) {
        timer.StartOnce(delay);
        if (!std::exchange(failed, true))
            report(
                "Save your work: it can't be backed up, and a crash would lose it. The backups belong into " +
                Autosave::Folder());
        return;
    }
    failed = false;
    TakeOver(written);
}

void RecoveryCopy::Remove() {
    if (!basePath.empty()) Autosave::Remove(std::exchange(basePath, wxString()));
}

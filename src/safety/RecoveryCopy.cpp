/*
 * Backs up a document's unsaved text by calling the given writer from a timer. A change starts the
 * timer only if it isn't running, so steady typing can't put the backup off. `basePath` names the
 * current copy: saving and destruction remove it, while `Keep` just lets go of it.
 */
#include "safety/RecoveryCopy.h"

#include <algorithm>
#include <utility>

#include <wx/stopwatch.h>

#include "app/Preferences.h"
#include "safety/Autosave.h"

namespace {

constexpr int usualDelay = 3000;
constexpr int smallestPause = 10; // times as long as the writing, during which the window stands still

} // namespace

RecoveryCopy::RecoveryCopy(Writer write, Reporter report)
    : write(std::move(write)), report(std::move(report)), delay(usualDelay) {
    timer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { Write(); });
}

RecoveryCopy::~RecoveryCopy() {
    timer.Stop();
    Remove();
}

void RecoveryCopy::Changed() {
    if (CurrentPreferences().autoRecoveryEnabled && !timer.IsRunning()) timer.StartOnce(delay);
}

void RecoveryCopy::Saved() {
    timer.Stop();
    Remove();
}

void RecoveryCopy::TakeOver(const wxString& path) {
    // The writer may return the same path again; removing it then would delete the fresh copy.
    if (path != basePath) Remove();
    basePath = path;
}

void RecoveryCopy::Keep() {
    if (timer.IsRunning()) Write();
    // Comes after `Write`, which starts the timer again when it fails.
    timer.Stop();
    basePath.clear();
}

void RecoveryCopy::Write() {
    if (!CurrentPreferences().autoRecoveryEnabled) return;
    const wxStopWatch watch;
    const wxString written = write();
    // In milliseconds: writing for 500 gives a delay of 5000, while 200 would give 2000 and is
    // raised to 3000.
    delay = std::max(usualDelay, smallestPause * static_cast<int>(watch.Time()));
    if (written.empty()) {
        timer.StartOnce(delay);
        if (!std::exchange(failed, true))
            report(wxString::Format(
                "Unsaved changes can't be backed up in %s. A crash would lose them; save your work.",
                Autosave::Folder()));
        return;
    }
    failed = false;
    TakeOver(written);
}

void RecoveryCopy::Remove() {
    if (!basePath.empty()) Autosave::Remove(std::exchange(basePath, wxString()));
}

FileState StateKnownToCopy(const AutosaveInfo& copy) {
    const FileState file = ReadFileState(copy.documentPath);
    const FileState content = ReadFileState(Autosave::ContentPath(copy.basePath));
    return file.modified > content.modified ? FileState() : file;
}

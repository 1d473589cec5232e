#pragma once

#include <functional>

#include <wx/string.h>
#include <wx/timer.h>

// The life of one document's recovery copy. The document tells what happens to it; the copy follows. It goes
// when the document closes, that is, with this object.
class RecoveryCopy {
public:
    // Writes a copy of the document as it is now (`Autosave::Write` or `WriteBinary`) to `PlaceFor` its usual
    // base path, and returns where; empty when that fails.
    using Writer = std::function<wxString()>;
    // Takes one line for the Error Output.
    using Reporter = std::function<void(const wxString&)>;

    RecoveryCopy(Writer write, Reporter report);
    ~RecoveryCopy();

    // The copy of another document is never overwritten.
    wxString PlaceFor(const wxString& usualPath) const;

    // After every change: a copy follows within 3 seconds, also while the user goes on typing. Only documents
    // that take long to write are copied less often.
    void Changed();
    // The document was saved or reloaded, or an undo has led back to its saved state.
    void Saved();
    // The document was opened from this copy, which protects it until it has written one of its own.
    void TakeOver(const wxString& basePath);
    // The program ends without asking: writes what the copy lacks, and leaves it for the next start.
    void Keep();

private:
    void Write();
    void Remove();

    const Writer write;
    const Reporter report;
    wxString basePath; // empty when there is no copy
    wxTimer timer;     // runs while the copy lacks a change
    int delay;         // milliseconds between a change and its copy
    bool failed = false;
};

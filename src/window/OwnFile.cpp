/*
 * Ties a document's path to the file state it last knew, so that its own writes can be told from
 * outside changes. MayWrite asks before a write; Write then runs it, records the new state and has
 * the frame watch the path. If the write replaced a state this document did not know, other
 * documents listing that file are checked against the disk.
 */
#include "window/OwnFile.h"

#include "app/Fail.h"
#include "app/LogCollector.h"
#include "app/ReadOnce.h"
#include "app/SameFile.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"
#include "window/IDocument.h"
#include "window/ReplaceQuestion.h"

namespace {

// A text that stood in a replaced file may be open in other documents, and nowhere else any more.
void KeepReplacedTexts(IAppFrame& frame, const OwnFile& written) {
    ReadOnce content;
    for (IDocument* document : DocumentsOf<IDocument>(frame))
        for (const DocumentFile& file : document->GetFiles())
            if (IsSameFile(file.path, written.path) && file.state != written.state &&
                document->LookAtDisk(content) != TextOnDisk::Same)
                document->MarkModified();
}

} // namespace

std::vector<DocumentFile> OwnFile::List() const {
    if (path.empty()) return {};
    return {{path, state}};
}

bool OwnFile::MayWrite(wxWindow* parent, const wxString& title, const wxString& target) const {
    return target != path || MayReplaceFile(parent, title, path, state);
}

bool OwnFile::Write(IAppFrame& frame, wxString target, const std::function<bool()>& write, wxString& error) {
    // Has to be worked out before the write changes the file. Without a recorded state the
    // comparison is false, so the other documents are checked.
    const bool wasKnown = IsSameFile(path, target) && state == ReadFileState(target);
    {
        const LogCollector log;
        if (!write()) return Fail(error, error + log.messages);
    }
    // Reached only after a successful write: a failed one leaves path and state as they were.
    path = std::move(target);
    state = ReadFileState(path);
    frame.WatchFile(path);
    if (!wasKnown) KeepReplacedTexts(frame, *this);
    return true;
}

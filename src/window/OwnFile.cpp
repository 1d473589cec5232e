#include "window/OwnFile.h"

#include "app/Fail.h"
#include "app/LogCollector.h"
#include "window/IAppFrame.h"
#include "window/IDocument.h"
#include "window/ReplaceQuestion.h"

std::vector<DocumentFile> OwnFile::List() const {
    if (path.empty()) return {};
    return {{path, state}};
}

bool OwnFile::MayWrite(wxWindow* parent, const wxString& title, const wxString& target) const {
    return target != path || MayReplaceFile(parent, title, path, state);
}

bool OwnFile::Write(IAppFrame& frame, wxString target, const std::function<bool()>& write, wxString& error) {
    {
        const LogCollector log;
        if (!write()) return Fail(error, error + log.messages);
    }
    path = std::move(target);
    state = ReadFileState(path);
    frame.WatchFile(path);
    return true;
}

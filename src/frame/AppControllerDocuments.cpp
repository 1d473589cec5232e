#include <utility>

#include <wx/app.h>
#include <wx/frame.h>

#include "app/Preferences.h"
#include "frame/AppController.h"
#include "window/IAppFrame.h"
#include "window/IDocument.h"
#include "window/MayClose.h"

namespace {

IDocument* InFileMenu(IDocument* document) {
    return document && document->UsesFileMenu() ? document : nullptr;
}

} // namespace

IDocument* AppController::GetFileMenuDocument() const {
    return InFileMenu(frame->GetDocument(frame->GetActiveDocumentIndex()));
}

IDocument* AppController::GetDocumentToSave() const {
    return InFileMenu(frame->GetFrontDocument());
}

void AppController::WithDocument(const std::function<void(IDocument&)>& run) {
    if (IDocument* document = GetFileMenuDocument()) run(*document);
}

void AppController::OpenRecentFile(int index) {
    const std::vector<wxString>& files = CurrentPreferences().recentFiles;
    // A copy: opening the file changes the list.
    if (index >= 0 && index < static_cast<int>(files.size()))
        frame->OpenFile(wxString(files[static_cast<std::size_t>(index)]));
}

void AppController::RecordOpenedFile(const wxString& path) {
    CurrentPreferences().AddRecentFile(path);
    StoreRecentFiles();
}

void AppController::ClearRecentFiles() {
    CurrentPreferences().recentFiles.clear();
    StoreRecentFiles();
}

// Once for all files that are opened together.
void AppController::StoreRecentFiles() {
    if (std::exchange(recentFilesChanged, true)) return;
    wxTheApp->CallAfter(lifetime.Guard([this] {
        recentFilesChanged = false;
        CurrentPreferences().Save();
        UpdateRecentFilesMenu(frame->GetFrameWindow()->GetMenuBar(), CurrentPreferences().recentFiles);
    }));
}

// Others may have changed the file while the user was at work in its text: the copy would lack that.
void AppController::SaveDocumentAs() {
    const IDocument* document = GetFileMenuDocument();
    const bool isEdited = document && document->IsModified(); // then the user means this very text
    if (document && !isEdited)
        for (const DocumentFile& file : document->GetFiles()) // also that of a script inside
            if (!frame->AskAboutChanges(file.path)) return;
    WithDocument(&IDocument::SaveAs);
}

void AppController::CloseDocument() {
    if (lastActivePopup && lastActivePopup->IsShown()) {
        lastActivePopup->Close();
        return;
    }
    WithDocument([this](IDocument& document) {
        if (MayClose(document)) frame->CloseDocument(&document);
    });
}

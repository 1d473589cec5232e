#include <wx/frame.h>

#include "app/Preferences.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "window/IAppFrame.h"

void AppController::NewScript() {
    owner->NewCaosScript("", true);
}

void AppController::OpenRecentFile(int index) {
    const std::vector<wxString>& files = CurrentPreferences().recentFiles;
    // A copy: opening the file changes the list.
    if (index >= 0 && index < static_cast<int>(files.size()))
        owner->OpenFile(wxString(files[static_cast<std::size_t>(index)]));
}

void AppController::RecordOpenedFile(const wxString& path) {
    CurrentPreferences().AddRecentFile(path);
    StoreRecentFiles();
}

void AppController::ClearRecentFiles() {
    CurrentPreferences().recentFiles.clear();
    StoreRecentFiles();
}

void AppController::StoreRecentFiles() {
    CurrentPreferences().Save();
    UpdateRecentFilesMenu(owner->GetFrameWindow()->GetMenuBar(), CurrentPreferences().recentFiles);
}

void AppController::CloseDocument() {
    if (lastActivePopup && lastActivePopup->IsShown()) {
        lastActivePopup->Close();
        return;
    }
    CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (editor && editor->SaveDocument()) owner->CloseCaosEditor(editor);
}

void AppController::CloseAllDocuments() {
    for (int i = owner->GetCaosEditorCount() - 1; i >= 0; --i) {
        CaosEditorPanel* editor = owner->GetCaosEditor(i);
        if (!editor) continue;
        if (editor->IsModified()) owner->ActivateCaosChild(editor); // the question is about what is in view
        if (!editor->SaveDocument()) return;
        owner->CloseCaosEditor(editor);
    }
}

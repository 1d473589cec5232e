/*
 * Opens files as documents. The extension picks the document type, and an extension without one
 * leads to OpenC2Object. A document comes either from recovery or from loading the file; after
 * that the game is matched to it and the path is recorded. A failure ends in ReportOpenFailure,
 * with neither of these two steps done.
 */
#include <wx/filename.h>
#include <wx/frame.h>

#include "frame/AppController.h"
#include "frame/DocumentTypes.h"
#include "frame/Recovery.h"
#include "platform/FileDialogs.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

void AppController::OpenFileByExtension(const wxString& path) {
    wxFileName file(path);
    // One file can be named in several ways. The full path makes the names equal for the search
    // among open documents and for filesBeingOpened.
    file.Normalize(wxPATH_NORM_DOTS | wxPATH_NORM_TILDE | wxPATH_NORM_ABSOLUTE);
    const wxString fullPath = file.GetFullPath();
    if (ShowDocumentOf<IDocument>(*frame, fullPath)) return;

    const DocumentType& type = FindDocumentType(file.GetExt());
    if (type.kind == DocumentKind::None) return OpenC2Object(fullPath);
    // While a question about the file stands, the program can be started again with it.
    if (!filesBeingOpened.insert(fullPath).second) return;
    OpenDocument(type, fullPath);
    filesBeingOpened.erase(fullPath);
}

void AppController::OpenDocument(const DocumentType& type, const wxString& path) {
    // A document that comes from recovery is used as it is, and the file is not loaded.
    IDocument* document = Autosave::OfferRecoveryForFile(*frame, type, path);
    wxString reason;
    if (!document)
        document = LoadDocument(*frame, type, [&](IDocument& made) { return made.LoadFile(path, reason); });
    // A type with an empty failure format leaves the whole message to the loader's reason.
    const bool tellsAll = !*type.openFailure;
    if (!document)
        return ReportOpenFailure(tellsAll ? reason : wxString::Format(type.openFailure, path, reason));

    TurnToGameOfOpened(*frame, *document);
    RecordOpenedFile(path);
}

void AppController::ReportOpenFailure(const wxString& text) {
    frame->ReportError(text);
    // Several files may be opened at once, and the child windows of the next ones cover it.
    wxTheApp->CallAfter(lifetime.Guard([this] { frame->ShowErrorOutput(); }));
}

// The leading colons reach the free function, which this method hides by its name.
void AppController::ChooseFilesToOpen() {
    for (const wxString& path :
         ::ChooseFilesToOpen(frame->GetFrameWindow(), {"Open File", OpenableFileTypes(), "", ""}))
        frame->OpenFile(path);
}

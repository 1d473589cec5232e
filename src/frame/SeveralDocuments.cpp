#include "frame/SeveralDocuments.h"

#include <algorithm>
#include <set>
#include <utility>
#include <vector>

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/weakref.h>
#include <wx/window.h>

#include "editor/CaosEditorPanel.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"
#include "window/IDocument.h"
#include "window/MayClose.h"

namespace {

void Activate(IAppFrame& frame, const IDocument* document) {
    const std::vector<IDocument*> documents = DocumentsOf<IDocument>(frame);
    frame.ActivateDocument(static_cast<int>(std::ranges::find(documents, document) - documents.begin()));
}

bool ShowAndAsk(IAppFrame& frame, IDocument& document) {
    KeepOpenText(document);
    if (document.IsModified()) Activate(frame, &document);
    return document.ConfirmClose();
}

// They count as modified, though perhaps nobody has edited them.
bool MayWriteAgain(IAppFrame& frame, int count) {
    const wxString question =
        count == 1 ? wxString("1 open file is no longer on disk. Write it there again?")
                   : wxString::Format("%d open files are no longer on disk. Write them there again?", count);
    return wxMessageBox(question, "Save All", wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION,
                        frame.GetFrameWindow()) == wxYES;
}

// The file that has taken this script along, so that it cannot be saved. Empty for all others.
wxString GetLostHome(const IDocument& document) {
    const auto* script = dynamic_cast<const CaosEditorPanel*>(&document);
    const bool isInsideAFile = script && script->GetDocumentPath().empty() && script->GetOrigin().CanSave();
    return isInsideAFile && HasLostFile(document) ? script->GetOrigin().path : wxString();
}

} // namespace

void SaveModifiedDocuments(IAppFrame& frame) {
    std::vector<IDocument*> documents = DocumentsOf<IDocument>(frame);
    // Not those that only become unsaved when another text replaces their file.
    std::erase_if(documents, [](const IDocument* document) { return !document->IsModified(); });
    // Tabs before the document that owns them, whole files before scripts inside: one that had gone is back.
    std::ranges::stable_sort(documents, {}, [](const IDocument* document) {
        return std::pair(document->GetKind(), document->GetDocumentPath().empty());
    });
    const auto hasLostFile = [](const IDocument* document) { return HasLostFile(*document); };
    const auto lost = static_cast<int>(std::ranges::count_if(documents, [&](const IDocument* document) {
        return !document->GetDocumentPath().empty() && hasLostFile(document);
    }));
    if (lost > 0 && !MayWriteAgain(frame, lost)) std::erase_if(documents, hasLostFile);
    std::set<wxString> reported; // one message is enough for all scripts of a file
    for (IDocument* document : documents) {
        const std::vector<IDocument*> open = DocumentsOf<IDocument>(frame); // a question can have closed it
        if (std::ranges::find(open, document) == open.end() || !document->IsModified()) continue;
        const wxString lostHome = GetLostHome(*document);
        if (lostHome.empty() || reported.insert(lostHome).second) document->Save(false);
    }
}

// Looks at the list anew each time: documents can come and go while a question stands.
bool CloseDocuments(IAppFrame& frame, const IDocument* except) {
    std::vector<IDocument*> kept = DocumentsOf<IDocument>(frame);
    std::erase_if(kept, [&](const IDocument* document) {
        return document != except && !document->OwnsTab(except); // a document takes its tabs along
    });
    while (true) {
        std::vector<IDocument*> documents = DocumentsOf<IDocument>(frame);
        std::erase_if(documents, [&](IDocument* document) { return std::ranges::count(kept, document) > 0; });
        if (documents.empty()) return true;
        std::ranges::reverse(documents);
        IDocument* next = *std::ranges::min_element(documents, {}, &IDocument::GetKind);
        if (!ShowAndAsk(frame, *next)) return false;
        frame.CloseDocument(next);
    }
}

bool ConfirmUnsavedDocuments(IAppFrame& frame, std::function<bool()> lastQuestion) {
    std::vector<wxWeakRef<wxWindow>> asked;
    const auto needsQuestion = [&](IDocument* document) {
        if (document->HasOwner() ||
            std::ranges::find(asked, document->GetPanel(), &wxWeakRef<wxWindow>::get) != asked.end())
            return false;
        KeepOpenText(*document);
        return document->IsModified();
    };
    while (true) {
        const std::vector<IDocument*> documents = DocumentsOf<IDocument>(frame);
        const auto next = std::ranges::find_if(documents, needsQuestion);
        if (next == documents.end()) {
            if (!lastQuestion) return true;
            if (!std::exchange(lastQuestion, nullptr)()) return false;
            continue;
        }
        asked.emplace_back((*next)->GetPanel());
        if (!ShowAndAsk(frame, **next)) return false;
    }
}

/*
 * Opens, titles, steps through and closes documents of whatever kind, and winds the window up at
 * the end. AddDocument numbers a document and has the layout place it; CloseDocument takes it out
 * again without a question, which CloseIfAllowed asks first. The layout knows documents by an
 * index that can shift, so FindDocument turns a pointer into an index just before use. Closing the
 * window asks about unsaved documents, while KeepForNextStart has them keep their work instead.
 */
#include "frame/AppFrameBase.h"

#include <algorithm>
#include <numeric>

#include <wx/menu.h>

#include "app/CommandIds.h"
#include "app/Preferences.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/CommandLineWindows.h"
#include "frame/GameDriver.h"
#include "frame/MenuLabels.h"
#include "frame/SeveralDocuments.h"
#include "platform/EndSignals.h"
#include "platform/FieldDrops.h"
#include "platform/FileDialogs.h"
#include "platform/HeldPainting.h"
#include "safety/FileChangeWatcher.h"
#include "window/MayClose.h"
#include "window/WindowHelpers.h"

void AppFrameBase::WatchFile(const wxString& path) {
    controller->FileWatcher().WatchFile(path);
}

bool AppFrameBase::AskAboutChanges(const wxString& path) {
    return controller->FileWatcher().AskNow(path);
}

IDocument* AppFrameBase::AddDocument(const MakeDocument& make, bool activate) {
    const HeldPainting painted(*this); // once, not at each step
    // Taken before the window is made, so a number is used up even when no document comes of it.
    // The first document has number 0.
    const int number = documentCounter++;
    IDocument* document = nullptr;
    KeepEditorFocus(
        [&] { document = PlaceDocument([&](wxWindow* parent) { return make(parent, number); }, activate); });
    if (!document) return nullptr;
    TakeFilesFromFields(*document->GetPanel(),
                        [this](const wxArrayString& paths) { OpenDroppedFiles(*this, paths); });
    // Counted only now: while the panel was being made, UntitledName still saw the count of the
    // scripts before it.
    if (document->GetKind() == DocumentKind::Caos) ++scriptCounter;
    if (activate) {
        if (auto* editor = dynamic_cast<CaosEditorPanel*>(document))
            RestoreEditorFocus(editor);
        else
            document->GetPanel()->SetFocus();
    }
    UpdateWindowMenu();
    return document;
}

void AppFrameBase::CloseDocument(IDocument* document) {
    if (FindDocument(document) < 0) return;
    const HeldPainting painted(*this);
    document->WindowWillClose(); // may close other documents
    // The index is looked up again because a document that closed in the line above may have moved
    // this one.
    RemoveDocument(FindDocument(document));
}

bool AppFrameBase::CloseIfAllowed(IDocument* document) {
    if (!MayClose(*document)) return false;
    CloseDocument(document);
    return true;
}

int AppFrameBase::FindDocument(const IDocument* document) {
    for (int i = 0; i < GetDocumentCount(); ++i)
        if (GetDocument(i) == document) return i;
    return -1;
}

wxString AppFrameBase::ProposeFolder() {
    const CaosEditorPanel* script = GetActiveCaosEditor();
    const IDocument* document = GetActiveDocument();
    const wxString file = script ? script->GetOrigin().Describe() // a tab begins beside the file of its owner
                          : document ? document->GetDocumentPath()
                                     : wxString();
    // A document without a file on disk falls through to the last dialog folder, and when that is
    // gone too the result is empty.
    if (wxFileExists(file)) return wxPathOnly(file);
    return wxDirExists(preferences.dialogFolder) ? preferences.dialogFolder : wxString();
}

wxString AppFrameBase::GetDocumentInfo(int index) {
    const IDocument* document = GetDocument(index);
    return document ? document->GetDocumentTitle() : wxString();
}

// Documents call this at every keystroke.
void AppFrameBase::SetDocumentTitle(wxWindow* panel, const wxString& title) {
    const int index = FindDocument(dynamic_cast<IDocument*>(panel));
    // A window that is no open document gives -1 and is left alone. An unchanged title stops here
    // as well, which spares the Window menu an update.
    if (index < 0 || GetDocumentCaption(index) == title) return;
    SetDocumentCaption(index, title);
    UpdateWindowMenu();
}

std::vector<int> AppFrameBase::DocumentsAsShown() {
    std::vector<int> documents(static_cast<std::size_t>(GetDocumentCount()));
    std::iota(documents.begin(), documents.end(), 0);
    return documents;
}

void AppFrameBase::StepThroughDocuments(int step) {
    const std::vector<int> documents = DocumentsAsShown();
    if (documents.empty()) return;
    const int count = static_cast<int>(documents.size());
    const auto active = std::ranges::find(documents, GetActiveDocumentIndex());
    // With no active document a step forward starts before the first and a step back at the first.
    // Of three documents, step 1 gives (-1 + 3 + 1) % 3 = 0, the first, and step -1 gives (0 + 3 -
    // 1) % 3 = 2, the last. Adding count keeps the sum from going negative for steps down to
    // -count.
    const int place =
        active == documents.end() ? (step > 0 ? -1 : 0) : static_cast<int>(active - documents.begin());
    ActivateDocument(documents[static_cast<std::size_t>((place + count + step) % count)]);
}

void AppFrameBase::FocusActiveDocument() {
    if (CaosEditorPanel* editor = GetActiveCaosEditor())
        editor->control->SetFocus();
    else if (IDocument* document = GetActiveDocument())
        document->GetPanel()->SetFocus();
}

void AppFrameBase::UpdateWindowMenu() {
    AppController::UpdateWindowMenu(GetMenuBar(), *this, GetActiveDocumentIndex());
}

void AppFrameBase::RefreshDocumentItems() {
    for (int i = 0; i < GetDocumentCount(); ++i) {
        wxMenuItem* item = GetMenuBar()->FindItem(CommandId::FirstDocument + i);
        if (!item) continue;
        item->SetItemLabel(DocumentMenuLabel(i, GetDocumentInfo(i)));
        item->Check(i == GetActiveDocumentIndex());
    }
}

void AppFrameBase::OnClose(wxCloseEvent& event) {
    controller->Driver().ReleaseGame();
    const auto mayDropSnippets = [this] { return controller->CommandLine().ConfirmDiscardSnippets(); };
    if (!ConfirmUnsavedDocuments(*this, mayDropSnippets)) {
        if (event.CanVeto()) event.Veto();
        return;
    }
    // Nothing can call the closing off from here on. The settings are read from the window, so
    // they are stored before Destroy.
    controller->FileWatcher().Stop();
    StoreSettings();
    noMoreQuestions.emplace();
    Destroy();
}

void AppFrameBase::StoreSettings() {
    StorePlace();
    preferences.windowMaximized = IsMaximized();
    preferences.dialogFolder = GetFirstFolder();
    StoreLayout();
    preferences.Save();
}

void AppFrameBase::KeepForNextStart() {
    for (int i = 0; i < GetDocumentCount(); ++i) {
        KeepOpenText(*GetDocument(i));
        GetDocument(i)->KeepUnsavedWork();
    }
    if (!HasLostDisplay()) StoreSettings();
    controller->Driver().ReleaseGame(); // last: the game can keep the program waiting
}

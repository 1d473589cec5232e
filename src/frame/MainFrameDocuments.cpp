/*
 * Keeps documents in child windows of the client area. `documents` is sorted by kind, and an index
 * into it is what the other methods pass around; FindDocumentIn leads from a window back to that
 * index. Placing a document makes the window first and lists the document once its panel exists.
 * Removal goes through ForgetChild, which also serves tool windows, takes the child off the lists
 * and brings another document to the front.
 */
#include "frame/MainFrame.h"

#include <algorithm>
#include <utility>

#include "window/MdiChildFrame.h"
#include "window/MdiClientWindow.h"
#include "window/ToolChildFrame.h"

IDocument* MainFrame::PlaceDocument(const MakePanel& make, bool activate) {
    // Asked before the new window exists, so that it can be put in front again below.
    MdiChildFrame* active = client->GetActiveChild();
    auto* window = new MdiChildFrame(*this, "");
    IDocument* document = make(window);
    if (!document) {
        window->Destroy();
        return nullptr;
    }
    window->SetTitle(document->GetCaption());
    ChoosePlace(*window, document->GetKind());
    BindDocumentEvents(*window, document);
    // upper_bound puts a new document behind those of its own kind, so they stay in the order of
    // opening. Indices of later documents move up by one.
    documents.insert(std::ranges::upper_bound(documents, document->GetKind(), {}, &IDocument::GetKind),
                     document);
    if (activate) {
        ActivateDocument(FindDocument(document));
    } else {
        window->Show();
        if (active) active->ShowInFront();
    }
    return document;
}

void MainFrame::BindDocumentEvents(MdiChildFrame& window, IDocument* document) {
    // Without an answer the window stays, also when the close can't be vetoed.
    window.Bind(wxEVT_CLOSE_WINDOW, [this, document](wxCloseEvent& event) {
        if (!CloseIfAllowed(document) && event.CanVeto()) event.Veto();
    });
    window.Bind(wxEVT_ACTIVATE, [this](wxActivateEvent& event) {
        event.Skip();
        // While the frame is being destroyed, its documents are no longer to be asked for.
        if (event.GetActive() && !shuttingDown) ShowActiveDocument();
    });
}

// Scripts open one step further each time.
void MainFrame::ChoosePlace(MdiChildFrame& window, DocumentKind kind) {
    if (kind != DocumentKind::Caos) return window.SetSize(wxRect(FirstSize(kind)));
    constexpr int places = 9;
    // The steps run from 0 to 8: the ninth script opens 200 DIPs right and down, the tenth at the
    // corner again.
    window.SetSize({cascadeSteps * FromDIP(wxPoint(25, 25)), FirstSize(kind)});
    cascadeSteps = (cascadeSteps + 1) % places;
}

wxSize MainFrame::FirstSize(DocumentKind kind) const {
    const wxSize area = client->GetClientSize();
    // For an area of 1000 by 800, a script gets 600 by 480 and any other kind 750 by 600.
    return kind == DocumentKind::Caos ? area * 3 / 5 : area * 3 / 4;
}

// The first documents and messages come before the main window has its last size.
void MainFrame::OnAreaSize(wxSizeEvent& event) {
    event.Skip();
    // Passes once at most, at the first size event with the window maximized; later changes leave
    // the places alone.
    if (!willBeMaximized || !IsMaximized()) return;
    willBeMaximized = false;
    for (IDocument* document : documents)
        MdiChildFrame::Around(document->GetPanel())->SetSize(FirstSize(document->GetKind()));
    // Each finds its place beside those before it.
    for (const auto& [tool, window] : std::exchange(tools, {})) {
        // `tools` was emptied by the exchange and fills up again here, so it holds just the
        // windows already placed.
        window->SetFirstPlace(FirstToolPlace(KindOf(tool).firstPlace));
        tools[tool] = window;
    }
}

void MainFrame::RemoveDocument(int index) {
    // Looked up first, because after ForgetChild the index means another document or none.
    MdiChildFrame* window = MdiChildFrame::Around(GetDocument(index)->GetPanel());
    ForgetChild(window);
    window->Destroy();
}

void MainFrame::ForgetChild(MdiChildFrame* child) {
    std::erase_if(tools, [&](const auto& tool) { return tool.second == child; });
    const int index = FindDocumentIn(child);
    // A tool window ends here, and so does a second call for the same document window.
    if (index < 0) return;
    documents.erase(documents.begin() + index);
    if (CaosEditors().empty()) cascadeSteps = 0;
    // The document is off the list by now, so FrontWindow can't choose the window that goes.
    // Another one is activated only if this one was active.
    if (MdiChildFrame* next = FrontWindow(); next && child->IsActive()) next->Activate();
    ShowActiveDocument();
}

MdiChildFrame* MainFrame::FrontWindow() const {
    const std::vector<MdiChildFrame*> windows = client->ShownChildren(false);
    // Searched from the end of the list, passing over tool windows.
    const auto front = std::find_if(windows.rbegin(), windows.rend(),
                                    [this](MdiChildFrame* window) { return FindDocumentIn(window) >= 0; });
    return front == windows.rend() ? nullptr : *front;
}

int MainFrame::FindDocumentIn(const MdiChildFrame* window) const {
    // A document's window is the parent of its panel. Null matches none and gives -1, which
    // callers use when no child is active.
    const auto document =
        std::ranges::find(documents, window, [](IDocument* open) { return open->GetPanel()->GetParent(); });
    return document == documents.end() ? -1 : static_cast<int>(document - documents.begin());
}

int MainFrame::GetDocumentCount() {
    return static_cast<int>(documents.size());
}

int MainFrame::GetActiveDocumentIndex() {
    // Also -1 while a tool window is the active child.
    return client ? FindDocumentIn(client->GetActiveChild()) : -1;
}

void MainFrame::ActivateDocument(int index) {
    if (IDocument* document = GetDocument(index)) MdiChildFrame::Around(document->GetPanel())->Activate();
}

IDocument* MainFrame::GetFrontDocument() {
    // With a tool window active, the document window nearest the front counts. If none is shown,
    // the index is -1 and GetDocument turns it into null.
    if (IDocument* active = GetActiveDocument()) return active;
    return documents.empty() ? nullptr
                             : GetDocument(FindDocumentIn(FrontWindow())); // the area can be missing
}

IDocument* MainFrame::GetDocument(int index) {
    return index >= 0 && index < GetDocumentCount() ? documents[static_cast<std::size_t>(index)] : nullptr;
}

wxString MainFrame::GetDocumentCaption(int index) {
    IDocument* document = GetDocument(index);
    return document ? MdiChildFrame::Around(document->GetPanel())->GetTitle() : wxString();
}

void MainFrame::SetDocumentCaption(int index, const wxString& caption) {
    MdiChildFrame::Around(GetDocument(index)->GetPanel())->SetTitle(caption);
}

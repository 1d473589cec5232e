#include "frame/MainFrame.h"

#include <algorithm>

#include "editor/CaosEditorPanel.h"
#include "window/MdiChildFrame.h"
#include "window/MdiClientWindow.h"
#include "window/ToolChildFrame.h"

namespace {

// A document that fills the area gives way to one that fills it, too.
void ActivateInsteadOf(const MdiChildFrame& previous, MdiChildFrame& next) {
    next.Maximize(previous.IsMaximized());
    next.Activate();
}

} // namespace

IDocument* MainFrame::PlaceDocument(const MakePanel& make, bool activate) {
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
        if (event.GetActive() && !shuttingDown) ShowActiveDocument();
    });
}

// Scripts open one step further each time, in the size that the window has.
void MainFrame::ChoosePlace(MdiChildFrame& window, DocumentKind kind) {
    if (kind != DocumentKind::Caos) return window.SetSize(wxRect(client->GetClientSize() * 3 / 4));
    constexpr int places = 9;
    window.Move(cascadeSteps * FromDIP(wxPoint(25, 25)));
    cascadeSteps = (cascadeSteps + 1) % places;
}

void MainFrame::RemoveDocument(int index) {
    MdiChildFrame* window = MdiChildFrame::Around(GetDocument(index)->GetPanel());
    ForgetChild(window);
    window->Destroy();
}

void MainFrame::ForgetChild(MdiChildFrame* child) {
    std::erase_if(tools, [&](const auto& tool) { return tool.second == child; });
    const int index = FindDocumentIn(child);
    if (index < 0) return;
    documents.erase(documents.begin() + index);
    if (CaosEditors().empty()) cascadeSteps = 0;
    if (MdiChildFrame* next = FrontDocument(); next && child->IsActive()) ActivateInsteadOf(*child, *next);
    ShowActiveDocument();
}

MdiChildFrame* MainFrame::FrontDocument() const {
    const std::vector<MdiChildFrame*> windows = client->ShownChildren(false);
    const auto front = std::find_if(windows.rbegin(), windows.rend(),
                                    [this](MdiChildFrame* window) { return FindDocumentIn(window) >= 0; });
    return front == windows.rend() ? nullptr : *front;
}

int MainFrame::FindDocumentIn(const MdiChildFrame* window) const {
    const auto document =
        std::ranges::find(documents, window, [](IDocument* open) { return open->GetPanel()->GetParent(); });
    return document == documents.end() ? -1 : static_cast<int>(document - documents.begin());
}

int MainFrame::GetDocumentCount() {
    return static_cast<int>(documents.size());
}

int MainFrame::GetActiveDocumentIndex() {
    return client ? FindDocumentIn(client->GetActiveChild()) : -1;
}

void MainFrame::ActivateDocument(int index) {
    IDocument* document = GetDocument(index);
    if (!document) return;
    MdiChildFrame& window = *MdiChildFrame::Around(document->GetPanel());
    const MdiChildFrame* front = FrontDocument();
    ActivateInsteadOf(front ? *front : window, window);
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

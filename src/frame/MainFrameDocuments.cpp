#include "frame/MainFrame.h"

#include <algorithm>

#include "editor/CaosChildFrame.h"
#include "editor/CaosEditorPanel.h"
#include "window/MdiClientWindow.h"
#include "window/ToolChildFrame.h"

namespace {

// A document that fills the area gives way to one that fills it, too.
void ActivateInsteadOf(const MdiChildFrame& previous, MdiChildFrame& next) {
    next.Maximize(previous.IsMaximized());
    next.Activate();
}

} // namespace

CaosEditorPanel* MainFrame::AddCaosEditor(const wxString& title, int documentId, bool activate) {
    MdiChildFrame* active = client->GetActiveChild();
    auto* window = new CaosChildFrame(*this, *this, title, documentId);
    PlaceNewScript(*window);
    documents.push_back(window->panel);
    window->Bind(wxEVT_ACTIVATE, [this](wxActivateEvent& event) {
        event.Skip();
        if (event.GetActive() && !shuttingDown) ShowActiveDocument();
    });
    if (activate) {
        ActivateDocument(GetDocumentCount() - 1);
    } else {
        window->Show();
        if (active) active->ShowInFront();
    }
    return window->panel;
}

void MainFrame::PlaceNewScript(MdiChildFrame& window) {
    constexpr int places = 9;
    window.Move(cascadeSteps * FromDIP(wxPoint(25, 25)));
    cascadeSteps = (cascadeSteps + 1) % places;
}

void MainFrame::RemoveDocument(int index) {
    MdiChildFrame* window = MdiChildFrame::Around(GetDocument(index));
    ForgetChild(window);
    window->Destroy();
}

void MainFrame::ForgetChild(MdiChildFrame* child) {
    std::erase_if(tools, [&](const auto& tool) { return tool.second == child; });
    const int index = FindDocumentIn(child);
    if (index < 0) return;
    documents.erase(documents.begin() + index);
    if (documents.empty()) cascadeSteps = 0;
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
    const auto document = std::ranges::find(documents, window, &wxWindow::GetParent);
    return document == documents.end() ? -1 : static_cast<int>(document - documents.begin());
}

int MainFrame::GetDocumentCount() {
    return static_cast<int>(documents.size());
}

int MainFrame::GetActiveDocumentIndex() {
    return client ? FindDocumentIn(client->GetActiveChild()) : -1;
}

void MainFrame::ActivateDocument(int index) {
    wxWindow* document = GetDocument(index);
    if (!document) return;
    MdiChildFrame& window = *MdiChildFrame::Around(document);
    const MdiChildFrame* front = FrontDocument();
    ActivateInsteadOf(front ? *front : window, window);
}

wxWindow* MainFrame::GetDocument(int index) {
    return index >= 0 && index < GetDocumentCount() ? documents[static_cast<std::size_t>(index)] : nullptr;
}

wxString MainFrame::GetDocumentCaption(int index) {
    wxWindow* document = GetDocument(index);
    return document ? MdiChildFrame::Around(document)->GetTitle() : wxString();
}

void MainFrame::SetDocumentCaption(int index, const wxString& caption) {
    MdiChildFrame::Around(GetDocument(index))->SetTitle(caption);
}

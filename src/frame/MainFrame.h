#pragma once

#include <map>
#include <vector>

#include "frame/AppFrameBase.h"
#include "window/IDocument.h"
#include "window/MdiArea.h"

class ToolChildFrame;

// The layout with child windows: documents and tool windows lie in front of each other in one area.
class MainFrame : public AppFrameBase, public MdiArea {
public:
    explicit MainFrame(Preferences& preferences);
    ~MainFrame() override;

    int GetDocumentCount() override;
    int GetActiveDocumentIndex() override;
    void ActivateDocument(int index) override;
    IDocument* GetDocument(int index) override;
    IDocument* GetFrontDocument() override;

    MdiClientWindow* ClientArea() override { return client; }
    void ForgetChild(MdiChildFrame* child) override;
    bool IsShuttingDown() const override { return shuttingDown; }

protected:
    IDocument* PlaceDocument(const MakePanel& make, bool activate) override;
    wxString GetDocumentCaption(int index) override;
    void SetDocumentCaption(int index, const wxString& caption) override;
    void RemoveDocument(int index) override;

    ToolPanel* GetToolPanel(ToolWindow tool) override;
    bool IsToolShown(ToolWindow tool) override;
    void SetToolShown(ToolWindow tool, bool shown) override;
    bool IsToolInView(ToolWindow tool) override;
    void KeepErrorsInView(CaosEditorPanel& editor) override;
    void AppendOutput(ToolWindow tool, const wxString& text, OutputLineTarget target) override;

    void UpdateLayout() override;

private:
    void BindWindowCommands();
    int FindDocumentIn(const MdiChildFrame* window) const; // -1 when it holds none
    MdiChildFrame* FrontWindow() const;                    // of a document; null when none can be seen
    void BindDocumentEvents(MdiChildFrame& window, IDocument* document);
    void ChoosePlace(MdiChildFrame& window, DocumentKind kind);
    wxSize FirstSize(DocumentKind kind) const;
    void OnAreaSize(wxSizeEvent& event);
    ToolChildFrame* FindTool(ToolWindow tool) const;
    ToolChildFrame& MakeTool(ToolWindow tool);
    wxRect FirstToolPlace(const wxRect& twentieths) const;

    MdiClientWindow* client = nullptr;
    std::vector<IDocument*> documents;           // by kind, each in a child window of its own
    std::map<ToolWindow, ToolChildFrame*> tools; // those that were needed so far
    int cascadeSteps = 0;                        // where the next script opens
    bool willBeMaximized;                        // as at the last end, once the window is on the display
    bool shuttingDown = false;
};

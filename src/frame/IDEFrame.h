#pragma once

#include <functional>
#include <map>
#include <optional>

#include <wx/aui/auibook.h>
#include <wx/aui/framemanager.h>

#include "frame/AppFrameBase.h"
#include "frame/DockSizes.h"

// The docked layout: documents are tabs of one notebook, with the tool windows as panes around it.
class IDEFrame : public AppFrameBase {
public:
    explicit IDEFrame(Preferences& preferences);
    ~IDEFrame() override;

    int GetDocumentCount() override;
    int GetActiveDocumentIndex() override;
    void ActivateDocument(int index) override;
    IDocument* GetDocument(int index) override;

protected:
    IDocument* PlaceDocument(const MakePanel& make, bool activate) override;
    wxString GetDocumentCaption(int index) override;
    void SetDocumentCaption(int index, const wxString& caption) override;
    void RemoveDocument(int index) override;

    ToolPanel* GetToolPanel(ToolWindow tool) override;
    bool IsToolShown(ToolWindow tool) override;
    void SetToolShown(ToolWindow tool, bool shown) override;
    void AppendOutput(ToolWindow tool, const wxString& text, OutputLineTarget target) override;

    std::vector<int> DocumentsAsShown() override;
    void UpdateLayout() override;
    void StoreLayout() override;

private:
    void AddNotebook();
    void AddPanes();
    void LoadLayout();
    void ShowFloatingPanesAgain();
    void SetLeastSizes();
    static void KeepSize(wxAuiPaneInfo& pane);
    void PaneHasGone();
    void FloatInPlace(wxAuiManagerEvent& event);
    wxAuiPaneInfo& FindPane(ToolWindow tool);

    void OnPageChanged(wxAuiNotebookEvent& event);
    void UpdateForSelectedPage();
    void TurnToLastUsed(const std::function<bool(wxWindow*)>& isMeant);
    wxAuiTabCtrl* RowOf(wxWindow* document); // of tabs; there are several when the notebook is split
    void ScrollToShownTabs();

    // Closing tabs by mouse, and the menu of a tab.
    void OnPageClose(wxAuiNotebookEvent& event);
    void OnTabRightUp(wxAuiNotebookEvent& event);
    void FillTabMenu(wxMenu& menu, int tab);
    void RunTabCommand(int command, IDocument* document);

    wxAuiManager panes;
    DockSizes paneSizes{panes};
    wxAuiNotebook* notebook = nullptr;
    std::optional<DockSizes> tabGroupSizes;
    std::map<ToolWindow, ToolPanel*> panels;
    bool removingPage = false;    // the notebook's own page changes mean nothing meanwhile
    std::vector<wxWindow*> byUse; // documents that were in front, the last one at the end
};

#pragma once

#include <wx/dnd.h>

class IAppFrame;
class wxStyledTextCtrl;

// Opens the files that are dropped on an editor; dropped text goes into its document.
class EditorDropTarget : public wxDropTarget {
public:
    EditorDropTarget(IAppFrame& frame, wxStyledTextCtrl& control);

    wxDragResult OnEnter(wxCoord x, wxCoord y, wxDragResult proposed) override;
    wxDragResult OnDragOver(wxCoord x, wxCoord y, wxDragResult proposed) override;
    void OnLeave() override;
    wxDragResult OnData(wxCoord x, wxCoord y, wxDragResult proposed) override;

private:
    IAppFrame& frame;
    wxStyledTextCtrl& control;
    // Owned by the drop target.
    wxFileDataObject* const files = new wxFileDataObject;
    wxTextDataObject* const text = new wxTextDataObject;
};

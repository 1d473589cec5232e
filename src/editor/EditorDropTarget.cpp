/*
 * Lets one editor take both files and text: drag movements go to the control, which shows the drop
 * place, and the drop itself is split by the format received.
 */
#include "editor/EditorDropTarget.h"

#include <wx/stc/stc.h>

#include "window/DroppedText.h"
#include "window/WindowHelpers.h"

EditorDropTarget::EditorDropTarget(IAppFrame& frame, wxStyledTextCtrl& control)
    : frame(frame), control(control) {
    auto* either = new wxDataObjectComposite;
    // `true` makes files the preferred format when a drag offers both.
    either->Add(files, true);
    either->Add(text);
    SetDataObject(either);
    TakeTextByMouse(control);
}

wxDragResult EditorDropTarget::OnEnter(wxCoord x, wxCoord y, wxDragResult proposed) {
    control.DoDragEnter(x, y, proposed);
    return OnDragOver(x, y, proposed);
}

wxDragResult EditorDropTarget::OnDragOver(wxCoord x, wxCoord y, wxDragResult proposed) {
    return control.DoDragOver(x, y, proposed);
}

void EditorDropTarget::OnLeave() {
    control.DoDragLeave();
}

wxDragResult EditorDropTarget::OnData(wxCoord x, wxCoord y, wxDragResult proposed) {
    // Fills the composite, so it must come before the question which format arrived.
    if (!GetData()) return wxDragNone;
    const auto* data = static_cast<wxDataObjectComposite*>(GetDataObject());
    if (data->GetReceivedFormat() != wxDF_FILENAME) {
        if (!control.DoDropText(x, y, text->GetText())) return wxDragNone;
        control.SetFocus(); // else the next key would replace the text where it came from
        return proposed;
    }
    // The control never sees a drop of files, so its drag display is ended here.
    control.DoDragLeave();
    OpenDroppedFiles(frame, files->GetFilenames());
    return wxDragCopy;
}

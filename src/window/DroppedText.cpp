/*
 * Makes a control copy what is dragged in from elsewhere and take the keyboard on a middle click.
 */
#include "window/DroppedText.h"

#include <wx/stc/stc.h>

#include "platform/DragSource.h"

void TakeTextByMouse(wxStyledTextCtrl& control) {
    control.Bind(wxEVT_STC_DRAG_OVER, [&control](wxStyledTextEvent& event) {
        const bool isMove = event.GetDragResult() == wxDragMove;
        if (isMove && !IsDraggedWithin(*control.GetDropTarget(), control)) event.SetDragResult(wxDragCopy);
    });
    control.Bind(wxEVT_MIDDLE_UP, [&control](wxMouseEvent& event) {
        // The toolkit still handles the release itself.
        event.Skip();
        control.SetFocus();
    });
}

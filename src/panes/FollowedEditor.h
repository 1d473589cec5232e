#pragma once

#include <functional>

#include <wx/event.h>
#include <wx/timer.h>

class CaosEditorPanel;
class wxStyledTextEvent;

// The script editor that a pane shows something of. The pane hears when the text has changed, once the user
// pauses, and when the editor has gone.
class FollowedEditor : public wxEvtHandler {
public:
    explicit FollowedEditor(std::function<void()> onChange);
    ~FollowedEditor() override;

    // Null follows none. Does not call the pane.
    void Follow(CaosEditorPanel* next);
    CaosEditorPanel* Get() const { return editor; }

private:
    void OnTextModified(wxStyledTextEvent& event);
    void OnDestroyed(wxWindowDestroyEvent& event);

    const std::function<void()> onChange;
    CaosEditorPanel* editor = nullptr;
    wxTimer pause;
};

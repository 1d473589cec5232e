/*
 * Binds to one editor at a time and calls onChange once typing has rested, or at once when the
 * editor is destroyed. Follow unbinds the old editor before it takes the next, and the destructor
 * uses it so that no editor keeps a handler into a dead object.
 */
#include "panes/FollowedEditor.h"

#include <wx/stc/stc.h>

#include "editor/CaosEditorPanel.h"

namespace {

constexpr int pauseAfterTyping = 300;

} // namespace

FollowedEditor::FollowedEditor(std::function<void()> onChange) : onChange(std::move(onChange)), pause(this) {
    Bind(wxEVT_TIMER, [this](wxTimerEvent&) { this->onChange(); });
}

FollowedEditor::~FollowedEditor() {
    Follow(nullptr);
}

void FollowedEditor::Follow(CaosEditorPanel* next) {
    pause.Stop();
    if (editor) {
        editor->control->Unbind(wxEVT_STC_MODIFIED, &FollowedEditor::OnTextModified, this);
        editor->Unbind(wxEVT_DESTROY, &FollowedEditor::OnDestroyed, this);
    }
    editor = next;
    if (!editor) return;
    editor->control->Bind(wxEVT_STC_MODIFIED, &FollowedEditor::OnTextModified, this);
    editor->Bind(wxEVT_DESTROY, &FollowedEditor::OnDestroyed, this);
}

void FollowedEditor::OnTextModified(wxStyledTextEvent& event) {
    event.Skip();
    // Scintilla reports styling and other changes here, too. Each edit starts the 300 milliseconds
    // anew.
    if (event.GetModificationType() & (wxSTC_MOD_INSERTTEXT | wxSTC_MOD_DELETETEXT))
        pause.StartOnce(pauseAfterTyping);
}

// The editor's children tell of their end, too. Of the editor itself nothing is left but its address.
void FollowedEditor::OnDestroyed(wxWindowDestroyEvent& event) {
    event.Skip();
    if (event.GetEventObject() != editor) return;
    pause.Stop();
    // Cleared before the call, so the pane finds no editor in Get().
    editor = nullptr;
    onChange();
}

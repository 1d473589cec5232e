/*
 * Counts the open COB editors that would keep another game than the new one, lets the change pass
 * at once when there are none, and otherwise leaves the decision to the user.
 */
#include "cobeditor/GameChangeQuestion.h"

#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "cobeditor/CobEditorPanel.h"
#include "window/IAppFrame.h"

bool ConfirmGameChange(IAppFrame& frame, GameVersion version) {
    int count = 0;
    for (int i = 0; i < frame.GetCobEditorCount(); ++i)
        if (frame.GetCobEditor(i)->GetGameFor(version) != version) ++count;
    if (count == 0) return true;
    const wxString question = wxString::Format(
        "%d open COB editor%s target%s a different game version. Their script tabs will be re-validated "
        "against %s syntax, which may produce incorrect errors. Switch anyway?",
        count, count == 1 ? "" : "s", count == 1 ? "s" : "", GameDisplayName(version));
    // Only Yes lets the change go on; any other result counts as a refusal.
    return wxMessageBox(question, "Switch Game Version", wxYES_NO | wxICON_QUESTION,
                        frame.GetFrameWindow()) == wxYES;
}

/*
 * Adds files to a Creatures 2 document: the name of a required file, typed by the user, or the
 * content of an embedded one, chosen on disk. Both names must pass the checks of CobFileNames
 * before the document changes.
 */
#include <wx/filename.h>
#include <wx/log.h>
#include <wx/msgdlg.h>
#include <wx/textdlg.h>

#include "app/FileBytes.h"
#include "cobeditor/CobDocumentEdits.h"
#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobFileNames.h"
#include "platform/FileDialogs.h"
#include "window/DocumentNode.h"

std::optional<NodeKey> CobEditorPanel::AskForRequiredFile(int position) {
    const CobAgent* agent = ItemAt(document.agents, position);
    // Without such an agent, or in a Creatures 1 document, no dialog appears.
    if (!agent || document.game != CobGame::Creatures2) return std::nullopt;
    wxTextEntryDialog dialog(
        this, "Filename for the new required file (e.g. cmac.s16 or gat2.wav):", "Add Required File");
    // The same dialog comes back after a blank or refused name, with the typed text still in it,
    // until a name passes or the user cancels.
    while (dialog.ShowModal() == wxID_OK) {
        const wxString name = dialog.GetValue().Trim().Trim(false);
        if (name.empty()) continue;
        CobRequiredFile file;
        if (const auto problem = NameRequiredFile(name, *agent, file)) {
            wxMessageBox(problem->text, problem->title, wxOK | wxICON_ERROR, this);
            continue;
        }
        const NodeKey added = AddRequiredFile(document, position, file);
        RebuildTree();
        MarkModified();
        return added;
    }
    return std::nullopt;
}

void CobEditorPanel::ChooseEmbeddedFile() {
    if (document.game != CobGame::Creatures2) return;
    const wxString path =
        ChooseFileToOpen(this, ForPart({"Add Embedded File",
                                        "Embeddable files (*.s16;*.wav)|*.s16;*.wav|S16 Sprite (*.s16)|*.s16"
                                        "|WAV Sound (*.wav)|*.wav",
                                        "", ""}));
    if (path.empty()) return;
    const auto fail = [this](const FileNameProblem& problem) {
        wxMessageBox(problem.text, problem.title, wxOK | wxICON_ERROR, this);
    };
    CobEmbeddedFile file;
    // The name is checked before the file is read, so a name that can't be used costs no reading.
    if (const auto problem = NameEmbeddedFile(wxFileName(path).GetFullName(), document, file))
        return fail(*problem);
    // The failure is reported by `fail`, so wxWidgets must not show a message of its own.
    const wxLogNull silent;
    wxString error;
    if (!ReadFileBytes(path, file.data, error)) return fail({"Failed to read file", error});
    CobDocument current;
    CopyWithTabTexts(current, error); // a text that can't be stored counts as it was
    FinishChange(AddEmbeddedFile(document, std::move(file), current.agents));
}

/*
 * Collects two texts and their titles and shows them side by side in one shared diff window. A
 * text comes from a file that the user picks, from the active editor or from that editor's file on
 * disk. A cancelled dialog ends a command silently, and a failed read ends it after ReadText has
 * shown a message. The commands that start from an editor pass both sides through the same
 * indentation step, while two picked files are compared as they were read.
 */
#include "frame/CompareCommands.h"

#include <wx/filename.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/CreaturesText.h"
#include "editor/CaosEditorPanel.h"
#include "editor/Indentation.h"
#include "frame/AppController.h"
#include "platform/FileDialogs.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

wxString ChooseScript(IAppFrame& appFrame, const wxString& title) {
    return ChooseFileToOpen(appFrame.GetFrameWindow(),
                            {.title = title,
                             .types = "Creatures Object Source Files (*.cos)|*.cos|All Files (*.*)|*.*",
                             .folder = "",
                             .name = ""});
}

// Says what went wrong when it gives nothing.
std::optional<wxString> ReadText(IAppFrame& appFrame, const wxString& path, const wxString& caption,
                                 const wxString& failure = "Could not open: ") {
    // Holds back the log messages of wxWidgets until the function returns, so that the message box
    // below is what tells of a failed read.
    const wxLogNull silent;
    wxString text, error;
    if (ReadTextFile(path, text, error)) return text;
    wxMessageBox(failure + path, caption, wxOK | wxICON_ERROR, appFrame.GetFrameWindow());
    return std::nullopt;
}

wxString NameOf(const wxString& path) {
    return wxFileName(path).GetFullName();
}

} // namespace

void CompareCommands::ShowTexts(const wxString& leftText, const wxString& leftTitle,
                                const wxString& rightText, const wxString& rightTitle, GameVersion game) {
    // The weak reference becomes null by itself when the window is destroyed, so a closed window
    // leaves no dangling pointer here.
    controller.OpenPopup(window, [this] { return new DiffFrame(appFrame); })
        .SetFiles(leftText, leftTitle, rightText, rightTitle, game);
}

void CompareCommands::CompareFiles() {
    const wxString first = ChooseScript(appFrame, "Select First File to Compare");
    if (first.empty()) return;
    const wxString second = ChooseScript(appFrame, "Select Second File to Compare");
    if (second.empty()) return;
    const auto firstText = ReadText(appFrame, first, "Compare Files");
    if (!firstText) return;
    const auto secondText = ReadText(appFrame, second, "Compare Files");
    if (!secondText) return;
    // Two files such as a/door.cos and b/door.cos would get the same title, so both are then shown
    // with their full paths. With door.cos and lift.cos the bare names are enough.
    const bool haveOneName = NameOf(first) == NameOf(second);
    ShowTexts(*firstText, haveOneName ? first : NameOf(first), *secondText,
              haveOneName ? second : NameOf(second));
}

void CompareCommands::CompareWithFile() {
    CaosEditorPanel* editor = appFrame.GetActiveCaosEditor();
    if (!editor) return;
    // The document may be closed while the dialog is open.
    const wxString text = GetCodeText(*editor->control), name = editor->GetCaption();
    // Taken before the dialog for the same reason as the text: afterwards the editor pointer must
    // not be used any more.
    const GameVersion game = editor->GetGameVersion();
    const wxString path = ChooseScript(appFrame, "Select File to Compare Against");
    if (path.empty()) return;
    if (const auto fileText = ReadText(appFrame, path, "Compare With File"))
        ShowTexts(WithUsualIndentation(text), name + " (current)", WithUsualIndentation(*fileText),
                  NameOf(path) == name ? path : NameOf(path), game);
}

void CompareCommands::CompareWithSaved() {
    constexpr char caption[] = "Compare With Saved";
    CaosEditorPanel* editor = appFrame.GetActiveCaosEditor();
    if (!editor) return;
    const wxString path = editor->GetDocumentPath();
    // A document without a path has nothing on disk to compare with, so the command stops before
    // it reads anything.
    if (path.empty()) {
        wxMessageBox("The active editor has no saved file.", caption, wxOK | wxICON_INFORMATION,
                     appFrame.GetFrameWindow());
        return;
    }
    const wxString title = editor->GetCaption() + " (current)";
    const wxString text = GetCodeText(*editor->control);
    if (const auto saved = ReadText(appFrame, path, caption, "Could not open saved file: "))
        ShowTexts(WithUsualIndentation(text), title, WithUsualIndentation(*saved), NameOf(path) + " (saved)",
                  editor->GetGameVersion());
}

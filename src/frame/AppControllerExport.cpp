/*
 * Writes the active script to an HTML file that the user chooses. The document is made before the
 * dialog opens, so an empty script is reported without asking for a name.
 */
#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "app/FileBytes.h"
#include "app/LogCollector.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "platform/FileDialogs.h"
#include "window/IAppFrame.h"

namespace {

// Only a file's name has an extension: a title may hold dots of its own.
wxString HtmlFileName(const CaosEditorPanel& editor) {
    // A script saved as "door.cos" is offered as "door.html". Without a path the caption serves,
    // and its slashes become dashes, since they would read as folders: "a/b" gives "a-b.html". An
    // empty name becomes "script.html".
    const wxString path = editor.GetDocumentPath();
    wxString name = path.empty() ? editor.GetCaption() : wxFileName(path).GetName();
    name.Replace("/", "-");
    return (name.empty() ? wxString("script") : name) + ".html";
}

} // namespace

void AppController::ExportAsHtml() {
    CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    if (!editor) return;
    const wxString document = editor->GetHtmlDocument();
    if (document.empty()) return frame->ReportError("Nothing to export: the script is empty.");

    const wxString path =
        ChooseFileToSave(frame->GetFrameWindow(),
                         {"Export as HTML", "HTML Files (*.html;*.htm)|*.html;*.htm|All Files (*.*)|*.*", "",
                          HtmlFileName(*editor)});
    // An empty path means that no file was chosen, which is no error.
    if (path.empty()) return;
    // Has to exist before the write, as its messages are added to the error text below.
    const LogCollector log;
    wxString error;
    if (AtomicWriteFile(path, document.utf8_string(), error))
        frame->AppendScriptOutput("Exported HTML to " + path);
    else
        wxMessageBox("Could not write the HTML file." + log.messages, "Export as HTML", wxOK | wxICON_ERROR,
                     frame->GetFrameWindow());
}

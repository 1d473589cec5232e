/*
 * Holds one patch as bytes in patchText and keeps a form and a text page in step with it. LoadText
 * takes new bytes, parses them and refills the form; OnFormEdited goes the other way and writes
 * the header back into patchText at each edit. What is typed on the text page stays in the editor
 * until CommitTextPage encodes it, so code that needs patchText up to date calls CommitPage first.
 * A field that can't be stored keeps the user on the form, while problems found by the parser do
 * not.
 */
#include "patch/PatchEditorPanel.h"

#include <wx/arrstr.h>
#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/infobar.h>
#include <wx/listbox.h>
#include <wx/listctrl.h>
#include <wx/msgdlg.h>
#include <wx/simplebook.h>
#include <wx/stattext.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "app/TextForField.h"
#include "app/ThemeColors.h"
#include "caos/CodeTheme.h"
#include "compare/DiffView.h"
#include "patch/PatchHeaderText.h"
#include "patch/PatchLines.h"
#include "patch/PatchParser.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"
#include "window/WrappedText.h"

namespace {

// Indexes into pageBook, so they have to follow the order in which BuildUI adds the pages.
enum Page { FormPage, TextPage };

// The first line is known by its address, so no break comes before it: "a" and "b" give "a\nb",
// and no lines give an empty text. EncodeLines compares with this result to see whether a field
// was touched.
wxString LinesForField(const std::vector<std::string>& lines) {
    wxString text;
    for (const std::string& line : lines)
        text += (&line == lines.data() ? "" : "\n") + TextForField(line);
    return text;
}

} // namespace

PatchEditorPanel::PatchEditorPanel(wxWindow* parent, IAppFrame& frame, int number)
    : wxPanel(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxTAB_TRAVERSAL | wxBORDER_NONE),
      frame(frame), number(number),
      recovery([this] { return WriteRecoveryCopy(); },
               [&frame](const wxString& message) { frame.AppendError(message); }) {
    // The controls must exist before LoadText fills them. The handlers come last, so that nothing
    // done here counts as an edit.
    BuildUI();
    LoadText("");
    ApplyPreferences(CurrentThemeColors());
    BindEvents();
}

void PatchEditorPanel::ApplyPreferences(const ThemeColors& colours) {
    ApplyPanelColours(*this, colours);
    diffView->ApplyTheme(colours);
    ApplyPlainTextTheme(textEditor, colours);
    textEditor->SetSelBackground(true, colours.editorSelectionBg);
    textEditor->SetZoom(CurrentPreferences().zoomLevel);
}

void PatchEditorPanel::SetFocus() {
    if (lastFocus.GiveBack()) return;
    if (ShowsTextPage()) return textEditor->SetFocus();
    operationList->SetFocus();
}

void PatchEditorPanel::ShowNotes(const wxString& notes) {
    // The bar would not show the last lines of a text that it breaks itself.
    const int room = FromDIP(180);
    // A panel that is narrow or has no size yet would give a width near or below zero, so the
    // width never falls below the room itself. Without scaling, 800 pixels leave 620 for the text,
    // and 200 leave 180 instead of 20.
    infoBar->ShowMessage(WrapLines(*infoBar, notes, std::max(GetClientSize().x - room, room)),
                         wxICON_INFORMATION);
}

// Fills the form with ChangeValue, which sends no text event: OnFormEdited would otherwise run
// halfway and mix new fields with old ones. The text page and the modified flag are left to the
// caller.
void PatchEditorPanel::LoadText(const std::string& text) {
    patchText = text;
    patch = WorldPatch::Parse(patchText);
    fieldProblems.clear();
    titleText->ChangeValue(TextForField(patch.header.title));
    descriptionText->ChangeValue(LinesForField(patch.header.descriptionLines));
    requiresText->ChangeValue(LinesForField(patch.header.requiredPatches));
    enabledByDefaultCheck->SetValue(patch.header.enabledByDefault);
    ShowProblems();
    StartCheck();
}

void PatchEditorPanel::LoadTextPage() {
    // Loading the text sends change events, which the handler in BindEvents ignores as long as
    // this is set.
    updatingControls = true;
    const wxString text = DecodeCreaturesText(patchText);
    if (GetCodeText(*textEditor) != text) ReloadFileText(*textEditor, text); // else its undo steps stay
    // Sets what the Enter key inserts, so that new lines end like those already in the file.
    textEditor->SetEOLMode(WorldPatch::DetectLineEnding(patchText) == "\n" ? wxSTC_EOL_LF : wxSTC_EOL_CRLF);
    FitLineNumberMargin(*textEditor);
    updatingControls = false;
}

bool PatchEditorPanel::ShowsTextPage() const {
    return pageBook->GetSelection() == TextPage;
}

// Does not commit the page that it leaves; TogglePage does so first. Only the text page is loaded
// here, because the form follows patchText all the time.
void PatchEditorPanel::ShowPage(bool isText) {
    if (isText) LoadTextPage();
    pageBook->SetSelection(isText ? TextPage : FormPage);
    editAsTextButton->SetLabel(isText ? "Show Form" : "Edit as Text");
    Layout();
    if (isText) textEditor->SetFocus();
}

void PatchEditorPanel::TogglePage() {
    if (CommitPage()) ShowPage(!ShowsTextPage());
}

// The form has stored its edits already, so all that remains there is to report the fields that
// could not be stored.
bool PatchEditorPanel::CommitPage() {
    return ShowsTextPage() ? CommitTextPage() : ReportFieldProblems();
}

bool PatchEditorPanel::CommitTextPage() {
    std::string bytes;
    wxString unsupported;
    if (!EncodeCreaturesText(GetCodeText(*textEditor), bytes, &unsupported)) {
        wxMessageBox(FormatUnsupportedCharsMessage(unsupported), "Patch Editor", wxOK | wxICON_ERROR, this);
        return false;
    }
    // Without a difference the form is not refilled and no new check starts; the modified flag
    // stays as it was.
    if (bytes == patchText) return true;
    LoadText(bytes);
    SetModified(true);
    return true;
}

bool PatchEditorPanel::ReportFieldProblems() {
    if (fieldProblems.empty()) return true;
    wxString problems;
    for (const wxString& problem : fieldProblems)
        problems += (problems.empty() ? "" : "\n") + problem;
    wxMessageBox(problems, "Patch Editor", wxOK | wxICON_ERROR, this);
    return false;
}

// Builds the whole header anew from all fields, whichever was edited. The old problems go first
// because EncodeField adds to the list.
void PatchEditorPanel::OnFormEdited() {
    fieldProblems.clear();
    WorldPatch::PatchHeader header;
    header.title = EncodeField("Title", titleText->GetValue(), patch.header.title);
    header.descriptionLines =
        EncodeLines("Description", descriptionText->GetValue(), patch.header.descriptionLines);
    header.requiredPatches = EncodeLines("Requires", requiresText->GetValue(), patch.header.requiredPatches);
    header.enabledByDefault = enabledByDefaultCheck->GetValue();
    // The form has no field for this, so it is carried over from the parsed patch.
    header.setting = patch.header.setting;

    if (!fieldProblems.empty()) {
        SetModified(true); // the text keeps the last header that can be stored
    } else if (std::string text = WorldPatch::WriteText(patchText, header); text != patchText) {
        // Parsed again at once, because the next edit compares the fields with patch.header.
        patchText = std::move(text);
        patch = WorldPatch::Parse(patchText);
        SetModified(true);
    }
    ShowProblems();
}

// What the user has not touched keeps its stored bytes, also those that a field can't show.
std::string PatchEditorPanel::EncodeField(const char* name, const wxString& value,
                                          const std::string& stored) {
    if (value == TextForField(stored)) return stored;
    std::string bytes;
    wxString unsupported;
    if (!EncodeCreaturesText(value, bytes, &unsupported))
        fieldProblems.push_back(wxString(name) + ": " + FormatUnsupportedCharsMessage(unsupported));
    // After a failure these bytes don't count: OnFormEdited drops the whole header as soon as
    // there is a problem.
    return bytes;
}

std::vector<std::string> PatchEditorPanel::EncodeLines(const char* name, const wxString& value,
                                                       const std::vector<std::string>& stored) {
    if (value == LinesForField(stored)) return stored;
    std::vector<std::string> lines;
    // The 0 turns off the escape character of wxSplit; a backslash at the end of a line would
    // otherwise join it to the next. Empty lines are dropped, so "a\n\nb" gives two entries.
    for (const wxString& line : wxSplit(value, '\n', 0))
        if (std::string bytes = EncodeField(name, line, ""); !bytes.empty())
            lines.push_back(std::move(bytes));
    return lines;
}

void PatchEditorPanel::ShowProblems() {
    wxArrayString problems;
    for (const wxString& problem : fieldProblems)
        problems.push_back(problem);
    for (const std::string& problem : patch.problems)
        problems.push_back(DecodeCreaturesText(problem));
    problemList->Set(problems);
    // Field problems are not in the patch text, so the label blames the launcher only when the
    // parser's problems stand alone.
    problemLabel->SetLabel(fieldProblems.empty() ? "The launcher won't read this file:" : "Problems:");
    problemLabel->Show(!problems.empty());
    problemList->Show(!problems.empty());
    problemList->GetParent()->Layout();
    // The grandparent is the splitter, whose size handler calls KeepUpperPaneHigh.
    problemList->GetGrandParent()->SendSizeEvent(); // the panes share their room anew
}

// Also called when the flag stays true, so that recovery hears of each further edit. The title is
// set last because its asterisk depends on the flag.
void PatchEditorPanel::SetModified(bool isModified) {
    modified = isModified;
    if (modified)
        recovery.Changed();
    else
        recovery.Saved();
    frame.SetDocumentTitle(this, GetDocumentTitle());
}

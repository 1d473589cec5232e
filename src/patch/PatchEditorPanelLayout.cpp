/*
 * Builds the panel's controls and connects them to the methods that do the work. BuildUI puts a
 * book with the form page and the text page above a summary and a row of buttons; the form page is
 * split into the form and the preview. The order of the calls matters, because later steps measure
 * or use controls made by earlier ones, such as the title field that gives the height of a line.
 * BindEvents needs all of them and sends edits to OnFormEdited, selections to ShowPreview and
 * buttons to their actions.
 */
#include <algorithm>

#include <wx/button.h>
#include <wx/checkbox.h>
#include <wx/infobar.h>
#include <wx/listbox.h>
#include <wx/listctrl.h>
#include <wx/settings.h>
#include <wx/simplebook.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>
#include <wx/wrapsizer.h>

#include "compare/DiffView.h"
#include "editor/EditorDropTarget.h"
#include "patch/PatchEditorPanel.h"
#include "platform/WholeEdits.h"
#include "window/CodeText.h"
#include "window/ScrolledForm.h"
#include "window/Splitter.h"
#include "window/WindowHelpers.h"

namespace {

// Sizes before scaling: the sizers get them through FromDIP, while InRow takes the gap as it is.
constexpr int border = 8;
constexpr int buttonGap = 6;

// So many lines of text high.
wxTextCtrl* NewTextArea(wxWindow* parent, int lines, int lineHeight, long style = 0) {
    // The width of -1 is left to the sizer. The height is in pixels: 4 lines of 16 make 64.
    // Callers measure the line on the title field, because this control does not exist yet.
    auto* text = new wxTextCtrl(parent, wxID_ANY, "", wxDefaultPosition, wxSize(-1, lines * lineHeight),
                                wxTE_MULTILINE | style);
    TellOfWholeEdits(*text); // so that one undo takes back what was pasted over a selection
    return text;
}

} // namespace

void PatchEditorPanel::BuildUI() {
    auto* column = new wxBoxSizer(wxVERTICAL);
    infoBar = new wxInfoBar(this);
    column->Add(infoBar, wxSizerFlags().Expand());

    pageBook = new wxSimplebook(this);
    pageBook->AddPage(BuildFormPage(pageBook), "Form");
    textEditor = new wxStyledTextCtrl(pageBook);
    SetUpCodeView(*textEditor);
    // Takes away the room of margin 1; LoadTextPage fits the margin for line numbers.
    textEditor->SetMarginWidth(1, 0);
    // The editor owns its drop target and deletes it.
    textEditor->SetDropTarget(new EditorDropTarget(frame, *textEditor));
    pageBook->AddPage(textEditor, "Text");
    column->Add(pageBook, wxSizerFlags(1).Expand());

    AddBottomRows(*column);
    SetSizer(column);
}

wxWindow* PatchEditorPanel::BuildFormPage(wxWindow* parent) {
    auto* page = new wxPanel(parent);
    auto* splitter =
        new Splitter(page, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxSP_3D | wxSP_LIVE_UPDATE);
    auto* upper = new wxPanel(splitter);
    auto* preview = new wxPanel(splitter);
    BuildForm(upper);
    BuildPreview(preview);
    splitter->SetMinimumPaneSize(FromDIP(120));
    // When the window grows by 100 pixels, the upper pane gets 45 of them and the preview 55.
    splitter->SetSashGravity(0.45);
    splitter->SplitHorizontally(upper, preview);
    // Sent while the user drags the sash, not when SetSashPosition moves it, so KeepUpperPaneHigh
    // does not set this flag itself.
    splitter->Bind(wxEVT_SPLITTER_SASH_POS_CHANGING, [this](wxSplitterEvent& event) {
        event.Skip();
        hasMovedSash = true;
    });
    splitter->Bind(wxEVT_SIZE, [this, splitter](wxSizeEvent& event) {
        event.Skip();
        // The splitter's own size handling runs after this handler and may move the sash, so the
        // correction has to wait for it. A call queued on the splitter is dropped if the splitter
        // is destroyed first.
        splitter->CallAfter([this, splitter] { KeepUpperPaneHigh(*splitter); });
    });

    auto* column = new wxBoxSizer(wxVERTICAL);
    column->Add(splitter, wxSizerFlags(1).Expand());
    page->SetSizer(column);
    return page;
}

// The upper pane keeps the least height that its content needs, as long as the other one has its own. Until
// the user moves the sash, it shows all of its content that leaves a fair part to the preview.
void PatchEditorPanel::KeepUpperPaneHigh(wxSplitterWindow& splitter) const {
    const int room = splitter.GetClientSize().y - splitter.GetSashSize();
    const int least = splitter.GetWindow1()->GetSizer()->GetMinSize().y;
    // With room for 600, a least height of 300 and a minimum pane of 120, this gives 300. With
    // room for 350 it gives only 230, so that the preview keeps its 120.
    int needed = std::min(least, room - splitter.GetMinimumPaneSize());
    if (!hasMovedSash) {
        // Exchanges the form's small minimum height for the full height of its content. If least
        // is 300, the form's minimum 128 and its content 350, the whole is 522; three fifths of
        // 600 limit that to 360.
        const int whole = least - form->GetMinSize().y + form->GetSizer()->GetMinSize().y;
        needed = std::max(needed, std::min(whole, room * 3 / 5));
    }
    // Only ever enlarges the upper pane; a sash that is already lower stays there.
    if (splitter.GetSashPosition() < needed) splitter.SetSashPosition(needed);
}

// The fields and the list scroll in a low window; the problems below them stay in sight.
void PatchEditorPanel::BuildForm(wxWindow* parent) {
    form = new ScrolledForm(parent);
    auto* fields = new wxBoxSizer(wxVERTICAL);
    // Has no border at the bottom, so that controls below one another don't get a double gap.
    const auto below = wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxTOP, FromDIP(border));
    fields->Add(BuildHeaderFields(form), wxSizerFlags().Expand().Border(wxALL, FromDIP(border)));
    fields->Add(new wxStaticText(form, wxID_ANY, "Operations:"),
                wxSizerFlags().Border(wxLEFT | wxRIGHT, FromDIP(border)));
    // BuildHeaderFields has to run before this, as it creates the title field.
    const int lineHeight = titleText->GetCharHeight();
    // One scroll unit is one line of text. ScrollToOperations divides by it, so it must not become
    // zero.
    form->SetScrollRate(lineHeight, lineHeight);
    // Six lines of 16 pixels and a scroll bar of 17 give 113. The bar is counted because the
    // columns are wider than the list's least width.
    BuildOperationList(6 * lineHeight + wxSystemSettings::GetMetric(wxSYS_HSCROLL_Y, form));
    // The list alone takes spare height. The flags are copied, since Proportion changes the object
    // it is called on.
    fields->Add(operationList, wxSizerFlags(below).Proportion(1));
    detailsText = NewTextArea(form, 3, lineHeight, wxTE_READONLY);
    fields->Add(detailsText, below);
    form->SetSizer(fields);
    form->SetMinSize(wxSize(-1, 8 * lineHeight)); // the list's titles and some rows

    auto* column = new wxBoxSizer(wxVERTICAL);
    // Only the form grows; the problems are added to the pane itself and so do not scroll with the
    // fields.
    column->Add(form, wxSizerFlags(1).Expand());
    problemLabel = new wxStaticText(parent, wxID_ANY, "The launcher won't read this file:");
    column->Add(problemLabel, below);
    problemList = new wxListBox(parent, wxID_ANY, wxDefaultPosition, wxSize(-1, 3 * lineHeight));
    column->Add(problemList, below);
    column->AddSpacer(FromDIP(border));
    parent->SetSizer(column);
}

void PatchEditorPanel::BuildOperationList(int minHeight) {
    operationList =
        new wxListCtrl(form, wxID_ANY, wxDefaultPosition, wxDefaultSize, wxLC_REPORT | wxLC_SINGLE_SEL);
    // The first three columns take 110 + 200 + 75 = 385 of the 600, which leaves 215 for the start
    // of the status.
    operationList->SetMinSize(wxSize(FromDIP(600), minHeight)); // the status begins in view
    // The columns stand in the order of the fields of PatchRow.
    operationList->AppendColumn("Script", wxLIST_FORMAT_LEFT, FromDIP(110));
    operationList->AppendColumn("Object", wxLIST_FORMAT_LEFT, FromDIP(200));
    operationList->AppendColumn("Kind", wxLIST_FORMAT_LEFT, FromDIP(75));
    operationList->AppendColumn("Status", wxLIST_FORMAT_LEFT, FromDIP(420));
}

wxSizer* PatchEditorPanel::BuildHeaderFields(wxWindow* parent) {
    // The grid fills row by row with a label and its field, so each field needs something in the
    // cell before it. Only the second column grows with the window.
    auto* fields = new wxFlexGridSizer(2, FromDIP(6), FromDIP(8));
    fields->AddGrowableCol(1);
    const auto addLabel = [&](const char* label, const wxSizerFlags& flags) {
        fields->Add(new wxStaticText(parent, wxID_ANY, label), flags);
    };
    // Labels of high fields stand beside the first line instead of the middle.
    const auto top = wxSizerFlags().Border(wxTOP, FromDIP(3));

    addLabel("Title:", wxSizerFlags().CentreVertical());
    titleText = new wxTextCtrl(parent, wxID_ANY);
    titleText->SetHint("Shown in the launcher's patch list instead of the file name");
    fields->Add(titleText, wxSizerFlags().Expand());

    // Fields of several lines have no hints here.
    const int lineHeight = titleText->GetCharHeight();
    addLabel("Description:", top);
    descriptionText = NewTextArea(parent, 4, lineHeight);
    descriptionText->SetToolTip("One paragraph per line");
    fields->Add(descriptionText, wxSizerFlags().Expand());

    addLabel("Requires:", top);
    requiresText = NewTextArea(parent, 3, lineHeight);
    requiresText->SetToolTip("List the patch files this patch requires, one per line.");
    fields->Add(requiresText, wxSizerFlags().Expand());

    // Fills the label's cell, so that the check box lines up with the fields.
    fields->AddSpacer(0);
    enabledByDefaultCheck = new wxCheckBox(parent, wxID_ANY, "Enabled by default in new worlds");
    fields->Add(enabledByDefaultCheck);
    return fields;
}

void PatchEditorPanel::BuildPreview(wxWindow* parent) {
    auto* column = new wxBoxSizer(wxVERTICAL);
    previewMessage = new wxStaticText(parent, wxID_ANY, "");
    column->Add(previewMessage, wxSizerFlags().Border(wxALL, FromDIP(border)));
    diffView = new DiffView(parent, frame);
    diffView->identicalMessage = "The script stays as it is.";
    // The message keeps its own height and the diff takes all the rest.
    column->Add(diffView, wxSizerFlags(1).Expand());
    parent->SetSizer(column);
}

void PatchEditorPanel::AddBottomRows(wxSizer& column) {
    // A long summary is cut off with dots; resizing itself to the text, the label would upset the
    // layout.
    summaryLabel = new wxStaticText(this, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                                    wxST_ELLIPSIZE_END | wxST_NO_AUTORESIZE);
    auto* row = new wxWrapSizer(wxHORIZONTAL, 0); // a narrow window has no room for all in one line
    // Pushes the buttons to the right edge.
    row->AddStretchSpacer();
    // The order of the calls is the order on screen and for the Tab key. An empty help text sets
    // no tooltip.
    const auto addButton = [&](const char* label, const char* help, int gap) {
        auto* button = new wxButton(this, wxID_ANY, label);
        if (*help) button->SetToolTip(help);
        row->Add(button, InRow(*this, gap));
        return button;
    };
    checkGameButton = addButton("Check Game", "Read the game's scripts again", buttonGap);
    openBeforeButton = addButton(
        "Open Before in Editor",
        "Open the script as it was before the selected operation in a new script editor", buttonGap);
    openResultButton = addButton("Open Result in Editor",
                                 "Open the selected operation's result in a new script editor.", buttonGap);
    // The last button needs no gap, because the row has its own border. ShowPage changes its label
    // with the page.
    editAsTextButton = addButton("Edit as Text", "", 0);

    column.Add(summaryLabel, wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxTOP, FromDIP(border)));
    column.AddSpacer(FromDIP(buttonGap));
    column.Add(row, wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxBOTTOM, FromDIP(border)));
}

void PatchEditorPanel::BindEvents() {
    for (wxTextCtrl* field : {titleText, descriptionText, requiresText})
        field->Bind(wxEVT_TEXT, [this](wxCommandEvent&) { OnFormEdited(); });
    // A field that shows its whole text leaves the mouse wheel to the form.
    for (wxTextCtrl* field : {descriptionText, requiresText, detailsText})
        field->Bind(wxEVT_MOUSEWHEEL, [this, field](wxMouseEvent& event) {
            // Five lines of 16 pixels need 80, so a field 64 high scrolls itself. With three lines
            // it has nothing to scroll, and the form takes the wheel.
            if (field->GetNumberOfLines() * field->GetCharHeight() > field->GetClientSize().y)
                event.Skip();
            else
                form->HandleOnMouseWheel(event);
        });
    enabledByDefaultCheck->Bind(wxEVT_CHECKBOX, [this](wxCommandEvent&) { OnFormEdited(); });
    textEditor->Bind(wxEVT_STC_CHANGE, [this](wxStyledTextEvent&) {
        // Marks the patch as modified but leaves patchText alone until the page is committed.
        if (!updatingControls) SetModified(true);
    });

    operationList->Bind(wxEVT_LIST_ITEM_SELECTED, [this](wxListEvent&) { ShowPreview(); });
    operationList->Bind(wxEVT_LIST_ITEM_DESELECTED, [this](wxListEvent&) {
        // Mostly another row follows at once.
        CallAfter([this] {
            // If a new row was selected meanwhile, its own event has shown it. Only a selection
            // that is really gone has to clear the preview, which therefore does not flicker
            // between two rows.
            if (GetSelectedRow() < 0) ShowPreview();
        });
    });
    operationList->Bind(wxEVT_LIST_KEY_DOWN, [this](wxListEvent& event) {
        event.Skip();
        // The event comes before the list reacts to the key. The old row is captured now and
        // compared later, so keys that don't move the selection scroll nothing.
        CallAfter([this, row = GetSelectedRow()] {
            if (GetSelectedRow() != row) ScrollToOperations();
        });
    });
    checkGameButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { CheckRunningGame(); });
    openBeforeButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ReadAndOpenScript(true); });
    openResultButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { ReadAndOpenScript(false); });
    editAsTextButton->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { TogglePage(); });
}

// In a low window the list has the keyboard while only the fields above it can be seen.
void PatchEditorPanel::ScrollToOperations() {
    const wxRect list = operationList->GetRect();
    // Both rectangles are in the form's visible coordinates. A list higher than the window never
    // fits, so its top is brought into view.
    if (wxRect(form->GetClientSize()).Contains(list)) return;
    int step = 0;
    form->GetScrollPixelsPerUnit(nullptr, &step);
    // Scroll counts in units from the top of the whole content, not in pixels: a list at 328 with
    // steps of 16 gives 20. Rounding down keeps its upper edge in sight, and -1 leaves the
    // horizontal position alone.
    form->Scroll(-1, form->CalcUnscrolledPosition(list.GetPosition()).y / step);
}

/*
 * Shows all agents of the document as one PRAY text and reads the edited text back into them.
 * ShowSource writes the text and remembers it in madeSource; a fresh text that differs from it
 * tells that the agents have changed since. The first change of the text sets isEdited, which
 * keeps ShowItem and RefreshItem from replacing what was typed. OnApply encodes, parses, asks and
 * stores the catalogue tabs before ReplaceAgents exchanges the agents, so a failure on the way
 * leaves them as they were.
 */
#include "agenteditor/PraySourcePage.h"

#include <utility>

#include <wx/button.h>
#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/stc/stc.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentNodes.h"
#include "agenteditor/AgentSource.h"
#include "app/CreaturesText.h"
#include "app/TextForField.h"
#include "app/ThemeColors.h"
#include "editor/EditorDropTarget.h"
#include "editor/ScriptTabs.h"
#include "shader/GlslTheme.h"
#include "window/CodeText.h"
#include "window/WrappedText.h"

namespace {

constexpr const char* notApplied = "Not applied yet.";
constexpr const char* outdated = "outdated"; // in a recovery copy, beside the text

} // namespace

PraySourcePage::PraySourcePage(wxWindow* book, IAgentEditor& editor) : AgentEditorPage(book, editor) {
    // A script is one line, which can be too long for the desktop's own text field.
    source = new wxStyledTextCtrl(this);
    SetUpCodeView(*source);
    LeaveByTabKey(*source);
    source->SetWrapMode(wxSTC_WRAP_WORD);
    source->SetMarginWidth(1, 0);
    source->SetDropTarget(new EditorDropTarget(editor.GetFrame(), *source));
    GetSizer()->Add(source, 1, wxEXPAND | wxALL, 8);

    auto* apply = new wxButton(this, wxID_ANY, "Apply Changes");
    apply->SetToolTip("Apply the PRAY source edits and keep bundled files and unknown chunks.");
    auto* regenerate = new wxButton(this, wxID_ANY, "Regenerate");
    regenerate->SetToolTip("Discard the text edits and restore the current agent's PRAY source.");
    status = new WrappedText(this);
    note = new WrappedText(this);
    auto* row = new wxBoxSizer(wxHORIZONTAL);
    row->Add(apply, 0, wxRIGHT, 4);
    row->Add(regenerate);
    GetSizer()->Add(row, 0, wxLEFT | wxRIGHT | wxBOTTOM, 8);
    for (WrappedText* text : {status, note}) // beside the buttons a reason would have no room
        GetSizer()->Add(text, 0, wxEXPAND | wxLEFT | wxRIGHT | wxBOTTOM, 8);

    ApplyTheme(CurrentThemeColors());
    source->Bind(wxEVT_STC_CHANGE, [this](wxStyledTextEvent&) {
        // Only the first change after ShowSource sets the status. Later typing leaves a message of
        // OnApply in place, so that a mistake can be read while it is corrected.
        if (!std::exchange(isEdited, true)) SetStatus(notApplied, false);
        this->editor.SourceEdited();
    });
    apply->Bind(wxEVT_BUTTON, &PraySourcePage::OnApply, this);
    regenerate->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) {
        if (ConfirmRegenerate()) ShowSource();
    });
}

// No undo leads back: what it brought could be older than the agents.
bool PraySourcePage::ConfirmRegenerate() {
    // GetModify is false again when undo has led back to the save point. Then there is nothing to
    // lose and no question to ask.
    if (!isEdited || !source->GetModify()) return true;
    return wxMessageBox("The edits of this text have not been applied. Regenerate it and lose them?",
                        "Regenerate PRAY Source", wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION, this) == wxYES;
}

bool PraySourcePage::IsOutdated() {
    // Compares written texts instead of counting changes, so agents that were changed and then
    // changed back do not count as others.
    return WriteAgentSource(editor.GetDocument().agents) != madeSource;
}

void PraySourcePage::ShowItem(const NodeKey&) {
    if (!isEdited) return ShowSource();
    if (IsOutdated())
        SetStatus(notApplied + wxString(" The agents have changed since this text was made."), true);
    else
        SetStatus(notApplied, false);
}

void PraySourcePage::ApplyTheme(const ThemeColors& colours) {
    ApplyMessageTheme(*source, colours);
}

void PraySourcePage::RefreshItem() {
    // Without the comparison, each refresh would load the same text into the control again.
    if (!isEdited && IsOutdated()) ShowSource();
}

void PraySourcePage::DocumentSaved() {
    if (isEdited) SetStatus("The file was saved without the changes in this text. Apply them first.", true);
}

void PraySourcePage::DropEdits() {
    if (isEdited) ShowSource();
}

std::vector<wxString> PraySourcePage::KeepEdits(const std::vector<AgentBlock>& agents) const {
    if (!isEdited) return {};
    // RestoreEdits expects exactly these two entries. The comparison uses the agents given, which
    // are those of the recovery copy, and not the ones in the editor.
    return {GetCodeText(*source), WriteAgentSource(agents) == madeSource ? "" : outdated};
}

bool PraySourcePage::RestoreEdits(const std::vector<wxString>& kept) {
    if (kept.size() != 2) return false;
    // Has to come first: it sets madeSource and clears isEdited, and would replace the kept text
    // if it came later.
    ShowSource();
    // The agents that the text was made from are no longer known. With madeSource cleared,
    // IsOutdated reports a change as soon as the current agents write any text at all, and
    // ConfirmApply warns.
    if (kept[1] == outdated) madeSource.clear();
    SetCodeText(*source, kept[0]);
    return true;
}

void PraySourcePage::ShowSource() {
    const AgentDocument& document = editor.GetDocument();
    madeSource = WriteAgentSource(document.agents);
    LoadFileText(*source, TextForField(madeSource));
    // Has to follow the loading, because a change of the control's text runs the handler that sets
    // this flag. The same handler can write a status, which is why the status is cleared at the
    // end.
    isEdited = false;

    const std::size_t count = document.files.size();
    wxString names = "Preserved on Apply:";
    for (const BundledFile& file : document.files)
        names += "\n" + DecodeCreaturesText(file.name);
    // One file gives "1 bundled file preserved on Apply", three give "3 bundled files preserved on
    // Apply". Their names are in the tooltip, and without files both stay empty.
    note->ShowText(
        count == 0 ? wxString()
                   : wxString::Format("%zu bundled file%s preserved on Apply", count, count == 1 ? "" : "s"));
    note->SetToolTip(count == 0 ? wxString() : names);
    SetStatus("", false);
}

void PraySourcePage::SetStatus(const wxString& text, bool isError) {
    status->SetForegroundColour(isError ? wxColour(200, 80, 40) : wxColour(40, 150, 60));
    status->ShowText(text);
}

void PraySourcePage::OnApply(wxCommandEvent&) {
    const std::vector<AgentBlock>& agents = editor.GetDocument().agents;
    std::string text;
    wxString error;
    // The games' texts have one byte for each character, so a character without such a byte ends
    // the attempt here, before anything is changed.
    if (!EncodeCreaturesText(GetCodeText(*source), text, &error))
        return SetStatus(FormatUnsupportedCharsMessage(error), true);
    // Compared with the agents as they are now and not with madeSource, because what counts is
    // whether applying would change them. The text itself does not change here, so the editor has
    // to be told that isEdited is false again.
    if (text == WriteAgentSource(agents)) {
        isEdited = false;
        editor.SourceEdited();
        return SetStatus("No changes to apply.", false);
    }

    std::vector<AgentBlock> edited;
    bool sawInline = false;
    std::optional<std::size_t> mistake;
    // The blocks go into a vector of their own, and the document's agents are handed over as
    // const, so a text with a mistake cannot leave them half replaced.
    if (!ReadAgentSource(text, agents, edited, sawInline, error, &mistake)) {
        SetStatus(error, true); // takes room from the text
        if (mistake) ShowMistake(*mistake);
        return;
    }
    if (!ConfirmApply()) return SetStatus("Apply cancelled.", false);
    if (!StoreCatalogueTabs(error)) return SetStatus(error, true);

    // Counted before the move, which leaves the vector without a known content. The message comes
    // after ReplaceAgents, because ShowSource in there clears the status.
    const std::size_t count = edited.size();
    ReplaceAgents(std::move(edited));
    SetStatus(wxString::Format("Applied %zu agent block%s%s.", count, count == 1 ? "" : "s",
                               sawInline ? " (inline chunks in the source were ignored)" : ""),
              false);
}

// The lines have no numbers, and each can take many rows. A character of the text is one byte for the games.
void PraySourcePage::ShowMistake(std::size_t place) {
    // The control counts its positions in bytes of UTF-8, so the place has to be converted: with
    // one "é" before it, place 5 is position 6.
    const int position = source->PositionRelative(0, static_cast<int>(place));
    ShowRange(*source, position, position);
    source->SetFocus();
}

bool PraySourcePage::ConfirmApply() {
    const int tabs = editor.GetTabs().Count();
    const bool losesScripts = HasUnsavedScripts(), losesChanges = IsOutdated();
    wxString question;
    if (tabs > 0)
        question = wxString::Format("Apply the PRAY source edits and close %d related editor tab%s?", tabs,
                                    tabs == 1 ? "" : "s");
    if (losesScripts) question += " Unsaved changes in them will be lost.";
    if (tabs > 0 && losesChanges) question += "\n\n";
    if (losesChanges)
        question += "The agents have changed since this text was made. Apply it and lose those changes?";
    // "No" is the default as soon as something would be lost. With no tabs open and the agents
    // unchanged the question stays empty, and the edits are applied without asking.
    const long defaultAnswer = losesScripts || losesChanges ? wxNO_DEFAULT : wxYES_DEFAULT;
    return question.empty() || wxMessageBox(question, "Apply PRAY Source",
                                            wxYES_NO | defaultAnswer | wxICON_QUESTION, this) == wxYES;
}

bool PraySourcePage::HasUnsavedScripts() {
    bool losesScripts = false;
    // Uses StoreUnsaved only to look: nothing is stored, and each key is answered with true. Files
    // are left out, because StoreCatalogueTabs stores their text before the tabs close.
    const auto lookAtKey = [&](const NodeKey& key, const wxString&, wxString&) {
        losesScripts |= key.kind != AgentNode::File;
        return true;
    };
    wxString ignored;
    editor.GetTabs().StoreUnsaved(lookAtKey, ignored);
    return losesScripts;
}

// The files stay, and so does what was typed into their tabs.
bool PraySourcePage::StoreCatalogueTabs(wxString& error) {
    // Tabs of another kind are passed over with true, since their text belongs to agents that are
    // about to be replaced. Only a refusal counts as a failure, and it stops OnApply before the
    // agents change.
    const auto store = [this](const NodeKey& key, const wxString& text, wxString& reason) {
        return key.kind != AgentNode::File ||
               StoreAgentText(editor.GetDocument(), key, text, reason) != StoreResult::Refused;
    };
    return editor.GetTabs().StoreUnsaved(store, error);
}

void PraySourcePage::ReplaceAgents(std::vector<AgentBlock> agents) {
    // A tab's key names its item by its place in the document. After the exchange the same place
    // can hold another item, so the tabs have to go first.
    editor.GetTabs().CloseAll();
    // The old agents stay alive in this local until the end, because AgentsReplaced gets them for
    // comparison with the new ones.
    const std::vector<AgentBlock> before = std::exchange(editor.GetDocument().agents, std::move(agents));
    editor.GetDocument().chunkOrder.clear();
    editor.AgentsReplaced(before);
    // Makes the text from the new agents, so that madeSource fits them and the page no longer
    // counts as edited.
    ShowSource();
}

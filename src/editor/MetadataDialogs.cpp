/*
 * Asks the user for names and descriptions of scripts and variables and writes them into the
 * script's text as metadata. Each command reads the text, shows a dialog filled with what is
 * there, and has the answer turned into line edits. Apply carries these out in the control as one
 * undo step. The commands return true when edits were made, and false when the user cancelled or
 * nothing was to be done.
 */
#include "editor/MetadataDialogs.h"

#include <algorithm>

#include <wx/checkbox.h>
#include <wx/checklst.h>
#include <wx/dialog.h>
#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/stattext.h>
#include <wx/stc/stc.h>
#include <wx/textctrl.h>
#include <wx/textdlg.h>

#include "app/AsciiText.h"
#include "caos/CAOSSyntax.h"
#include "caos/ScriptRanges.h"
#include "editor/CaosEditorPanel.h"
#include "editor/MetadataEdits.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

using VariableDescriptions::VarKind;
using VariableDescriptions::VarMeta;

namespace {

std::set<std::string> NamedWords(const CaosEditorPanel& editor) {
    return editor.GetSyntax().NamedVariableWords();
}

// Where a line starts. The control counts a lone CR as the end of a line, too.
std::size_t StartOfLine(const std::string& text, int line) {
    std::size_t start = 0;
    for (; line > 0 && start < text.size(); --line)
        start = std::min(text.find('\n', start), text.size() - 1) + 1;
    return start;
}

// The edits run in the order given, and the text is read anew for each. A line number thus refers
// to the text as the edits before it have left it, so whoever makes the list must order or number
// them accordingly.
bool Apply(CaosEditorPanel& editor, const std::vector<LineEdit>& edits) {
    if (edits.empty()) return false;
    wxStyledTextCtrl& control = *editor.control;
    editor.EditPreservingView([&] {
        const UndoStep step(control);
        for (const LineEdit& edit : edits) {
            const std::string code = GetCodeBytes(control);
            const std::size_t start = StartOfLine(code, edit.line);
            // The line includes its line end, as it reaches to the start of the next one.
            const std::string line = code.substr(start, StartOfLine(code, edit.line + 1) - start);
            std::size_t length = 0;
            // The old line end stays in place. An empty line gives npos, and npos + 1 wraps to 0,
            // so nothing is removed. Insert keeps the length 0, and Delete takes the line end
            // along.
            if (edit.kind == LineEdit::Replace) length = line.find_last_not_of("\r\n") + 1;
            if (edit.kind == LineEdit::Delete) length = line.size();
            std::string text = edit.text;
            if (edit.kind == LineEdit::Insert) text += '\n';
            // A new line behind a last line without a line end would run on in that line, so it
            // brings a break of its own in front.
            const bool isBehindOpenLine = start > 0 && start == code.size() && code.back() != '\n';
            if (isBehindOpenLine) text.insert(0, "\n");
            // The target counts bytes, as do the offsets into the code, so the text goes in raw
            // and must not be converted on the way.
            control.SetTargetRange(static_cast<int>(start), static_cast<int>(start + length));
            control.ReplaceTargetRaw(text.data(), static_cast<int>(text.size()));
        }
    });
    return true;
}

// False when the user cancels.
bool AskForText(CaosEditorPanel& editor, const wxString& prompt, const wxString& caption, std::string& text) {
    wxTextEntryDialog dialog(&editor, prompt, caption, wxString::FromUTF8(text));
    if (dialog.ShowModal() != wxID_OK) return false;
    text = dialog.GetValue().utf8_string();
    return true;
}

// What the text says of a variable. A script's variable without a line of its own has the one that is there
// for all scripts.
VarMeta DescriptionInText(CaosEditorPanel& editor, const VarMeta& variable) {
    VarMeta result = variable;
    const auto list = ScriptMetadataList(GetCodeBytes(*editor.control), NamedWords(editor));
    // The variable's full key is tried first, then its bare name, which is the key of a line for
    // all scripts. If neither is there, both fields become empty, whatever the caller's variable
    // held.
    auto line = std::ranges::find(list, variable.key, &VarMeta::key);
    if (line == list.end()) line = std::ranges::find(list, variable.variable, &VarMeta::key);
    result.alias = line == list.end() ? "" : line->alias;
    result.description = line == list.end() ? "" : line->description;
    return result;
}

// Asks for the name and the description together. The two fields are public so that EditVariable
// can read them after ShowModal, while the dialog still exists.
class VariableDialog : public wxDialog {
public:
    VariableDialog(wxWindow* parent, const VarMeta& variable) : wxDialog(parent, wxID_ANY, "Edit Variable") {
        auto* fields = new wxFlexGridSizer(2, 2, 6, 8);
        fields->AddGrowableCol(1);
        const auto addField = [&](const char* label, const std::string& text) {
            fields->Add(new wxStaticText(this, wxID_ANY, label), wxSizerFlags().CentreVertical());
            auto* field = new wxTextCtrl(this, wxID_ANY, wxString::FromUTF8(text));
            field->SetMinSize(FromDIP(wxSize(260, -1)));
            fields->Add(field, wxSizerFlags().Expand());
            return field;
        };
        name = addField("Name:", variable.alias);
        description = addField("Description:", variable.description);

        auto* rows = new wxBoxSizer(wxVERTICAL);
        const wxString title = "Metadata for " + wxString::FromUTF8(variable.variable);
        rows->Add(new wxStaticText(this, wxID_ANY, title), wxSizerFlags().Border(wxALL, 8));
        rows->Add(fields, wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxBOTTOM, 8));
        rows->Add(CreateButtonSizer(wxOK | wxCANCEL), wxSizerFlags().Expand().Border(wxALL, 8));
        SetSizerAndFit(rows);
        CentreOnParent();
        name->SetFocus();
    }

    wxTextCtrl* name;
    wxTextCtrl* description;
};

// Offers the comments for conversion, all checked at first. Rows stand in the order of `comments`,
// which ConvertVariableComments relies on to match them by index, so the list must not be sorted.
class ConvertDialog : public wxDialog {
public:
    ConvertDialog(wxWindow* parent, const std::vector<LegacyVariableComment>& comments)
        : wxDialog(parent, wxID_ANY, "Convert Comments to Metadata") {
        auto* explanation = new wxStaticText(this, wxID_ANY,
                                             "Converting the selected comments moves them to the top of the "
                                             "file as *#VAR metadata.");
        explanation->Wrap(FromDIP(400));
        list = new wxCheckListBox(this, wxID_ANY, wxDefaultPosition, FromDIP(wxSize(400, 180)));
        for (const LegacyVariableComment& comment : comments)
            list->Check(static_cast<unsigned>(list->Append(wxString::Format(
                wxString::FromUTF8("%s  —  %s   (line %d)"), wxString::FromUTF8(comment.variable),
                wxString::FromUTF8(comment.description), comment.line + 1))));
        useAsNames = new wxCheckBox(this, wxID_ANY, "Use comment text as variable names");

        auto* rows = new wxBoxSizer(wxVERTICAL);
        rows->Add(explanation, wxSizerFlags().Border(wxALL, 10));
        rows->Add(list, wxSizerFlags(1).Expand().Border(wxLEFT | wxRIGHT, 10));
        rows->Add(useAsNames, wxSizerFlags().Border(wxALL, 10));
        rows->Add(CreateButtonSizer(wxOK | wxCANCEL),
                  wxSizerFlags().Expand().Border(wxLEFT | wxRIGHT | wxBOTTOM, 10));
        // The button keeps its OK id, so it still ends the dialog with wxID_OK.
        FindWindow(wxID_OK)->SetLabel("Convert Selected");
        SetSizerAndFit(rows);
        CentreOnParent();
    }

    wxCheckListBox* list;
    wxCheckBox* useAsNames;
};

} // namespace

// The field starts with the name that the text already defines for the script, or empty.
// Cancelling ends the condition before any edit is made.
bool AskForScriptName(CaosEditorPanel& editor, const ScriptTuple& script) {
    const std::string text = GetCodeBytes(*editor.control);
    const wxString kind = script.event == classifierEvent ? "Classifier" : "Script";
    const ScriptDefinitions names = CollectScriptDefinitions(text);
    const auto known = names.find(script);
    std::string name = known == names.end() ? "" : known->second;
    const wxString prompt = wxString::Format("Name for %s %s:", kind.Lower(), DefinitionKey(script));
    return AskForText(editor, prompt, "Define " + kind, name) &&
           Apply(editor, DefineName(text, {script, name}));
}

// What the text says now replaces the alias and the description that the caller passed, so the
// dialog does not show outdated values. A variable of the Named kind is asked for its description
// alone, and its alias goes back as it was found.
bool EditVariable(CaosEditorPanel& editor, const VarMeta& variable) {
    VarMeta edited = DescriptionInText(editor, variable);
    if (variable.kind == VarKind::Named) {
        const wxString prompt = "Description for " + wxString::FromUTF8(variable.namedText) + ":";
        if (!AskForText(editor, prompt, "Edit Variable Description", edited.description)) return false;
    } else {
        VariableDialog dialog(&editor, edited);
        if (dialog.ShowModal() != wxID_OK) return false;
        edited.alias = dialog.name->GetValue().utf8_string();
        edited.description = dialog.description->GetValue().utf8_string();
    }
    return Apply(editor, DescribeVariable(GetCodeBytes(*editor.control), edited, NamedWords(editor)));
}

// Builds the variable from a word and the line it stands in. The word is put in lower case, so
// that "VA00" and "va00" have the same key.
bool EditVariableAtLine(CaosEditorPanel& editor, const std::string& word, int line) {
    if (!IsCaosVariableName(word)) return false;
    VarMeta variable;
    variable.key = variable.variable = ToLowerCopy(word);
    variable.isLocal = !IsUsableVariableAlias(word);
    if (variable.isLocal) {
        const std::vector<ScriptRange> scripts = FindScriptRanges(GetCodeBytes(*editor.control));
        const int script = ScriptAt(scripts, line);
        // A local variable has a meaning just within a script, so a line outside them all has
        // nothing to edit.
        if (script < 0) return false;
        const ScriptHeader& header = scripts[static_cast<std::size_t>(script)].header;
        // The header text in front keeps equal names in different scripts apart: "va00" of one
        // script has another key than "va00" of the next. Other variables keep the bare name as
        // their key.
        variable.key = ScriptHeaderText(header) + ' ' + variable.variable;
    }
    return EditVariable(editor, variable);
}

// The comments and the edits both come from the one copy of the text read here, so their line
// numbers agree.
bool ConvertVariableComments(CaosEditorPanel& editor) {
    const std::string text = GetCodeBytes(*editor.control);
    const std::vector<LegacyVariableComment> comments = ConvertibleComments(text, NamedWords(editor));
    if (comments.empty()) {
        wxMessageBox("No \"* ov00: ...\" variable comments were found in this script.", "Convert Comments",
                     wxOK | wxICON_INFORMATION, &editor);
        return false;
    }
    ConvertDialog dialog(&editor, comments);
    if (dialog.ShowModal() != wxID_OK) return false;
    std::vector<LegacyVariableComment> chosen;
    for (unsigned row = 0; row < comments.size(); ++row)
        if (dialog.list->IsChecked(row)) chosen.push_back(comments[row]);
    // With nothing checked, the text stays as it is and the result is false, as after a cancel.
    return !chosen.empty() && Apply(editor, ConvertComments(text, chosen, dialog.useAsNames->IsChecked()));
}

/*
 * Builds and shows the context menu for a place in the text: the one under the pointer, or the
 * caret when the keyboard asks. BuildContextMenu lets one method after another examine that place;
 * each adds items where it finds something to offer and then closes its group. The actions keep
 * copies of the values found, or the position, and use them when the user chooses. Questions about
 * numbers, commands and tables are put for this editor's own game version, and plain text mode
 * gets none of this menu.
 */
#include "editor/CaosEditorPanel.h"

#include <algorithm>

#include <wx/stc/stc.h>
#include <wx/utils.h>

#include "ScriptTuple.h"
#include "app/AsciiText.h"
#include "app/CommandIds.h"
#include "app/WikiPage.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSStyle.h"
#include "caos/CAOSSyntax.h"
#include "caos/ScriptDefinitions.h"
#include "caos/ScriptRanges.h"
#include "caos/VariableDescriptions.h"
#include "editor/MetadataDialogs.h"
#include "platform/FileManager.h"
#include "platform/MenuShortcuts.h"
#include "reference/ValueDecodeInfo.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/MenuItems.h"
#include "window/TurnToGame.h"

namespace {

// The four numbers behind the "scrp" with which the line begins.
bool ReadScriptNumbers(std::string_view line, ScriptTuple& script) {
    if (ToLowerCopy(TakeWord(line)) != "scrp") return false;
    std::size_t at = 0;
    // Each call moves "at" behind the number it has read, so the order of the fields is the order
    // in the line.
    for (int* number : {&script.family, &script.genus, &script.species, &script.event})
        *number = ParseNextNumber(line, at);
    // "scrp 2 15 3 9" gives family 2, genus 15, species 3 and event 9; the smallest is 2, so the
    // line counts. One negative number is enough to refuse it, though the fields have been written
    // by then.
    return std::min({script.family, script.genus, script.species, script.event}) >= 0;
}

// Separates the items so far from those that follow.
void EndGroup(wxMenu& menu) {
    const wxMenuItemList& items = menu.GetMenuItems();
    // Groups may turn out empty. This keeps a separator from opening the menu or following another
    // one.
    if (!items.empty() && !items.GetLast()->GetData()->IsSeparator()) menu.AppendSeparator();
}

// The format needs exactly one %s; the text is UTF-8.
wxString FormatMenuLabel(const char* format, const std::string& text) {
    return wxString::Format(format, wxString::FromUTF8(text));
}

} // namespace

void CaosEditorPanel::OnRightDown(wxMouseEvent& event) {
    // Passed on, the event leads to the control's own menu.
    if (plainTextMode) return event.Skip();
    // The press is not passed on, so the control would not take the focus by itself. The caret
    // stays where it is.
    control->SetFocus();
    // Beside the pointer; at a fixed place the menu can open under it.
    ShowContextMenu(control->CharPositionFromPoint(event.GetX(), event.GetY()), wxDefaultPosition);
}

// Comes from the keyboard only: a press of the mouse button is used up above.
void CaosEditorPanel::OnContextMenu(wxContextMenuEvent& event) {
    if (plainTextMode) return event.Skip();
    ShowContextMenu(control->GetCurrentPos(), PointBelowCaret(*control));
}

void CaosEditorPanel::ShowContextMenu(int position, const wxPoint& point) {
    const std::unique_ptr<wxMenu> menu = BuildContextMenu(position);
    // Hover help must not open over the menu. PopupMenu returns when the menu has closed, so the
    // pause lasts just as long, and the menu lives until then.
    hoverHelp.SetPaused(true);
    control->PopupMenu(menu.get(), point);
    hoverHelp.SetPaused(false);
}

std::unique_ptr<wxMenu> CaosEditorPanel::BuildContextMenu(int position) {
    auto menu = std::make_unique<wxMenu>();
    // Asked apart from the style, because a directive gets an item of its own while an ordinary
    // comment gets the edit items alone.
    const bool isDirective = IsInDirective(*control, position);
    if (!isDirective && control->GetStyleAt(position) != static_cast<int>(CAOSStyle::Comment)) {
        AppendValueItems(*menu, position);
        // GetCommandAt is the same search that hovering uses, so menu and popup agree on the
        // command.
        AppendCommandItems(*menu, GetCommandAt(position));
        AppendVariableItem(*menu, position);
        AppendJumpItems(*menu, position);
        AppendClassifierItem(*menu, position);
        AppendNameItems(*menu, position);
    }
    if (isDirective) AppendDirectiveItem(*menu);
    AppendEditItems(*menu);
    return menu;
}

void CaosEditorPanel::AppendValueItems(wxMenu& menu, int position) {
    const GameVersion game = GetGameVersion();
    const auto number = FindDecodableNumber(*control, position, GetSyntax(), game);
    // Numbers without a decodable meaning add nothing, not even a separator.
    if (!number) return;
    const std::string table =
        frame->GetDecodeInfo(game).TableNameFor(number->command, number->argument, game);
    AppendItem(menu, CommandId::ContextDecodeValue,
               wxString::Format("Decode %s Value '%d'", wxString::FromUTF8(table), number->value),
               [=, this] { ShowDecodedContextValue(*number); });
    const DecodeRule* rule = ValueDecodeInfo::FindTableRef(number->command, number->argument, game);
    AppendValueReferenceItem(menu, rule->Ref(), number->value);
    EndGroup(menu);
}

// Without a value the table is shown as a whole; AppendCommandItems uses it that way, since a
// command alone names no number.
void CaosEditorPanel::AppendValueReferenceItem(wxMenu& menu, DecodeTableRef table, std::optional<int> value) {
    const GameVersion game = GetGameVersion();
    const std::string name = frame->GetDecodeInfo(game).TableName(table, game);
    AppendItem(menu, wxID_ANY, FormatMenuLabel("Show %s in Value Reference", name),
               [=, this] { frame->ShowDecodeTable(table, value, game); });
}

void CaosEditorPanel::AppendCommandItems(wxMenu& menu, const std::string& command) {
    const GameVersion game = GetGameVersion();
    // The word may be no command at all, or one that this game does not have.
    if (!frame->GetReference(game).Find(command)) return;
    const std::string name = ToUpperCopy(command);
    AppendItem(menu, CommandId::ContextLookUpWord, FormatMenuLabel("Look Up '%s'", name),
               [=, this] { LookUpContextWord(command); });
    AppendItem(menu, CommandId::ContextWordInWiki, FormatMenuLabel("Open '%s' in Wiki", name),
               [=, this] { OpenContextWordInWiki(command); });
    // A command can have several tables, for example for different arguments, and gets one item
    // for each.
    for (const DecodeTableRef& table : frame->GetDecodeInfo(game).TableRefsForCommand(command, game))
        AppendValueReferenceItem(menu, table, {});
    EndGroup(menu);
}

void CaosEditorPanel::AppendVariableItem(wxMenu& menu, int position) {
    const std::string word = GetWordAt(position).text;
    // To the control, but not to the scripts, a lone CR ends a line, too.
    const int line = static_cast<int>(std::ranges::count(GetCodeBytes(*control, 0, position), '\n'));
    // A word that can be an alias is offered anywhere in the text. Other variables have a meaning
    // within one script, so they also need a script around the line.
    const bool belongsToScript = !IsUsableVariableAlias(word);
    if (!IsCaosVariableName(word) ||
        (belongsToScript && ScriptAt(FindScriptRanges(GetCodeBytes(*control)), line) < 0))
        return;
    AppendItem(menu, CommandId::ContextEditVariable,
               FormatMenuLabel("Edit Name and Description for %s...", ToUpperCopy(word)),
               [=, this] { EditVariableAtLine(*this, word, line); });
    EndGroup(menu);
}

void CaosEditorPanel::AppendJumpItems(wxMenu& menu, int position) {
    const LabelTarget target = FindLabelTarget(position);
    if (!target.label.empty()) {
        // The keyword is that of the target, not of the word clicked: on a call it is "subr", and
        // the item leads to the subroutine.
        const char* format = target.keyword == "subr" ? "Go to SUBR %s" : "Go to First GSUB %s";
        AppendItem(menu, CommandId::ContextGoToSubroutine, FormatMenuLabel(format, ToUpperCopy(target.label)),
                   [=, this] { JumpBetweenGsubAndSubr(position); });
    }
    // Any place without a counterpart gives an empty list and therefore no item.
    if (!FindMatchingBlockParts(position).empty()) {
        const std::string word = ToUpperCopy(GetWordAt(position).text);
        AppendItem(menu, CommandId::ContextGoToMatchingBlock,
                   FormatMenuLabel("Go to Matching Block (%s)", word),
                   [=, this] { GoToMatchingBlock(position); });
    }
    EndGroup(menu);
}

void CaosEditorPanel::AppendClassifierItem(wxMenu& menu, int position) {
    const auto classifier = FindClassifierAt(*control, position, GetSyntax());
    if (!classifier) return;
    const auto [family, genus, species] = *classifier;
    AppendItem(menu, CommandId::ContextFindReferences,
               wxString::Format("Find All References to %d %d %d", family, genus, species), [=, this] {
                   // The window is opened after the main window has turned to this editor's game,
                   // so that it does not start out with another one.
                   TurnToGameOf(*frame, *this);
                   frame->ShowFindReferencesWindow(family, genus, species, FindReferencesTab::References);
               });
    EndGroup(menu);
}

// Where the names can be seen: a line that begins a script offers both, a classifier elsewhere the first.
void CaosEditorPanel::AppendNameItems(wxMenu& menu, int position) {
    // Without the navigation panel the names would be seen nowhere, so none are asked for.
    if (!frame->GetNavigationPanel()) return;
    const auto append = [&](int id, const char* kind, const ScriptTuple& script) {
        AppendItem(menu, id, FormatMenuLabel(kind, DefinitionKey(script)),
                   [=, this] { AskForScriptName(*this, script); });
    };
    ScriptTuple script;
    if (ReadScriptNumbers(GetCodeLine(*control, control->LineFromPosition(position)), script)) {
        ScriptTuple classifier = script;
        // The key then stands for the classifier as a whole. For "scrp 2 15 3 9" the first item
        // names 2 15 3 with classifierEvent, the second the script with event 9.
        classifier.event = classifierEvent;
        append(CommandId::ContextDefineClassifier, "Define Classifier %s...", classifier);
        append(CommandId::ContextDefineScript, "Define Script %s...", script);
    } else if (const auto classifier = FindClassifierAt(*control, position, GetSyntax())) {
        const auto [family, genus, species] = *classifier;
        append(CommandId::ContextDefineClassifier, "Define Classifier %s...",
               {family, genus, species, classifierEvent});
    }
    EndGroup(menu);
}

void CaosEditorPanel::AppendDirectiveItem(wxMenu& menu) {
    AppendItem(menu, CommandId::ContextDirectiveInWiki,
               FormatMenuLabel("Open %s in Wiki", DirectiveLanguage()), [this] { OpenDirectiveWiki(); });
    EndGroup(menu);
}

// Items without an action here are the main window's.
void CaosEditorPanel::AppendEditItems(wxMenu& menu) {
    menu.Append(CommandId::EditCut, "Cut");
    menu.Append(CommandId::EditCopy, "Copy");
    // Items added with an action work on this editor directly, without a detour through the main
    // window.
    AppendItem(menu, CommandId::EditCopySingleLine, "Copy as Single Line", [this] { CopyAsSingleLine(); });
    AppendItem(menu, CommandId::EditSendToCommandLine, "Send to Command Line",
               [this] { SendToCommandLine(); });
    AppendItem(menu, CommandId::EditCopyAsHtml, "Copy as Formatted HTML", [this] { CopyAsHtml(); });
    menu.Append(CommandId::EditPaste, "Paste");
    menu.AppendSeparator();
    menu.Append(CommandId::EditSelectAll, "Select All");
    menu.AppendSeparator();
    menu.Append(CommandId::EditReformat, "Reformat");
    for (wxMenuItem* item : menu.GetMenuItems())
        RemoveToolkitShortcut(*item); // the user may have chosen others
}

void CaosEditorPanel::ShowDecodedContextValue(const DecodableNumber& number) {
    const GameVersion game = GetGameVersion();
    const std::string meaning =
        frame->GetDecodeInfo(game).FormatValue(number.command, number.argument, number.value, game);
    // A number can belong to a table that has no text for it; nothing opens then.
    if (meaning.empty()) return;
    // Uses the pointer's place at the time of the choice, which is where the user is looking, not
    // where the menu was opened. The offset keeps the popup from starting right under the pointer.
    hoverHelp.ShowText(wxString::FromUTF8(meaning), wxGetMousePosition() + wxPoint(0, FromDIP(10)));
}

void CaosEditorPanel::LookUpContextWord(const std::string& command) {
    // Names the game, because the editor's may differ from the one the main window shows.
    frame->ShowReferenceWindow(command, GetGameVersion());
}

void CaosEditorPanel::OpenContextWordInWiki(const std::string& command) {
    OpenWebPage(WikiPageUrl(command));
}

void CaosEditorPanel::OpenDirectiveWiki() {
    OpenWebPage(WikiPageUrl(DirectiveLanguage()));
}

// Serves both the menu label and the page address, so the two cannot disagree. C1 and C2 share one
// directive language; the remaining games get the other.
const char* CaosEditorPanel::DirectiveLanguage() {
    const GameVersion game = GetGameVersion();
    return game == GameVersion::C1 || game == GameVersion::C2 ? "CAOS2COB" : "CAOS2PRAY";
}

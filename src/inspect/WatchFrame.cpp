/*
 * Shows the values of CAOS expressions for one agent, for the hotspot or for the world, in a list
 * above or beside the source of the running script. The rows of the list and the entries of values
 * belong together by number, so they are inserted and deleted in pairs, and a change to the
 * expressions raises a generation number by which others notice that row numbers are out of date.
 * The constructor builds the window and starts a one-shot timer. When the game changes, the frame
 * decides whether its target is still there, replaces default expressions in a foreign language
 * and marks all values as unread.
 */
#include "inspect/WatchFrame.h"

#include <algorithm>

#include <wx/button.h>
#include <wx/choice.h>
#include <wx/listctrl.h>
#include <wx/sizer.h>
#include <wx/splitter.h>
#include <wx/stattext.h>
#include <wx/textdlg.h>

#include "app/AsciiText.h"
#include "app/ThemeColors.h"
#include "caos/CAOSSyntax.h"
#include "caos/ClassifierNames.h"
#include "commandline/OutputForms.h"
#include "inspect/WatchSourceView.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"

namespace {

// In pixels independent of the screen's density. A longer name does not widen its column further,
// which leaves room for the values.
constexpr int widestNameColumn = 150;
constexpr char notReadYet[] = "...";

// Asks for both parts of an expression. False when the user cancels.
bool AskForExpression(wxWindow* parent, const wxString& caption, WatchExpression& expression) {
    wxTextEntryDialog name(parent, "Display name:", caption, expression.name);
    if (name.ShowModal() != wxID_OK) return false;
    wxTextEntryDialog caos(parent, "CAOS expression:", caption, expression.caos);
    if (caos.ShowModal() != wxID_OK) return false;
    // Assigned after both dialogs, so that cancelling the second one leaves the expression as it
    // was.
    expression = {name.GetValue(), caos.GetValue()};
    return true;
}

// The game runs the request as a script with variables of its own: "va07" means that of the target's script.
std::string NameVariableOfTarget(const CAOSSyntax& syntax, const std::string& code) {
    // "outv VA07" becomes "va07" and then "dbg# 7", if the game's syntax knows both commands.
    // Other code is returned as it was typed, with its own case and blanks.
    std::string name = ToLowerCopy(TrimAscii(code));
    if (name.starts_with("outv ")) name = TrimAscii(name.substr(5));
    if (!name.starts_with("va") || !syntax.FindFunction(name) || !syntax.FindFunction("dbg#")) return code;
    const auto number = ParseInteger(std::string_view(name).substr(2));
    return number ? "dbg# " + std::to_string(*number) : code;
}

// Without a connection the record names no copy.
bool MayBeSameCopy(const EngineRecord& one, const EngineRecord& other) {
    const bool namesBoth = !one.gameName.empty() && !other.gameName.empty();
    // If one side has no name, the versions are all that can be compared.
    return namesBoth ? one.IsSameCopyAs(other) : one.version == other.version;
}

int WidestOf(wxListCtrl& list, int column) {
    int width = 0;
    // The first width fits the values and the second takes the header into account; the larger one
    // leaves both readable. The column is left at the last width tried, so callers set it
    // afterwards.
    for (const int fit : {wxLIST_AUTOSIZE, wxLIST_AUTOSIZE_USEHEADER}) {
        list.SetColumnWidth(column, fit);
        width = std::max(width, list.GetColumnWidth(column));
    }
    return width;
}

} // namespace

WatchFrame::WatchFrame(IAppFrame& appFrame, IAgentFollower& follower, const AgentKey& target)
    : PopupFrame(appFrame.GetFrameWindow(), "", wxSize(700, 400), WhenClosed::Destroy),
      setChoice(new wxChoice(panel, wxID_ANY)),
      splitter(new wxSplitterWindow(panel, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                                    wxSP_3D | wxSP_LIVE_UPDATE)),
      list(new wxListCtrl(splitter, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                          wxLC_REPORT | wxLC_SINGLE_SEL)),
      source(new WatchSourceView(splitter, appFrame)), appFrame(appFrame), follower(follower), target(target),
      targetsEngine(appFrame.GetEngine()) {
    UpdateTitle();
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(MakeToolbar(), wxSizerFlags().Expand().Border(wxTOP | wxBOTTOM, FromDIP(4)));
    sizer->Add(splitter, wxSizerFlags(1).Expand());
    panel->SetSizer(sizer);
    SetUpList();
    source->Hide();
    splitter->SetMinimumPaneSize(FromDIP(80));
    // Begins with the list alone; the source was hidden before, and ShowSource decides whether it
    // joins.
    splitter->Initialize(list);
    ShowSource(Requests().CanAskForScript());
    list->SetFocus(); // its keys act on the agent; the first button would get them

    Bind(wxEVT_TIMER, [this](wxTimerEvent&) { OnTimer(); });
    // Runs once, so a further refresh needs another start.
    timer.StartOnce(refreshMilliseconds);
}

WatchRequests WatchFrame::Requests() const {
    return {appFrame.GetGameVersion(), target, Language().HotspotWord()};
}

GameLanguage WatchFrame::Language() const {
    return {appFrame.GetSyntax(), appFrame.GetGameVersion(), appFrame.IsOrvaneEdition()};
}

void WatchFrame::UpdateTitle() {
    // The hotspot and the world have special numbers in place of a unid, so the hotspot is tested
    // before the general case of no agent.
    if (target.unid == hotspotWatch) return SetTitle("Watch - Hotspot");
    if (!target.IsAgent()) return SetTitle("Watch - Global");
    const std::string name =
        appFrame.GetClassifierNames().SpeciesName(target.family, target.genus, target.species);
    const wxString quoted = name.empty() ? wxString() : " \"" + wxString::FromUTF8(name) + "\"";
    SetTitle(wxString::Format("Watch - <%d,%d,%d>%s [targ agnt %d]", target.family, target.genus,
                              target.species, quoted, target.unid));
}

wxSizer* WatchFrame::MakeToolbar() {
    // Filled before the handler is bound.
    FillSetChoice();
    setChoice->Bind(wxEVT_CHOICE, [this](wxCommandEvent&) { LoadExpressionSet(); });
    // Without Skip the event ends here.
    setChoice->Bind(wxEVT_MOUSEWHEEL, [](wxMouseEvent&) {}); // it would load the next set
    auto* save = new wxButton(panel, wxID_ANY, "Save...", wxDefaultPosition, wxDefaultSize, wxBU_EXACTFIT);
    save->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { SaveExpressionSet(); });
    auto* remove = new wxButton(panel, wxID_ANY, "Delete", wxDefaultPosition, wxDefaultSize, wxBU_EXACTFIT);
    remove->Bind(wxEVT_BUTTON, [this](wxCommandEvent&) { DeleteExpressionSet(); });

    auto* row = new wxBoxSizer(wxHORIZONTAL);
    const auto place = [this](int share, int sides) {
        return wxSizerFlags(share).CentreVertical().Border(sides, FromDIP(4));
    };
    row->Add(new wxStaticText(panel, wxID_ANY, "Expressions:"), place(0, wxLEFT));
    row->Add(setChoice, place(1, wxLEFT));
    row->Add(save, place(0, wxLEFT));
    row->Add(remove, place(0, wxLEFT | wxRIGHT));
    return row;
}

void WatchFrame::SetUpList() {
    list->AppendColumn("CAOS");
    list->AppendColumn("Value");
    // Needs both columns, because inserting a row also writes its value and fits the widths.
    ShowDefaultExpressions();

    list->Bind(wxEVT_CONTEXT_MENU, &WatchFrame::OnContextMenu, this);
    list->Bind(wxEVT_LIST_KEY_DOWN, &WatchFrame::OnKey, this);
    list->Bind(wxEVT_LIST_ITEM_ACTIVATED, &WatchFrame::OnValueActivated, this);
    list->Bind(wxEVT_SIZE, [this](wxSizeEvent& event) {
        // Lets the control handle its new size as well.
        event.Skip();
        const int rest = list->GetClientSize().x - list->GetColumnWidth(0);
        if (rest > 0) list->SetColumnWidth(1, rest);
    });
}

void WatchFrame::ApplyTheme(const ThemeColors& colours) {
    PopupFrame::ApplyTheme(colours);
    ApplyPanelColours(*panel, colours);
    source->ApplyTheme(colours);
}

// In place of those in the language of another game.
void WatchFrame::ShowDefaultExpressions() {
    // From the last row to the first: a deletion moves up the rows behind it, and those have been
    // looked at already.
    for (std::size_t row = values.size(); row-- > 0;)
        if (values[row].isDefault) DeleteRow(row);
    // The defaults go to the top in their own order, and expressions that the user added stay
    // below them.
    std::size_t row = 0;
    for (const WatchExpression& expression : Requests().DefaultExpressions())
        InsertRow(row++, {expression, appFrame.GetGameVersion(), true});
}

void WatchFrame::GameChanged() {
    // The hotspot and the world exist in whatever game is connected, so just an agent can be left
    // behind.
    isInOtherGame = target.IsAgent() && !MayBeSameCopy(targetsEngine, appFrame.GetEngine());
    const bool hasForeignDefaults = std::ranges::any_of(values, [this](const WatchedValue& value) {
        return value.isDefault && !HaveSameLanguage(value.game, appFrame.GetGameVersion());
    });
    // A window on an agent keeps its defaults, as they are in the language of the game where that
    // agent lives.
    if (hasForeignDefaults && !target.IsAgent()) ShowDefaultExpressions();
    // The old values came from before the change and must not pass for those of the game that is
    // connected now.
    for (std::size_t row = 0; row < values.size(); ++row)
        ShowInRow(row, notReadYet);
    // An empty message when the target is in this game, which replaces an earlier notice.
    source->ShowMessage(isInOtherGame ? "This agent is in another game: " + TargetsGame() + "." : wxString());
}

// Creatures 3 and Docking Station have one version.
wxString WatchFrame::TargetsGame() const {
    return targetsEngine.gameName.empty() ? wxString(GameDisplayName(targetsEngine.version))
                                          : wxString::FromUTF8(targetsEngine.gameName);
}

void WatchFrame::InsertRow(std::size_t row, const WatchedValue& value) {
    // The value goes in before the list's row, because ShowInRow and ExpressionsChanged expect to
    // find both.
    values.insert(values.begin() + static_cast<std::ptrdiff_t>(row), value);
    list->InsertItem(static_cast<long>(row), value.expression.name);
    ShowInRow(row, notReadYet);
    ExpressionsChanged();
}

void WatchFrame::DeleteRow(std::size_t row) {
    // Both deletions use the same number, so nothing may change the rows between them.
    values.erase(values.begin() + static_cast<std::ptrdiff_t>(row));
    list->DeleteItem(static_cast<long>(row));
    ExpressionsChanged();
}

void WatchFrame::AddExpression(const WatchExpression& expression) {
    InsertRow(values.size(), {expression, appFrame.GetGameVersion()});
}

// Many type the value alone, such as "ov00": it becomes a command that prints it.
WatchedValue WatchFrame::ReadTyped(const WatchExpression& typed) const {
    std::string code = typed.caos.utf8_string();
    // The world has no script whose variables could be meant, so there the code stays as typed.
    if (target.unid != globalWatch) code = NameVariableOfTarget(appFrame.GetSyntax(), code);
    const std::vector<std::string> texts = TextsToTry(Language(), code, false);
    // The first text is the one shown and asked for, and the others are kept as fallbacks. This
    // relies on TextsToTry returning at least one.
    WatchedValue value{{typed.name, wxString::FromUTF8(texts.front())}, appFrame.GetGameVersion()};
    value.fallbacks.assign(texts.begin() + 1, texts.end());
    return value;
}

void WatchFrame::PromptAddExpression() {
    WatchExpression expression;
    if (AskForExpression(this, "Add Expression", expression)) InsertRow(values.size(), ReadTyped(expression));
}

void WatchFrame::EditSelectedExpression() {
    if (SelectedRow() < 0) return;
    const auto row = static_cast<std::size_t>(SelectedRow());
    // A copy, because the dialogs below let other events run, and these can change the rows.
    WatchExpression expression = values[row].expression;
    // If this number differs after the dialogs, the row may hold another expression or be gone.
    // The edited one is then added at the end and overwrites nothing.
    const unsigned shown = generation;
    if (!AskForExpression(this, "Edit Expression", expression)) return;
    if (generation != shown)
        return InsertRow(values.size(), ReadTyped(expression)); // the rows are others now
    // Replaces the whole entry, so an edited default no longer counts as one and stays when the
    // defaults are exchanged.
    values[row] = ReadTyped(expression);
    list->SetItem(static_cast<long>(row), 0, expression.name);
    ShowInRow(row, notReadYet);
    ExpressionsChanged();
}

void WatchFrame::DeleteSelectedExpression() {
    if (SelectedRow() >= 0) DeleteRow(static_cast<std::size_t>(SelectedRow()));
}

std::vector<WatchExpression> WatchFrame::Expressions() const {
    std::vector<WatchExpression> expressions;
    for (const WatchedValue& value : values)
        expressions.push_back(value.expression);
    return expressions;
}

int WatchFrame::SelectedRow() const {
    // -1 when no row is selected, which callers must test before they convert it to an index.
    return static_cast<int>(list->GetNextItem(-1, wxLIST_NEXT_ALL, wxLIST_STATE_SELECTED));
}

void WatchFrame::ExpressionsChanged() {
    asksOneByOne = false;
    // An answer or a dialog that began with the old number can tell from this that its rows may
    // have moved.
    ++generation;
    FitColumns();
}

void WatchFrame::FitColumns() {
    const int names = std::min(WidestOf(*list, 0), FromDIP(widestNameColumn));
    // Sets the width again, since measuring has left the column at another one.
    list->SetColumnWidth(0, names);
    // The values take at least the rest of the list: 700 pixels with 150 for the names leave 550.
    // A wider value makes the column wider than that.
    list->SetColumnWidth(1, std::max(WidestOf(*list, 1), list->GetClientSize().x - names));
}

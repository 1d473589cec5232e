/*
 * Turns the prompt into a form for a snippet: Begin writes a line with placeholders, the user
 * fills the slots, and FilledLine gives the finished line. ArgumentSlots holds the byte ranges,
 * and OnModified passes it the text changes while isActive is set, so that ranges and text stay in
 * step. Selection changes go through ScheduleFollow to FollowSelection, which activates the slot
 * that holds the selection. The form's own edits run through EditWithin, whose isOwnEdit flag lets
 * them past the check for user input. A deletion that reaches beyond the active slot ends the form
 * and leaves plain text.
 */
#include "commandline/CommandLineArgumentForm.h"

#include <wx/stc/stc.h>

#include "app/ThemeColors.h"
#include "commandline/SnippetText.h"
#include "window/Clipboard.h"
#include "window/CodeText.h"

namespace {

// The code view uses the lower numbers.
enum Indicator { SlotIndicator = 8, ActiveSlotIndicator, PlaceholderIndicator };

} // namespace

CommandLineArgumentForm::CommandLineArgumentForm(wxStyledTextCtrl& prompt) : prompt(prompt) {
    prompt.Bind(wxEVT_STC_MODIFIED, &CommandLineArgumentForm::OnModified, this);
    prompt.Bind(wxEVT_STC_UPDATEUI, &CommandLineArgumentForm::OnUpdateUI, this);
    prompt.Bind(wxEVT_STC_START_DRAG, &CommandLineArgumentForm::OnStartDrag, this);
    prompt.Bind(wxEVT_LEFT_UP, &CommandLineArgumentForm::OnLeftUp, this);
}

CommandLineArgumentForm::~CommandLineArgumentForm() {
    // The prompt is only borrowed, so the handlers must go with this object, or later events would
    // reach a destroyed form.
    prompt.Unbind(wxEVT_STC_MODIFIED, &CommandLineArgumentForm::OnModified, this);
    prompt.Unbind(wxEVT_STC_UPDATEUI, &CommandLineArgumentForm::OnUpdateUI, this);
    prompt.Unbind(wxEVT_STC_START_DRAG, &CommandLineArgumentForm::OnStartDrag, this);
    prompt.Unbind(wxEVT_LEFT_UP, &CommandLineArgumentForm::OnLeftUp, this);
}

void CommandLineArgumentForm::Begin(const wxString& name, const wxString& body) {
    // Beginning again while a form is active keeps the text from before the first one. It has to
    // be read before Reset, which clears it.
    const wxString before = isActive ? originalText : GetCodeText(prompt);
    Reset();
    const ArgumentSlots newSlots(name.utf8_string(), body.utf8_string());
    // Written while isActive is still false, so OnModified ignores it; the new slots already fit
    // this line.
    SetCodeText(prompt, wxString::FromUTF8(newSlots.Line()));
    snippetName = name;
    originalText = before;
    slots = newSlots;
    isActive = true;
    if (slots.IsEmpty())
        prompt.GotoPos(prompt.GetLength());
    else
        SelectSlot(0);
    ShowMarks();
}

void CommandLineArgumentForm::Reset() {
    isActive = false;
    slots = {};
    snippetName.clear();
    originalText.clear();
    ShowMarks();
}

std::optional<wxString> CommandLineArgumentForm::FilledLine() {
    if (const int missing = slots.FirstMissing(); missing >= 0) {
        SelectSlot(missing);
        return {};
    }
    return wxString::FromUTF8(GetCodeBytes(prompt, 0, slots.EndOfFilled(prompt.GetLength())));
}

ArgumentFormState CommandLineArgumentForm::SaveState() const {
    return {GetCodeText(prompt),     snippetName, originalText, slots, prompt.GetSelectionStart(),
            prompt.GetSelectionEnd()};
}

void CommandLineArgumentForm::RestoreState(const ArgumentFormState& state) {
    Reset();
    SetCodeText(prompt, state.text);
    snippetName = state.snippetName;
    originalText = state.originalText;
    slots = state.slots;
    isActive = true;
    prompt.SetSelection(state.selectionStart, state.selectionEnd);
    ShowMarks();
}

void CommandLineArgumentForm::ApplyTheme(const ThemeColors& colours) {
    constexpr struct {
        int indicator;
        int fill;
        int outline;
    } boxes[] = {{SlotIndicator, 30, 110}, {ActiveSlotIndicator, 60, 230}};
    for (const auto& box : boxes) {
        prompt.IndicatorSetStyle(box.indicator, wxSTC_INDIC_ROUNDBOX);
        prompt.IndicatorSetForeground(box.indicator, colours.commandLineArgument);
        prompt.IndicatorSetAlpha(box.indicator, box.fill);
        prompt.IndicatorSetOutlineAlpha(box.indicator, box.outline);
        prompt.IndicatorSetUnder(box.indicator, true);
    }
    prompt.IndicatorSetStyle(PlaceholderIndicator, wxSTC_INDIC_TEXTFORE);
    prompt.IndicatorSetForeground(PlaceholderIndicator, colours.commandLineArgument);
    ShowMarks();
}

void CommandLineArgumentForm::ShowMarks() {
    const auto fill = [this](int indicator, int start, int length) {
        prompt.SetIndicatorCurrent(indicator);
        prompt.IndicatorFillRange(start, length);
    };
    // Clearing and filling act on the current indicator. All three are wiped over the whole line
    // first, since slots may have moved or gone.
    for (const int indicator : {SlotIndicator, ActiveSlotIndicator, PlaceholderIndicator}) {
        prompt.SetIndicatorCurrent(indicator);
        prompt.IndicatorClearRange(0, prompt.GetLength());
    }
    for (const ArgumentSlot& slot : slots.All()) {
        const int length = slot.end - slot.start;
        if (length <= 0) continue;
        fill(&slot == slots.Active() ? ActiveSlotIndicator : SlotIndicator, slot.start, length);
        if (!slot.isFilled) fill(PlaceholderIndicator, slot.start, length);
    }
}

void CommandLineArgumentForm::ScheduleMarks() {
    // The marks wait until the notification of a text change is over. The flag lets several
    // changes, such as the deletion and the insertion of one replacement, share one repaint.
    if (std::exchange(marksPending, true)) return;
    prompt.CallAfter([this] {
        marksPending = false;
        ShowMarks();
    });
}

void CommandLineArgumentForm::ScheduleFollow() {
    if (!isActive || std::exchange(followPending, true)) return;
    prompt.CallAfter([this] {
        followPending = false;
        FollowSelection();
    });
}

void CommandLineArgumentForm::OnUpdateUI(wxStyledTextEvent& event) {
    event.Skip();
    if (event.GetUpdated() & wxSTC_UPDATE_SELECTION) ScheduleFollow();
}

void CommandLineArgumentForm::OnLeftUp(wxMouseEvent& event) {
    event.Skip();
    // FollowSelection does nothing while the mouse is captured, so the release has to ask again.
    ScheduleFollow();
}

void CommandLineArgumentForm::OnStartDrag(wxStyledTextEvent& event) {
    event.Skip();
    if (isActive) event.SetString(""); // dragged text would leave its slot
}

void CommandLineArgumentForm::OnModified(wxStyledTextEvent& event) {
    event.Skip();
    if (!isActive) return;
    const int change = event.GetModificationType();
    const int length = event.GetLength();
    // This notice comes before the text goes in, while the insertion can still be changed.
    if (change & wxSTC_MOD_INSERTCHECK) return CheckInsertion(event.GetPosition());
    const bool isInsertion = change & wxSTC_MOD_INSERTTEXT;
    if (length <= 0 || !(isInsertion || change & wxSTC_MOD_DELETETEXT)) return;

    const bool stays =
        isInsertion ? slots.Insert(event.GetPosition(), length) : slots.Remove(event.GetPosition(), length);
    // Own edits leave isFilled to their callers: ResetSlot puts a placeholder back, while
    // InsertIntoSlot puts in real text.
    if (stays && isInsertion && !isOwnEdit) slots.Active()->isFilled = true;
    // Clears what Reset clears, but leaves the marks to ScheduleMarks so that they aren't redrawn
    // within this notification. In a form without slots, any insertion or deletion ends up here.
    if (!stays) {
        isActive = false;
        slots = {};
        snippetName.clear();
        originalText.clear();
    }
    ScheduleMarks();
}

// Typing replaces a selected placeholder first; what comes otherwise, as from a middle click, would split it.
void CommandLineArgumentForm::CheckInsertion(int position) {
    if (slots.IsEmpty()) return;
    const ArgumentSlot* slot = slots.Active();
    // A placeholder "%1" at 4-6 takes no insertion at 5. Typing over the selected placeholder
    // deletes it first, which leaves 4-4, and the insertion at 4 then passes.
    const bool isFree = slot && (slot->isFilled || slot->start == slot->end);
    if (!isOwnEdit && !(isFree && slot->Holds(position, position))) prompt.ChangeInsertion(0, "");
}

void CommandLineArgumentForm::FollowSelection() {
    if (!isActive || prompt.HasCapture()) return; // the mouse still selects
    const int start = prompt.GetSelectionStart();
    const int end = prompt.GetSelectionEnd();
    const int index = slots.IndexHolding(start, end);
    if (index < 0) return;
    const ArgumentSlot& slot = *slots.At(index);
    const bool changes = index != slots.ActiveIndex();
    slots.Activate(index);
    // A placeholder is selected as a whole so that typing replaces it. The new selection causes
    // another round, which finds it complete and changes nothing.
    if (!slot.isFilled && (start != slot.start || end != slot.end)) prompt.SetSelection(slot.start, slot.end);
    if (changes) ShowMarks();
}

bool CommandLineArgumentForm::IsSelectionInActiveSlot() const {
    const int index = slots.IndexHolding(prompt.GetSelectionStart(), prompt.GetSelectionEnd());
    return index >= 0 && index == slots.ActiveIndex();
}

void CommandLineArgumentForm::EnterActiveSlot() {
    // Follows at once, as a scheduled round may still be waiting. If the selection lies in no
    // slot, the active one is entered at its end or has its placeholder selected.
    FollowSelection();
    const ArgumentSlot* slot = slots.Active();
    if (!slot || IsSelectionInActiveSlot()) return;
    ActivateSlot(slots.ActiveIndex(), true);
}

void CommandLineArgumentForm::SelectSlot(int index) {
    slots.Activate(index);
    // The index must name an existing slot, since Active() is used without a check.
    prompt.SetSelection(slots.Active()->start, slots.Active()->end);
    prompt.EnsureCaretVisible();
    ShowMarks();
}

void CommandLineArgumentForm::ActivateSlot(int index, bool atEnd) {
    const ArgumentSlot* slot = slots.At(index);
    if (!slot) return;
    if (!slot->isFilled) return SelectSlot(index);
    slots.Activate(index);
    prompt.SetEmptySelection(atEnd ? slot->end : slot->start);
    prompt.EnsureCaretVisible();
    ShowMarks();
}

void CommandLineArgumentForm::EditWithin(int start, int end, const wxString& text) {
    // The range must lie in the active slot. ReplaceTarget leads to OnModified before it returns,
    // and an edit beyond the slot would empty `slots` under the references that ResetSlot and
    // InsertIntoSlot hold.
    isOwnEdit = true;
    prompt.SetTargetRange(start, end);
    const int length = prompt.ReplaceTarget(text);
    isOwnEdit = false;
    prompt.SetEmptySelection(start + length);
}

void CommandLineArgumentForm::ResetSlot() {
    ArgumentSlot& slot = *slots.Active();
    EditWithin(slot.start, slot.end, slot.placeholder);
    slot.isFilled = false;
    SelectSlot(slots.ActiveIndex());
}

void CommandLineArgumentForm::InsertIntoSlot(const wxString& text) {
    if (!HasSlots()) return;
    wxString line = JoinLines(text);
    if (line.empty()) return;
    EnterActiveSlot();
    ArgumentSlot& slot = *slots.Active();
    // Read only now, because EnterActiveSlot may have moved the selection.
    const int start = prompt.GetSelectionStart();
    const bool hasBlanks = line.find_first_of(" \t") != wxString::npos;
    if (hasBlanks && !slot.takesBlanks) {
        // Else its later words would become the next arguments.
        line.Replace("\"", "");
        const std::string before = GetCodeBytes(prompt, slot.start, start);
        // An odd number of quotes before the insertion means that it lands inside a quoted
        // argument: behind "big with its opening quote, the words red norn go in bare, while in an
        // empty slot they get quotes of their own.
        const bool isQuoted = std::ranges::count(before, '"') % 2 == 1;
        if (!isQuoted) line = '"' + line + '"';
    }
    EditWithin(start, prompt.GetSelectionEnd(), line);
    slot.isFilled = true;
    ShowMarks();
}

void CommandLineArgumentForm::PasteIntoSlot() {
    if (HasSlots()) InsertIntoSlot(ReadClipboardText());
}

bool CommandLineArgumentForm::CanCutFromSlot() const {
    const int active = slots.ActiveIndex();
    // A placeholder isn't text of the user, so only a filled slot can be cut from.
    return HasSlots() && slots.All()[static_cast<std::size_t>(active)].isFilled &&
           !prompt.GetSelectionEmpty() && IsSelectionInActiveSlot();
}

void CommandLineArgumentForm::CutFromSlot() {
    if (!CanCutFromSlot()) return;
    prompt.Copy();
    DeleteInSlot(true, false);
}

void CommandLineArgumentForm::SelectActiveSlot() {
    // Selecting just the slot lets the user type over the selection and stay in the form;
    // replacing the whole line would end it.
    if (HasSlots())
        SelectSlot(slots.ActiveIndex());
    else
        prompt.SelectAll();
}

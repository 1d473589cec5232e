/*
 * Carries out edit commands on whichever kind of field is given. Text entries are called directly,
 * with undo and redo going through FieldHistory first; number fields go through EditNumberField.
 */
#include "window/TextCommands.h"

#include <wx/textentry.h>

#include "app/CommandIds.h"
#include "platform/NumberField.h"
#include "window/FieldHistory.h"

void RunTextCommand(int command, wxTextEntryBase& text) {
    switch (command) {
    case CommandId::EditCut:
        return text.Cut();
    case CommandId::EditCopy:
        return text.Copy();
    case CommandId::EditPaste:
        return text.Paste();
    case CommandId::EditSelectAll:
        return text.SelectAll();
    case CommandId::EditUndo:
        // The control's own undo runs only when the history reports false; running both could take
        // back two steps for one command.
        if (!FieldHistory::Get().Undo(text)) text.Undo();
        return;
    case CommandId::EditRedo:
        if (!FieldHistory::Get().Redo(text)) text.Redo();
        return;
    }
}

void RunTextCommand(int command, wxSpinCtrl& numberField) {
    switch (command) {
    case CommandId::EditCut:
        return EditNumberField(numberField, NumberFieldEdit::Cut);
    case CommandId::EditCopy:
        return EditNumberField(numberField, NumberFieldEdit::Copy);
    case CommandId::EditPaste:
        return EditNumberField(numberField, NumberFieldEdit::Paste);
    case CommandId::EditSelectAll:
        // Undo and Redo have no case here and so fall through without effect, like unknown
        // commands.
        return EditNumberField(numberField, NumberFieldEdit::SelectAll);
    }
}

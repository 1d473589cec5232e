#pragma once

#include "caos/CompletionCandidates.h"

class wxStyledTextCtrl;

// The word that ends at the caret. Only in command-line mode do '/' and '$' before it have a meaning.
CompletionCandidate GetCompletionWord(wxStyledTextCtrl* control, bool commandLineMode);

// Prepares a view for the lists of completions.
void SetUpCompletionList(wxStyledTextCtrl& control);

// Whether the word that is chosen in the open list stands at the caret already.
bool IsChoiceTyped(wxStyledTextCtrl& control);

// Completes the word at the caret, or opens a list when several words fit. False when it did nothing, so that
// the Tab key can do something else.
bool CompleteCaosCommand(wxStyledTextCtrl* control, const CAOSSyntax* syntax,
                         const CompletionSources& sources, bool commandLineMode);

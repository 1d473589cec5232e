#pragma once

#include <string>

#include "ScriptTuple.h"
#include "caos/VariableDescriptions.h"

class CaosEditorPanel;

// The dialogs in which the user names the scripts and variables of a document. Each shows what the text says
// now, and changes this text only. False when nothing has changed.

// A classifier has the event -1.
bool AskForScriptName(CaosEditorPanel& editor, const ScriptTuple& script);

// Name and description of a variable. Only what tells which variable is meant counts in `variable`.
bool EditVariable(CaosEditorPanel& editor, const VariableDescriptions::VarMeta& variable);
// The variable behind a word such as va00 on a line of the text.
bool EditVariableAtLine(CaosEditorPanel& editor, const std::string& word, int line);

// Turns comments such as "* ov00: speed" into "*#VAR" lines.
bool ConvertVariableComments(CaosEditorPanel& editor);

#pragma once

#include <wx/string.h>

class CaosEditorPanel;
class IAppFrame;
class ReadOnce;
enum class TextOnDisk;

// How scripts get back to where the Scriptorium had them from, and from there into their editors.

// What the file of a bootstrap script has in its place. When the editor shows just that, it counts as saved.
TextOnDisk LookAtBootstrapFile(CaosEditorPanel& editor, ReadOnce& file);

// Writes a bootstrap script back into its file.
bool SaveBootstrapChanges(IAppFrame& frame, CaosEditorPanel& editor, wxString& error);

// Adds a script to a bootstrap file that the user chooses, unless the folder has it already. False when the
// text is no script for that; the user was asked nothing then.
bool SaveNewBootstrapScript(IAppFrame& frame, CaosEditorPanel& editor);

// Reads the script again; that of a running game arrives later. False with the reason when it cannot be asked
// for.
bool ReloadFromScriptorium(IAppFrame& frame, CaosEditorPanel& editor, wxString& error);

#pragma once

class CaosEditorPanel;
class IAppFrame;

// Makes operations of a world patch from the event scripts in the editor, and adds them to the patch that the
// user chooses.
void SaveScriptAsPatch(IAppFrame& frame, CaosEditorPanel& editor);

#pragma once

#include <string>
#include <utility>

#include <wx/gdicmn.h>
#include <wx/timer.h>

#include "editor/VariableHelp.h"

class CaosEditorPanel;
class IAppFrame;
class wxString;
class wxStyledTextEvent;
class wxWindow;

// Explains what the mouse rests on in a script, or what the user asks for: findings and variables in tips,
// numbers and commands in a popup.
class HoverHelp {
public:
    HoverHelp(CaosEditorPanel& editor, IAppFrame& frame);

    void OnDwellStart(wxStyledTextEvent& event);
    void TextChanged() { areVariablesKnown = false; }
    void Close();
    // In the popup, which gets no keys: copying is up to the editor.
    wxString GetMarkedText() const;
    // While a menu is open, the mouse gets nothing explained.
    void SetPaused(bool paused);

    // Explains the number or the command at a position. False when there is nothing to say.
    bool Explain(int position);
    // Shows a text until the next click or key.
    void ShowText(const wxString& text, const wxPoint& screenPosition);

private:
    bool ShowFinding(int position);
    bool ShowVariable(int position);
    void ShowTip(int position, const std::string& text);
    bool ShowNumberMeaning(int position, bool closesWhenLeft);
    bool ShowArgument(int position);
    bool ShowCommand(int position);
    bool ShowReference(int position, const std::string& command, int argument, int style);
    std::string DescribeVariable(const std::string& word, int position);

    wxPoint PopupPoint(int position);
    void SetWord(int position);
    // A popup closes when the user presses a mouse button elsewhere. One that closes when it is left also
    // goes when the mouse leaves it and the word that it explains.
    void Watch(wxWindow* newPopup, bool closesWhenLeft);
    void ClickText(const wxPoint& screenPosition);
    void OnTimer(wxTimerEvent& event);
    bool MayStay();
    bool IsFocusNear();

    CaosEditorPanel& editor;
    IAppFrame& frame;
    bool isPaused = false;
    VariableHelp variables;
    bool areVariablesKnown = false;
    wxWindow* popup = nullptr;
    std::pair<int, int> word{-1, -1}; // that the popup explains: start and end position
    bool popupClosesWhenLeft = false;
    wxWindow* focusBefore = nullptr; // only compared
    bool mouseWasDown = false;       // when the timer looked last
    wxPoint pressed;                 // where a mouse button was, in a popup that had just opened
    wxTimer timer;
};

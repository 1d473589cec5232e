#pragma once

#include <optional>
#include <string>

#include "ScriptTuple.h"
#include "window/CodeField.h"

class IAppFrame;

// The script that a watched agent runs, laid out for reading, with the place where it is. It may show a
// message instead.
class WatchSourceView : public CodeField {
public:
    WatchSourceView(wxWindow* parent, IAppFrame& appFrame);

    void ApplyTheme(const ThemeColors& colours);

    void ShowMessage(const wxString& message);
    // The body comes as the engine gave it; the position counts its bytes.
    void ShowScript(const ScriptTuple& shown, const std::string& body);
    void MarkPosition(int position);

    const std::optional<ScriptTuple>& GetScript() const { return script; } // none behind a message
    const std::string& GetBody() const { return body; }

private:
    void SetText(const wxString& text);
    int FindInView(int position);
    bool IsLineShown(int position);

    IAppFrame& appFrame;
    std::optional<ScriptTuple> script;
    std::string body;
    int markedPosition = -1; // in the view
};

#pragma once

#include <wx/weakref.h>

#include "commandline/CommandLinePanel.h"

class IAppFrame;

// While it lives, the prompt that has the keyboard may lose it: whoever types commands goes on with the next
// one, with the script in view.
class KeepsPrompt {
public:
    explicit KeepsPrompt(IAppFrame& frame);
    ~KeepsPrompt();
    KeepsPrompt(const KeepsPrompt&) = delete;
    KeepsPrompt& operator=(const KeepsPrompt&) = delete;

private:
    IAppFrame& frame;
    const wxWeakRef<CommandLinePanel> commandLine;
};

#pragma once

#include <vector>

#include <wx/string.h>

class CommandLineSession;
class SlashLine;

// A built-in command, which the user types behind a slash.
struct SlashCommand {
    const char* name;
    const char* usage;
    const char* description;
    void (*run)(CommandLineSession& session, const SlashLine& line);
};

const std::vector<SlashCommand>& SlashCommands();
const SlashCommand* FindSlashCommand(const wxString& name); // null when there is none
const std::vector<wxString>& BuiltinCommandNames();

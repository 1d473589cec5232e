/*
 * Holds the table of slash commands and finds its entries by name. A row joins a name with its
 * usage, its description and the function that runs it with the session and the parsed line. The
 * help list, the usage lines of ReadClassifier and BuiltinCommandNames draw on this table, so a
 * new row shows up there without further changes. The handlers defined here deal with the session
 * itself: its help, transcript, history and end.
 */
#include "commandline/SlashCommands.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "commandline/CommandLineSession.h"
#include "commandline/GameCommands.h"
#include "commandline/LookupCommands.h"
#include "commandline/SlashLine.h"
#include "commandline/SnippetCommands.h"
#include "commandline/SnippetKind.h"

namespace {

constexpr char introduction[] =
    "Enter a CAOS command to run it. Enter a variable name to print its value, or put ? before an expression "
    "to print its result, e.g. \"?posx\".\n\n"
    "Press Shift+Enter to add a line. Press Enter to run the entire block as one script.\n\n"
    "$name inserts a substitution. /name runs a saved snippet.\n";

// Serves the full list and the help for one command, so both show the same usage line with the
// description indented below it.
wxString DescribeCommand(const SlashCommand& command) {
    return wxString::Format("%s\n      %s", command.usage, command.description);
}

void ListCommands(CommandLineSession& session) {
    wxString text = introduction;
    text += "\nCommands:\n";
    for (const SlashCommand& command : SlashCommands())
        text += "  " + DescribeCommand(command) + "\n";
    session.Print(LineKind::Info, text);
}

void RunHelp(CommandLineSession& session, const SlashLine& line) {
    if (line.arguments.empty()) return ListCommands(session);
    wxString name = line.arguments.front();
    // Table names have no slash, so this lets /help /list work like /help list.
    if (name.StartsWith("/")) name.Remove(0, 1);
    // Built-in commands are looked up before snippets. A snippet that shares its name with a
    // command is therefore not described here.
    if (const SlashCommand* command = FindSlashCommand(name))
        return session.Print(LineKind::Info, DescribeCommand(*command));
    if (const SnippetEntry* snippet = snippetKind.Find(session.Store(), name))
        return session.Print(LineKind::Info,
                             wxString::Format("/%s is a saved snippet (%s):\n    %s", snippet->name,
                                              snippet->common ? "all games" : GameShortName(session.Game()),
                                              snippet->body));
    session.Print(LineKind::Error, "No such command: " + name);
}

void RunClear(CommandLineSession& session, const SlashLine&) {
    session.ClearTranscript();
}

void RunHistory(CommandLineSession& session, const SlashLine& line) {
    const auto asked =
        line.arguments.empty() ? std::optional<int>() : ParseInteger(line.arguments.front().utf8_string());
    // A missing, unreadable, zero or negative count falls back to 20.
    const std::size_t most = asked && *asked > 0 ? static_cast<std::size_t>(*asked) : 20;
    const std::vector<wxString>& history = session.History();
    // Keeps the loop below within the history: /history 5 with three lines stored prints three,
    // and an empty history prints just the heading with 0.
    const std::size_t count = std::min(most, history.size());
    // The cast is needed because %d takes an int, while count is a size_t.
    wxString text = wxString::Format("Last %d command(s), most recent first:\n", static_cast<int>(count));
    // Index 0 is the newest line, so the first entries are the latest ones and already in the
    // promised order.
    for (std::size_t i = 0; i < count; ++i)
        text += "  " + history[i] + "\n";
    session.Print(LineKind::Info, text);
}

void RunExit(CommandLineSession& session, const SlashLine&) {
    session.RequestExit();
}

} // namespace

// The table is built on the first call and never changes afterwards, so pointers and references
// into it stay valid until the program ends. The order of the rows is the order in which /help
// lists them. An alias is a row of its own, either with the same function, as saved has RunSnip,
// or with a separate one, as add has RunAdd.
const std::vector<SlashCommand>& SlashCommands() {
    // clang-format off
    static const std::vector<SlashCommand> commands{
        {"help", "/help [command]", "List commands or explain one.", RunHelp},
        {"clear", "/clear", "Clear the output.", RunClear},
        {"snip", "/snip [add <name> <caos> | del <name>]", "List, save, or delete named snippets. Run one with /<name>.", RunSnip},
        {"saved", "/saved", "Alias for /snip.", RunSnip},
        {"add", "/add <name> <caos>", "Alias for /snip add.", RunAdd},
        {"del", "/del <name>", "Alias for /snip del.", RunDel},
        {"sub", "/sub [add <name> <text> | del <name>]", "List, save, or delete substitutions. Use one with $name.", RunSub},
        {"savedsubs", "/savedsubs", "Alias for /sub.", RunSub},
        {"addsub", "/addsub <name> <text>", "Alias for /sub add.", RunAddSub},
        {"delsub", "/delsub <name>", "Alias for /sub del.", RunDelSub},
        {"id", "/id", "Identify what the pointer is over and list its scripts.", RunId},
        {"whatis", "/whatis <family> <genus> <species>", "Identify the classifier if it's known.", RunWhatis},
        {"find", "/find <name>", "Find classifiers whose name matches.", RunFind},
        {"attr", "/attr <value>", "Break a value down into ATTR flags.", RunAttr},
        {"decode", "/decode <command> [param] <value>", "Decode an encoded parameter value (chemical, stimulus, bitfield...).", RunDecode},
        {"list", "/list <family> <genus> <species>", "List the scriptorium events for a classifier.", RunList},
        {"dump", "/dump <family> <genus> <species> [event]", "Open scriptorium scripts in editor tabs.", RunDump},
        {"reconnect", "/reconnect", "Re-detect and reconnect to the running game.", RunReconnect},
        {"game", "/game [c1|c2|c3|cv|sm]", "Show or change the game the command line sends commands to.", RunGame},
        {"history", "/history [count]", "Show recent command history.", RunHistory},
        {"exit", "/exit", "Close the command line. A bare \"exit\" does the same.", RunExit},
    };
    // clang-format on
    return commands;
}

// Ignores case, so HELP finds help. The pointer leads into the static table and must not be
// deleted; it is null for an unknown name, which callers have to expect.
const SlashCommand* FindSlashCommand(const wxString& name) {
    const std::vector<SlashCommand>& commands = SlashCommands();
    const auto found = std::ranges::find_if(
        commands, [&](const SlashCommand& command) { return name.IsSameAs(command.name, false); });
    return found == commands.end() ? nullptr : &*found;
}

const std::vector<wxString>& BuiltinCommandNames() {
    // The lambda runs once, on the first call, and later calls return the same list. It follows
    // the order of the table and includes the aliases.
    static const std::vector<wxString> names = [] {
        std::vector<wxString> list;
        for (const SlashCommand& command : SlashCommands())
            list.push_back(command.name);
        return list;
    }();
    return names;
}

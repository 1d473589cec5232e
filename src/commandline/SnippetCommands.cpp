/*
 * Lists, saves and deletes snippets and substitutions for the slash commands. Each public handler
 * hands on a SnippetKind, whose member pointers reach the right part of the session's store.
 * Handlers for a single action also pass the position of the name: it is 0 there, and 1 where an
 * action word comes first. A change that succeeds is told to the session first and printed after
 * that, while a failure only prints an error.
 */
#include "commandline/SnippetCommands.h"

#include "commandline/CommandLineSession.h"
#include "commandline/SlashLine.h"
#include "commandline/SnippetKind.h"

namespace {

void ListEntries(CommandLineSession& session, const SnippetKind& kind) {
    const SnippetStore& store = session.Store();
    const std::vector<SnippetEntry>& entries = (store.*kind.list)();
    if (entries.empty())
        return session.Print(LineKind::Info, wxString::Format("No %ss saved for %s.", kind.word,
                                                              GameShortName(session.Game())));
    wxString text = wxString::Format("Saved %ss:\n", kind.word);
    for (const SnippetEntry& entry : entries) {
        text += wxString("  ") + kind.marker + entry.name;
        // The address tells the kinds apart. Only snippets can clash with a built-in command,
        // since both are typed behind a slash.
        if (&kind == &snippetKind && IsHiddenByBuiltin(store, entry.name))
            text += " (hidden by a built-in command with the same name)";
        text += "\n      " + entry.body + "\n";
    }
    session.Print(LineKind::Info, text);
}

// The name is the given argument, and all behind it the body, as the user typed it.
void SaveEntry(CommandLineSession& session, const SnippetKind& kind, const SlashLine& line,
               std::size_t nameAt) {
    // In "/add hi outs" the name is at 0, so two arguments are needed; in "/snip add hi outs" it
    // is at 1, so three are.
    if (line.arguments.size() < nameAt + 2)
        return session.Print(LineKind::Error,
                             wxString::Format("Usage: /%s add <name> <%s>", kind.command, kind.bodyWord));
    const wxString name = line.arguments[nameAt];
    const wxString body = kind.toOneLine(line.TypedFrom(nameAt + 1));
    const SnippetEntry* old = kind.Find(session.Store(), name);
    // Taken before the save, which can change the entry that old points to.
    const wxString before = old && old->body != body ? "\nIt was: " + old->body : wxString();
    wxString error;
    // The false saves it for the current game, not for all games.
    if (!(session.Store().*kind.save)(name, body, false, error)) return session.Print(LineKind::Error, error);
    session.TellStoreChanged();
    session.Print(LineKind::Info,
                  wxString::Format("Saved %s '%s' for %s.", kind.word, name, GameShortName(session.Game())) +
                      before);
}

void DeleteEntry(CommandLineSession& session, const SnippetKind& kind, const SlashLine& line,
                 std::size_t nameAt) {
    if (line.arguments.size() < nameAt + 1)
        return session.Print(LineKind::Error, wxString::Format("Usage: /%s del <name>", kind.command));
    const wxString name = line.arguments[nameAt];
    const SnippetEntry* old = kind.Find(session.Store(), name);
    const wxString before = old ? "\nIt was: " + old->body : wxString();
    wxString error;
    if (!(session.Store().*kind.remove)(name, error)) {
        // A failure without a message is reported as a missing entry.
        if (error.empty()) error = wxString::Format("No %s named '%s'.", kind.word, name);
        return session.Print(LineKind::Error, error);
    }
    session.TellStoreChanged();
    // Anything still found under the name is the entry for all games, which the deleted one had
    // hidden.
    const char* rest = kind.Find(session.Store(), name) ? " The one for all games is used again." : "";
    session.Print(LineKind::Info, wxString::Format("Deleted %s '%s'.", kind.word, name) + rest + before);
}

void RunEntryCommand(CommandLineSession& session, const SnippetKind& kind, const SlashLine& line) {
    if (line.arguments.empty()) return ListEntries(session, kind);
    // The action is compared without regard to case, so "/snip ADD" works as well.
    const wxString& action = line.arguments.front();
    if (action.IsSameAs("add", false)) return SaveEntry(session, kind, line, 1);
    if (action.IsSameAs("del", false)) return DeleteEntry(session, kind, line, 1);
    session.Print(LineKind::Error,
                  wxString::Format("Usage: /%s [add <name> <body> | del <name>]", kind.command));
}

} // namespace

void RunSnip(CommandLineSession& session, const SlashLine& line) {
    RunEntryCommand(session, snippetKind, line);
}

void RunAdd(CommandLineSession& session, const SlashLine& line) {
    SaveEntry(session, snippetKind, line, 0);
}

void RunDel(CommandLineSession& session, const SlashLine& line) {
    DeleteEntry(session, snippetKind, line, 0);
}

void RunSub(CommandLineSession& session, const SlashLine& line) {
    RunEntryCommand(session, substitutionKind, line);
}

void RunAddSub(CommandLineSession& session, const SlashLine& line) {
    SaveEntry(session, substitutionKind, line, 0);
}

void RunDelSub(CommandLineSession& session, const SlashLine& line) {
    DeleteEntry(session, substitutionKind, line, 0);
}

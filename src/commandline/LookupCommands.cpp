/*
 * Explains classifiers and encoded values from the names and tables that the frame holds.
 * Arguments are parsed first, and a missing or unreadable number leads to a usage line instead of
 * a result. ReadClassifier serves /whatis here and the game commands /list and /dump as well.
 * /attr and /decode differ only in how they read their arguments and meet in PrintDecodedValue.
 */
#include "commandline/LookupCommands.h"

#include "app/AsciiText.h"
#include "caos/ClassifierNames.h"
#include "commandline/CommandLineSession.h"
#include "commandline/SlashCommands.h"
#include "commandline/SlashLine.h"
#include "reference/ValueDecodeInfo.h"
#include "window/IAppFrame.h"

namespace {

// None stands both for an argument that isn't there and for one that is no integer, so callers
// need just one check.
std::optional<int> NumberAt(const SlashLine& line, std::size_t index) {
    if (index >= line.arguments.size()) return {};
    return ParseInteger(line.arguments[index].utf8_string());
}

// A negative genus or species is a wildcard: 2, 13, -1 becomes "2 13 *". Genus is tested first, so
// with a wildcard there the species isn't looked at.
wxString ClassifierPattern(const ClassifierMatch& match) {
    if (match.genus < 0) return wxString::Format("%d * *", match.family);
    if (match.species < 0) return wxString::Format("%d %d *", match.family, match.genus);
    return wxString::Format("%d %d %d", match.family, match.genus, match.species);
}

// "1 (chemical), 3 (bitfield)": the parameters of a command that have a value table, counted from 1.
wxString DecodableParameters(const ValueDecodeInfo& tables, const std::string& command, GameVersion game) {
    // Indexes 0 to 7 are probed; a value table for a ninth parameter would not be listed.
    constexpr int mostParameters = 8;
    wxString list;
    for (int index = 0; index < mostParameters; ++index) {
        if (!ValueDecodeInfo::FindTableRef(command, index, game)) continue;
        if (!list.empty()) list += ", ";
        list += wxString::Format("%d (%s)", index + 1,
                                 wxString::FromUTF8(tables.TableNameFor(command, index, game)));
    }
    return list;
}

// The index counts from 0, as the tables do, while messages show it one higher, as the user types
// it.
void PrintDecodedValue(CommandLineSession& session, const wxString& typedCommand, int index, int value) {
    const ValueDecodeInfo& tables = session.Frame().GetDecodeInfo();
    const GameVersion game = session.Game();
    // The tables are asked in lower case, while the messages keep the user's own spelling.
    const std::string command = ToLowerCopy(typedCommand.utf8_string());
    const std::string meaning = tables.FormatValue(command, index, value, game);
    if (!meaning.empty()) {
        const wxString table = wxString::FromUTF8(tables.TableNameFor(command, index, game));
        return session.Print(LineKind::Info,
                             wxString::Format("%s %s parameter %d = %d\n%s", typedCommand, table, index + 1,
                                              value, wxString::FromUTF8(meaning)));
    }
    // There is no meaning to print. Either the command has no table in this game, or the
    // parameters that do have one are offered instead.
    const wxString others = DecodableParameters(tables, command, game);
    if (others.empty())
        return session.Print(LineKind::Info, wxString::Format("%s has no decodable parameters in %s.",
                                                              typedCommand, GameShortName(game)));
    session.Print(LineKind::Error,
                  wxString::Format("There's no value table for parameter %d of %s. Try parameter %s.",
                                   index + 1, typedCommand, others));
}

} // namespace

std::optional<ScriptTuple> ReadClassifier(CommandLineSession& session, const SlashLine& line,
                                          bool takesEvent) {
    const auto family = NumberAt(line, 0);
    const auto genus = NumberAt(line, 1);
    const auto species = NumberAt(line, 2);
    const bool hasEvent = takesEvent && line.arguments.size() > 3;
    // The -1 fills the optional when no event is expected or typed, so the check below fails only
    // for an unreadable one: /dump 2 13 4 passes with event -1, /dump 2 13 4 x gets the usage
    // line.
    const auto event = hasEvent ? NumberAt(line, 3) : -1;
    if (family && genus && species && event) return ScriptTuple{*family, *genus, *species, *event};
    // Needs line.name to be in the command table, since FindSlashCommand gives null for other
    // names.
    session.Print(LineKind::Error, wxString("Usage: ") + FindSlashCommand(line.name)->usage);
    return {};
}

void RunWhatis(CommandLineSession& session, const SlashLine& line) {
    const auto script = ReadClassifier(session, line, false);
    if (!script) return;
    const ClassifierNames& names = session.Frame().GetClassifierNames();
    const auto print = [&](const char* relation, const std::string& name) {
        session.Print(LineKind::Info, wxString::Format("%d %d %d is %s%s", script->family, script->genus,
                                                       script->species, relation, wxString::FromUTF8(name)));
    };
    const std::string species = names.SpeciesName(script->family, script->genus, script->species);
    const std::string genus = names.GenusName(script->family, script->genus);
    const std::string family = names.FamilyName(script->family);
    // The most exact name wins. A genus or family name gets "an unnamed" in front, because it
    // tells only the group to which the classifier belongs.
    if (!species.empty()) return print("", species);
    if (!genus.empty()) return print("an unnamed ", genus);
    if (!family.empty()) return print("an unnamed ", family);
    session.Print(LineKind::Info, "No known object matches that classifier.");
}

void RunFind(CommandLineSession& session, const SlashLine& line) {
    if (line.arguments.empty()) return session.Print(LineKind::Error, "Usage: /find <name>");
    wxString sought;
    // Joins the words with single spaces, so that the arguments small and plant search for "small
    // plant".
    for (const wxString& word : line.arguments)
        sought += (sought.empty() ? "" : " ") + word;
    const auto matches = session.Frame().GetClassifierNames().Search(sought.utf8_string());
    if (matches.empty())
        return session.Print(LineKind::Info, wxString::Format("No classifier names match '%s'.", sought));
    wxString text = wxString::Format("Classifiers matching '%s':\n", sought);
    for (const ClassifierMatch& match : matches)
        text += "  " + ClassifierPattern(match) + " - " + wxString::FromUTF8(match.name) + "\n";
    session.Print(LineKind::Info, text);
}

void RunAttr(CommandLineSession& session, const SlashLine& line) {
    // Does the same lookup as /decode attr with this value, as index 0 is the first parameter.
    if (const auto value = NumberAt(line, 0)) return PrintDecodedValue(session, "attr", 0, *value);
    session.Print(LineKind::Error, "Usage: /attr <value>\n    To build a value from named flags, use Tools > "
                                   "Bitfield Calculator.");
}

void RunDecode(CommandLineSession& session, const SlashLine& line) {
    // The parameter number is optional and is recognised by the count of arguments. /decode stim 2
    // 7 means value 7 for parameter 2, while /decode attr 7 means value 7 for parameter 1.
    const bool namesParameter = line.arguments.size() > 2;
    const auto parameter = namesParameter ? NumberAt(line, 1) : 1;
    const auto value = NumberAt(line, namesParameter ? 2 : 1);
    // A value is found only behind the command word, so past this check arguments.front() exists
    // and the index passed on is at least 0.
    if (!parameter || *parameter < 1 || !value)
        return session.Print(LineKind::Error, "Usage: /decode <command> [parameter] <value>");
    PrintDecodedValue(session, line.arguments.front(), *parameter - 1, *value);
}

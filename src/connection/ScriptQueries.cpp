/*
 * Builds the CAOS queries about a game's installed scripts and turns the replies back into numbers
 * and texts. The GameConnection methods here follow one path: build the request, pass it to
 * Execute, then parse the reply. The wording and the reply format depend on the game version:
 * Creatures 1 and 2 queries get a "dde: " prefix, and their replies may hold pipe characters,
 * while a script source from the later engines comes with its length in front.
 */
#include "connection/ScriptQueries.h"

#include <algorithm>
#include <sstream>

#include "app/AsciiText.h"
#include "connection/GameConnection.h"

namespace {

// The length is given explicitly because the text begins with a zero byte, at which a plain C
// string would end.
constexpr std::string_view replyPadding("\0\t\n\r ", 5);

// Puts spaces between the numbers only, so `text` must bring its own final space: "gids gnus "
// with 2 and 7 gives "gids gnus 2 7".
std::string WithNumbers(std::string text, const std::vector<int>& numbers) {
    const char* separator = "";
    for (const int number : numbers) {
        text += separator + std::to_string(number);
        separator = " ";
    }
    return text;
}

std::string TrimEnd(const std::string& text) {
    // For a text of padding alone the search gives npos, and npos + 1 wraps to 0, which yields an
    // empty text.
    return text.substr(0, text.find_last_not_of(replyPadding) + 1);
}

// Reads the decimal count at `position` and the space after it.
bool ReadCount(const std::string& reply, std::size_t& position, std::size_t& count) {
    const std::size_t start = position;
    count = 0;
    for (; position < reply.size() && IsAsciiDigit(reply[position]); ++position) {
        count = count * 10 + static_cast<std::size_t>(reply[position] - '0');
        // No valid count exceeds the reply's size. Stopping here also keeps a long run of digits
        // from overflowing.
        if (count > reply.size()) return false;
    }
    if (position == start || position == reply.size() || reply[position] != ' ') return false;
    ++position;
    // Ensures that the counted text lies wholly within the reply, so the caller can cut it out and
    // move on by `count`.
    return count <= reply.size() - position;
}

} // namespace

std::string QueryTextForGame(GameVersion version, const std::string& text) {
    return IsC3Era(version) ? text : "dde: " + text;
}

std::string BuildListQuery(GameVersion version, const std::vector<int>& parents) {
    // The number of parents selects the query, so there may be at most three: none lists families,
    // one genera, two species and three events.
    constexpr const char* queries[] = {"gids root", "gids fmly ", "gids gnus ", "gids spcs "};
    return QueryTextForGame(version, WithNumbers(queries[parents.size()], parents));
}

std::string BuildGetScriptQuery(GameVersion version, int family, int genus, int species, int event) {
    if (!IsC3Era(version)) return WithNumbers("dde: scrp ", {family, genus, species, event});
    // Sends the length, a space and then the source, the form that ParseCountedStrings reads, such
    // as "5 hello".
    return WithNumbers("sets va00 sorc ", {family, genus, species, event}) +
           "\noutv strl va00\nouts \" \"\nouts va00";
}

bool ParseCountedStrings(GameVersion version, const std::string& reply, std::size_t count,
                         std::vector<std::string>& out) {
    out.clear();
    if (!IsC3Era(version)) {
        // Replies of the older games carry no length, so the whole reply is the one text and more
        // can't be told apart.
        if (count != 1) return false;
        out.push_back(reply);
        return true;
    }
    std::size_t position = 0;
    while (out.size() < count) {
        std::size_t length = 0;
        if (!ReadCount(reply, position, length)) return false;
        out.push_back(TrimEnd(reply.substr(position, length)));
        // Moves on by the stated length, not the trimmed one, so that the next count is found.
        // From "5 hello" the text starts at 2 and the position ends at 7.
        position += length;
    }
    // Only zero bytes may follow the last text; anything else means that the lengths did not fit
    // the reply.
    return reply.find_first_not_of('\0', position) == std::string::npos;
}

std::vector<int> ParseIntegers(const std::string& reply) {
    std::istringstream stream(reply);
    std::vector<int> numbers;
    // Stops at the first thing that is not a number and keeps those before it: "4 2 x 7" gives 4
    // and 2.
    for (int number = 0; stream >> number;)
        numbers.push_back(number);
    return numbers;
}

std::vector<int> ParseSortedIntegers(const std::string& reply) {
    std::vector<int> numbers = ParseIntegers(reply);
    std::ranges::sort(numbers);
    return numbers;
}

std::string TrimReply(const std::string& reply) {
    const auto start = reply.find_first_not_of(replyPadding);
    return start == std::string::npos ? std::string() : TrimEnd(reply.substr(start));
}

std::string StripPipeCharacters(const std::string& reply) {
    std::string stripped = reply;
    std::erase(stripped, '|');
    return stripped;
}

// Takes out the pipe characters by version: Creatures 2 loses all of them, Creatures 1 a single
// one at the end, and other versions keep the reply as it is.
std::string PlainReply(GameVersion version, const std::string& reply) {
    if (version == GameVersion::C2) return StripPipeCharacters(reply);
    const bool endsNumber = version == GameVersion::C1 && reply.ends_with('|');
    return endsNumber ? reply.substr(0, reply.size() - 1) : reply;
}

std::string ReadableReply(GameVersion version, std::string reply) {
    if (version != GameVersion::C2) return PlainReply(version, reply);
    // A pipe between two numbers becomes a space so that they don't run together: "1|2|-3|" gives
    // "1 2 -3", where PlainReply would give "12-3". Pipes elsewhere are removed below.
    for (std::size_t i = 1; i + 1 < reply.size(); ++i) {
        // After a minus sign the character behind it decides. At the end of the reply that index
        // is the string's terminator, which is no digit.
        const char digit = reply[reply[i + 1] == '-' ? i + 2 : i + 1];
        if (reply[i] == '|' && IsAsciiDigit(reply[i - 1]) && IsAsciiDigit(digit)) reply[i] = ' ';
    }
    return StripPipeCharacters(reply);
}

// Empty optional when the request failed, as opposed to an empty list when the engine named no
// numbers. The four public lists below give an empty list in both cases.
std::optional<std::vector<int>> GameConnection::ListScripts(const std::vector<int>& parents) {
    std::string reply;
    int resultCode = 0;
    if (!Execute(BuildListQuery(engine.version, parents), reply, resultCode)) return {};
    return ParseSortedIntegers(PlainReply(engine.version, reply));
}

std::vector<int> GameConnection::ListScriptFamilies() {
    return ListScripts({}).value_or(std::vector<int>());
}

std::vector<int> GameConnection::ListScriptGenera(int family) {
    return ListScripts({family}).value_or(std::vector<int>());
}

std::vector<int> GameConnection::ListScriptSpecies(int family, int genus) {
    return ListScripts({family, genus}).value_or(std::vector<int>());
}

std::vector<int> GameConnection::ListScriptEvents(int family, int genus, int species) {
    return ListScripts({family, genus, species}).value_or(std::vector<int>());
}

std::optional<std::string> GameConnection::ReadScript(int family, int genus, int species, int event) {
    std::string reply;
    int resultCode = 0;
    std::vector<std::string> sources;
    // All three must hold: the request got through, the engine reported success and the reply has
    // the expected form.
    const bool isRead =
        Execute(BuildGetScriptQuery(engine.version, family, genus, species, event), reply, resultCode) &&
        resultCode == 0 && ParseCountedStrings(engine.version, reply, 1, sources);
    if (!isRead) return {};
    return sources.front();
}

std::string GameConnection::GetScript(int family, int genus, int species, int event) {
    // An unreadable script and an empty one look the same here; ReadScript tells them apart.
    return ReadScript(family, genus, species, event).value_or("");
}

// True only when the request got through and the reply reports no error. `errorText` may be null
// and is written only on failure.
bool GameConnection::RemoveScript(int family, int genus, int species, int event, std::string* errorText) {
    std::string reply;
    int resultCode = 0;
    std::string error;
    if (!Execute(WithNumbers("scrx ", {family, genus, species, event}), reply, resultCode)) {
        error = "Communication error with game engine.";
    } else if (!ReplyReportsError(resultCode, reply)) {
        return true;
    } else {
        error = TrimReply(reply);
        // An engine that gives an error code without a text still yields a message with that code.
        if (error.empty()) error = "Engine reported error " + std::to_string(resultCode) + ".";
    }
    if (errorText) *errorText = error;
    return false;
}

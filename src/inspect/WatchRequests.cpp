/*
 * Writes the CAOS requests of a watch window and reads the replies. Each expression is wrapped in
 * code that first turns to the watched agent, in a way that depends on the game and on the kind of
 * target. A combined request puts a separator between the values, and CutValues divides the reply
 * at the same separator. ScriptPosition and ReadRunningScript are such a pair too: the order of
 * the numbers in one must match the other.
 */
#include "inspect/WatchRequests.h"

#include <algorithm>

#include "app/CreaturesText.h"
#include "connection/OutputWords.h"
#include "connection/ScriptQueries.h"

namespace {

constexpr std::string_view valueSeparator = "~!WD!~";
// A row shows less, and the window would stand still over megabytes.
constexpr std::size_t longestValue = 2000;

// Begins with a space so that pieces can be strung together; where a piece comes first, the caller
// cuts the space off.
std::string WriteNumber(GameVersion game, const std::string& expression) {
    return std::string(" ") + NumberOutputWord(game) + ' ' + expression;
}

std::string WriteText(GameVersion game, const std::string& text) {
    return std::string(" ") + TextOutputWord(game) + ' ' + QuoteCaosString(game, text);
}

// "X: 12  Y: 34"
wxString WritePlace(GameVersion game, const std::string& x, const std::string& y) {
    return (WriteText(game, "X: ") + WriteNumber(game, x) + WriteText(game, "  Y: ") + WriteNumber(game, y))
        .substr(1);
}

} // namespace

std::string WatchRequests::TargetPrefix() const {
    if (target.IsAgent()) {
        const std::string turn = "targ agnt " + std::to_string(target.unid);
        const bool hasType = SpeciesKey{target.family, target.genus, target.species} != SpeciesKey();
        // A target whose type was not given cannot be checked, so it is addressed by its number
        // alone.
        if (!IsC3Era(game) || !hasType) return turn;
        // Once another world is loaded, the number is another agent's.
        return turn + " doif targ <> null doif " + HasOtherTypeThan(target) + " targ null endi endi";
    }
    if (target.unid != hotspotWatch) return {};
    // Without an agent at the hotspot, "stop" ends the whole request, which suits a single
    // expression.
    return "doif " + hotspotWord + " eq null stop endi targ " + hotspotWord;
}

std::string WatchRequests::Single(const WatchExpression& expression) const {
    std::string code;
    // Text that the game's character set lacks gives an empty request; UnsupportedCharacters tells
    // the user why.
    if (!EncodeCreaturesText(expression.caos, code)) return {};
    if (target.unid == hotspotWatch) return TargetPrefix() + "\n" + code;
    if (!target.IsAgent()) return code;
    if (HasScriptKinds(game)) return TargetPrefix() + " " + code;
    // Runs through all agents of the type and evaluates the expression for the one with the right
    // number. If that one is gone, nothing is written, and ShownValue makes "Agent not found" of
    // it.
    return "enum " + TypeText(target) + " doif unid eq " + std::to_string(target.unid) + " " + code +
           " endi next";
}

std::string WatchRequests::Combined(const std::vector<WatchExpression>& expressions) const {
    const std::string unequal = game == GameVersion::C2 ? "ne" : "<>";
    std::string request = "inst\n";
    for (const WatchExpression& expression : expressions) {
        // Written before each expression but the first, even when one is empty, so the number of
        // values matches the number of expressions.
        if (&expression != &expressions.front())
            request += WriteText(game, std::string(valueSeparator)) + " ";
        std::string code;
        if (target.unid != hotspotWatch)
            request += Single(expression);
        else if (EncodeCreaturesText(expression.caos, code)) // without an agent the others must still run
            request +=
                "doif " + hotspotWord + " " + unequal + " null targ " + hotspotWord + " " + code + " endi";
    }
    return request;
}

// For script 2 13 10 9 at position 57 the reply is "1 2 13 10 9 57 ", and without a target it is
// "0". The blanks keep the numbers from running together.
std::string WatchRequests::ScriptPosition() const {
    const std::string equal = game == GameVersion::C2 ? "eq" : "=";
    const std::string blank = WriteText(game, " ");
    std::string request = TargetPrefix() + " doif targ " + equal + " null" + WriteNumber(game, "0") +
                          " else" + WriteNumber(game, "1") + blank;
    for (const char* number : {"codf", "codg", "cods", "code", "codp"})
        request += WriteNumber(game, number) + blank;
    return request + " endi";
}

std::vector<WatchExpression> WatchRequests::DefaultExpressions() const {
    const auto number = [this](const char* value) {
        return wxString::FromUTF8(WriteNumber(game, value).substr(1));
    };
    if (target.IsAgent()) return {{"Position", WritePlace(game, "posx", "posy")}, {"TARG", number("unid")}};
    // What remains is the hotspot watch or no agent at all, which begins with an empty list.
    if (target.unid != globalWatch) return {};
    std::vector<WatchExpression> expressions{{"Number of Agents", number("totl 0 0 0")}};
    if (IsC3Era(game)) expressions.push_back({"Mouse", WritePlace(game, "mopx", "mopy")});
    return expressions;
}

bool HaveSameLanguage(GameVersion one, GameVersion other) {
    return one == other || (IsC3Era(one) && IsC3Era(other));
}

// "5~!WD!~~!WD!~7" gives "5", an empty value and "7". An empty reply gives one empty value.
std::vector<std::string> CutValues(const std::string& reply) {
    std::vector<std::string> values;
    for (std::size_t start = 0;;) {
        const auto end = reply.find(valueSeparator, start);
        // At the last value end is npos, and the overlong length makes substr take all the rest.
        values.push_back(reply.substr(start, end - start));
        if (end == reply.npos) return values;
        start = end + valueSeparator.size();
    }
}

wxString ShownValue(GameVersion game, const AgentKey& target, const std::string& reply, int resultCode) {
    std::string value = ReadableReply(game, reply);
    // The length of 4 is given because the set contains a zero character. If nothing else is in
    // the value, npos + 1 wraps to 0 and all of it is erased.
    value.erase(value.find_last_not_of(std::string_view("\n\r \0", 4)) + 1); // a tab is part of the value
    // The code is shown only when the game sent no words of its own.
    if (value.empty() && resultCode != 0) return wxString::Format("Error %d", resultCode);
    if (value.empty() && target.IsAgent() && !IsC3Era(game)) return "Agent not found";
    if (value.size() > longestValue) value.replace(longestValue, value.npos, "...");
    return DecodeCreaturesText(value);
}

wxString UnsupportedCharacters(const WatchExpression& expression) {
    std::string code;
    wxString unsupported;
    return EncodeCreaturesText(expression.caos, code, &unsupported)
               ? wxString()
               : FormatUnsupportedCharsMessage(unsupported);
}

bool RunningScript::IsRunning() const {
    // One negative number is enough to mean that no script is running.
    return std::min({script.family, script.genus, script.species, script.event, position}) >= 0;
}

std::optional<RunningScript> ReadRunningScript(GameVersion game, const std::string& reply) {
    std::vector<int> numbers = ParseIntegers(PlainReply(game, reply));
    if (numbers.empty()) return {};
    // Missing numbers become -1: the reply "0" gives no target and a script that does not count as
    // running.
    numbers.resize(std::max<std::size_t>(numbers.size(), 6), -1);
    return RunningScript{numbers[0] == 1, {numbers[1], numbers[2], numbers[3], numbers[4]}, numbers[5]};
}

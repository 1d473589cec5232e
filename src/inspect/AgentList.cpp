/*
 * Writes CAOS conditions and questions about the types of agents, and reads the reply to the list
 * question. BuildAgentListQuery and ReadAgentList belong together: the first has family, genus,
 * species and unid printed in this order, and the second takes them back in fours. A key uses -1
 * for the parts it leaves open, so the same struct describes an agent and the groups above it.
 */
#include "inspect/AgentList.h"

#include <algorithm>
#include <iterator>

#include "app/AsciiText.h"
#include "connection/OutputWords.h"
#include "connection/ScriptQueries.h"

namespace {

constexpr std::size_t numbersOfAgent = 4;

// Reads four numbers from the pointer on, which the caller has to make sure of. A last number of
// -7 becomes -1, while 812 stays.
AgentKey ReadAgent(const int* numbers) {
    // Any negative number stands for the species as a whole.
    return {numbers[0], numbers[1], numbers[2], std::max(numbers[3], -1)};
}

std::string CompareType(const AgentKey& agent, const std::string& comparison, const std::string& join) {
    return "fmly" + comparison + std::to_string(agent.family) + join + "gnus" + comparison +
           std::to_string(agent.genus) + join + "spcs" + comparison + std::to_string(agent.species);
}

} // namespace

// Goes one step up: 2 13 4 812 gives 2 13 4 -1, then 2 13 -1 -1, then 2 -1 -1 -1, and at last the
// default key.
AgentKey AgentKey::Group() const {
    if (unid != -1) return {family, genus, species, -1};
    if (species != -1) return {family, genus, -1, -1};
    return genus != -1 ? AgentKey{family, -1, -1, -1} : AgentKey{};
}

std::string TypeText(const AgentKey& agent) {
    return std::to_string(agent.family) + ' ' + std::to_string(agent.genus) + ' ' +
           std::to_string(agent.species);
}

std::string HasTypeOf(const AgentKey& agent) {
    return CompareType(agent, " eq ", " and ");
}

// The opposite of HasTypeOf: one differing number is enough, hence "or" where the other joins with
// "and".
std::string HasOtherTypeThan(const AgentKey& agent) {
    return CompareType(agent, " ne ", " or ");
}

std::string BuildTypeOutput(GameVersion game) {
    const std::string number = std::string("\n") + NumberOutputWord(game) + ' ';
    // Without blanks between them, 2 13 4 would arrive as 2134.
    const std::string blank = std::string("\n") + TextOutputWord(game) + ' ' + QuoteCaosString(game, " ");
    return number + "fmly" + blank + number + "gnus" + blank + number + "spcs";
}

std::string BuildAgentListQuery(GameVersion game) {
    const std::string text = std::string("\n") + TextOutputWord(game) + ' ';
    const std::string blank = text + QuoteCaosString(game, " ");
    // Creatures 2 cannot write a line end.
    const std::string end = IsC3Era(game) ? text + QuoteCaosString(game, "\\n") : blank;
    // Where the end is a blank, the whole reply is one row of numbers.
    return "inst\nenum 0 0 0" + BuildTypeOutput(game) + blank + "\n" + NumberOutputWord(game) + " unid" +
           end + "\nnext";
}

std::vector<AgentKey> ReadAgentList(GameVersion game, const std::string& reply) {
    std::vector<AgentKey> agents;
    // A group cut short at the end is dropped: ten numbers in one row give two agents, and the
    // last two are ignored. With a limit of four for each line, a damaged line cannot shift the
    // numbers of the lines behind it.
    const auto addAgents = [&](const std::string& text, std::size_t most) {
        const std::vector<int> numbers = ParseIntegers(text);
        for (std::size_t i = 0; i + numbersOfAgent <= std::min(numbers.size(), most); i += numbersOfAgent)
            agents.push_back(ReadAgent(&numbers[i]));
    };
    if (IsC3Era(game)) {
        for (const std::string_view line : SplitLines(reply))
            addAgents(std::string(line), numbersOfAgent);
    } else {
        addAgents(StripPipeCharacters(reply), std::string::npos);
    }
    // Sorting comes first because unique finds only equal neighbours.
    std::ranges::sort(agents);
    const auto repeated = std::ranges::unique(agents);
    agents.erase(repeated.begin(), repeated.end());
    return agents;
}

// Both lists must be ascending. From 5, 8 to 8, 9 the change is 5 removed and 9 added.
AgentListChange CompareAgentLists(const std::vector<AgentKey>& before, const std::vector<AgentKey>& now) {
    AgentListChange change;
    std::ranges::set_difference(before, now, std::back_inserter(change.removed));
    std::ranges::set_difference(now, before, std::back_inserter(change.added));
    return change;
}

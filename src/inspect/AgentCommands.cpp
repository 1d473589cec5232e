/*
 * Builds the CAOS texts that kill, show or look up agents, and reads the reply to the question for
 * a type. Nothing here talks to the game or keeps state: callers send the text themselves.
 * Depending on the game and the task, a text names the agent by its number with agnt or walks
 * through agents with enum and compares unid.
 */
#include "inspect/AgentCommands.h"

#include "connection/OutputWords.h"
#include "connection/ScriptQueries.h"

namespace {

// "enum" and "rtar" take a 0 for any number.
bool StandsForOtherTypes(const AgentKey& type) {
    return type.family == 0 || type.genus == 0 || type.species == 0;
}

// Runs the code for each agent of just this type.
std::string ForEachOfType(const AgentKey& type, std::string code, const std::string& separator) {
    // Enumerating 2 0 0 would also reach an agent of type 2 13 4, so the code then runs only
    // behind a test that the three numbers are exactly 2, 0 and 0.
    if (StandsForOtherTypes(type)) code = "doif " + HasTypeOf(type) + separator + code + separator + "endi";
    return "enum " + TypeText(type) + separator + code + separator + "next";
}

} // namespace

std::string BuildKillAgent(GameVersion game, const AgentKey& agent) {
    const std::string unid = std::to_string(agent.unid);
    if (IsC3Era(game)) return "kill agnt " + unid;
    // Agent 812 of type 2 13 4 gives "enum 2 13 4,doif unid eq 812,kill targ,endi,next". A zero in
    // the type merely widens the walk, as unid still picks the one agent.
    return "enum " + TypeText(agent) + ",doif unid eq " + unid + ",kill targ,endi,next";
}

std::string BuildKillAllOfType(GameVersion game, const AgentKey& agent) {
    return ForEachOfType(agent, "kill targ", IsC3Era(game) ? "\n" : ",");
}

std::string BuildCentreCamera(int unid) {
    return "targ agnt " + std::to_string(unid) + "\ncmrt 0";
}

std::string BuildTrackAgent(int unid) {
    return "trck agnt " + std::to_string(unid) + " 0 0 2 0";
}

std::string BuildClassifierQuery(GameVersion game, int unid) {
    // Begins with a line break of its own, so both texts below join it directly.
    const std::string type = BuildTypeOutput(game);
    if (HasScriptKinds(game)) return "targ agnt " + std::to_string(unid) + type;
    return "inst\nenum 0 0 0\ndoif unid eq " + std::to_string(unid) + type + "\nendi\nnext";
}

std::optional<SpeciesKey> ReadClassifier(GameVersion game, const std::string& reply) {
    const std::vector<int> numbers = ParseIntegers(PlainReply(game, reply));
    // The walk prints nothing if no agent has the number, which ends here as no type.
    if (numbers.size() < 3) return {};
    return SpeciesKey{numbers[0], numbers[1], numbers[2]};
}

// One walk over the type finds the successor. Say it meets agents 5, 8 and 9, and 8 is the present
// one: va01 becomes 5, va99 turns 1 at 8, and va00 becomes 9. From 9 nobody follows, va00 stays
// null and takes va01, so 5 comes next. The test of unid stands last in the loop, or an agent
// would become its own successor.
std::string BuildNextOfTypeQuery(GameVersion game, const AgentKey& agent) {
    const bool isC2 = game == GameVersion::C2;
    const std::string unequal = isC2 ? "ne" : "<>";
    const std::string equal = isC2 ? "eq" : "=";
    const std::string set = isC2 ? "setv" : "seta"; // a variable to an agent
    const std::string unid = std::to_string(agent.unid);
    // va01 becomes the first agent, va00 the one behind the agent that va99 has seen.
    const std::string look = "doif va01 eq null " + set +
                             " va01 targ endi doif va99 eq 1 doif va00 eq null " + set +
                             " va00 targ endi endi doif unid " + equal + " " + unid + " setv va99 1 endi";
    const std::string turnToNext = set + " va00 null " + set + " va01 null setv va99 0 " +
                                   ForEachOfType(agent, look, " ") + " doif va00 eq null " + set +
                                   " va00 va01 endi targ va00";
    const std::string tell = " " + std::string(NumberOutputWord(game)) + " unid";
    // Here rtar could pick an agent of another type, so the filtered walk is used even for an
    // agent that has gone: va99 then stays 0 and the first of the type is taken.
    if (StandsForOtherTypes(agent)) return turnToNext + tell;
    return "doif agnt " + unid + " " + unequal + " null " + turnToNext + " else rtar " + TypeText(agent) +
           " endi" + tell;
}

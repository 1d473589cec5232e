/*
 * Builds the CAOS texts that ask for and change a game's pause and step state, and reads the
 * replies, with other words for C2 than for the rest.
 */
#include "frame/DebuggerTexts.h"

#include <algorithm>

#include "connection/OutputWords.h"
#include "connection/ScriptQueries.h"

std::string PauseStateQuery(GameVersion game) {
    return std::string(NumberOutputWord(game)) + (game == GameVersion::C2 ? " paus" : " paws");
}

bool ReadPauseState(GameVersion game, const std::string& reply) {
    return TrimReply(PlainReply(game, reply)) == "1";
}

std::string TogglePauseText(GameVersion game) {
    const std::string isPaused = game == GameVersion::C2 ? "paus eq 1" : "paws = 1";
    return "doif " + isPaused + " dbg: play else dbg: paws endi";
}

std::string StepText(int trackedUnid) {
    return trackedUnid < 0 ? "dbg: tock" : "dbg: tack agnt " + std::to_string(trackedUnid);
}

// Null is tested first, so unid is only asked of an agent that exists.
std::string TrackedAgentQuery(GameVersion game) {
    const std::string number = NumberOutputWord(game);
    return "doif tack eq null " + number + " -1 else targ tack " + number + " unid endi";
}

// No number or any negative one gives -1, with which StepText steps the whole game.
int ReadTrackedAgent(GameVersion game, const std::string& reply) {
    const std::vector<int> numbers = ParseIntegers(PlainReply(game, reply));
    return numbers.empty() ? -1 : std::max(numbers.front(), -1);
}

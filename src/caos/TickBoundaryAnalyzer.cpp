/*
 * Estimates where ticks end by walking the commands of a text once, with a state made of the
 * "inst" flag and the commands left in the tick. The text is first cut into tokens and its
 * subroutines are mapped, since a "gsub" may name one that comes later. The walk then finds out
 * what a command does when it first meets it, and goes into subroutines recursively. Tick ends are
 * marked by line, so a line that is passed several times is reported once.
 */
#include "caos/TickBoundaryAnalyzer.h"

#include <algorithm>
#include <map>
#include <string_view>

#include "app/AsciiText.h"
#include "caos/CAOSSyntax.h"
#include "caos/TokenEnds.h"

namespace {

// The C3-era engines run so many commands in a tick; the other games only wait where a command tells them to.
constexpr int commandsPerTick = 5;
// A "gsub" nested deeper than this is passed over with the state unchanged. The size of
// `exitStates` depends on it too.
constexpr int maxDepth = 16;

enum class Action : char { Unread, None, Inst, Slow, Gsub, Wait, Command };

constexpr int noSubroutine = -1;

struct Token {
    std::string_view text;
    int line;
    // What the command that begins here does, found out when the walk first comes by.
    Action action = Action::Unread;
    // Stays at noSubroutine when a "gsub" names an unknown label.
    int subroutine = noSubroutine;
    std::size_t next = 0; // the token behind the command
};

// A range of token indices without its end; it begins behind the label.
struct Subroutine {
    std::size_t begin;
    std::size_t end;
    // Set during the walk through the body, so that a subroutine that calls itself is not entered
    // again.
    bool isRunning = false;
};

struct State {
    bool isInst = false;
    signed char budget = 1; // commands left in this tick
};
// Two values of the flag times budgets 0 to 5 make 12 places. The index is 2 * budget + isInst, at
// most 11.
constexpr std::size_t stateCount = 2 * (commandsPerTick + 1);

bool IsLiteral(std::string_view token) {
    return token[0] == '-' || token[0] == '[' || token[0] == '"' || IsAsciiDigit(token[0]);
}

// Follows the commands of one text through its subroutines, without regard to conditions and loops.
class TickWalk {
public:
    TickWalk(std::string_view text, const CAOSSyntax& syntax, GameVersion version)
        : syntax(syntax), isC3Era(IsC3Era(version)) {
        ReadTokens(text);
        BuildSubroutineMap();
    }

    std::vector<int> Run() {
        // A budget of 0 marks a place as not filled yet.
        exitStates.assign(subroutines.size() * maxDepth * stateCount, {false, 0});
        Walk(0, mainEnd, {}, 0);

        std::vector<int> lines;
        for (std::size_t line = 0; line < isTickEnd.size(); ++line) {
            if (isTickEnd[line]) lines.push_back(static_cast<int>(line));
        }
        return lines;
    }

private:
    void ReadTokens(std::string_view text) {
        int line = 0;
        std::size_t counted = 0;
        for (std::size_t position = 0;;) {
            const std::string_view token = NextToken(text, position);
            if (token.empty()) break;
            const std::size_t start = position - token.size();
            // Counting goes on from the start of the previous token, so line breaks inside a
            // multi-line string are included and no part of the text is counted twice.
            line += static_cast<int>(std::count(text.begin() + counted, text.begin() + start, '\n'));
            counted = start;
            tokens.push_back({token, line});
        }
        // `line` is now that of the last token, the highest that can be marked. A text without
        // tokens still gets one entry.
        isTickEnd.assign(line + 1, false);
    }

    // Hides the free function of the same name within this class. Here comments are skipped,
    // commas do not separate, and a word runs up to the next blank. `position` ends right behind
    // the token, from which ReadTokens works out its start.
    static std::string_view NextToken(std::string_view text, std::size_t& position) {
        constexpr std::string_view blanks = " \t\r\n";
        const auto upTo = [&](std::size_t end) { return std::min(end, text.size()); };

        position = upTo(text.find_first_not_of(blanks, position));
        // A loop, because several comment lines may follow each other. A "*" inside a word begins
        // no comment here.
        while (position < text.size() && text[position] == '*') {
            position = upTo(text.find('\n', position));
            position = upTo(text.find_first_not_of(blanks, position));
        }
        if (position == text.size()) return {};

        const std::size_t start = position;
        if (text[start] == '[') {
            position = ByteStringEnd(text, start);
        } else if (text[start] == '"') {
            position = StringEnd(text, start);
        } else {
            position = upTo(text.find_first_of(blanks, start));
        }
        return text.substr(start, position - start);
    }

    // From each "subr" with its label to the next "subr", "retn" or "endm"; the last one of a name holds.
    void BuildSubroutineMap() {
        // Without an "endm" the main script runs to the last token.
        mainEnd = tokens.size();
        int open = noSubroutine;
        const auto close = [&](std::size_t end) {
            if (open != noSubroutine) subroutines[open].end = end;
            open = noSubroutine;
        };
        for (std::size_t i = 0; i < tokens.size(); ++i) {
            if (tokens[i].text.size() != 4) continue;
            const std::string word = ToLowerCopy(tokens[i].text);
            if (word == "endm" || word == "retn" || word == "subr") close(i);
            if (word == "endm") mainEnd = std::min(mainEnd, i);
            if (word == "subr" && i + 1 < tokens.size()) {
                // The label is skipped, so that one called like a keyword neither closes nor opens
                // anything. With nothing behind the label, the range is empty.
                ++i;
                open = static_cast<int>(subroutines.size());
                subroutines.push_back({i + 1, tokens.size()});
                subroutineByLabel[ToLowerCopy(tokens[i].text)] = open;
            }
        }
    }

    // The state behind the walk over these tokens.
    State Walk(std::size_t begin, std::size_t end, State state, int depth) {
        // ReadCommand sets `next` to at least i + 1, so the loop moves on. It may also point past
        // `end`, which just ends the loop.
        for (std::size_t i = begin; i < end; i = tokens[i].next) {
            if (tokens[i].action == Action::Unread) ReadCommand(i);
            // The "gsub" itself takes nothing from the budget; only the commands in the subroutine
            // count.
            if (tokens[i].action == Action::Gsub) {
                state = EnterSubroutine(tokens[i].subroutine, state, depth);
            } else {
                RunCommand(tokens[i], state);
            }
        }
        return state;
    }

    // The result is kept in the token, since it does not depend on the state and the walk may come
    // by again.
    void ReadCommand(std::size_t index) {
        Token& token = tokens[index];
        // The early returns below leave None, so literals and unknown words cost nothing and the
        // walk goes on with the token behind them.
        token.action = Action::None;
        token.next = index + 1;
        if (IsLiteral(token.text)) return;

        const std::string name = ReadCommandName(token);
        if (name == "inst") {
            token.action = Action::Inst;
        } else if (name == "slow") {
            token.action = Action::Slow;
        } else if (name == "gsub" || name == "subr") {
            // Takes the label's index and moves `next` behind the label, so that it is not read as
            // a command. A "subr" does no more than this, and the walk runs on into its body.
            const std::size_t label = token.next++;
            if (name == "subr" || label >= tokens.size()) return;
            token.action = Action::Gsub;
            const auto found = subroutineByLabel.find(ToLowerCopy(tokens[label].text));
            if (found != subroutineByLabel.end()) token.subroutine = found->second;
        } else if (name != "retn" && name != "endm") {
            const CAOSSyntaxEntry* entry = syntax.FindCommand(name);
            if (!entry || (entry->kind != CAOSSyntaxKind::Command && entry->kind != CAOSSyntaxKind::Flow))
                return;
            // "next" is the mark that TickBehavior::Load gives to waiting commands.
            token.action = entry->tickBehaviour == "next" ? Action::Wait : Action::Command;
        }
    }

    // One word, or two that the dictionary knows together.
    std::string ReadCommandName(Token& token) const {
        const std::string word = ToLowerCopy(token.text);
        if (token.next == tokens.size() || !syntax.IsMultiWordPrefix(word)) return word;
        const std::string_view second = tokens[token.next].text;
        if (IsLiteral(second)) return word;
        const std::string both = word + ' ' + ToLowerCopy(second);
        if (!syntax.FindCommand(both)) return word;
        ++token.next;
        return both;
    }

    void RunCommand(const Token& command, State& state) {
        switch (command.action) {
        case Action::Inst:
            state.isInst = true;
            break;
        case Action::Slow:
            state.isInst = false;
            if (isC3Era) {
                CountCommand(command, state);
            } else {
                isTickEnd[command.line] = true;
            }
            break;
        case Action::Wait:
            // In the C3 era a wait ends "inst" and gives a full budget, so the line below marks it
            // even inside "inst". In the other games a wait inside "inst" marks nothing and the
            // flag stays.
            if (isC3Era) state = {false, commandsPerTick};
            if (!state.isInst) isTickEnd[command.line] = true;
            break;
        case Action::Command:
            if (isC3Era && !state.isInst) CountCommand(command, state);
            break;
        default:
            break;
        }
    }

    // The budget starts at 1 and is refilled with 5: of plain commands in a row, the first, the
    // sixth and the eleventh end a tick.
    void CountCommand(const Token& command, State& state) {
        if (--state.budget > 0) return;
        state.budget = commandsPerTick;
        isTickEnd[command.line] = true;
    }

    State EnterSubroutine(int index, State state, int depth) {
        if (index == noSubroutine || depth == maxDepth || subroutines[index].isRunning) return state;
        const std::size_t row = static_cast<std::size_t>(index) * maxDepth + depth;
        // Subroutine 1 at depth 2 with budget 3 inside "inst" has row 18 and place 18 * 12 + 7 =
        // 223. Depth belongs to the key because maxDepth cuts off nested calls at different
        // points. The reference outlives the inner walk, as the vector is not resized after Run()
        // has filled it.
        State& exitState = exitStates[row * stateCount + 2 * state.budget + state.isInst];
        // A finished walk never leaves a budget of 0, since CountCommand refills it at once. A
        // stored result needs no second walk: its lines are already marked.
        if (exitState.budget == 0) {
            Subroutine& subroutine = subroutines[index];
            subroutine.isRunning = true;
            exitState = Walk(subroutine.begin, subroutine.end, state, depth + 1);
            subroutine.isRunning = false;
        }
        return exitState;
    }

    const CAOSSyntax& syntax;
    const bool isC3Era;
    std::vector<Token> tokens;
    std::size_t mainEnd = 0; // the first "endm"
    std::vector<Subroutine> subroutines;
    std::map<std::string, int> subroutineByLabel;
    std::vector<State> exitStates; // by subroutine, depth and state at its start; no budget: not run yet
    std::vector<bool> isTickEnd;   // by line
};

} // namespace

std::vector<int> TickBoundaryAnalyzer::Compute(const std::string& text, const CAOSSyntax& syntax,
                                               GameVersion version) {
    return TickWalk(text, syntax, version).Run();
}

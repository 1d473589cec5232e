/*
 * Finds the words that belong to the same block as a given flow word. FindFlowTokens turns the
 * styled text into tokens in ascending order, on which the binary search in FindBlockParts relies;
 * AddParts then walks from the chosen token towards one or both ends of the block. Positions are
 * offsets into the text, with the end exclusive.
 */
#include "editor/BlockStructure.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "caos/CAOSStyle.h"
#include "caos/CAOSSyntax.h"
#include "caos/StatementHeads.h"

namespace {

// Follows the tokens from `from` in steps of 1 or -1 to the end of their block and adds its parts.
void AddParts(const std::vector<FlowToken>& tokens, int from, int step,
              std::vector<std::pair<int, int>>& parts) {
    const std::string family = CAOSSyntax::BlockFamily(tokens[from].word).family;
    const BlockRole last = step > 0 ? BlockRole::Closer : BlockRole::Opener;
    // Starts at 1, inside the block. Going forward over opener, closer, middle, closer of the same
    // family, the depth runs 2, 1, 1, 0, and only the last two are added.
    int depth = 1;
    for (int i = from + step; i >= 0 && i < std::ssize(tokens); i += step) {
        const BlockFamilyInfo block = CAOSSyntax::BlockFamily(tokens[i].word);
        if (block.family != family) {
            if (IsScriptHeader(tokens[i].word)) return;
            continue;
        }
        // Tested before the depth changes, since the word that ends the block is met at depth 1.
        const bool isPart = depth == 1 && (block.role == last || block.role == BlockRole::Middle);
        if (isPart) parts.emplace_back(tokens[i].start, tokens[i].end);
        if (block.role == BlockRole::Middle) continue;
        depth += block.role == last ? -1 : 1;
        if (depth == 0) return;
    }
}

} // namespace

std::vector<FlowToken> FindFlowTokens(std::string_view text, std::string_view styles) {
    constexpr char flow = static_cast<char>(CAOSStyle::Flow);
    std::vector<FlowToken> tokens;
    std::size_t start = styles.find(flow);
    while (start != styles.npos) {
        // A run that reaches the end of the text has no next style, so the size ends it.
        const std::size_t end = std::min(styles.find_first_not_of(flow, start), styles.size());
        tokens.push_back(
            {static_cast<int>(start), static_cast<int>(end), ToLowerCopy(text.substr(start, end - start))});
        start = styles.find(flow, end);
    }
    return tokens;
}

std::vector<std::pair<int, int>> FindBlockParts(const std::vector<FlowToken>& tokens, int start) {
    std::vector<std::pair<int, int>> parts;
    const auto token = std::ranges::lower_bound(tokens, start, {}, &FlowToken::start);
    // Only the exact start of a flow word counts; a position within the word gives no parts.
    if (token == tokens.end() || token->start != start) return parts;
    const BlockRole role = CAOSSyntax::BlockFamily(token->word).role;
    const auto index = static_cast<int>(token - tokens.begin());
    // A middle word is followed both ways, first backward. The word at the start position is not
    // among the parts.
    if (role == BlockRole::Closer || role == BlockRole::Middle) AddParts(tokens, index, -1, parts);
    if (role == BlockRole::Opener || role == BlockRole::Middle) AddParts(tokens, index, 1, parts);
    return parts;
}

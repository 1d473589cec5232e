#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A flow keyword of a text, such as "doif" or "gsub".
struct FlowToken {
    int start;
    int end;
    std::string word; // lower case
};

// The flow keywords of a text; `styles` holds the lexer's style of each of its bytes.
std::vector<FlowToken> FindFlowTokens(std::string_view text, std::string_view styles);

// Start and end of the other keywords of the block that the keyword at `start` belongs to: those before it,
// the nearest first, then those behind it.
std::vector<std::pair<int, int>> FindBlockParts(const std::vector<FlowToken>& tokens, int start);

/*
 * Splits scripts into tokens that remember the gap in front of them, so that separators can change
 * while the words stay. KeepSeparators lines up two token lists by a diff and picks the gaps from
 * one or the other; SeparateAsIn looks for one run of words and puts a differently spaced copy in
 * its place. The tokens are views, so the strings they were cut from must outlive them.
 */
#include "patch/GameSeparators.h"

#include <algorithm>
#include <string_view>
#include <utility>
#include <vector>

#include "caos/TokenEnds.h"
#include "compare/DiffSteps.h"

namespace {

struct SpacedToken {
    std::string_view text;
    std::string_view gap; // in front of it

    bool BeginsStatement() const { return gap.find(',') != gap.npos; }
};

// NextToken moves `at` past the token, so the gap runs from the previous token's end to this one's
// start. Text behind the last token is in no gap.
std::vector<SpacedToken> SplitTokens(std::string_view script) {
    std::vector<SpacedToken> tokens;
    for (std::size_t at = 0, start = 0;; start = at) {
        const std::string_view text = NextToken(script, at);
        if (text.empty()) return tokens;
        tokens.push_back({text, script.substr(start, at - text.size() - start)});
    }
}

std::vector<std::string> TextsOf(const std::vector<SpacedToken>& tokens) {
    std::vector<std::string> texts;
    for (const SpacedToken& token : tokens)
        texts.emplace_back(token.text);
    return texts;
}

// From the first to the last of these tokens of one text.
std::string_view Stretch(const SpacedToken& first, const SpacedToken& last) {
    return {first.text.data(), last.text.data() + last.text.size()};
}

} // namespace

namespace WorldPatch {

std::string KeepSeparators(const std::string& gameScript, const std::string& editedScript) {
    const std::vector<SpacedToken> old = SplitTokens(gameScript);
    const std::vector<SpacedToken> edited = SplitTokens(editedScript);
    std::string script;
    std::size_t nextOld = 0, nextEdited = 0;
    bool followsCommon = false;
    for (const auto& [text, info] : DiffSteps<std::string>(TextsOf(old), TextsOf(edited))) {
        const bool isCommon = info.type == dtl::SES_COMMON;
        if (info.type != dtl::SES_DELETE) {
            const SpacedToken& token = edited[nextEdited++];
            // Game "inst setv", edited "inst,setv": both words are common and only one gap has a
            // comma, so the game's blank stays. Next to an added or deleted word the edited gap
            // wins.
            const bool keepsGap =
                isCommon && followsCommon && token.BeginsStatement() != old[nextOld].BeginsStatement();
            script.append(keepsGap ? old[nextOld].gap : token.gap).append(text);
        }
        if (info.type != dtl::SES_ADD) ++nextOld;
        followsCommon = isCommon;
    }
    // The tail behind the last token; without tokens it is the whole edited text.
    const std::string_view all = editedScript;
    const std::size_t end =
        edited.empty() ? 0 : edited.back().text.data() + edited.back().text.size() - all.data();
    return script.append(all.substr(end));
}

std::string SeparateAsIn(std::string_view part, const std::string& script) {
    const std::vector<SpacedToken> tokens = SplitTokens(script), words = SplitTokens(part);
    if (words.empty()) return script;
    const auto find = [&](auto begin) {
        return std::ranges::search(begin, tokens.end(), words.begin(), words.end(), {}, &SpacedToken::text,
                                   &SpacedToken::text);
    };
    const auto found = find(tokens.begin());
    // The second search starts one token further on, so a repeat that overlaps the first counts,
    // too.
    if (found.empty() || !find(found.begin() + 1).empty()) return script;
    const std::string_view old = Stretch(found.front(), found.back());
    return std::string(script).replace(static_cast<std::size_t>(old.data() - script.data()), old.size(),
                                       Stretch(words.front(), words.back()));
}

} // namespace WorldPatch

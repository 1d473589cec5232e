/*
 * Decides from an engine's reply whether a command is to be sent again in another form. A reply
 * about an invalid target leads to the same text behind a targ prefix, and a type mismatch leads
 * to the next fallback. A retry either uses up one fallback or clears mayTargetHotspot, so a chain
 * of retries comes to an end.
 */
#include "commandline/EngineAttempt.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "caos/CAOSStatements.h"
#include "caos/CAOSSyntax.h"

namespace {

constexpr std::string_view typeMismatchReplies[] = {
    "expected numeric rvalue",
    "expected a string",
    "incompatible type: decimal expected",
    "incompatible type: string expected",
    "invalid command",
};

bool BeginsWith(const std::string& reply, std::string_view start) {
    // For a blank reply the search gives npos; min turns that into the length, as substr throws
    // when it starts beyond the end.
    const std::size_t first = std::min(reply.find_first_not_of(" \t\r\n\v\f"), reply.size());
    return ToLowerCopy(std::string_view(reply).substr(first, start.size())) == start;
}

bool HasSeveralCommands(const std::string& text, const CAOSSyntax& syntax) {
    const std::string lines = SplitStatements(text, syntax, false);
    return TrimAscii(lines).find('\n') != std::string_view::npos;
}

} // namespace

bool IsInvalidTargReply(const std::string& reply) {
    return BeginsWith(reply, "invalid targ");
}

std::optional<EngineAttempt> EngineAttempt::Next(const std::string& reply,
                                                 const GameLanguage& language) const {
    if (mayTargetHotspot && IsInvalidTargReply(reply))
        if (auto retry = OnHotspot(language)) return retry;

    const bool isMismatch = std::ranges::any_of(
        typeMismatchReplies, [&](std::string_view start) { return BeginsWith(reply, start); });
    if (!isMismatch || fallbacks.empty()) return {};
    return EngineAttempt{fallbacks.front(), {fallbacks.begin() + 1, fallbacks.end()}, mayTargetHotspot};
}

std::optional<EngineAttempt> EngineAttempt::OnHotspot(const GameLanguage& language) const {
    const std::string firstWord = ToLowerCopy(std::string_view(text).substr(0, text.find(' ')));
    if (firstWord == "targ" || firstWord == "scrp" || !language.syntax.FindFunction("hots")) return {};
    // Those before the one that failed have run already.
    if (HasSeveralCommands(text, language.syntax)) return {};

    const std::string target = "targ " + language.HotspotWord() + ' ';
    // The false rules out a second retry on the hotspot. The fallbacks get the prefix too, since a
    // later type mismatch sends them from Next as they are.
    EngineAttempt retry{target + text, fallbacks, false};
    for (std::string& fallback : retry.fallbacks)
        fallback.insert(0, target);
    if (!language.Accepts(retry.text)) return {};
    return retry;
}

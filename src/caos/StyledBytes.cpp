/*
 * Paints style bytes over ranges of a text and gives "$name" substitutions inside a range a style
 * of their own. StyleWithSubstitutions lays down the base style first, and then paints over it
 * from one "$" to the next.
 */
#include "caos/StyledBytes.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "app/SnippetStore.h"

std::size_t StyledBytes::SubstitutionNameEnd(std::size_t dollar) const {
    std::size_t end = dollar + 1;
    while (end < text.size() && IsAsciiWordByte(text[end]))
        ++end;
    return end;
}

const SnippetEntry* StyledBytes::FindSubstitution(std::size_t dollar, std::size_t& end) const {
    // The store must be set here. It may match only the front of the word, so `end` follows the
    // matched length and not the word.
    const std::size_t length = std::min(SubstitutionNameEnd(dollar) - dollar - 1, longestSubstitutionName);
    std::size_t matched = 0;
    const SnippetEntry* found =
        store->ScanSubstitutionName(wxString::FromUTF8(text.data() + dollar + 1, length), matched);
    end = dollar + 1 + matched;
    return found;
}

void StyledBytes::StyleWithSubstitutions(std::size_t from, std::size_t to, CAOSStyle base,
                                         CAOSStyle unknown) {
    Paint(from, to, base);
    if (!store) return;
    const std::string_view range = text.substr(0, to);
    for (std::size_t dollar = range.find('$', from); dollar < to; dollar = range.find('$', dollar)) {
        // "$$" is stepped over as a pair, or its second "$" would be taken for the start of a
        // name.
        if (text.substr(dollar).starts_with("$$")) {
            dollar += 2;
            continue;
        }
        std::size_t end = 0;
        const bool isKnown = FindSubstitution(dollar, end);
        // Without a match the whole word is marked as unknown, not just its "$".
        if (!isKnown) end = SubstitutionNameEnd(dollar);
        Paint(dollar, end, isKnown ? CAOSStyle::Substitution : unknown);
        dollar = end;
    }
}

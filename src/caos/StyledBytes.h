#pragma once

#include <string>
#include <string_view>

#include "caos/CAOSStyle.h"

class SnippetStore;
struct SnippetEntry;

// In the place of a style: this byte keeps the one that it has.
inline constexpr char keepStyle = '\xff';

// A text and its styles while a scan fills them in.
class StyledBytes {
public:
    // The store knows the "$name" substitutions. Without one a "$" means nothing.
    StyledBytes(std::string_view text, const SnippetStore* store)
        : text(text), styles(text.size(), '\0'), store(store) {}

    void Paint(std::size_t from, std::size_t to, CAOSStyle style) {
        Fill(from, to, static_cast<char>(style));
    }
    void Keep(std::size_t from, std::size_t to) { Fill(from, to, keepStyle); }

    // Paints known substitutions in their own style, and unknown ones in `unknown`.
    void StyleWithSubstitutions(std::size_t from, std::size_t to, CAOSStyle base, CAOSStyle unknown);

    // The known substitution whose "$" stands at `dollar`, and the end of its name.
    const SnippetEntry* FindSubstitution(std::size_t dollar, std::size_t& end) const;
    std::size_t SubstitutionNameEnd(std::size_t dollar) const;

    const std::string_view text;
    std::string styles;

private:
    void Fill(std::size_t from, std::size_t to, char style) {
        styles.replace(from, to - from, to - from, style);
    }

    const SnippetStore* store;
};

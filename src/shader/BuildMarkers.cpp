/*
 * Finds out which marker macros a shader defines and what they amount to, by letting a
 * preprocessor do the work. MakeMarkerProbe appends lines that hold each macro between two fixed
 * words; after preprocessing, ReadBuildMarkers cuts out what stands between them and evaluates it.
 * Both sides must agree on those words and on the keys.
 */
#include "shader/BuildMarkers.h"

#include <algorithm>
#include <optional>

#include "app/AsciiText.h"
#include "app/Fail.h"
#include "shader/ConstantExpression.h"

namespace {

// Larger margins are cut to this, so 5000 becomes 4096, and the result fits 32 bits.
constexpr std::int64_t widestMargin = 4096;

struct Marker {
    std::string key; // in the probe
    std::string macro;
};
const Marker sceneMarker = {"SCENE", "OESHAD_SCENE"};
const Marker everySideMarker = {"BASE", "OESHAD_BLEED"};
// In the order of BuildMarkers::margins, because ReadBuildMarkers uses one index for both.
const Marker sideMarkers[] = {{"L", "OESHAD_BLEED_LEFT"},
                              {"T", "OESHAD_BLEED_TOP"},
                              {"R", "OESHAD_BLEED_RIGHT"},
                              {"B", "OESHAD_BLEED_BOTTOM"}};

// The macro's name stands alone between the two words, so the preprocessor replaces it there: with
// OESHAD_BLEED_LEFT as 4 the line becomes "__PROBE_L__ 4 __PROBEEND__". An undefined macro leaves
// no line.
std::string ProbeLines(const Marker& marker) {
    return "#ifdef " + marker.macro + "\n__PROBE_" + marker.key + "__ " + marker.macro +
           " __PROBEEND__\n#endif\n";
}

bool HasVersionLine(std::string_view source) {
    constexpr std::string_view directive = "#version";
    for (std::size_t found = source.find(directive); found != source.npos;
         found = source.find(directive, found + 1)) {
        const std::size_t before = source.substr(0, found).find_last_not_of(" \t");
        // Only blanks may stand before the directive on its line, and no word character after it,
        // so "#versions" does not count.
        const bool startsLine = before == source.npos || source[before] == '\n' || source[before] == '\r';
        const std::size_t end = found + directive.size();
        if (startsLine && (end == source.size() || !IsAsciiWordByte(source[end]))) return true;
    }
    return false;
}

// What the preprocessor made of the macro; nothing when the shader does not define it.
std::optional<std::string_view> FindExpansion(std::string_view preprocessed, const Marker& marker) {
    // The underscores after the key keep "B" from matching the line of "BASE".
    const std::string opening = "__PROBE_" + marker.key + "__";
    const std::size_t found = preprocessed.find(opening);
    if (found == preprocessed.npos) return {};
    const std::size_t start = found + opening.size();
    const std::size_t end = preprocessed.find("__PROBEEND__", start);
    if (end == preprocessed.npos) return {};
    return preprocessed.substr(start, end - start);
}

// Leaves `margin` as it is when the shader does not define the macro.
bool ReadMargin(std::string_view preprocessed, const Marker& marker, std::int32_t& margin, wxString& error) {
    const auto expansion = FindExpansion(preprocessed, marker);
    if (!expansion) return true;
    const auto value = EvaluateConstant(*expansion);
    // A macro defined without a value ends here too, since blanks alone are no number.
    if (!value)
        return Fail(error, marker.macro + " is not a resolvable integer constant (use a plain decimal)");
    if (*value < 0) return Fail(error, marker.macro + " resolves to a negative value");
    margin = static_cast<std::int32_t>(std::min(*value, widestMargin));
    return true;
}

} // namespace

std::string MakeMarkerProbe(std::string_view source) {
    // Errors name the lines of the user's own text.
    std::string probe = HasVersionLine(source) ? "" : "#version 450\n#line 1\n";
    probe += source;
    // The leading line break keeps this apart from a last line that has none.
    probe += "\n// oeshad build probe (appended)\n";
    probe += ProbeLines(sceneMarker) + ProbeLines(everySideMarker);
    for (const Marker& marker : sideMarkers)
        probe += ProbeLines(marker);
    return probe;
}

bool ReadBuildMarkers(std::string_view preprocessed, BuildMarkers& markers, wxString& error) {
    // Being defined is enough; the value does not matter, even if it is 0.
    markers.sceneGrab = FindExpansion(preprocessed, sceneMarker).has_value();
    std::int32_t everySide = 0;
    if (!ReadMargin(preprocessed, everySideMarker, everySide, error)) return false;
    // The common margin goes to all sides before single ones replace it: OESHAD_BLEED 8 with
    // OESHAD_BLEED_LEFT 2 gives 2, 8, 8, 8.
    markers.margins.fill(everySide);
    for (std::size_t side = 0; side < markers.margins.size(); ++side)
        if (!ReadMargin(preprocessed, sideMarkers[side], markers.margins[side], error)) return false;
    return true;
}

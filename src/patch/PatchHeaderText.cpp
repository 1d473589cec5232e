#include "patch/PatchHeaderText.h"

#include <algorithm>
#include <array>

#include "app/AsciiText.h"
#include "patch/PatchLines.h"

namespace WorldPatch {

namespace {

enum class HeaderLineKind { None, Title, Description, Requires, Default, Setting };

struct HeaderLine {
    HeaderLineKind kind = HeaderLineKind::None;
    std::string value{};
};

// Given a trimmed line that begins with '*'.
HeaderLine ClassifyHeaderLine(std::string_view line) {
    constexpr std::array keys{"title", "description", "requires", "default", "setting"};
    line.remove_prefix(1);
    const std::size_t colon = line.find(':');
    if (colon == line.npos) return {};
    const auto key = std::ranges::find(keys, ToLowerCopy(Trim(line.substr(0, colon))));
    if (key == keys.end()) return {};
    return {static_cast<HeaderLineKind>(key - keys.begin() + 1), std::string(Trim(line.substr(colon + 1)))};
}

// The comments and blank lines before the first other line.
std::vector<PatchLine> HeaderBlock(std::string_view text) {
    std::vector<PatchLine> lines = SplitPatchLines(text);
    const auto end = std::ranges::find_if(
        lines, [](const PatchLine& line) { return !line.text.empty() && line.text[0] != '*'; });
    lines.erase(end, lines.end());
    return lines;
}

class HeaderReader {
public:
    PatchHeader header;

    void Read(std::string_view line) {
        const auto [kind, value] = ClassifyHeaderLine(line);
        if (kind == HeaderLineKind::None) return;
        const char* problem = value.empty() ? "Enter a value after the colon." : Take(kind, value);
        if (problem) header.problems.push_back(ProblemPrefix(line) + problem);
    }

private:
    // Returns what is wrong with the line, or null.
    const char* Take(HeaderLineKind kind, const std::string& value) {
        switch (kind) {
        case HeaderLineKind::Title:
            if (!header.title.empty()) return "Use only one TITLE line.";
            header.title = value;
            return nullptr;
        case HeaderLineKind::Description:
            header.descriptionLines.push_back(value);
            return nullptr;
        case HeaderLineKind::Requires:
            header.requiredPatches.push_back(value);
            return nullptr;
        case HeaderLineKind::Default:
            return TakeDefault(ToLowerCopy(value));
        case HeaderLineKind::Setting:
            if (!header.setting.empty()) return "a second SETTING line";
            if (value.find_first_of(" \t") != value.npos) return "expected one registry value name";
            header.setting = value;
            return nullptr;
        case HeaderLineKind::None:
            break;
        }
        return nullptr;
    }

    const char* TakeDefault(const std::string& value) {
        if (hasDefault) return "a second DEFAULT line";
        hasDefault = true;
        header.enabledByDefault = value != "off";
        return value == "on" || value == "off" ? nullptr : "expected on or off";
    }

    bool hasDefault = false;
};

std::string CleanHeaderValue(std::string text) {
    std::ranges::replace_if(
        text, [](char c) { return c == '\r' || c == '\n'; }, ' ');
    return std::string(Trim(text));
}

std::vector<std::string> CleanHeaderValues(const std::vector<std::string>& texts) {
    std::vector<std::string> values;
    for (const std::string& text : texts)
        if (std::string value = CleanHeaderValue(text); !value.empty()) values.push_back(std::move(value));
    return values;
}

PatchHeader CleanHeader(const PatchHeader& header) {
    return {CleanHeaderValue(header.title), CleanHeaderValues(header.descriptionLines),
            CleanHeaderValues(header.requiredPatches), header.enabledByDefault,
            CleanHeaderValue(header.setting)};
}

bool SaySame(const PatchHeader& a, const PatchHeader& b) {
    return a.title == b.title && a.descriptionLines == b.descriptionLines &&
           a.requiredPatches == b.requiredPatches && a.enabledByDefault == b.enabledByDefault &&
           a.setting == b.setting;
}

std::string HeaderLines(const PatchHeader& header, const std::string& lineEnding) {
    std::string lines;
    const auto append = [&](const char* key, const std::string& value) {
        lines += std::string("* ") + key + ": " + value + lineEnding;
    };
    if (!header.title.empty()) append("TITLE", header.title);
    for (const std::string& paragraph : header.descriptionLines)
        append("DESCRIPTION", paragraph);
    for (const std::string& patch : header.requiredPatches)
        append("REQUIRES", patch);
    if (!header.enabledByDefault) append("DEFAULT", "off");
    if (!header.setting.empty()) append("SETTING", header.setting);
    return lines;
}

} // namespace

PatchHeader ParseHeader(std::string_view text) {
    HeaderReader reader;
    for (const PatchLine& line : HeaderBlock(text))
        if (!line.text.empty()) reader.Read(line.text);
    return reader.header;
}

std::string StripHeaderLines(std::string_view text, bool keepSettings) {
    std::string rest;
    std::size_t at = 0;
    for (const PatchLine& line : HeaderBlock(text)) {
        const HeaderLineKind kind =
            line.text.empty() ? HeaderLineKind::None : ClassifyHeaderLine(line.text).kind;
        if (kind == HeaderLineKind::None || (keepSettings && kind == HeaderLineKind::Setting))
            rest += text.substr(line.begin, line.end - line.begin);
        at = line.end;
    }
    return rest.append(text.substr(at));
}

std::string WriteText(const std::string& oldText, const PatchHeader& newHeader) {
    const PatchHeader header = CleanHeader(newHeader);
    const PatchHeader old = ParseHeader(oldText);
    if (old.problems.empty() && SaySame(old, header)) return oldText;
    // A setting that can't be read is still there for whoever mends it.
    return HeaderLines(header, DetectLineEnding(oldText)) + StripHeaderLines(oldText, header.setting.empty());
}

} // namespace WorldPatch

/*
 * Checks the directives that describe a COB file: their value types, their dates, their arguments
 * and whether they suit the game. Check resets its own state and calls Read; the overrides of the
 * reader's hooks judge single directives and record the name commands and the first 'Cob File'
 * line. What depends on the whole text, such as a missing directive or a clash of games, is added
 * from that record after Read.
 */
#include "caos/CAOS2COBDirectives.h"

#include <algorithm>

#include "app/AsciiText.h"

namespace {

enum class ValueType { String, Integer, Date };

// The defaults describe a tag that takes a string and belongs to both games, which is also what
// RuleOf returns for a tag that is not in the table.
struct TagRule {
    std::string_view name;
    ValueType type = ValueType::String;
    GameVersion onlyGame = GameVersion::None;
};

// Names must be in lower case here, because RuleOf lowers only the name it looks up.
// GameVersion::None means that both games know the tag.
constexpr TagRule tagRules[]{
    {"expiry date", ValueType::Date},
    {"quantity available", ValueType::Integer},
    {"quantity used", ValueType::Integer, GameVersion::C1},
    {"remover name", ValueType::String, GameVersion::C1},
    {"version", ValueType::Integer, GameVersion::C2},
    {"revision", ValueType::Integer, GameVersion::C2},
    {"reuse interval", ValueType::Integer, GameVersion::C2},
    {"creation time", ValueType::Date, GameVersion::C2},
    {"last usage date", ValueType::Date, GameVersion::C2},
    {"author name", ValueType::String, GameVersion::C2},
    {"author email", ValueType::String, GameVersion::C2},
    {"author url", ValueType::String, GameVersion::C2},
    {"author comments", ValueType::String, GameVersion::C2},
    {"agent description", ValueType::String, GameVersion::C2},
};

struct FileCommand {
    std::string_view key;
    GameVersion onlyGame = GameVersion::None;
};

// Keys are in lower case for the lookup in CheckCommand. Each of these commands needs at least one
// argument.
constexpr FileCommand fileCommands[]{
    {"inst"},
    {"link"},
    {"rscr"},
    {"depend", GameVersion::C2},
    {"attach", GameVersion::C2},
    {"include", GameVersion::C2},
};

// Returns a copy, so that an unlisted name can yield a default rule instead of a reference to
// nothing.
TagRule RuleOf(const std::string& name) {
    const auto rule = std::ranges::find(tagRules, ToLowerCopy(name), &TagRule::name);
    return rule == std::end(tagRules) ? TagRule{} : *rule;
}

// The form YYYY-MM-DD.
bool LooksLikeDate(std::string_view text) {
    // A 0 in the form stands for any digit and the dashes for themselves. Texts of another length
    // are unequal, so a match also guarantees the ten characters that TwoDigits indexes.
    constexpr std::string_view form = "0000-00-00";
    return std::ranges::equal(text, form, [](char c, char f) { return f == '0' ? IsAsciiDigit(c) : c == f; });
}

// Needs digits at `position` and behind it, which LooksLikeDate has to establish first.
int TwoDigits(std::string_view text, std::size_t position) {
    return (text[position] - '0') * 10 + (text[position + 1] - '0');
}

} // namespace

CAOS2COBDirectives::CAOS2COBDirectives() : DirectiveReader("CAOS2COB") {}

std::vector<CAOSDiagnostic> CAOS2COBDirectives::Check(const std::string& text, GameVersion game) {
    // One object can check several texts, so what the last one left must not count as a name or a
    // duplicate here.
    namedGame = GameVersion::None;
    cobFileLine = 0;
    if (!Read(text)) return {};

    if (nameDirectives.empty()) AddAtFirstDirective("No name directive found (C1-Name or C2-Name)");
    if (cobFileLine == 0) AddAtFirstDirective("No 'Cob File' directive found");
    AddDuplicateNames();
    CheckNamedGame(game);
    return diagnostics;
}

void CAOS2COBDirectives::CheckTagName(const Piece& name) {
    if (ToLowerCopy(name.text) == "cob file") {
        if (cobFileLine != 0) {
            AddDiagnostic(name, "Duplicate 'Cob File' directive (first at line " +
                                    std::to_string(cobFileLine) + ")");
        } else {
            // Only the first line is kept, so a third directive is also reported against the first
            // and not against the second.
            cobFileLine = name.line;
        }
    }
    CheckGame(name, RuleOf(name.text).onlyGame);
}

// Compares with the name command read most recently. While there is none, namedGame is None and
// neither branch applies.
void CAOS2COBDirectives::CheckGame(const Piece& name, GameVersion onlyGame) {
    if (onlyGame == GameVersion::C1 && namedGame == GameVersion::C2) {
        AddDiagnostic(name, "'" + name.text + "' is a C1-only directive but C2-Name was used");
    } else if (onlyGame == GameVersion::C2 && namedGame == GameVersion::C1) {
        AddDiagnostic(name, "'" + name.text + "' is a C2-only directive but C1-Name was used");
    }
}

void CAOS2COBDirectives::CheckTagValue(const Piece& name, const Piece& value) {
    const bool isString = value.text.starts_with('"');
    switch (RuleOf(name.text).type) {
    case ValueType::Date:
        CheckDateValue(value);
        break;
    case ValueType::Integer:
        if (isString) {
            AddDiagnostic(value, "'" + name.text + "' expects an integer value, not a string");
        } else if (!IsDirectiveInteger(value.text)) {
            AddDiagnostic(value, "'" + name.text + "' value must be an integer");
        }
        break;
    case ValueType::String:
        if (isString && !IsClosedString(value.text)) AddDiagnostic(value, "Unterminated quoted string");
        break;
    }
}

void CAOS2COBDirectives::CheckDateValue(const Piece& value) {
    std::string_view date = value.text;
    // A lone quote is too short to be a quoted value and falls through to the format message.
    if (date.size() > 1 && date.starts_with('"')) {
        const std::size_t end = date.find('"', 1);
        if (end == std::string_view::npos) {
            AddDiagnostic(value, "Unterminated quoted string");
            return;
        }
        // Takes what lies between the quotes: with "2024-01-31" in quotes, `end` is 11 and the ten
        // characters from position 1 remain.
        date = date.substr(1, end - 1);
    }
    if (!LooksLikeDate(date)) {
        AddDiagnostic(value, "Date must be in YYYY-MM-DD format");
        return;
    }
    // The month starts at position 5 and the day at 8, so 2024-13-05 gives month 13 and day 5, and
    // only the month is reported.
    const int month = TwoDigits(date, 5);
    const int day = TwoDigits(date, 8);
    if (month < 1 || month > 12) AddDiagnostic(value, "Invalid month in date (must be 01-12)");
    if (day < 1 || day > 31) AddDiagnostic(value, "Invalid day in date (must be 01-31)");
}

void CAOS2COBDirectives::CheckCommand(const Piece& key, bool hasArguments) {
    const std::string lowerKey = ToLowerCopy(key.text);
    if (lowerKey == "c1-name" || lowerKey == "c2-name") {
        nameDirectives.push_back({key.text, key.line});
        // A later name command replaces an earlier one, so the directives behind it are measured
        // against the later game.
        namedGame = lowerKey == "c1-name" ? GameVersion::C1 : GameVersion::C2;
        if (!hasArguments) AddDiagnostic(key, "'" + key.text + "' requires a name argument");
        return;
    }
    const auto command = std::ranges::find(fileCommands, lowerKey, &FileCommand::key);
    // Commands outside the table get no finding.
    if (command == std::end(fileCommands)) return;
    CheckGame(key, command->onlyGame);
    if (!hasArguments) AddDiagnostic(key, "'" + key.text + "' requires at least one file argument");
}

// Makes two separate checks: whether the name commands agree with each other, and whether the last
// of them agrees with the game that was set. A text can fail both.
void CAOS2COBDirectives::CheckNamedGame(GameVersion game) {
    if (nameDirectives.empty()) return;
    // Compares in lower case, so "C1-Name" and "c1-name" count as the same command. Any mix
    // differs from the first entry somewhere.
    const auto isOther = [this](const NameDirective& name) {
        return ToLowerCopy(name.key) != ToLowerCopy(nameDirectives.front().key);
    };
    if (std::ranges::any_of(nameDirectives, isOther)) {
        AddAtFirstDirective("Cannot have both C1-Name and C2-Name directives");
    }

    // namedGame comes from the last name command, so the finding has to point there and not at the
    // first.
    const NameDirective& last = nameDirectives.back();
    if (namedGame == GameVersion::C1 && game == GameVersion::C2) {
        AddDiagnostic({last.key, last.line, 1}, "C1-Name used but game is set to Creatures 2");
    } else if (namedGame == GameVersion::C2 && game == GameVersion::C1) {
        AddDiagnostic({last.key, last.line, 1}, "C2-Name used but game is set to Creatures 1");
    }
}

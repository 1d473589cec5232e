/*
 * Turns typed text into the CAOS texts worth sending, best guess first. TextsToTry judges the type
 * of a value by its first character or by the dictionary entry of its function, puts a matching
 * output word in front and keeps what the checker accepts. A known type leaves one text; an
 * unknown one can leave several, to be tried in turn.
 */
#include "commandline/OutputForms.h"

#include "app/AsciiText.h"
#include "caos/CAOSChecker.h"
#include "caos/CAOSSyntax.h"
#include "connection/OutputWords.h"

namespace {

enum class ValueKind { Unknown, Number, Text };

// The name at the start of an expression; some have several words.
std::string FirstName(const CAOSSyntax& syntax, std::string_view code) {
    std::string name = ToLowerCopy(TakeWord(code));
    if (syntax.GetTokenKind(name) != CAOSSyntaxKind::Prefix) return name;
    // Words are added as long as the name so far can still grow. A prefix with nothing behind it
    // is returned as it stands.
    do {
        const std::string_view next = TakeWord(code);
        if (next.empty()) break;
        name += ' ' + ToLowerCopy(next);
    } while (syntax.IsMultiWordPrefix(name));
    return name;
}

ValueKind KindOfFunction(const CAOSSyntax& syntax, const std::string& name) {
    const CAOSSyntaxEntry* function = syntax.FindFunction(name);
    if (!function) return ValueKind::Unknown;
    if (function->returnsString) return ValueKind::Text;
    const CAOSSyntaxEntry* any = syntax.FindAny(name);
    // Another entry of this name gives a text, so the function's own entry can't settle the type.
    if (any && any->returnsString) return ValueKind::Unknown;
    // Only an engine's own dictionary tells which functions give a text.
    if (syntax.stringFunctions.empty()) return ValueKind::Unknown;
    return function->kind == CAOSSyntaxKind::RValue ? ValueKind::Number : ValueKind::Unknown;
}

ValueKind KindOfValue(const CAOSSyntax& syntax, const std::string& code) {
    const char first = code.empty() ? '\0' : code.front();
    if (first == '"' || first == '[') return ValueKind::Text;
    if (IsAsciiDigit(first) || first == '-' || first == '.') return ValueKind::Number;
    return KindOfFunction(syntax, FirstName(syntax, code));
}

} // namespace

bool GameLanguage::Accepts(const std::string& code) const {
    return syntax.loaded && CAOSChecker(syntax, game).Check(code).empty();
}

std::string GameLanguage::HotspotWord() const {
    return isOrvaneEdition && syntax.FindFunction("hotr") ? "hotr" : "hots";
}

std::vector<std::string> TextsToTry(const GameLanguage& language, const std::string& code,
                                    bool isExpression) {
    const std::string asNumber = std::string(NumberOutputWord(language.game)) + ' ' + code;
    const std::string asText = std::string(TextOutputWord(language.game)) + ' ' + code;
    const std::string byDefault = isExpression ? asNumber : code;
    if (!language.syntax.loaded || (!isExpression && language.Accepts(code))) return {byDefault};

    std::vector<std::string> texts{asNumber, asText};
    const ValueKind kind = KindOfValue(language.syntax, code);
    if (kind == ValueKind::Text) std::swap(texts[0], texts[1]);
    // For an unknown kind the order is then outm, number, text.
    if (kind == ValueKind::Unknown && language.isOrvaneEdition && language.syntax.FindCommand("outm"))
        texts.insert(texts.begin(), "outm " + code);

    std::erase_if(texts, [&](const std::string& text) { return !language.Accepts(text); });
    if (texts.empty()) return {byDefault};
    // Cut only after the refused texts are gone: if the preferred form fails the check, the other
    // one is first and is kept.
    if (kind != ValueKind::Unknown) texts.resize(1);
    return texts;
}

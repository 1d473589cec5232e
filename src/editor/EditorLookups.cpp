/*
 * Answers what stands at a position of a code view from the lexer's styles alone, without parsing
 * the script. Neighbouring characters of one style form a run, runs are joined to names, and names
 * are looked up in the syntax. From a number, FindArgumentOwner walks backwards to the command,
 * while OwnerSearch counts the values it passes. The decoding of numbers and the search for
 * classifiers both build on that walk. The styles must be up to date, since all the results rest
 * on them.
 */
#include "editor/EditorLookups.h"

#include <vector>

#include <wx/stc/stc.h>

#include "app/AsciiText.h"
#include "caos/CAOSStyle.h"
#include "caos/CAOSSyntax.h"
#include "caos/TokenEnds.h"
#include "reference/ValueDecodeInfo.h"
#include "window/CodeText.h"

namespace {

CAOSStyle StyleAt(wxStyledTextCtrl& control, int position) {
    return static_cast<CAOSStyle>(control.GetStyleAt(position));
}

bool IsInText(wxStyledTextCtrl& control, int position) {
    return position >= 0 && position < control.GetLength();
}

// Relies on the order of CAOSStyle: the values from Command to Prefix have to stay together and be
// styles of names.
bool IsNameStyle(CAOSStyle style) {
    return style >= CAOSStyle::Command && style <= CAOSStyle::Prefix;
}

// The characters around a position that share its style: one word or one number.
struct Run {
    int start;
    int end;
    CAOSStyle style;
};

// The position must lie in the text. `end` is the position behind the last character, so a run is
// never empty.
Run RunAt(wxStyledTextCtrl& control, int position) {
    Run run = {position, position + 1, StyleAt(control, position)};
    while (run.start > 0 && StyleAt(control, run.start - 1) == run.style)
        --run.start;
    while (run.end < control.GetLength() && StyleAt(control, run.end) == run.style)
        ++run.end;
    return run;
}

std::string TextOf(wxStyledTextCtrl& control, const Run& run) {
    return ToLowerCopy(GetCodeBytes(control, run.start, run.end));
}

// The style is checked too, because a blank inside a string belongs to the string. Line ends are
// not blanks here, which keeps RunBefore and RunBehind in their line: at its end they return the
// line break's run, and callers turn that down by its style.
bool IsBlankAt(wxStyledTextCtrl& control, int position) {
    const int c = control.GetCharAt(position);
    return (c == ' ' || c == '\t') && StyleAt(control, position) == CAOSStyle::Default;
}

// The run before or behind a word in the same line.
std::optional<Run> RunBefore(wxStyledTextCtrl& control, int position) {
    while (position > 0 && IsBlankAt(control, position - 1))
        --position;
    if (position == 0) return {};
    return RunAt(control, position - 1);
}

std::optional<Run> RunBehind(wxStyledTextCtrl& control, int position) {
    while (position < control.GetLength() && IsBlankAt(control, position))
        ++position;
    if (position == control.GetLength()) return {};
    return RunAt(control, position);
}

struct Name {
    std::string text;
    int start;
    int end;
};

// Joins the words of a name, such as "dde: getb cnam", from its first word on.
Name NameFrom(wxStyledTextCtrl& control, const Run& first, const CAOSSyntax& syntax) {
    Name name = {TextOf(control, first), first.start, first.end};
    // For "dde: getb cnam" the text grows from "dde:" to "dde: getb" and on to the full name, as
    // long as what it has so far can begin a longer name. A number or a line end stops it early
    // and leaves the shorter name.
    while (syntax.IsMultiWordPrefix(name.text)) {
        const std::optional<Run> next = RunBehind(control, name.end);
        if (!next || !IsNameStyle(next->style)) break;
        name.text += ' ' + TextOf(control, *next);
        name.end = next->end;
    }
    return name;
}

// The whole name that the word at the position belongs to.
Name NameAt(wxStyledTextCtrl& control, int position, const CAOSSyntax& syntax) {
    const Run word = RunAt(control, position);
    int start = word.start;
    // Two steps back are enough for a name of three words: from "cnam" over "getb" to "dde:".
    for (int wordsBefore = 1; wordsBefore <= 2; ++wordsBefore) {
        const std::optional<Run> before = RunBefore(control, start);
        if (!before || !IsNameStyle(before->style)) break;
        start = before->start;
        if (before->style != CAOSStyle::Prefix) continue;
        const Name name = NameFrom(control, *before, syntax);
        // A prefix nearby need not reach this far. In "new: simp" followed by another word, the
        // name from "new:" can end before that word, which then starts a name of its own.
        if (name.end >= word.end) return name;
        break;
    }
    return NameFrom(control, word, syntax);
}

// Up to three numbers behind a position, in the same line.
std::vector<int> ReadNumberTokens(wxStyledTextCtrl& control, int position) {
    std::vector<int> numbers;
    while (numbers.size() < 3) {
        const std::optional<Run> run = RunBehind(control, position);
        if (!run || run->style != CAOSStyle::Number) break;
        const std::optional<int> number = ParseInteger(TextOf(control, *run));
        if (!number) break;
        numbers.push_back(*number);
        position = run->end;
    }
    return numbers;
}

// The way from a number back to the command that it belongs to.
class OwnerSearch {
public:
    explicit OwnerSearch(const CAOSSyntax& syntax) : syntax(syntax) {}

    void PassLiteral() { ++values; }
    void PassOperator() { isCondition = true; }

    void PassWord(const Name& name) {
        if (syntax.GetTokenKind(name.text) == CAOSSyntaxKind::Operator) return PassOperator();
        const CAOSSyntaxEntry* function = syntax.FindFunction(name.text);
        const int arguments = function ? static_cast<int>(function->argumentTypes.size()) : 0;
        const bool takesNumber = values < arguments;
        // The nearest word is noted first, as the value the number may be compared with. A
        // function that takes the number replaces it, and after that the innermost function stays.
        if (!isInFunction && (takesNumber || owner.function.command.empty()))
            owner.function = {name.text, values, name.end};
        isInFunction |= takesNumber;
        // A function that takes the number becomes the value to place next, so the count restarts.
        // Otherwise it uses up its arguments and is one value itself: with three values behind a
        // function of two arguments, 3 - 2 + 1 = 2 remain.
        values = takesNumber ? 0 : values - arguments + 1;
    }

    // A condition is always a command's only argument.
    void ReachCommand(const Name& name) { owner.statement = {name.text, isCondition ? 0 : values, name.end}; }

    ArgumentOwner owner;

private:
    const CAOSSyntax& syntax;
    // The complete values between the word at hand and the value that the number belongs to.
    int values = 0;
    bool isInFunction = false;
    bool isCondition = false;
};

bool IsComparisonSign(char c) {
    return c == '=' || c == '<' || c == '>';
}

// Where the numbers of the classifier that the position belongs to begin; -1 without one.
int ClassifierStart(wxStyledTextCtrl& control, int position, const CAOSSyntax& syntax) {
    const CAOSStyle style = StyleAt(control, position);
    if (IsNameStyle(style)) {
        const Name name = NameAt(control, position, syntax);
        return syntax.FindClassifierCommand(name.text) ? name.end : -1;
    }
    if (style != CAOSStyle::Number) return -1;
    const ArgumentOwner owner = FindArgumentOwner(control, position, syntax);
    // The function is tried first, being closer to the number than the statement. Only arguments 0
    // to 2 can be part of a classifier, so a fourth number gives -1.
    for (const ArgumentPlace& place : {owner.function, owner.statement})
        if (place.argument < 3 && syntax.FindClassifierCommand(place.command)) return place.nameEnd;
    return -1;
}

} // namespace

bool IsInDirective(wxStyledTextCtrl& control, int position) {
    // Looks at the first character behind the indentation, so the whole line gets the same answer.
    const int start = control.GetLineIndentPosition(control.LineFromPosition(position));
    return StyleAt(control, start) == CAOSStyle::Directive;
}

std::string GetNameAt(wxStyledTextCtrl& control, int position, const CAOSSyntax& syntax) {
    const bool isName = IsInText(control, position) && IsNameStyle(StyleAt(control, position));
    return isName ? NameAt(control, position, syntax).text : "";
}

std::string GetNumberAt(wxStyledTextCtrl& control, int position) {
    if (!IsInText(control, position) || StyleAt(control, position) != CAOSStyle::Number) return {};
    const Run run = RunAt(control, position);
    return GetCodeBytes(control, run.start, run.end);
}

// Starts before the number, which is not counted itself. The walk ends at a command, at a
// character or style it can't place, or at the start of the text; `statement` stays empty if no
// command was reached.
ArgumentOwner FindArgumentOwner(wxStyledTextCtrl& control, int position, const CAOSSyntax& syntax) {
    OwnerSearch search(syntax);
    for (int start = RunAt(control, position).start; start > 0;) {
        // Unstyled characters are taken one by one. A sign such as "<=" reports an operator twice,
        // which changes nothing as it only sets a flag.
        if (StyleAt(control, start - 1) == CAOSStyle::Default) {
            const char c = static_cast<char>(control.GetCharAt(--start));
            if (IsComparisonSign(c))
                search.PassOperator();
            else if (!IsCaosSeparator(c))
                break;
            continue;
        }
        const Run run = RunAt(control, start - 1);
        start = run.start;
        if (run.style == CAOSStyle::Number || run.style == CAOSStyle::String) {
            search.PassLiteral();
            continue;
        }
        if (!IsNameStyle(run.style)) break;
        const Name name = NameAt(control, run.start, syntax);
        // Jumps over all the words of the name, so that "new: simp" is not counted as two.
        start = name.start;
        if (run.style != CAOSStyle::Keyword) {
            search.ReachCommand(name);
            break;
        }
        search.PassWord(name);
    }
    return search.owner;
}

std::optional<DecodableNumber> FindDecodableNumber(wxStyledTextCtrl& control, int position,
                                                   const CAOSSyntax& syntax, GameVersion version) {
    const std::optional<int> value = ParseInteger(GetNumberAt(control, position));
    if (!value) return {};
    const ArgumentOwner owner = FindArgumentOwner(control, position, syntax);
    // The statement's table wins over the function's when both have one for this number.
    for (const ArgumentPlace& place : {owner.statement, owner.function})
        if (ValueDecodeInfo::FindTableRef(place.command, place.argument, version))
            return DecodableNumber{*value, place.command, place.argument};
    return {};
}

std::optional<Classifier> FindClassifierAt(wxStyledTextCtrl& control, int position,
                                           const CAOSSyntax& syntax) {
    if (!IsInText(control, position)) return {};
    const int start = ClassifierStart(control, position, syntax);
    if (start < 0) return {};
    const std::vector<int> numbers = ReadNumberTokens(control, start);
    // An incomplete classifier gives nothing. With "new: simp 2 21 1005" each of the words and
    // numbers leads to {2, 21, 1005}.
    if (numbers.size() < 3) return {};
    return Classifier{numbers[0], numbers[1], numbers[2]};
}

// With ", 12 7" the first call from 0 gives 12 and moves to 4, the next gives 7 and moves to 6. A
// minus sign is no digit: the result is -1 and the position stays in front of the sign.
int ParseNextNumber(std::string_view text, std::size_t& position) {
    while (position < text.size() && (IsAsciiBlank(text[position]) || text[position] == ','))
        ++position;
    const std::size_t start = position;
    while (position < text.size() && IsAsciiDigit(text[position]))
        ++position;
    return ParseInteger(text.substr(start, position - start)).value_or(-1);
}

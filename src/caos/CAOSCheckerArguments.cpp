/*
 * Checks the arguments behind a word against the type letters that the dictionary gives for it,
 * and reports the first one missing. The path is recursive: CheckArguments opens a nesting level,
 * CheckArgumentList walks the letters, CheckArgument picks a reader for each, and a reader that
 * meets a function or variable calls CheckArguments again for that word's own arguments. All share
 * the cursor into tokens, which moves past whatever has been accepted. A reader that returns false
 * makes CheckArgumentList report the argument and give up the statement.
 */
#include <cstring>

#include "app/AsciiText.h"
#include "caos/CAOSChecker.h"
#include "caos/CAOSSyntax.h"
#include "caos/StatementHeads.h"

namespace {

// How the message begins when an argument of this type is missing.
const char* ExpectedArgument(char type) {
    // The letters d, f, i and p have no case here, because CheckArgumentList words their message
    // itself.
    switch (type) {
    case '#':
        return "Label";
    case 'I':
    case 'S':
        return "Constant token";
    case 'a':
        return "Agent rvalue";
    case 'b':
        return "Byte string";
    case 'c':
        return "Condition operator";
    case 's':
        return "String";
    case 'v':
        return "Variable";
    default:
        return "Value";
    }
}

// A string, byte string or operator ends a name even when no blank stands before it.
bool IsNamePart(CAOSTokenKind kind) {
    return kind == CAOSTokenKind::Word || kind == CAOSTokenKind::Number || kind == CAOSTokenKind::Other;
}

// Between its quotes; a backslash counts together with the byte behind it.
int CharactersInside(const std::string& literal) {
    int count = 0;
    // The second bound keeps a backslash just before the closing quote from taking that quote as
    // its partner. The six bytes "a\"b" give 3: a, the escaped quote and b.
    for (std::size_t i = 1; i + 1 < literal.size(); ++i) {
        if (literal[i] == '\\' && i + 2 < literal.size()) ++i;
        ++count;
    }
    return count;
}

} // namespace

void CAOSChecker::CheckArguments(const std::string& argumentTypes, const std::string& commandName,
                                 int commandLine) {
    if (argumentTypes.empty()) return;
    // Raised before the test and lowered again on each branch, so neighbouring arguments start
    // from the same depth. Beyond maxNesting the statement is skipped instead of entered, which
    // bounds the recursion.
    ++nestingDepth;
    if (nestingDepth > maxNesting) {
        AddDiagnostic(commandLine, 1, 0, "Expression nesting too deep");
        SkipToNextStatement();
    } else if (CheckArgumentList(argumentTypes, commandName, commandLine) && !IsC3Era(gameVersion) &&
               argumentTypes.find('c') != std::string::npos) {
        // For these games 'c' took a single operator, so any "and" or "or" behind the arguments is
        // still unread; CheckCondition reads the whole chain in the C3 era. After a failed list
        // the cursor has already left the statement, hence the test of its result.
        CheckChainedComparisons();
    }
    --nestingDepth;
}

bool CAOSChecker::CheckArgumentList(const std::string& argumentTypes, const std::string& commandName,
                                    int commandLine) {
    // front() needs a letter to be there; CheckArguments has returned early for an empty string.
    if (argumentTypes.front() == 's') NoteLongSoundName(commandName);

    for (const char type : argumentTypes) {
        if (type == ' ') continue;
        SkipTrivia();
        if (CheckArgument(type)) continue;

        if (std::strchr("dfip", type)) {
            const std::string start = "Expected a numeric value for '" + commandName + "'";
            AddAtCursor(start + (AtEnd() ? " before the end of the script." : ", got " + Found() + "."),
                        commandLine, 1);
        } else {
            AddAtCursor(std::string(ExpectedArgument(type)) + " expected for '" + commandName + "', got " +
                            Found(),
                        commandLine, 1);
        }
        SkipToNextStatement();
        return false;
    }
    return true;
}

bool CAOSChecker::CheckArgument(char type) {
    switch (type) {
    case '#':
        return ExpectLabel();
    case 'I':
    case 'S':
        return ExpectConstant();
    case 'a':
    case 'd':
    case 'f':
    case 'i':
    case 'p':
        return CheckExpression(false);
    case 'b':
        return Accept(CAOSTokenKind::ByteString);
    case 'c':
        return IsC3Era(gameVersion) ? CheckCondition() : ExpectComparisonOperator();
    case 'm':
        return CheckOperand();
    case 's':
        return Accept(CAOSTokenKind::String) || Accept(CAOSTokenKind::ByteString) || CheckExpression(true);
    case 'v':
        return CheckVariable();
    default:
        // A letter without a case counts as satisfied and consumes nothing.
        return true;
    }
}

bool CAOSChecker::CheckVariable() {
    if (AtEnd() || tokens[cursor].kind != CAOSTokenKind::Word) return false;
    const CAOSToken& word = tokens[cursor];
    const CAOSSyntaxEntry* entry = syntax.FindCommand(word.text);
    // Some commands share their name with a variable.
    if (entry && entry->kind == CAOSSyntaxKind::Command) entry = syntax.FindFunction(word.text);
    if (!entry || (entry->kind != CAOSSyntaxKind::LValue && entry->kind != CAOSSyntaxKind::Variable))
        return false;
    ++cursor;
    // Mistakes in the variable's own arguments are reported in there; the result is still true,
    // because a variable was found.
    CheckArguments(entry->argumentTypes, word.text, word.line);
    return true;
}

bool CAOSChecker::ExpectConstant() {
    // The four-byte name has to come first: Accept would take only the first token of a name such
    // as 4tst and leave the rest to the next argument.
    return AcceptFourByteName() || Accept(CAOSTokenKind::Word) || Accept(CAOSTokenKind::Number);
}

bool CAOSChecker::ExpectWord() {
    SkipTrivia();
    return Accept(CAOSTokenKind::Word);
}

bool CAOSChecker::ExpectLabel() {
    // Must be read before SkipTrivia can move the cursor, and needs a token before the cursor.
    const int line = tokens[cursor - 1].line; // of the word that wants the label
    SkipTrivia();
    if (!AtEnd() && !IsLabel(ToLowerCopy(tokens[cursor].text), tokens[cursor].line > line)) return false;
    return AcceptFourByteName() || Accept(CAOSTokenKind::Word);
}

// The names of the older games have four bytes of any kind, such as 4tst or b-ll: several tokens in a row.
bool CAOSChecker::AcceptFourByteName() {
    if (IsC3Era(gameVersion) || AtEnd()) return false;
    const std::size_t start = tokens[cursor].offset;
    std::size_t next = cursor;
    std::size_t end = start;
    // A token belongs to the name only if it starts at the byte where the last one ended. With "4"
    // at offset 10 and "tst" at 11, end goes from 10 to 11 to 14, and 14 - 10 = 4 is accepted. A
    // run of any other length leaves the cursor alone.
    for (; next < tokens.size() && tokens[next].offset == end && IsNamePart(tokens[next].kind); ++next)
        end += tokens[next].text.size();
    if (end - start != 4) return false;
    cursor = next;
    return true;
}

// Only the engine edition plays sounds whose names have more than four characters.
void CAOSChecker::NoteLongSoundName(const std::string& commandName) {
    const std::string name = ToLowerCopy(commandName);
    if (name != "snde" && name != "sndq" && name != "sndc" && name != "sndl") return;
    if (syntax.editionVersion > 2 && !syntax.syntaxFeatures.contains("longsoundname")) return;

    SkipTrivia();
    if (AtEnd()) return;
    const CAOSToken& token = tokens[cursor];
    const bool isLiteral = token.kind == CAOSTokenKind::String || token.kind == CAOSTokenKind::ByteString;
    // Only a literal can be measured, so a name that comes from a variable is passed over. "abcd"
    // is not noted, "abcde" is.
    if (isLiteral && CharactersInside(token.text) > 4) NoteEditionFeature(commandName + ' ' + token.text);
}

void CAOSChecker::NoteUse(const CAOSSyntaxEntry* entry, const std::string& shown) {
    // A null entry is allowed, since CheckExpression passes on the result of a lookup that may
    // have failed.
    if (entry && entry->isEditionCommand) NoteEditionFeature(shown);
}

void CAOSChecker::NoteEditionFeature(const std::string& shown) {
    // The first feature noted is kept and later ones are dropped.
    if (editionFeature.empty()) editionFeature = shown;
}

bool CAOSChecker::CheckExpression(bool wantString) {
    SkipTrivia();
    if (AtEnd()) return false;
    if (Accept(CAOSTokenKind::Number)) return true;
    const CAOSToken& token = tokens[cursor];
    if (token.kind != CAOSTokenKind::Word) return false;

    const CAOSSyntaxEntry* entry = syntax.FindCommand(token.text);
    switch (entry ? entry->kind : CAOSSyntaxKind::Unknown) {
    case CAOSSyntaxKind::Prefix:
        CheckMultiWordFunction();
        // True even if the name is unknown: that has been reported already, and false would bring
        // a second message from the caller.
        return true;
    case CAOSSyntaxKind::Command:
        // Some commands share their name with a function.
        entry = wantString ? syntax.FindAny(token.text) : syntax.FindFunction(token.text);
        if (!entry) return false;
        NoteUse(entry, token.text);
        break;
    case CAOSSyntaxKind::RValue:
        if (wantString) entry = syntax.FindAny(token.text);
        NoteUse(entry, token.text);
        break;
    case CAOSSyntaxKind::ObjRef:
        entry = syntax.FindFunction(token.text);
        NoteUse(entry, token.text);
        break;
    case CAOSSyntaxKind::LValue:
    case CAOSSyntaxKind::Variable:
        break;
    default:
        return false;
    }
    ++cursor;
    // The second lookup may have left no entry. The word then still passes as a value, with its
    // arguments unchecked.
    if (entry) CheckArguments(entry->argumentTypes, token.text, token.line);
    return true;
}

void CAOSChecker::CheckMultiWordFunction() {
    const MultiWordName name = ReadMultiWordName();
    // The two pointers are equal only when no word followed the prefix.
    if (name.last == name.prefix) {
        AddDiagnostic(*name.prefix, "Expected subcommand after '" + name.shown + "'");
        return;
    }
    const CAOSSyntaxEntry* entry = syntax.FindFunction(name.key);
    if (!entry) entry = syntax.FindCommand(name.key);
    if (!entry) {
        AddDiagnostic(*name.last, "Unknown command '" + name.shown + "'");
        return;
    }
    NoteUse(entry, name.shown);
    CheckArguments(entry->argumentTypes, name.key, name.prefix->line);
}

CAOSChecker::MultiWordName CAOSChecker::ReadMultiWordName() {
    const CAOSToken& prefix = tokens[cursor++];
    MultiWordName name{&prefix, &prefix, ToLowerCopy(prefix.text), prefix.text, false};
    // Reads on while the key so far is itself a prefix, so a third word is taken only if the first
    // two form one. The first word is not tested here: the caller has to know it as a prefix. If
    // the words run out, isComplete stays false. The result points into tokens, which must not
    // change while it is in use.
    do {
        if (!ExpectWord()) return name;
        name.last = &tokens[cursor - 1];
        name.key += ' ' + ToLowerCopy(name.last->text);
        name.shown += ' ' + name.last->text;
    } while (syntax.IsMultiWordPrefix(name.key));
    name.isComplete = true;
    return name;
}

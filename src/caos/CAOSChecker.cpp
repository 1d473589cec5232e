/*
 * Checks a CAOS text in one pass over its tokens and collects the mistakes as diagnostics. Check
 * resets the state and runs ParseStatements, which looks up each statement's first word and passes
 * it on as a command, a prefix of several words or flow control. Flow words keep a stack of open
 * blocks and the current script section, guided by a table that says what each word closes, opens
 * and expects behind it. The methods share one cursor into the tokens. After a mistake they skip
 * ahead to a place where a statement can begin, and blocks and literals still open are reported at
 * the end.
 */
#include "caos/CAOSChecker.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "app/AsciiText.h"
#include "caos/CAOSSyntax.h"
#include "caos/DirectiveReader.h"
#include "caos/LiteralLines.h"
#include "caos/StatementHeads.h"
#include "caos/TokenEnds.h"

namespace {

// What ParseFlowWord has to check behind a word. Arguments means that the dictionary entry of the
// word gives their types.
enum class Follows { Nothing, Arguments, Condition, Count, Label };

using Kind = CAOSBlockKind;

} // namespace

// What a word of flow control does, in this order: it closes a block, opens one, and takes what follows.
struct CAOSFlowWord {
    std::string_view word;
    Follows follows = Follows::Arguments;
    std::optional<Kind> opens = std::nullopt;
    std::vector<Kind> closes = {};
    std::string_view opener = {}; // the word that a closer misses when no block is open
};

namespace {

// Expects the word in lower case. A flow word that the table does not list gets the default row:
// it neither opens nor closes a block, and its arguments are checked by the dictionary.
const CAOSFlowWord& FindFlowWord(const std::string& word) {
    static const std::vector<CAOSFlowWord> words{
        {"scrp", Follows::Arguments, Kind::Script},
        {"iscr", Follows::Nothing},
        {"rscr", Follows::Nothing},
        {"endm", Follows::Nothing, {}, {Kind::Script}, "scrp"},
        {"doif", Follows::Condition, Kind::Doif},
        {"elif", Follows::Condition, Kind::Elif, {Kind::Doif, Kind::Elif}, "doif"},
        {"else", Follows::Nothing, Kind::Else, {Kind::Doif, Kind::Elif}, "doif"},
        {"endi", Follows::Nothing, {}, {Kind::Doif, Kind::Elif, Kind::Else}, "doif"},
        {"reps", Follows::Count, Kind::Reps},
        {"repe", Follows::Nothing, {}, {Kind::Reps}, "reps"},
        {"loop", Follows::Nothing, Kind::Loop},
        {"untl", Follows::Condition, {}, {Kind::Loop}, "loop"},
        {"ever", Follows::Nothing, {}, {Kind::Loop}, "loop"},
        {"enum", Follows::Arguments, Kind::Enum},
        {"esee", Follows::Arguments, Kind::Enum},
        {"etch", Follows::Arguments, Kind::Enum},
        {"epas", Follows::Arguments, Kind::Enum},
        {"econ", Follows::Arguments, Kind::Enum},
        {"elst", Follows::Arguments, Kind::Enum},
        {"ermn", Follows::Nothing, Kind::Enum},
        {"next", Follows::Nothing, {}, {Kind::Enum}, "enum"},
        {"escn", Follows::Arguments, Kind::Escn},
        {"nscn", Follows::Nothing, {}, {Kind::Escn}, "escn"},
        {"subr", Follows::Label, Kind::Subr},
        {"retn", Follows::Nothing, {}, {Kind::Subr}, "subr"},
        {"gsub", Follows::Label},
        {"goto", Follows::Label},
    };
    static const CAOSFlowWord other{};
    const auto found =
        std::find_if(words.begin(), words.end(), [&](const auto& row) { return row.word == word; });
    return found == words.end() ? other : *found;
}

// The closing word as messages name it between quotes.
const char* CloserName(Kind kind) {
    switch (kind) {
    case Kind::Script:
        return "endm";
    case Kind::Doif:
    case Kind::Elif:
    case Kind::Else:
        return "endi";
    case Kind::Reps:
        return "repe";
    case Kind::Loop:
        // The inner quotes complete the pair that the caller adds, so the message reads 'untl' or
        // 'ever'.
        return "untl' or 'ever";
    case Kind::Enum:
        return "next";
    case Kind::Escn:
        return "nscn";
    case Kind::Subr:
        return "retn";
    }
    return "?";
}

bool IsCondition(Kind kind) {
    return kind == Kind::Doif || kind == Kind::Elif || kind == Kind::Else;
}

bool BeginsStatement(CAOSSyntaxKind kind) {
    return kind == CAOSSyntaxKind::Command || kind == CAOSSyntaxKind::Flow || kind == CAOSSyntaxKind::Prefix;
}

// A literal that is never closed holds the rest of the text: only its first line is quoted.
std::string Quoted(const CAOSToken& token) {
    const std::size_t end = CommentEnd(token.text, 0);
    return "'" + token.text.substr(0, end) + (end < token.text.size() ? "...'" : "'");
}

// Picks the message for a token that cannot begin a statement. What remains after the first two
// tests is a word known to the dictionary as a value, and an LValue gets a hint on how to use it.
std::string StatementMistake(const CAOSToken& token, CAOSSyntaxKind kind) {
    const std::string quoted = Quoted(token);
    if (token.kind != CAOSTokenKind::Word || kind == CAOSSyntaxKind::Operator) {
        return "Command expected, got " + quoted;
    }
    if (kind == CAOSSyntaxKind::Unknown) return "Unknown command " + quoted;

    std::string message =
        quoted + " is not a command. It produces a value and can only appear inside an expression.";
    if (kind == CAOSSyntaxKind::LValue) {
        message += " It must be the target of a setter such as 'setv " + token.text + " ...'.";
    }
    return message;
}

} // namespace

CAOSChecker::CAOSChecker(const CAOSSyntax& syntax, GameVersion version)
    : syntax(syntax), gameVersion(version) {}

std::vector<CAOSDiagnostic> CAOSChecker::Check(const std::string& text) {
    diagnostics.clear();
    editionFeature.clear();
    // Without a dictionary every word would be unknown.
    if (!syntax.loaded) return {};
    // The parser holds references and pointers into this vector, so it must not change until the
    // check is over.
    tokens = Tokenize(text);
    cursor = 0;
    nestingDepth = 0;
    blocks.clear();
    cutOffBlocks.clear();
    reportedBlocks = 0;
    // Code without a header counts as an install script.
    section = Section::Install;
    seenInstallScript = false;
    seenRemoveScript = false;

    ParseStatements();
    ReportOpenBlocks();
    ReportOpenLiteral(text);
    // Open blocks and literals are found last but belong to earlier lines, hence the sort. Being
    // stable, it keeps findings on one line in the order they were made.
    std::stable_sort(diagnostics.begin(), diagnostics.end(),
                     [](const CAOSDiagnostic& a, const CAOSDiagnostic& b) { return a.line < b.line; });
    return diagnostics;
}

void CAOSChecker::ParseStatements() {
    // Trivia is skipped before each test for the end, so trailing trivia is not taken for a
    // statement.
    for (SkipTrivia(); !AtEnd(); SkipTrivia()) {
        ParseStatement();
    }
}

void CAOSChecker::ParseStatement() {
    const CAOSToken& token = tokens[cursor];
    const CAOSSyntaxEntry* entry =
        token.kind == CAOSTokenKind::Word ? syntax.FindCommand(token.text) : nullptr;
    const CAOSSyntaxKind kind = entry ? entry->kind : CAOSSyntaxKind::Unknown;

    // Code behind the end of a script is an install script, with an "endm" of its own or without.
    if (section == Section::None && ToLowerCopy(token.text) != "endm") section = Section::Install;

    if (kind == CAOSSyntaxKind::Prefix) {
        // The cursor stays on the prefix, since ReadMultiWordName starts there and returns that
        // token as part of the name.
        ParseMultiWordCommand();
        return;
    }
    ++cursor;
    if (kind == CAOSSyntaxKind::Command) {
        NoteUse(entry, token.text);
        CheckArguments(entry->argumentTypes, token.text, token.line);
    } else if (kind == CAOSSyntaxKind::Flow) {
        ParseFlowWord(token);
    } else {
        AddDiagnostic(token, StatementMistake(token, kind));
        // Without the skip, each word left over from the broken statement would be reported as
        // well.
        SkipToNextStatement();
    }
}

void CAOSChecker::ParseMultiWordCommand() {
    const MultiWordName name = ReadMultiWordName();
    if (!name.isComplete) {
        AddDiagnostic(*name.last, "Expected subcommand after '" + name.shown + "'");
        return;
    }
    const CAOSSyntaxEntry* entry = syntax.FindCommand(name.key);
    if (!entry) {
        AddDiagnostic(*name.last, "Unknown command '" + name.shown + "'");
        SkipToNextStatement();
        return;
    }
    NoteUse(entry, name.shown);
    CheckArguments(entry->argumentTypes, name.key, name.prefix->line);
}

// Handles a flow word in a fixed order: script headers first, then closing, then opening, then
// what follows. The cursor is already behind the word.
void CAOSChecker::ParseFlowWord(const CAOSToken& token) {
    const std::string word = ToLowerCopy(token.text);
    const CAOSFlowWord& flow = FindFlowWord(word);

    // Has to run before the sections change and before "scrp" pushes its block, so that only
    // blocks of the previous script are cut off.
    if (IsScriptHeader(word)) CutOffBlocks(token);
    if (word == "scrp") BeginSection(token, Section::Event, nullptr);
    if (word == "iscr") BeginSection(token, Section::Install, &seenInstallScript);
    if (word == "rscr") BeginSection(token, Section::Remove, &seenRemoveScript);
    // "iscr" and "rscr" push no block, so their "endm" has nothing to pop. Without this branch,
    // CloseBlock would report a missing 'scrp'.
    if (word == "endm" && blocks.empty() && (section == Section::Install || section == Section::Remove)) {
        section = Section::None;
        return;
    }
    // Creatures 2 may return from inside a condition.
    if (word == "retn" && gameVersion == GameVersion::C2 && !blocks.empty() &&
        blocks.back().isConditionInSubr) {
        // Nothing is popped: the condition still waits for its "endi" and the subroutine for its
        // final "retn".
        return;
    }

    // Closing comes before opening so that "elif" and "else" replace the branch before them:
    // "doif" is popped, "elif" is pushed, and a single "endi" ends the chain.
    if (!flow.closes.empty() && CloseBlock(flow, token) && word == "endm") section = Section::None;
    // Blocks that outlive an "endm" count as reported. For "scrp", "doif", "endm", CloseBlock
    // complains once about the missing 'endi' and two blocks stay open; neither the next header
    // nor the end of the text mentions them again.
    if (word == "endm") reportedBlocks = blocks.size();
    if (flow.opens) PushBlock(*flow.opens, token);

    switch (flow.follows) {
    case Follows::Nothing:
        break;
    case Follows::Arguments:
        if (const CAOSSyntaxEntry* entry = syntax.FindCommand(word)) {
            if (word == "elst") NoteUse(entry, token.text);
            CheckArguments(entry->argumentTypes, word, token.line);
        }
        break;
    case Follows::Condition:
        if (!CheckCondition()) SkipToNextStatement();
        break;
    case Follows::Count:
        if (!CheckExpression(false)) {
            AddDiagnostic(token, "Integer rvalue expected after 'reps'");
            SkipToNextStatement();
        }
        break;
    case Follows::Label:
        if (!ExpectLabel()) {
            AddDiagnostic(token, "Label expected after '" + word + "'");
            SkipToNextStatement();
        }
        break;
    }
}

// May stop without moving when the cursor is already at trivia or at a word that begins a
// statement, so such a statement is not lost.
void CAOSChecker::SkipToNextStatement() {
    for (; !AtEnd(); ++cursor) {
        const CAOSToken& token = tokens[cursor];
        if (token.IsTrivia()) return;
        if (token.kind == CAOSTokenKind::Word && BeginsStatement(syntax.GetTokenKind(token.text))) return;
    }
}

void CAOSChecker::CutOffBlocks(const CAOSToken& header) {
    if (blocks.empty()) return;
    // Silent when an "endm" has already complained about all of these blocks.
    if (blocks.size() > reportedBlocks)
        AddDiagnostic(header, "'" + ToLowerCopy(header.text) + "' cannot be nested inside other blocks");
    reportedBlocks = 0;
    // The new script starts with an empty stack. The old blocks are kept because their closers may
    // still turn up, and CloseBlock accepts those without a finding.
    cutOffBlocks = std::exchange(blocks, {});
}

// `seenBefore` is null for event scripts, which may occur any number of times. For the others it
// points to the flag of their kind, which is set even in games without a limit.
void CAOSChecker::BeginSection(const CAOSToken& word, Section next, bool* seenBefore) {
    if (seenBefore) {
        const bool isLimited = gameVersion == GameVersion::C2 || IsC3Era(gameVersion);
        if (isLimited && *seenBefore) {
            const std::string kind = next == Section::Install ? "install" : "remove";
            AddDiagnostic(word, "Only one " + kind + " script allowed");
        }
        *seenBefore = true;
    }
    section = next;
}

void CAOSChecker::PushBlock(CAOSBlockKind kind, const CAOSToken& opener) {
    // Looks only at the innermost block, as the flag passes from condition to condition. In
    // "subr", "doif", "doif" both conditions have it; a "reps" in between breaks the chain, and a
    // "doif" inside that loop does not.
    const bool isInSubr =
        !blocks.empty() && (blocks.back().kind == CAOSBlockKind::Subr || blocks.back().isConditionInSubr);
    blocks.push_back(
        {kind, ToLowerCopy(opener.text), opener.line, opener.column, IsCondition(kind) && isInSubr});
}

// Returns true only if a block of the current stack was popped. ParseFlowWord relies on this to
// end the section at an "endm".
bool CAOSChecker::CloseBlock(const CAOSFlowWord& closer, const CAOSToken& token) {
    const std::string word(closer.word);
    const auto closes = [&](const CAOSBlock& block) {
        return std::ranges::find(closer.closes, block.kind) != closer.closes.end();
    };
    if (blocks.empty()) {
        // The innermost cut-off block is tried first, and only while no block of the current
        // script is open.
        if (!cutOffBlocks.empty() && closes(cutOffBlocks.back())) {
            cutOffBlocks.pop_back();
            return false;
        }
        AddDiagnostic(token, "No matching '" + std::string(closer.opener) + "' for '" + word + "'");
        return false;
    }
    const CAOSBlock& block = blocks.back();
    if (!closes(block)) {
        AddDiagnostic(token, "'" + std::string(CloserName(block.kind)) + "' expected for '" + block.opener +
                                 "' (line " + std::to_string(block.line) + "), got '" + word + "'");
        // The block stays open after a wrong closer, so the right one can still match it later.
        return false;
    }
    blocks.pop_back();
    // The reported blocks are the outermost ones, so the count can only shrink with the stack:
    // with two blocks, both reported, one pop leaves 1.
    reportedBlocks = std::min(reportedBlocks, blocks.size());
    return true;
}

// Goes from the innermost block outwards and stops at those that an "endm" has already reported.
// Each finding marks the opener, as there is no token to mark at the end.
void CAOSChecker::ReportOpenBlocks() {
    for (; blocks.size() > reportedBlocks; blocks.pop_back()) {
        const CAOSBlock& block = blocks.back();
        AddDiagnostic(block.line, block.column, static_cast<int>(block.opener.size()),
                      "'" + std::string(CloserName(block.kind)) + "' expected for '" + block.opener +
                          "', got end-of-source");
    }
}

// A literal that is never closed holds the rest of the text: without this, nothing in there would be wrong.
// The closing mark that was forgotten may be that of an earlier one, which has taken the next mark for its
// own.
void CAOSChecker::ReportOpenLiteral(const std::string& text) {
    if (tokens.empty()) return;
    // An open literal runs to the end of the text, so only the last token can be one.
    const CAOSToken& last = tokens.back();
    const bool isOpenString = last.kind == CAOSTokenKind::String && !IsClosedString(last.text);
    const bool isOpenByteString = last.kind == CAOSTokenKind::ByteString && !last.text.ends_with(']');
    if (!isOpenString && !isOpenByteString) return;
    // With three quotes in a text, the second closes the first and the third is left open, though
    // the forgotten one may belong to the first. The literal found by offset is used only if its
    // kind matches the last token, because the message is chosen by that kind.
    const auto first = std::ranges::find(tokens, FindOpenLiteral(text), &CAOSToken::offset);
    const CAOSToken& open = first != tokens.end() && first->kind == last.kind ? *first : last;
    const int length = static_cast<int>(CommentEnd(open.text, 0)); // its first line
    AddDiagnostic(open.line, open.column, length,
                  isOpenString ? "Unterminated quoted string" : "']' expected for '[', got end-of-source");
}

void CAOSChecker::AddDiagnostic(int line, int column, int length, const std::string& message) {
    diagnostics.push_back({line, column, length, message});
}

void CAOSChecker::AddDiagnostic(const CAOSToken& token, const std::string& message) {
    // Marks the whole token. ReportOpenLiteral passes a length of its own instead, so that an open
    // literal is marked on its first line only.
    AddDiagnostic(token.line, token.column, static_cast<int>(token.text.size()), message);
}

// The end position is needed because no token is left there to supply one; the length of 0 marks
// nothing.
void CAOSChecker::AddAtCursor(const std::string& message, int endLine, int endColumn) {
    if (AtEnd()) {
        AddDiagnostic(endLine, endColumn, 0, message);
    } else {
        AddDiagnostic(tokens[cursor], message);
    }
}

std::string CAOSChecker::Found() const {
    return AtEnd() ? "end-of-source" : Quoted(tokens[cursor]);
}

void CAOSChecker::SkipTrivia() {
    while (!AtEnd() && tokens[cursor].IsTrivia())
        ++cursor;
}

// The cursor moves only on a match, so a caller can try another kind at the same token.
bool CAOSChecker::Accept(CAOSTokenKind kind) {
    if (AtEnd() || tokens[cursor].kind != kind) return false;
    ++cursor;
    return true;
}

bool CAOSChecker::IsOperator(const char* text) const {
    return !AtEnd() && tokens[cursor].kind == CAOSTokenKind::Operator && tokens[cursor].text == text;
}

/*
 * Reads conditions and the values in them. CheckCondition takes a whole chain of comparisons,
 * while CheckChainedComparisons takes only what follows a first comparison that the argument
 * letters have covered. Both rest on CheckOperand, which turns to CheckListLiteral at an opening
 * brace; list elements are operands again, so lists can nest. The cursor and nestingDepth are
 * shared with the argument checks.
 */
#include "caos/CAOSChecker.h"
#include "caos/CAOSSyntax.h"

bool CAOSChecker::CheckCondition() {
    if (!CheckComparison()) return false;
    for (SkipTrivia(); !AtEnd() && tokens[cursor].IsLogicalOperator(); SkipTrivia()) {
        ++cursor;
        if (!CheckComparison()) {
            AddAtCursor("Expected condition after logical operator");
            return false;
        }
    }
    return true;
}

bool CAOSChecker::CheckComparison() {
    const auto report = [this](const char* expected) {
        AddAtCursor(std::string(expected) + ", got " + Found(), 0, 1);
        return false;
    };
    if (!CheckOperand()) return report("Value expected in condition");
    if (!ExpectComparisonOperator()) return report("Condition operator expected");
    if (!CheckOperand()) return report("Value expected in condition");
    return true;
}

// The older games have the comparison's operands and operator as arguments; more comparisons may follow them.
void CAOSChecker::CheckChainedComparisons() {
    // Skipping the rest of the statement keeps one mistake from causing more reports in the same
    // chain.
    const auto report = [this](const char* message) {
        AddAtCursor(message);
        SkipToNextStatement();
    };
    for (SkipTrivia(); !AtEnd() && tokens[cursor].IsLogicalOperator(); SkipTrivia()) {
        ++cursor;
        if (!CheckOperand()) return report("Value expected in condition");
        if (!ExpectComparisonOperator()) return report("Condition operator expected in chained condition");
        if (!CheckOperand()) return report("Value expected in condition");
    }
}

bool CAOSChecker::CheckOperand() {
    SkipTrivia();
    if (Accept(CAOSTokenKind::String) || Accept(CAOSTokenKind::ByteString)) return true;
    return IsOperator("{") ? CheckListLiteral() : CheckExpression(false);
}

bool CAOSChecker::ExpectComparisonOperator() {
    SkipTrivia();
    if (Accept(CAOSTokenKind::Operator)) return true;
    if (AtEnd() || tokens[cursor].kind != CAOSTokenKind::Word) return false;
    // An operator spelled as a word arrives as a Word token, so the dictionary has to tell it from
    // a name.
    if (syntax.GetTokenKind(tokens[cursor].text) != CAOSSyntaxKind::Operator) return false;
    ++cursor;
    return true;
}

// Values between braces, a syntax of the engine edition.
bool CAOSChecker::CheckListLiteral() {
    if (syntax.editionVersion <= 2 || syntax.syntaxFeatures.contains("listliteral"))
        NoteEditionFeature("{...}");

    // Lists and arguments count on the same depth, so a mixture of both is bounded too.
    ++nestingDepth;
    bool isClosed;
    if (nestingDepth > maxNesting) {
        AddDiagnostic(tokens[cursor], "List literal nesting too deep");
        isClosed = SkipListLiteral();
    } else {
        isClosed = CheckListElements();
    }
    --nestingDepth;
    return isClosed;
}

bool CAOSChecker::CheckListElements() {
    // Steps over the opening brace, on which the caller has left the cursor.
    ++cursor;
    for (SkipTrivia(); !AtEnd(); SkipTrivia()) {
        if (IsOperator("}")) {
            ++cursor;
            return true;
        }
        if (!CheckOperand()) {
            AddAtCursor("Value or '}' expected in list literal");
            return false;
        }
    }
    AddAtCursor("'}' expected to close list literal");
    return false;
}

bool CAOSChecker::SkipListLiteral() {
    int depth = 0;
    for (; !AtEnd(); ++cursor) {
        // Counts braces instead of recursing. For {1 {2} 3} the depth goes 1, 2, 1, 0, and the
        // cursor ends behind the last brace.
        if (IsOperator("{")) ++depth;
        if (IsOperator("}") && --depth == 0) {
            ++cursor;
            return true;
        }
    }
    return false;
}

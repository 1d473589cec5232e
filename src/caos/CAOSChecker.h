#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "GameVersion.h"
#include "caos/CAOSDiagnostic.h"
#include "caos/CAOSTokens.h"

class CAOSSyntax;
struct CAOSSyntaxEntry;
struct CAOSFlowWord;

enum class CAOSBlockKind : int { Script, Doif, Elif, Else, Reps, Loop, Enum, Escn, Subr };

struct CAOSBlock {
    CAOSBlockKind kind;
    std::string opener; // in lower case
    int line;           // both of the opener
    int column;
    // This block and those around it, up to a "subr", are conditions.
    bool isConditionInSubr;
};

// Checks CAOS texts, one after another, against the command dictionary of one game.
class CAOSChecker {
public:
    // The dictionary must outlive the checker.
    CAOSChecker(const CAOSSyntax& syntax, GameVersion version);

    // The mistakes of the text, in the order of their lines.
    std::vector<CAOSDiagnostic> Check(const std::string& text);

    // Of the last text: its mistakes, and the first thing in it that only the engine edition knows, as
    // written.
    std::vector<CAOSDiagnostic> diagnostics;
    std::string editionFeature; // empty when there is none

private:
    enum class Section { None, Install, Event, Remove };

    // A command or function of several words.
    struct MultiWordName {
        const CAOSToken* prefix;
        const CAOSToken* last;
        std::string key;   // lower case, single blanks
        std::string shown; // as written, single blanks
        bool isComplete;   // no further word belongs to it
    };

    void ParseStatements();
    void ParseStatement();
    void ParseFlowWord(const CAOSToken& word);
    void ParseMultiWordCommand();
    void SkipToNextStatement();

    // Ends the blocks that are open at the header of a script.
    void CutOffBlocks(const CAOSToken& header);
    void BeginSection(const CAOSToken& word, Section next, bool* seenBefore);
    void PushBlock(CAOSBlockKind kind, const CAOSToken& opener);
    bool CloseBlock(const CAOSFlowWord& closer, const CAOSToken& token);
    void ReportOpenBlocks();
    void ReportOpenLiteral(const std::string& text);

    void CheckArguments(const std::string& argumentTypes, const std::string& commandName, int commandLine);
    bool CheckArgumentList(const std::string& argumentTypes, const std::string& commandName, int commandLine);
    bool CheckArgument(char type);
    bool CheckVariable();
    bool ExpectConstant();
    bool ExpectWord();
    bool ExpectLabel();
    bool AcceptFourByteName();
    void NoteLongSoundName(const std::string& commandName);
    void NoteUse(const CAOSSyntaxEntry* entry, const std::string& shown);
    void NoteEditionFeature(const std::string& shown);

    bool CheckExpression(bool wantString);
    void CheckMultiWordFunction();
    MultiWordName ReadMultiWordName();

    bool CheckCondition();
    bool CheckComparison();
    bool CheckOperand();
    bool ExpectComparisonOperator();
    void CheckChainedComparisons();
    bool CheckListLiteral();
    bool CheckListElements();
    bool SkipListLiteral();

    void AddDiagnostic(int line, int column, int length, const std::string& message);
    void AddDiagnostic(const CAOSToken& token, const std::string& message);
    // At the current token; behind the last one at the given place, which marks nothing.
    void AddAtCursor(const std::string& message, int endLine = 0, int endColumn = 0);
    std::string Found() const; // the current token as messages name it

    bool AtEnd() const { return cursor == tokens.size(); }
    void SkipTrivia();
    bool Accept(CAOSTokenKind kind);
    bool IsOperator(const char* text) const;

    // Argument lists and list literals inside each other.
    static constexpr int maxNesting = 512;

    const CAOSSyntax& syntax;
    const GameVersion gameVersion;
    std::vector<CAOSToken> tokens;
    std::size_t cursor = 0;
    int nestingDepth = 0;
    std::vector<CAOSBlock> blocks;       // innermost last
    std::size_t reportedBlocks = 0;      // the outermost ones, of which an "endm" has told
    std::vector<CAOSBlock> cutOffBlocks; // what may still close them behind the script is no mistake
    Section section = Section::Install;
    bool seenInstallScript = false;
    bool seenRemoveScript = false;
};

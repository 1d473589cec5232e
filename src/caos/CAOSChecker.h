#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <vector>

#include "GameVersion.h"
#include "caos/CAOSDiagnostic.h"
#include "caos/CAOSTokens.h"

class CAOSSyntax;
struct CAOSSyntaxEntry;

enum class CAOSBlockKind : int { Script, Doif, Elif, Else, Reps, Loop, Enum, Escn, Subr };

struct CAOSBlock {
    CAOSBlockKind kind;
    std::string opener;             // in lower case
    int line;                       // of the opener
    bool isConditionInSubr = false; // only conditions stand between this block and a "subr"
};

// Checks CAOS texts, one after another, against the command dictionary of one game.
class CAOSChecker {
public:
    // The dictionary must outlive the checker.
    CAOSChecker(const CAOSSyntax& syntax, GameVersion version);

    // The mistakes of the text, in the order of their lines.
    std::vector<CAOSDiagnostic> Check(const std::string& text);

    // Of the last text: its mistakes, and whether it uses what only the engine edition knows.
    std::vector<CAOSDiagnostic> diagnostics;
    bool usesEditionCommand = false;

private:
    enum class Section { None, Install, Event, Remove };

    void ParseStatements();
    void ParseCommand();
    void ParseFlowWord();
    void ParseMultiWordCommand();
    void RejectStatement(const std::string& message);
    void SkipToNextStatement();

    void OpenScript(const CAOSToken& word);
    void ReturnFromSubroutine(const CAOSToken& word);
    void EndScript(const CAOSToken& word);
    void PushBlock(CAOSBlockKind kind, const std::string& opener, int line);
    bool CloseBlock(const std::string& closer, int line, std::initializer_list<CAOSBlockKind> allowedKinds);

    void CheckArguments(const std::string& argumentTypes, const std::string& commandName, int commandLine);
    bool CheckExpression(bool wantString);
    bool ExpectWord();
    bool CheckCondition();
    bool CheckComparison();
    bool CheckListLiteral();

    void AddDiagnostic(int line, int column, int length, const std::string& message);
    void SkipTrivia();

    const CAOSSyntax& syntax;
    const GameVersion gameVersion;
    std::vector<CAOSToken> tokens;
    std::size_t cursor = 0;
    int nestingDepth = 0;
    std::vector<CAOSBlock> blocks; // innermost last
    Section section = Section::Install;
    bool seenInstallScript = false;
    bool seenRemoveScript = false;
};

/*
 * Splits a COS text into statements, line by line. CosScanner gathers text in `pending` until
 * something ends the statement: an "endm" line, the start of a script, a "scrx" outside of blocks,
 * or the end of the text. The caller must therefore call EndStatement after the last line.
 */
#include "patch/CosStatements.h"

#include <utility>

#include "patch/PatchLines.h"

namespace WorldPatch {

namespace {

class CosScanner {
public:
    std::vector<std::string> statements;

    void Read(std::string_view line) {
        if (inScript)
            ReadScriptLine(line);
        else if (FirstWordLower(line) == "scrp")
            BeginScript(line);
        else
            ReadCode(line);
    }

    void EndStatement() {
        if (!pending.empty()) statements.push_back(std::exchange(pending, {}));
    }

private:
    void BeginScript(std::string_view line) {
        EndStatement();
        // Without a readable classifier there is no "scrx", but the script itself is still
        // gathered.
        if (const auto classifier = ParseClassifier(line))
            statements.push_back("scrx " + ClassifierText(*classifier));
        ReadScriptLine(line);
    }

    void ReadScriptLine(std::string_view line) {
        AppendScriptLine(pending, line);
        inScript = !IsEndmLine(line);
        if (!inScript) EndStatement();
    }

    void ReadCode(std::string_view line) {
        while (!line.empty()) {
            const std::string_view piece = line.substr(0, line.find(','));
            // For "a,b" this drops two characters and leaves "b"; the last piece has no comma
            // behind it, and the minimum keeps the cut within the line.
            line.remove_prefix(std::min(piece.size() + 1, line.size()));
            const std::string word = FirstWordLower(piece);
            if (word.empty()) continue;
            // Inside a block a "scrx" stays with the code, as a split there would tear the block
            // apart.
            if (word == "scrx" && depth == 0) {
                EndStatement();
                statements.emplace_back(Trim(piece));
            } else {
                AppendScriptLine(pending, piece);
                depth += BlockDepthChange(word);
            }
        }
    }

    std::string pending;
    bool inScript = false;
    int depth = 0;
};

} // namespace

std::vector<std::string> ScanCosStatements(std::string_view text) {
    CosScanner scanner;
    for (const PatchLine& line : SplitBodyLines(text))
        scanner.Read(line.text);
    scanner.EndStatement();
    return scanner.statements;
}

} // namespace WorldPatch

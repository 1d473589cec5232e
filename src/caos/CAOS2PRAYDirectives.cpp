/*
 * Checks the directives that describe a PRAY file. Check calls Read and then reports what the text
 * lacks, relying on the line of the first 'Pray-File' and the name directives that CheckCommand
 * has recorded.
 */
#include "caos/CAOS2PRAYDirectives.h"

#include "app/AsciiText.h"

CAOS2PRAYDirectives::CAOS2PRAYDirectives() : DirectiveReader("CAOS2PRAY") {}

std::vector<CAOSDiagnostic> CAOS2PRAYDirectives::Check(const std::string& text) {
    prayFileLine = 0;
    if (!Read(text)) return {};

    if (prayFileLine == 0) AddAtFirstDirective("No 'Pray-File' directive found");
    if (nameDirectives.empty()) AddAtFirstDirective("No agent name directive found (e.g. DS-Name, C3-Name)");
    AddDuplicateNames();
    return diagnostics;
}

// The tag's name plays no part here: a leading quote alone decides whether the value is judged as
// a string or as an integer.
void CAOS2PRAYDirectives::CheckTagValue(const Piece&, const Piece& value) {
    if (value.text.starts_with('"')) {
        if (!IsClosedString(value.text)) AddDiagnostic(value, "Unterminated quoted string");
    } else if (!IsDirectiveInteger(value.text)) {
        AddDiagnostic(value, "Tag value must be an integer or quoted string");
    }
}

void CAOS2PRAYDirectives::CheckCommand(const Piece& key, bool hasArguments) {
    const std::string lowerKey = ToLowerCopy(key.text);
    if (lowerKey == "pray-file") {
        if (prayFileLine != 0) {
            AddDiagnostic(key, "Duplicate 'Pray-File' directive (first at line " +
                                   std::to_string(prayFileLine) + ")");
        } else {
            // Later duplicates leave this line alone, so their messages all refer to the first.
            prayFileLine = key.line;
        }
        if (!hasArguments) AddDiagnostic(key, "Pray-File requires a filename argument");
    } else if (lowerKey.ends_with("-name") && lowerKey != "-name") {
        // Any prefix before "-name" counts, as in DS-Name, but a bare "-name" does not.
        nameDirectives.push_back({key.text, key.line});
        if (!hasArguments) AddDiagnostic(key, "'" + key.text + "' requires a name argument");
    }
}

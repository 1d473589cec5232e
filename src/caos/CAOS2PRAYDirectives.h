#pragma once

#include "caos/DirectiveReader.h"

// Checks the lines at the head of a script that describe the PRAY file to build from it.
class CAOS2PRAYDirectives : private DirectiveReader {
public:
    CAOS2PRAYDirectives();

    std::vector<CAOSDiagnostic> Check(const std::string& text);

private:
    void CheckTagValue(const Piece& name, const Piece& value) override;
    void CheckCommand(const Piece& key, bool hasArguments) override;

    int prayFileLine = 0; // of the first one, 0 without
};

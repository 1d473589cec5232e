/*
 * Makes the long script and its dictionary at the first call and keeps them, so that all
 * measurements share them by reference. A sample or dictionary that cannot be read ends the
 * program.
 */
#include "LongScript.h"

#include <cstdlib>

#include "DataDirectoryManager.h"
#include "caos/CAOSSyntax.h"
#include "caos/DataFile.h"

namespace {

std::string ReadSamples() {
    std::string samples;
    for (const auto& file : std::filesystem::directory_iterator(SAMPLE_FOLDER "/scripts/c3")) {
        std::string text;
        if (!ReadDataFile(wxString::FromUTF8(file.path().string()), text)) std::exit(1);
        samples += text;
    }
    return samples;
}

std::string MakeLongScript() {
    const std::string samples = ReadSamples();
    std::string text;
    // Adds the samples as a whole: with 300,000 bytes of them, four rounds give 1,200,000.
    while (text.size() < 1'000'000)
        text += samples;
    return text;
}

CAOSSyntax LoadSyntax() {
    CAOSSyntax syntax;
    if (!syntax.Load(DataDirectoryManager::ResolveDataFile(GameVersion::C3, "caos.syntax"))) std::exit(1);
    return syntax;
}

} // namespace

const std::string& LongScript() {
    static const std::string text = MakeLongScript();
    return text;
}

const CAOSSyntax& LongScriptSyntax() {
    static const CAOSSyntax syntax = LoadSyntax();
    return syntax;
}

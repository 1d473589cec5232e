#include "LongScript.h"

#include <cstdlib>
#include <iostream>

#include "app/FileBytes.h"
#include "caos/CAOSSyntax.h"

namespace {

std::string ReadSample() {
    std::vector<std::uint8_t> bytes;
    wxString error;
    if (!ReadFileBytes(SAMPLE_FOLDER "/scripts/c3.cos", bytes, error)) {
        std::cerr << error.utf8_string() << '\n';
        std::exit(1);
    }
    return std::string(bytes.begin(), bytes.end());
}

// Every copy has numbers of its own, as the scripts of a real file have.
std::string MakeLongScript() {
    const std::string sample = ReadSample();
    const std::string number = "61001";
    std::string text;
    for (int copy = 0; text.size() < 1'000'000; ++copy) {
        const std::size_t start = text.size();
        text += sample;
        for (std::size_t at = text.find(number, start); at != text.npos; at = text.find(number, at))
            text.replace(at, number.size(), std::to_string(10000 + copy));
    }
    return text;
}

CAOSSyntax LoadSyntax() {
    CAOSSyntax syntax;
    if (!syntax.Load(DATA_FOLDER "/c3/caos.syntax")) {
        std::cerr << "The dictionary cannot be read.\n";
        std::exit(1);
    }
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

#pragma once

#include <string>
#include <vector>

#include <wx/string.h>

#include "formats/TagBlock.h"

// Agents as a text to read and edit. All texts are bytes of Creatures text.
struct PraySourceBlock {
    std::string chunkType; // four characters
    std::string chunkName;
    TagBlock tags;
};

struct PraySourceDocument {
    std::string language = "en-GB";
    std::vector<PraySourceBlock> blocks;
};

std::string WritePraySource(const PraySourceDocument& document);

// `sawInline` tells whether the text has inline statements, which are passed over, and `end` where the
// reading ended.
bool ParsePraySource(const std::string& text, PraySourceDocument& document, wxString& error,
                     bool* sawInline = nullptr, std::size_t* end = nullptr);

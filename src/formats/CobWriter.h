#pragma once

#include "formats/CobDocument.h"

// Whether the document keeps to the rules of its game. The message is Creatures text.
bool ValidateCob(const CobDocument& document, std::string& error);

bool WriteCob(const CobDocument& document, std::vector<std::uint8_t>& bytes, wxString& error);
// The file on disk is complete or as it was.
bool SaveCob(const wxString& path, const CobDocument& document, wxString& error);

// Each appends one piece of a file.
class CobWriter {
public:
    static void WriteC1String(std::vector<std::uint8_t>& bytes, const std::string& text);
    static void WriteAuthBlock(std::vector<std::uint8_t>& bytes, const CobAuthorInfo& author);
    static bool WriteAgentBlock(std::vector<std::uint8_t>& bytes, const CobAgent& agent, wxString& error);
    static void WriteFileBlock(std::vector<std::uint8_t>& bytes, const CobEmbeddedFile& file);
};

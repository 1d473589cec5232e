#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include <wx/string.h>

#include "formats/ChunkContent.h"

// One named piece of an agent file.
struct PrayChunk {
    std::uint32_t type = 0; // four characters, the first in the lowest byte: PackChunkType
    std::string name;
    ChunkContent data{};
    bool compressed = false;
    // The whole name field as read, when a tool left other bytes behind the name. Written back while the name
    // stays the same.
    std::string storedName{};
};

constexpr std::size_t prayNameFieldSize = 128;

// "AGNT" and the like; only the first four characters count.
constexpr std::uint32_t PackChunkType(std::string_view characters) {
    std::uint32_t type = 0;
    for (std::size_t i = 0; i < 4 && i < characters.size(); ++i)
        type |= std::uint32_t{static_cast<std::uint8_t>(characters[i])} << 8 * i;
    return type;
}
// The four characters, as bytes of Creatures text.
std::string UnpackChunkType(std::uint32_t type);

bool ReadPray(const std::vector<std::uint8_t>& bytes, std::vector<PrayChunk>& chunks, wxString& error);

// Where a chunk stands in a file. Whoever needs only some chunks need not unpack the others.
struct PrayChunkPlace {
    std::uint32_t type = 0;
    std::string name;
    std::size_t start = 0;
    std::size_t end = 0;
};
bool FindPrayChunks(const std::vector<std::uint8_t>& bytes, std::vector<PrayChunkPlace>& places,
                    wxString& error);
bool ReadPrayChunk(const std::vector<std::uint8_t>& bytes, const PrayChunkPlace& place, PrayChunk& chunk,
                   wxString& error);
bool AppendPrayChunk(std::vector<std::uint8_t>& bytes, const PrayChunk& chunk, wxString& error);

bool WritePray(const std::vector<PrayChunk>& chunks, std::vector<std::uint8_t>& bytes, wxString& error);

bool LoadPrayFile(const wxString& path, std::vector<PrayChunk>& chunks, wxString& error);
// The file on disk is complete or as it was.
bool SavePrayFile(const wxString& path, const std::vector<PrayChunk>& chunks, wxString& error);

bool CompressChunk(const std::vector<std::uint8_t>& source, std::vector<std::uint8_t>& target,
                   wxString& error);

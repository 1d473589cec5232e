#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include <wx/string.h>

#include "formats/ChunkContent.h"

// What no editor shows of a chunk's header. It is written back as it was read.
struct PrayHeaderRest {
    // The whole field of the name, when a tool left other bytes behind it. Void once the name is another one.
    std::string nameField;
    std::uint32_t flags = 0; // without the one that says "compressed"

    bool operator==(const PrayHeaderRest&) const = default;
};

// One named piece of an agent file.
struct PrayChunk {
    std::uint32_t type = 0; // four characters, the first in the lowest byte: PackChunkType
    std::string name;
    ChunkContent data{};
    bool compressed = false;
    PrayHeaderRest headerRest{};
};

constexpr std::size_t prayNameFieldSize = 128;

// How much compressed chunks may hold, each of them and all of a file. ReadPray refuses more.
constexpr std::size_t largestPrayContent = 0x10000000;
constexpr std::size_t largestPrayTotal = 0x40000000;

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
// Gives each of these its packed form, if that is not known yet.
bool PackContents(const std::vector<ChunkContent*>& contents, wxString& error);

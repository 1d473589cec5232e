#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "formats/CobImageCodec.h"

// What a COB or RCB file of Creatures 1 or 2 holds. All texts are bytes of Creatures text.

enum class CobGame : std::uint32_t { Creatures1 = 0, Creatures2 = 1 };

struct CobAuthorInfo {
    bool present = false;
    std::uint8_t day = 0;
    std::uint8_t month = 0;
    std::uint16_t year = 0;
    std::uint8_t version = 0;
    std::uint8_t revision = 0;
    std::string name;
    std::string email;
    std::string url;
    std::string comments;
    std::vector<std::uint8_t> trailingBytes; // behind the last field, kept as read
};

// The types of embedded and required files. Others are kept as read.
enum CobFileType : std::uint16_t { CobSprite = 0, CobSound = 1 };

// A file that the agent needs in the game.
struct CobRequiredFile {
    std::uint16_t type = CobSprite;
    std::string name;
};

struct CobAgent {
    std::uint16_t quantity = 1;
    std::uint32_t lastInjection = 0; // written by the game as a time_t; 0 means never
    std::uint32_t reuseDelay = 0;    // seconds
    std::uint32_t expiryDay = 0;     // day, month and year are 0 for an agent that does not expire
    std::uint32_t expiryMonth = 0;
    std::uint32_t expiryYear = 0;
    std::string name;
    std::string description;
    std::vector<std::string> installScripts; // at most one in Creatures 2
    std::string removeScript;                // Creatures 2 only
    std::vector<std::string> eventScripts;
    std::vector<CobRequiredFile> requiredFiles; // Creatures 2 only
    RgbaImage picture;

    // Kept as read. The second stand behind the last field.
    std::array<std::uint8_t, 12> reserved{}; // Creatures 2 only
    std::vector<std::uint8_t> trailingBytes;

    // Creatures 1. The picture's palette indices from the top row; whoever changes `picture` empties or
    // renews them.
    std::vector<std::uint8_t> c1PictureIndices;
    std::uint16_t c1PictureWord = 0; // kept as read; in the game's files the width again
    std::uint16_t c1HeaderWord = 0;
    std::uint16_t sprinkle = 0;   // 1 when all units are injected at once
    bool c1HasDescription = true; // the game's own files have no field for it
};

// A file that a Creatures 2 COB carries.
struct CobEmbeddedFile {
    std::uint16_t type = CobSprite;
    std::uint32_t reserved = 0;
    std::string name;
    std::vector<std::uint8_t> data;
    std::vector<std::uint8_t> trailingBytes{}; // behind the data, kept as read
};

// Also an author block that another one follows: only the last one counts.
struct CobUnknownBlock {
    std::uint32_t type = 0; // as PrayChunk::type
    std::vector<std::uint8_t> payload;
};

enum class CobBlockKind : std::uint32_t { Agent = 0, Author = 1, EmbeddedFile = 2, Unknown = 3 };

struct CobBlockRef {
    CobBlockKind kind = CobBlockKind::Agent;
    std::uint32_t index = 0; // in the document's list of that kind
};

struct CobDocument {
    CobGame game = CobGame::Creatures2;
    CobAuthorInfo author; // Creatures 2 only, as are the lists after the agents
    std::vector<CobAgent> agents;
    std::vector<CobEmbeddedFile> embeddedFiles;
    std::vector<CobUnknownBlock> unknownBlocks;
    // The order in the file. What was added since has no entry and is written last. Whoever removes an agent
    // or a file removes its entry and renumbers those behind it.
    std::vector<CobBlockRef> blockOrder;
    bool modified = false;
};

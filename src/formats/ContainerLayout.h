#pragma once

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "formats/ByteReader.h"
#include "formats/ContainerScripts.h"
#include "formats/PrayFile.h"

// Where scripts stand in agent and COB files, as far as both the listing and the saving need it.

inline bool TellContainerKind(const std::vector<std::uint8_t>& bytes, ContainerKind& kind, wxString& error) {
    std::uint32_t start = 0;
    if (!ByteReader(bytes).ReadU32(start)) return Fail(error, "File too small to be a valid container");
    kind = start == PackChunkType("PRAY")   ? PrayContainer
           : start == PackChunkType("cob2") ? Cob2Container
                                            : Cob1Container;
    return true;
}

// An agent block of a Creatures 2 file.
struct Cob2Agent {
    static constexpr std::size_t fixedSize = 26;

    // Also takes what a damaged block still holds: a text may end with the block, and the count may name more
    // event scripts than there are.
    explicit Cob2Agent(std::span<const std::uint8_t> payload) {
        ByteReader reader(payload, fixedSize);
        for (std::string* text : {&name, &description, &installScript, &removeScript})
            *text = ReadText(reader);
        hasEvents = reader.ReadU16(eventCount);
        while (eventScripts.size() < eventCount && reader.Remaining() > 0)
            eventScripts.push_back(ReadText(reader));
        rest = payload.subspan(reader.Position());
    }

    std::string name;
    std::string description;
    std::string installScript;
    std::string removeScript;
    bool hasEvents = false;
    std::uint16_t eventCount = 0;
    std::vector<std::string> eventScripts;
    std::span<const std::uint8_t> rest;

private:
    static std::string ReadText(ByteReader& reader) {
        std::string text;
        if (!reader.ReadNulText(text)) reader.ReadText(reader.Remaining(), text);
        return text;
    }
};

// A damaged file can have names that are not worth showing in full.
inline wxString Cob2AgentName(const Cob2Agent& agent) {
    constexpr std::size_t longest = 255;
    return DecodeCreaturesText(agent.name.substr(0, longest));
}

// What the keys of its scripts have in common. Its number is another agent's when one before it has gone.
inline wxString Cob2AgentKey(std::size_t index, const Cob2Agent& agent) {
    return wxString::Format("%zu:", index) + (agent.name.empty() ? "" : Cob2AgentName(agent) + ":");
}

constexpr std::size_t cob1HeaderSize = 24;

struct Cob1Header {
    explicit Cob1Header(const std::vector<std::uint8_t>& bytes) {
        ByteReader reader(bytes);
        reader.ReadU16(version);
        reader.Seek(16);
        reader.ReadU16(objectScripts);
        reader.ReadU16(installScripts);
    }

    std::uint16_t version = 0;
    std::uint16_t objectScripts = 0;
    std::uint16_t installScripts = 0;
};

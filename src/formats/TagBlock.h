#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <wx/string.h>

// Names and values are bytes of Creatures text.
struct IntTag {
    std::string name;
    std::uint32_t value = 0;

    bool operator==(const IntTag&) const = default;
};

struct StringTag {
    std::string name;
    std::string value;

    bool operator==(const StringTag&) const = default;
};

// The named values in which a game looks up the properties of an agent.
struct TagBlock {
    // Replaces the value of the first tag with that name, or adds a tag at the end.
    void SetIntTag(const std::string& name, std::uint32_t value);
    void SetStringTag(const std::string& name, std::string value);

    std::vector<IntTag> intTags;
    std::vector<StringTag> stringTags;
};

// How many tags these bytes hold, without the memory that a block would take.
std::size_t CountTags(const std::vector<std::uint8_t>& bytes);

bool ReadTagBlock(const std::vector<std::uint8_t>& bytes, TagBlock& block, wxString& error);
std::vector<std::uint8_t> WriteTagBlock(const TagBlock& block);

#pragma once

#include <cstdint>
#include <span>
#include <string>

// One named bit of a flag field, or one value of an enumeration.
struct FlagRow {
    std::int32_t value;
    const char* name;
    const char* description = nullptr;
};

// The rows in the order in which they are shown.
using FlagTable = std::span<const FlagRow>;

// One line for each row whose bits are set, then the bits that no row names.
std::string FormatFlags(std::int32_t value, FlagTable table);

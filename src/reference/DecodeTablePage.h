#pragma once

#include <optional>
#include <string>

#include "reference/ValueDecodeInfo.h"

// Each as "#RRGGBB".
struct DecodeTableColours {
    std::string background;
    std::string text;
    std::string grid;
    std::string mark;
};

struct DecodeTablePage {
    std::string html; // UTF-8
    bool hasMark = false;
};

// The anchor of the first marked row.
inline constexpr char markAnchor[] = "value";

// The heading row's cells of a table of this kind.
std::string DecodeTableHeadings(DecodeTableKind kind);

// One value table of a game: what uses it and its rows, those that the value stands for in the mark's colour.
DecodeTablePage MakeDecodeTablePage(const ValueDecodeInfo& info, GameVersion game,
                                    const DecodeTableRef& table, std::optional<int> marked,
                                    const DecodeTableColours& colours);

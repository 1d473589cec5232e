#pragma once

#include <string>

#include "GameVersion.h"

class ValueDecodeInfo;

// A link of an index, and the heading with its anchor. Both take plain text.
std::string GuideLink(const std::string& anchor, const std::string& text);
std::string GuideHeading(const std::string& anchor, const std::string& text);

// The value tables of a game in the guide: links to them, and the tables themselves.
void WriteTableIndex(std::string& page, const ValueDecodeInfo& info, GameVersion game);
void WriteReferenceTables(std::string& page, const ValueDecodeInfo& info, GameVersion game);

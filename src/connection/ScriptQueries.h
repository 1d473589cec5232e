#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "GameVersion.h"

// The texts that ask an engine for its installed scripts, and the readers of its replies. The operations that
// send them are members of GameConnection.

// Creatures 1 and 2 want "dde: " in front of a query.
std::string QueryTextForGame(GameVersion version, const std::string& text);

// Lists what has scripts: all families, the genera of {family}, the species of {family, genus}, or the events
// of {family, genus, species}. Read the reply with ParseSortedIntegers.
std::string BuildListQuery(GameVersion version, const std::vector<int>& parents);

// The source of one script. Read the reply with ParseCountedStrings and a count of 1.
std::string BuildGetScriptQuery(GameVersion version, int family, int genus, int species, int event);

// Splits a reply into `count` strings that each follow their length; Creatures 1 and 2 send one bare string.
bool ParseCountedStrings(GameVersion version, const std::string& reply, std::size_t count,
                         std::vector<std::string>& out);

// The integers up to the first other word, in their order or ascending.
std::vector<int> ParseIntegers(const std::string& reply);
std::vector<int> ParseSortedIntegers(const std::string& reply);

// The reply without NUL and white space at both ends.
std::string TrimReply(const std::string& reply);

// Creatures 2 marks its replies with '|' characters that are no part of the values, and Creatures 1 may end
// them with one.
std::string StripPipeCharacters(const std::string& reply);
// The reply of any game without such marks.
std::string PlainReply(GameVersion version, const std::string& reply);
// The same to be read by people: two numbers with such a mark between them stay apart.
std::string ReadableReply(GameVersion version, std::string reply);

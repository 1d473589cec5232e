#pragma once

#include <string>
#include <string_view>

#include "caos/StyledBytes.h"

class CAOSLexer;

// One style for each byte of a text that starts at the beginning of a line, or `keepStyle`. With code before
// that line a "*#" line is a plain comment.
std::string ScanCode(const CAOSLexer& lexer, std::string_view text, bool hasCodeBefore);

// The same for a whole text that begins with a slash command.
std::string StyleSlashLine(const CAOSLexer& lexer, std::string_view text);

// Paints a "*#" line.
void PaintDirective(StyledBytes& bytes, std::size_t start, std::size_t end);

#include "editor/Indentation.h"

#include <algorithm>

std::string ConvertIndentation(std::string_view whiteSpace, const IndentationStyle& style) {
    const int tabWidth = std::max(1, style.tabWidth);
    int column = 0;
    for (const char blank : whiteSpace)
        column += blank == '\t' ? tabWidth - column % tabWidth : 1;
    const int tabs = style.useTabs ? column / tabWidth : 0;
    return std::string(static_cast<std::size_t>(tabs), '\t') +
           std::string(static_cast<std::size_t>(column - tabs * tabWidth), ' ');
}

std::string ConvertAllIndentation(std::string_view text, const IndentationStyle& style) {
    std::string converted;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, std::min(text.find('\n'), text.size() - 1) + 1);
        const std::size_t start = std::min(line.find_first_not_of(" \t"), line.size());
        const bool isBlank = line.find_first_not_of(" \t\r\n") == line.npos;
        converted +=
            isBlank ? std::string(line.substr(0, start)) : ConvertIndentation(line.substr(0, start), style);
        converted += line.substr(start);
        text.remove_prefix(line.size());
    }
    return converted;
}

/*
 * Appends a game's value tables, as HTML, to a page string that the caller owns: first a row of
 * links, then one headed table after another. Both writers walk the list that TablesOf makes, so
 * links and tables come in the same order. A table's heading text is also its anchor name, which
 * is how a link finds its heading.
 */
#include "reference/CAOSGuideTables.h"

#include <array>

#include "caos/HtmlText.h"
#include "reference/DecodeTablePage.h"
#include "reference/ValueDecodeInfo.h"

namespace {

using enum DecodeTableKind;

// Leaves its div open, so whoever writes it must close the div behind the heading.
constexpr char divider[] = "<p><hr width=\"90%\" align=\"center\"><div align=\"center\">";

// In the order of DecodeTableRef::NameListId.
constexpr std::array nameListHeadings = {
    "Chemicals",   "Stimuli", "Drives", "Script Events", "Messages",
    "CA Channels", "Nouns",   "Verbs",  "Decisions",     "Agent Categories",
};
// The array takes its size from the headings, so a new list id without a heading stops the build.
// The order is not checked.
static_assert(nameListHeadings.size() == DecodeTableRef::nameListCount);

struct GuideTable {
    DecodeTableRef ref;
    std::string heading;
};

std::string HeadingOf(DecodeTableKind kind, const DecodeTableInfo& table) {
    // An id outside the ten name lists makes at() throw.
    if (kind == NameList) return nameListHeadings.at(static_cast<std::size_t>(table.tableId));
    return table.displayName + (kind == Bitfield ? " Bits" : " Values");
}

std::vector<GuideTable> TablesOf(const ValueDecodeInfo& info, GameVersion game) {
    std::vector<GuideTable> tables;
    // This order of kinds is the order on the page.
    for (const DecodeTableKind kind : {NameList, Bitfield, Enum})
        for (const DecodeTableInfo& table : info.ListTables(kind, game))
            tables.push_back({{kind, table.tableId}, HeadingOf(kind, table)});
    return tables;
}

std::string Cell(const std::string& text) {
    return "<td class=\"description\">" + EscapeHtmlQuoted(text) + "</td>";
}

} // namespace

std::string GuideLink(const std::string& anchor, const std::string& text) {
    return "<a href=\"#" + EscapeHtmlQuoted(anchor) + "\">" + EscapeHtmlQuoted(text) + "</a> ";
}

std::string GuideHeading(const std::string& anchor, const std::string& text) {
    // The parentheses make a std::string first; two character arrays cannot be added to each
    // other.
    return divider + ("<h2><a name=\"" + EscapeHtmlQuoted(anchor) + "\">") + EscapeHtmlQuoted(text) +
           "</a></h2></div>";
}

void WriteTableIndex(std::string& page, const ValueDecodeInfo& info, GameVersion game) {
    for (const GuideTable& table : TablesOf(info, game))
        page += GuideLink(table.heading, table.heading);
    page += "<p>\n";
}

void WriteReferenceTables(std::string& page, const ValueDecodeInfo& info, GameVersion game) {
    page += divider + std::string("<h1>Reference Tables</h1></div>\n");
    for (const GuideTable& table : TablesOf(info, game)) {
        const std::vector<FlagRow> rows = info.TableRows(table.ref, game);
        if (rows.empty()) continue;
        page += GuideHeading(table.heading, table.heading) +
                "\n<table align=center border=1 cellpadding=3 cellspacing=0 width=\"60%\">\n<tr>" +
                DecodeTableHeadings(table.ref.kind) + "</tr>\n";
        for (const FlagRow& row : rows) {
            page += "<tr>" + Cell(std::to_string(row.value)) + Cell(row.name);
            // Only bit tables have a third heading, so only their rows get a third cell. A null
            // description must not reach std::string, and becomes an empty cell.
            if (table.ref.kind == Bitfield) page += Cell(row.description ? row.description : "");
            page += "</tr>\n";
        }
        page += "</table>\n";
    }
}

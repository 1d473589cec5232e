/*
 * Makes the HTML page of one value table: its name and kind, the commands that use it, and its
 * rows. A value handed in colours the rows it stands for, and the first of them gets an anchor
 * that the window can scroll to. The column headings are shared with the guide, so the cells of a
 * row must keep to their number and order here and there.
 */
#include "reference/DecodeTablePage.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "caos/HtmlText.h"

namespace {

using enum DecodeTableKind;

const char* KindName(DecodeTableKind kind) {
    switch (kind) {
    case NameList:
        return "Name List";
    case Bitfield:
        return "Bitfield";
    default:
        return "Enum";
    }
}

// "CHEM param 0, STIM SHOU param 4"
std::string UsagesText(const std::vector<DecodeTableUsage>& usages) {
    std::vector<std::string> items;
    for (const DecodeTableUsage& usage : usages) {
        std::string item =
            EscapeHtmlQuoted(ToUpperCopy(usage.command)) + " param " + std::to_string(usage.argIndex);
        // Compared after the change to upper case, so "chem" and "CHEM" with param 0 give one
        // item. The first one keeps its place.
        if (std::ranges::find(items, item) == items.end()) items.push_back(std::move(item));
    }
    std::string text;
    for (const std::string& item : items)
        text += (text.empty() ? "" : ", ") + item;
    return text.empty() ? "(none)" : text;
}

bool StandsFor(std::optional<int> marked, const FlagRow& row, DecodeTableKind kind) {
    // No value differs from the value 0, which does mark a row 0 of an enum or a name list.
    if (!marked) return false;
    // In a bit table one common bit is enough: 5 marks the rows 1 and 4, and a row of value 0 is
    // never marked. In the other kinds 5 marks only the row 5.
    return kind == Bitfield ? (*marked & row.value) != 0 : *marked == row.value;
}

} // namespace

std::string DecodeTableHeadings(DecodeTableKind kind) {
    if (kind == NameList) return "<th>Index</th><th>Name</th>";
    return kind == Bitfield ? "<th>Value</th><th>Name</th><th>Description</th>"
                            : "<th>Value</th><th>Name</th>";
}

DecodeTablePage MakeDecodeTablePage(const ValueDecodeInfo& info, GameVersion game,
                                    const DecodeTableRef& table, std::optional<int> marked,
                                    const DecodeTableColours& colours) {
    DecodeTablePage page;
    std::string& html = page.html;
    html = HtmlPageStart({colours.background, colours.text}) + "<h3>" +
           EscapeHtmlQuoted(info.TableName(table, game)) + "</h3><b>Type:</b> " + KindName(table.kind) +
           "<br><b>Used by:</b> " + UsagesText(info.ListUsages(table.kind, table.tableId, game)) + "<br><br>";

    const std::vector<FlagRow> rows = info.TableRows(table, game);
    // The page must be closed here too, as the normal end is not reached.
    if (rows.empty()) {
        html += table.kind == NameList ? "<i>(empty)</i></body></html>" : "</body></html>";
        return page;
    }
    // The grid's colour shows between the cells.
    html += R"(<table border="0" cellspacing="1" cellpadding="3" bgcolor=")" + colours.grid + "\">";
    html += "<tr bgcolor=\"" + colours.background + "\">" + DecodeTableHeadings(table.kind) + "</tr>";
    for (const FlagRow& row : rows) {
        const bool isMarked = StandsFor(marked, row, table.kind);
        html += "<tr bgcolor=\"" + (isMarked ? colours.mark : colours.background) + "\"><td>";
        // Must stand before hasMark is updated. The other way round the first marked row would
        // already count as a later one, and no row would get the anchor.
        if (isMarked && !page.hasMark) html += "<a name=\"" + std::string(markAnchor) + "\"></a>";
        page.hasMark |= isMarked;
        html += std::to_string(row.value) + "</td><td>" + EscapeHtmlQuoted(row.name) + "</td>";
        // Agrees with the third heading, which only bit tables have.
        if (table.kind == Bitfield)
            html += "<td>" + EscapeHtmlQuoted(row.description ? row.description : "") + "</td>";
        html += "</tr>";
    }
    html += "</table></body></html>";
    return page;
}

/*
 * Builds the HTML page of one reference entry from top to bottom: the usage line, the facts, the
 * description, and behind a rule the same for its use as a function. Parts whose deciding field is
 * empty are left out, so an entry can have either use or both.
 */
#include "reference/CommandPage.h"

#include "caos/CAOSReference.h"
#include "caos/HtmlText.h"

namespace {

std::string UsageLine(const std::string& syntax, const std::string& name, const std::string& kindName,
                      const std::string& argumentTypes) {
    return "<b>" + SyntaxToHtml(syntax, name, kindName, argumentTypes, -1, "") + "</b>";
}

// The category on the left, on the right whether the script goes on at once.
std::string FactsRow(const CAOSReferenceEntry& entry) {
    // Without either fact there is no table at all, not an empty one.
    if (entry.category.empty() && entry.tickBehaviour.empty()) return {};
    std::string row = "<table width=\"100%\" cellspacing=\"0\" cellpadding=\"0\"><tr><td>Category: " +
                      EscapeHtmlQuoted(entry.category) + "</td>";
    if (!entry.tickBehaviour.empty()) {
        // Any text but "same" counts as yielding; an empty one never gets here.
        const bool goesOn = entry.tickBehaviour == "same";
        row += std::string("<td align=\"right\"><i>") + (goesOn ? "same tick" : "yields") + "</i></td>";
    }
    return row + "</tr></table>";
}

} // namespace

std::string MakeCommandPage(const CAOSReferenceEntry& entry, const CommandLinkTest& isKnown,
                            const HtmlPageColours& colours) {
    std::string html = HtmlPageStart(colours);
    // The edition mark belongs to the usage line, and is left out with it.
    if (!entry.syntax.empty()) {
        html += UsageLine(entry.syntax, entry.name, entry.kindName, entry.argumentTypes);
        if (entry.isEditionCommand) html += " <font color=\"#D2691E\"><b>[OE only]</b></font>";
        html += "<br>";
    }
    html += FactsRow(entry) + "<br>" + EntryDescriptionToHtml(entry.description, isKnown);

    // The kind name alone decides whether there is a function part; its syntax is not asked.
    if (!entry.functionKindName.empty()) {
        html +=
            "<hr>" +
            UsageLine(entry.functionSyntax, entry.name, entry.functionKindName, entry.functionArgumentTypes) +
            "<br>";
        if (!entry.category.empty()) html += "Category: " + EscapeHtmlQuoted(entry.category) + "<br>";
        html += "<br>" + EntryDescriptionToHtml(entry.functionDescription, isKnown);
    }
    return html + "</body></html>";
}

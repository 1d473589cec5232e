/*
 * Turns a variable scan into the HTML rows of a list. MakeVariableRows hands one group after
 * another to a RowList, which picks the group's variables out of the scan by scope and group
 * index, sorts them, and adds a title row with the variable rows behind it. The rows refer to
 * variables by their index in the scan, so they fit only the scan they were made from.
 */
#include "panes/VariableRows.h"

#include <algorithm>
#include <tuple>

#include "app/AsciiText.h"
#include "caos/HtmlText.h"

namespace {

wxString Html(const std::string& text) {
    return EscapeHtml(wxString::FromUTF8(text));
}

wxString TitleHtml(const std::string& title, const std::string& subtitle) {
    wxString html = "<b>" + Html(title) + "</b>";
    if (!subtitle.empty()) html += " <font size=\"2\" color=\"#888888\">" + Html(subtitle) + "</font>";
    return html;
}

wxString VariableHtml(const VariableInfo& variable) {
    std::string label = variable.named ? variable.name : variable.token;
    if (!variable.alias.empty()) label += " - " + variable.alias;
    wxString html = Html(label);
    if (!variable.description.empty())
        html += "<br><font size=\"2\">" + Html(variable.description) + "</font>";
    return html;
}

// Indexed variables come before named ones.
auto SortKey(const VariableInfo& variable) {
    // False sorts before true, which puts the indexed variables first, by token: ov01, ov02, va00.
    // Named ones have an empty token and so go by name without regard to case; the key settles
    // names that differ in case alone.
    return std::tuple(variable.named, variable.token, ToLowerCopy(variable.name), variable.key);
}

class RowList {
public:
    explicit RowList(const VariableScan& scan) : scan(scan) {}

    void AddGroup(const std::string& title, const std::string& subtitle, VariableScope scope, int group) {
        std::vector<int> members;
        for (std::size_t i = 0; i < scan.variables.size(); ++i)
            if (scan.variables[i].scope == scope && scan.variables[i].groupIndex == group)
                members.push_back(static_cast<int>(i));
        if (members.empty()) return;
        std::ranges::sort(members, {}, [&](int index) { return SortKey(Variable(index)); });
        // The break makes a gap above each title but the first.
        rows.push_back({(rows.empty() ? "" : "<br>") + TitleHtml(title, subtitle)});
        for (const int index : members)
            rows.push_back({VariableHtml(Variable(index)), index});
    }

    std::vector<VariableRow> rows;

private:
    const VariableInfo& Variable(int index) const { return scan.variables[static_cast<std::size_t>(index)]; }

    const VariableScan& scan;
};

} // namespace

std::vector<VariableRow> MakeVariableRows(const VariableScan& scan) {
    RowList list(scan);
    list.AddGroup("Object variables", "", VariableScope::Object, -1);
    for (std::size_t i = 0; i < scan.groups.size(); ++i)
        list.AddGroup(scan.groups[i].title, scan.groups[i].subtitle, VariableScope::Script,
                      static_cast<int>(i));
    list.AddGroup("Global variables", "", VariableScope::Global, -1);
    // `rows` is a member, so without the move the return would copy it.
    return std::move(list.rows);
}

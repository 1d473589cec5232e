/*
 * Stores the hits in the order they came and shows them through `rows`, a list of indexes that
 * sorting rearranges. The control holds no text of its own: it asks OnGetItemText for the cells it
 * needs, and that finds the hit through HitAt. Add only stores a hit, so after one or more of them
 * ShowAdded must tell the control the new count.
 */
#include "search/HitList.h"

#include "caos/ClassifierNames.h"

namespace {

struct ColumnLook {
    const char* title;
    int width; // in device-independent pixels
    wxListColumnFormat alignment = wxLIST_FORMAT_LEFT;
};

// In the order of HitColumn.
constexpr ColumnLook columnLooks[] = {
    {"Classifier", 180}, {"Event", 120}, {"Line", 50, wxLIST_FORMAT_RIGHT}, {"Command", 80}, {"Context", 400},
};

// Event 9 with the name "Timer" gives "9 [Timer]", and without a name just "9".
wxString EventLabel(int event, const ClassifierNames& names) {
    const std::string name = names.EventName(event);
    return std::to_string(event) + (name.empty() ? "" : " [" + name + "]");
}

} // namespace

wxString SpeciesLabel(const SpeciesKey& species, const ClassifierNames& names) {
    const auto [family, genus, number] = species;
    const std::string name = names.SpeciesName(family, genus, number);
    return wxString::Format("%d %d %d", family, genus, number) +
           (name.empty() ? wxString() : " (" + wxString::FromUTF8(name) + ")");
}

HitList::HitList(wxWindow* parent, std::vector<HitColumn> columns, const ClassifierNames& names)
    : wxListView(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                 wxLC_REPORT | wxLC_SINGLE_SEL | wxLC_VIRTUAL),
      columns(std::move(columns)), names(names) {
    // The parameter of the same name has been moved from, so the loop must read the member.
    for (const HitColumn column : this->columns) {
        // The value of the enumerator is the index, so the table has to keep the order of
        // HitColumn.
        const ColumnLook& look = columnLooks[static_cast<int>(column)];
        AppendColumn(look.title, look.alignment, FromDIP(look.width));
    }
    Bind(wxEVT_LIST_COL_CLICK, &HitList::OnColumnClick, this);
}

void HitList::Clear() {
    hits.clear();
    rows.clear();
    RemoveSortIndicator();
    ShowAdded();
}

void HitList::Add(ScriptHit hit) {
    // Taken before the hit is stored, so that the size is the index the hit is about to get: 0 for
    // the first.
    rows.push_back(hits.size());
    hits.push_back(std::move(hit));
}

void HitList::ShowAdded() {
    SetItemCount(static_cast<long>(rows.size()));
    // The count may be the same as before while the rows differ, so a repaint is asked for in any
    // case.
    Refresh();
}

const ScriptHit* HitList::HitAt(long row) const {
    const auto index = static_cast<std::size_t>(row);
    // For -1, which GetFirstSelected gives when nothing is selected, the result is null; Sort
    // counts on that.
    return row >= 0 && index < rows.size() ? &hits[rows[index]] : nullptr;
}

wxString HitList::OnGetItemText(long row, long column) const {
    const ScriptHit& hit = *HitAt(row);
    // `column` is a position in this list, not a HitColumn. In a list of Classifier, Event, Line
    // and Context, position 3 is Context, not Command.
    switch (columns[static_cast<std::size_t>(column)]) {
    case HitColumn::Classifier:
        return SpeciesLabel(SpeciesOf(hit.script), names);
    case HitColumn::Event:
        return EventLabel(hit.script.event, names);
    case HitColumn::Line:
        return wxString::Format("%d", hit.line);
    case HitColumn::Command:
        return wxString::FromUTF8(hit.command);
    case HitColumn::Context:
        return wxString::FromUTF8(hit.context);
    }
    return {};
}

void HitList::OnColumnClick(wxListEvent& event) {
    if (event.GetColumn() < 0) return;
    order.Click(event.GetColumn());
    Sort();
}

// The selected hit stays selected.
void HitList::Sort() {
    if (order.column < 0) return;
    // The pointer stays good through the sort, because only `rows` is rearranged and `hits` is not
    // touched.
    const ScriptHit* selected = HitAt(GetFirstSelected());
    // The control remembers the selection by row number, so it is taken off before other hits move
    // into that row.
    if (selected) Select(GetFirstSelected(), false);

    const HitColumn column = columns[static_cast<std::size_t>(order.column)];
    order.Sort(rows, [&](std::size_t a, std::size_t b) { return CompareHits(hits[a], hits[b], column); });
    ShowSortIndicator(order.column, order.isAscending);
    Refresh();

    if (!selected) return;
    // The distance from the start of `hits` is the index of the hit. If that is 3 and `rows` is
    // now {2, 3, 0, 1}, row 1 is selected.
    SelectRow(std::ranges::find(rows, static_cast<std::size_t>(selected - hits.data())) - rows.begin());
}

void HitList::SelectRow(long row) {
    // Row 7 of a list of five becomes row 4. In an empty list the result is -1, and nothing is
    // selected.
    row = std::min(row, GetItemCount() - 1L);
    if (row < 0) return;
    Select(row);
    Focus(row);
}

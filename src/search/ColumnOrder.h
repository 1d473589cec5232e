#pragma once

#include <algorithm>
#include <vector>

// The column by which a list is sorted.
struct ColumnOrder {
    int column = -1; // none yet
    bool isAscending = true;

    // A second click on a column turns its order around.
    void Click(int clicked) {
        isAscending = clicked != column || !isAscending;
        column = clicked;
    }

    // `compare(a, b)` is below 0 when a comes first. Rows that are equal keep their order.
    template <typename Row, typename Compare>
    void Sort(std::vector<Row>& rows, Compare compare) const {
        std::ranges::stable_sort(rows, [&](const Row& a, const Row& b) {
            return isAscending ? compare(a, b) < 0 : compare(b, a) < 0;
        });
    }
};

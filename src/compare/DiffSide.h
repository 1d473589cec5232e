#pragma once

#include <vector>

#include "compare/TextDiff.h"
#include "window/CodeField.h"

// One side of a comparison: code that can only be read, with the line numbers of its own text.
class DiffSide : public CodeField {
public:
    // Where the bytes come from that only this side has.
    enum class Role { Before, After };

    DiffSide(wxWindow* parent, Role role);

    void ApplyTheme(const CAOSSyntax& syntax, const ThemeColors& colours);
    void ShowLines(const std::vector<DiffLine>& lines, const std::vector<InlineRange>& differing);
    void PutCaretInRow(int row); // the arrow keys go on from there

private:
    const int indicator;
};

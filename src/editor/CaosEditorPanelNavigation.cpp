#include "editor/CaosEditorPanel.h"

std::vector<CaosEditorPanel::TextRange> CaosEditorPanel::FindMatchingBlockParts(int) {
    return {};
}

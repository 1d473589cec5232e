#pragma once

#include <optional>
#include <vector>

#include "reference/DecodeTableRef.h"
#include "reference/ReferenceBrowser.h"

class IAppFrame;

// "Value Reference": the value tables of a game.
class DecodeTablesFrame : public ReferenceBrowser {
public:
    DecodeTablesFrame(IAppFrame& appFrame, GameVersion version);

    // Marks the rows that the value stands for, and brings them into view.
    void ShowTable(GameVersion version, const DecodeTableRef& table, std::optional<int> value);

private:
    void LoadGame() override;
    wxArrayString FindRows(const wxString& search) override;
    wxString MakePage(std::size_t row) override;

    struct Entry {
        DecodeTableRef table;
        std::string displayName;
    };

    IAppFrame& appFrame;
    std::vector<Entry> entries;
    std::vector<DecodeTableRef> visible; // by list row
    std::optional<int> marked;           // until another row is chosen
};

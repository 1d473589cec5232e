#pragma once

#include <optional>
#include <vector>

#include "reference/ReferenceBrowser.h"
#include "reference/ValueDecodeInfo.h"

// "Value Reference": the value tables of a game.
class DecodeTablesFrame : public ReferenceBrowser {
public:
    // `shared` are the program's own tables; they outlive the window.
    DecodeTablesFrame(wxWindow* parent, const ValueDecodeInfo& shared, GameVersion version);

    // Marks the rows that the value stands for, and brings them into view.
    void ShowTable(GameVersion version, const DecodeTableRef& table, std::optional<int> value);

private:
    void LoadGame() override;
    wxArrayString FindRows(const wxString& search) override;
    wxString MakePage(std::size_t row) override;
    const ValueDecodeInfo& DecodeInfo(); // for the window's game

    struct Entry {
        DecodeTableRef table;
        std::string displayName;
    };

    const ValueDecodeInfo& shared;
    ValueDecodeInfo own; // of the last game that was not the program's
    std::vector<Entry> entries;
    std::vector<DecodeTableRef> visible; // by list row
    std::optional<int> marked;           // until another row is chosen
};

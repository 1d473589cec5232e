#pragma once

enum class DecodeTableKind : int { NameList = 0, Bitfield = 1, Enum = 2 };

// Names one value table; the ids are counted within each kind.
struct DecodeTableRef {
    enum NameListId : int {
        Chemicals,
        Stimuli,
        Drives,
        ScriptEvents,
        Messages,
        CaChannels,
        Nouns,
        Verbs,
        Decisions,
        AgentCategories,
        nameListCount
    };

    DecodeTableKind kind = DecodeTableKind::NameList;
    int tableId = 0;

    bool operator==(const DecodeTableRef&) const = default;
};

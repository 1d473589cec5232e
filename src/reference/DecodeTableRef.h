/*
 * Identifies a value table by its kind and a number within that kind. The number alone is not
 * enough: 0 is Chemicals, Attr or BhvrClick, depending on the kind.
 */
#pragma once

enum class DecodeTableKind : int { NameList = 0, Bitfield = 1, Enum = 2 };

// Names one value table; the ids are counted within each kind.
struct DecodeTableRef {
    // The guide picks its headings by these numbers, so a change of order here needs the same
    // change there.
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
        // Must stay last: counting from 0, it equals the number of lists before it, now 10.
        nameListCount
    };
    enum BitfieldId : int {
        Attr,
        BhvrPermissions,
        Imsk,
        Wolf,
        Scol,
        Mute,
        Ject,
        Justification,
        Bump,
        Snds,
        StimulusFeatures,
    };
    enum EnumId : int {
        BhvrClick,
        LifeStage,
        Season,
        TimeOfDay,
        Direction,
        MovementStatus,
        ActiveState,
        Gender,
        Faculty,
        Algorithm,
        VolumeChannel,
        TrackStyle,
        Transition,
        ActivationFunction,
        MonikerStatus,
        HeapInfo,
        MouseBehaviour,
        RoomType,
        LifeEventType,
        ButtonFlag,
        BroadcastMode,
    };

    DecodeTableKind kind = DecodeTableKind::NameList;
    int tableId = 0;

    bool operator==(const DecodeTableRef&) const = default;
};

/*
 * Holds the fixed meanings of flags and of numbered choices, and picks the table for an id. In a
 * flag table each row is one bit and a value may match several rows; in the others a row is a
 * whole value and at most one matches. The two lookups at the end keep these kinds apart, since
 * their ids are numbered separately. Flags that differ between games follow the loaded game,
 * whereas numbered choices follow the version that the caller gives.
 */
#include "reference/ObjectFlagTables.h"
#include "reference/ValueDecodeInfo.h"

namespace {

// The rows are single bits, so 3 stands for both raw key messages. FormatFlags takes its column
// width from the largest row, here two digits for 64.
constexpr FlagRow imsk[] = {
    {1, "Raw Key Down"},  {2, "Raw Key Up"},       {4, "Raw Mouse Move"},       {8, "Raw Mouse Down"},
    {16, "Raw Mouse Up"}, {32, "Raw Mouse Wheel"}, {64, "Raw Translated Char"},
};

// A value of 10 is 2 + 8: the fastest ticks, with agents killed on run errors.
constexpr FlagRow wolf[] = {
    {1, "Display Rendering", "Toggle display rendering on/off"},
    {2, "Fastest Ticks", "Ignore 20fps cap for fastest possible ticks"},
    {4, "Refresh Display", "Refresh display at end of each tick"},
    {8, "Autokill", "Kill agents with run errors"},
};

constexpr FlagRow scol[] = {
    {1, "Edge Scrolling", "Scroll when the pointer reaches the edge of the screen."},
    {2, "Keyboard Scrolling", "Keyboard arrow scrolling"},
    {4, "Middle Mouse Drag", "Middle mouse button dragging"},
    {8, "Mouse Wheel", "Mouse wheel scrolling"},
};

constexpr FlagRow mute[] = {
    {1, "Sound", "Sound effects muted"},
    {2, "Music", "Music muted"},
};

// Values add up: 7 is 1 + 2 + 4 and so names all three sections.
constexpr FlagRow ject[] = {
    {1, "Remove Script", "Run remove script section"},
    {2, "Event Scripts", "Install event scripts"},
    {4, "Install Script", "Run install script section"},
};

// Horizontal and vertical flags are independent; 10 is 2 + 8, centred both ways.
constexpr FlagRow justification[] = {
    {1, "Right", "Right-justify text"},
    {2, "Center", "Center text horizontally"},
    {4, "Bottom", "Bottom-align text"},
    {8, "Middle", "Vertically center text"},
    {16, "Last Page Scroll", "Scroll to last page"},
};

// Two sides can be hit at once: 9 is 1 + 8, the left wall and the floor.
constexpr FlagRow bump[] = {
    {1, "Hit Left", "Collided with left wall"},
    {2, "Hit Right", "Collided with right wall"},
    {4, "Hit Top", "Collided with ceiling"},
    {8, "Hit Bottom", "Collided with floor"},
};

constexpr FlagRow snds[] = {
    {1, "Sound On", "Sound system enabled"},
    {2, "Continuous", "Sound plays continuously (not just foreground)"},
};

// With a single known bit, a value of 3 shows this row and then 2 as unknown bits.
constexpr FlagRow stimulusFeatures[] = {
    {1, "Modulate by signal strength"},
};

// From here on the values are choices, not bits: 3 is "Toggle" alone and not 1 and 2 together.
// This is why 0 can have a row, which in a flag table could never match.
constexpr FlagRow bhvrClick[] = {
    {0, "No effect", "Clicks have no effect"},
    {1, "Monostable", "Clicks activate; further clicks have no effect until object is inactive again"},
    {2, "Retriggerable monostable", "Clicks activate even if already active"},
    {3, "Toggle", "First click activates, second deactivates"},
    {4, "Cycle", "Clicks cycle through Activate 1, Activate 2, and Deactivate."},
};

constexpr FlagRow lifeStageC1[] = {
    {0, "Embryo"}, {1, "Child"}, {2, "Youth"}, {3, "Adolescent"}, {4, "Adult"}, {5, "Senior"}, {6, "Old"},
};

// Not just other words for the C1 stages: 2 and 3 change places, so 2 is a youth in C1 but an
// adolescent later. "Old" moves from 6 to 5.
constexpr FlagRow lifeStageLater[] = {
    {0, "Embryo"}, {1, "Child"}, {2, "Adolescent"}, {3, "Youth"}, {4, "Adult"}, {5, "Old"}, {6, "Senile"},
};

constexpr FlagRow season[] = {
    {0, "Spring"},
    {1, "Summer"},
    {2, "Autumn"},
    {3, "Winter"},
};

constexpr FlagRow timeOfDay[] = {
    {0, "Dawn"}, {1, "Morning"}, {2, "Afternoon"}, {3, "Evening"}, {4, "Night"},
};

constexpr FlagRow direction[] = {
    {0, "North"},
    {1, "South"},
    {2, "East"},
    {3, "West"},
};

constexpr FlagRow movementStatus[] = {
    {0, "Autonomous"}, {1, "Mouse Driven"}, {2, "Floating"}, {3, "In Vehicle"}, {4, "Carried"},
};

constexpr FlagRow activeState[] = {
    {0, "Inactive"},
    {1, "Active 1"},
    {2, "Active 2"},
};

constexpr FlagRow gender[] = {
    {0, "Not a creature"},
    {1, "Male"},
    {2, "Female"},
};

constexpr FlagRow faculty[] = {
    {0, "Sensory"},      {1, "Brain"},      {2, "Motor"}, {3, "Linguistic"}, {4, "Biochemistry"},
    {5, "Reproductive"}, {6, "Expressive"}, {7, "Music"}, {8, "Life"},
};

constexpr FlagRow algorithm[] = {
    {0, "Nearest in X direction"},        {1, "Random"},
    {2, "Nearest in current room"},       {3, "Nearest to ground"},
    {4, "Random nearest in X direction"},
};

constexpr FlagRow volumeChannelC1AndC2[] = {
    {0, "Music"},
    {1, "Sound effects"},
};

// Channel 0 is music in C1 and C2 but sound effects here, so the wrong list would give a plausible
// but false name.
constexpr FlagRow volumeChannelC3Era[] = {
    {0, "Sound effects"},
    {1, "MIDI"},
    {2, "Generated music"},
};

constexpr FlagRow trackStyle[] = {
    {0, "Brittle"},
    {1, "Flexible"},
    {2, "Hard"},
};

constexpr FlagRow transition[] = {
    {0, "None"},
    {1, "Flip horizontal"},
    {2, "Burst"},
    {3, "Shrink"},
};

constexpr FlagRow activationFunctionC1[] = {
    {0, "Activate 1"},
    {1, "Activate 2"},
    {2, "Deactivate"},
};

// The first three have the order of the C1 list; adding 3 gives the same action by the pointer, as
// 1 and 4 for "Activate 2".
constexpr FlagRow activationFunctionLater[] = {
    {0, "Creature Activate 1"}, {1, "Creature Activate 2"}, {2, "Creature Deactivate"},
    {3, "Pointer Activate 1"},  {4, "Pointer Activate 2"},  {5, "Pointer Deactivate"},
};

constexpr FlagRow monikerStatus[] = {
    {0, "Never existed"}, {1, "Slot (genome only)"}, {2, "Created (NEW: CREA)"}, {3, "Born"},
    {4, "Exported"},      {5, "Dead (body exists)"}, {6, "Dead (body gone)"},    {7, "Unreferenced genome"},
};

constexpr FlagRow heapInfo[] = {
    {0, "Allocated heap memory"},
    {1, "Total agents"},
    {2, "Creatures only"},
};

constexpr FlagRow mouseBehaviour[] = {
    {0, "Normal"},
    {1, "Right button acts as left"},
    {2, "Left button acts as right"},
};

// Starts at -1, so a row's place is not its value.
constexpr FlagRow roomType[] = {
    {-1, "Invalid"}, {0, "Under surface"}, {1, "On surface"}, {2, "In sea"}, {3, "In sky"},
};

constexpr FlagRow lifeEventType[] = {
    {0, "Conceived"},     {1, "Spliced"},       {2, "Engineered"},
    {3, "Born"},          {4, "Aged"},          {5, "Exported"},
    {6, "Imported"},      {7, "Died"},          {8, "Became pregnant"},
    {9, "Impregnated"},   {10, "Child born"},   {11, "Laid by mother"},
    {12, "Laid an egg"},  {13, "Photographed"}, {14, "Cloned"},
    {15, "Clone source"}, {16, "Warped out"},   {17, "Warped in"},
};

// Although 3 is 1 + 2, this is a table of choices, which gives "Both" as one name. There is no row
// for 0, which shows as "(unknown)".
constexpr FlagRow buttonFlag[] = {
    {1, "Creature only"},
    {2, "Pointer only"},
    {3, "Both"},
};

constexpr FlagRow broadcastMode[] = {
    {0, "Visual"},
    {1, "Spoken"},
};

} // namespace

FlagTable ValueDecodeInfo::BitfieldTable(int tableId) const {
    // The switch has no default, so a compiler can warn of an id without a case. A number that is
    // no id at all passes through to the empty table at the end.
    switch (static_cast<DecodeTableRef::BitfieldId>(tableId)) {
        using enum DecodeTableRef::BitfieldId;
    case Attr:
        return AttrFlags(loadedGame);
    case BhvrPermissions:
        // The colons are needed: the enumerator of the same name, brought in by `using enum`,
        // hides the function here.
        return ::BhvrPermissions(loadedGame);
    case Imsk:
        return imsk;
    case Wolf:
        return wolf;
    case Scol:
        return scol;
    case Mute:
        return mute;
    case Ject:
        return ject;
    case Justification:
        return justification;
    case Bump:
        return bump;
    case Snds:
        return snds;
    case StimulusFeatures:
        return stimulusFeatures;
    }
    // With no rows, FormatFlags reports all bits of a value as unknown.
    return {};
}

FlagTable ValueDecodeInfo::EnumTable(int tableId, GameVersion version) {
    // Only C1 itself counts; C2 and an unknown game get the later lists.
    const bool isC1 = version == GameVersion::C1;
    switch (static_cast<DecodeTableRef::EnumId>(tableId)) {
        using enum DecodeTableRef::EnumId;
    case BhvrClick:
        return bhvrClick;
    case LifeStage:
        return isC1 ? FlagTable(lifeStageC1) : lifeStageLater;
    case Season:
        return season;
    case TimeOfDay:
        return timeOfDay;
    case Direction:
        return direction;
    case MovementStatus:
        return movementStatus;
    case ActiveState:
        return activeState;
    case Gender:
        return gender;
    case Faculty:
        return faculty;
    case Algorithm:
        return algorithm;
    case VolumeChannel:
        // Here the line runs between C2 and the C3 era, not after C1. The arrays differ in length
        // and so in type, and the conversion of one gives both branches a common type.
        return IsC3Era(version) ? FlagTable(volumeChannelC3Era) : volumeChannelC1AndC2;
    case TrackStyle:
        return trackStyle;
    case Transition:
        return transition;
    case ActivationFunction:
        return isC1 ? FlagTable(activationFunctionC1) : activationFunctionLater;
    case MonikerStatus:
        return monikerStatus;
    case HeapInfo:
        return heapInfo;
    case MouseBehaviour:
        return mouseBehaviour;
    case RoomType:
        return roomType;
    case LifeEventType:
        return lifeEventType;
    case ButtonFlag:
        return buttonFlag;
    case BroadcastMode:
        return broadcastMode;
    }
    // FormatValue finds no row in an empty table and so says "(unknown)".
    return {};
}

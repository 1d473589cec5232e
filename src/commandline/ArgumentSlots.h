#pragma once

#include <string>
#include <vector>

// The place of one argument in a line such as "/name %1 %2". Positions count the bytes of its UTF-8 form.
struct ArgumentSlot {
    int start = 0;
    int end = 0;
    std::string placeholder; // shown until the user fills it
    bool isFilled = false;
    bool isOptional = false;  // the only slot, for any number of arguments
    bool takesBlanks = false; // the last slot, for all arguments that are left

    bool Holds(int from, int to) const { return start <= from && to <= end; }
};

// The slots of a snippet's line, and the one that the user edits.
class ArgumentSlots {
public:
    ArgumentSlots() = default;
    // For the arguments that the body uses: "%3" alone needs three.
    ArgumentSlots(const std::string& name, const std::string& body);

    const std::string& Line() const { return line; } // as it stands at first
    bool IsEmpty() const { return slots.empty(); }
    const std::vector<ArgumentSlot>& All() const { return slots; }

    int ActiveIndex() const { return active; }
    void Activate(int index) { active = index; }
    ArgumentSlot* Active() { return At(active); } // null without slots
    ArgumentSlot* At(int index);
    int IndexHolding(int from, int to) const; // -1 when the range lies in no slot
    int NextIndex(bool backwards) const;      // from the last on to the first

    // An edit of the line moves the slots behind it. False when it did not stay within the active slot.
    bool Insert(int position, int length);
    bool Remove(int position, int length);

    int FirstMissing() const; // that the snippet cannot do without; -1 when it has all
    // Where the line ends that runs the snippet: before the slots at its end that are not filled.
    int EndOfFilled(int lineLength) const;

private:
    void AddSlot(const std::string& placeholder);
    void Resize(int change);

    std::string line;
    std::vector<ArgumentSlot> slots;
    int active = 0;
};

/*
 * Builds a command line with one slot per argument and keeps the byte ranges of the slots right
 * while the text is edited. The constructor derives the slots from the placeholders in a snippet's
 * body; Insert and Remove then accept edits within the active slot and shift the later ones
 * through Resize. A blank outside the slots separates neighbours, so a position lies in one slot
 * at most.
 */
#include "commandline/ArgumentSlots.h"

#include <algorithm>

ArgumentSlots::ArgumentSlots(const std::string& name, const std::string& body) : line('/' + name) {
    char highest = '0';
    bool takesRest = false;
    for (std::size_t i = 0; i + 1 < body.size(); ++i) {
        if (body[i] != '%') continue;
        const char next = body[i + 1];
        // Skips the second sign of "%%", so "%%1" asks for no argument.
        if (next == '%') ++i;
        if (next == '*') takesRest = true;
        if (next >= '1' && next <= '9') highest = std::max(highest, next);
    }
    for (char number = '1'; number <= highest; ++number)
        AddSlot({'%', number});
    if (!takesRest) return;
    if (slots.empty()) {
        AddSlot("%*");
        slots.back().isOptional = true;
    }
    slots.back().takesBlanks = true;
}

void ArgumentSlots::AddSlot(const std::string& placeholder) {
    // The slot starts behind the blank: after "/tp" the slot "%1" gets 4 to 6, and "%2" gets 7 to
    // 9.
    const int start = static_cast<int>(line.size()) + 1;
    line += ' ' + placeholder;
    slots.push_back({start, static_cast<int>(line.size()), placeholder});
}

ArgumentSlot* ArgumentSlots::At(int index) {
    const bool exists = index >= 0 && index < static_cast<int>(slots.size());
    return exists ? &slots[static_cast<std::size_t>(index)] : nullptr;
}

int ArgumentSlots::IndexHolding(int from, int to) const {
    const auto slot =
        std::ranges::find_if(slots, [&](const ArgumentSlot& each) { return each.Holds(from, to); });
    return slot == slots.end() ? -1 : static_cast<int>(slot - slots.begin());
}

int ArgumentSlots::NextIndex(bool backwards) const {
    const int count = static_cast<int>(slots.size());
    // Needs at least one slot, as the count is the divisor. Going back from 0 of 3 gives (0 + 2) %
    // 3 = 2.
    return (active + (backwards ? count - 1 : 1)) % count;
}

bool ArgumentSlots::Insert(int position, int length) {
    if (!Active() || !Active()->Holds(position, position)) return false;
    Resize(length);
    return true;
}

bool ArgumentSlots::Remove(int position, int length) {
    if (!Active() || !Active()->Holds(position, position + length)) return false;
    Resize(-length);
    return true;
}

void ArgumentSlots::Resize(int change) {
    // Typing "norn" over "%1" in "/tp %1 %2" removes 2 bytes, then adds 4: the slot goes from 4-6
    // over 4-4 to 4-8, the next one from 7-9 over 5-7 to 9-11.
    Active()->end += change;
    for (int i = active + 1; ArgumentSlot* later = At(i); ++i) {
        later->start += change;
        later->end += change;
    }
}

int ArgumentSlots::FirstMissing() const {
    const auto slot = std::ranges::find_if(
        slots, [](const ArgumentSlot& each) { return !each.isFilled && !each.isOptional; });
    return slot == slots.end() ? -1 : static_cast<int>(slot - slots.begin());
}

int ArgumentSlots::EndOfFilled(int lineLength) const {
    // In "/name %*" the unfilled slot starts at 6, so the result is 5 and the blank goes too:
    // "/name".
    const bool endsUnfilled = !slots.empty() && !slots.back().isFilled;
    // Only an optional slot can be missing, and that is the only one.
    return endsUnfilled ? slots.back().start - 1 : lineLength;
}

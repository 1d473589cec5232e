/*
 * Turns an engine's reply to a poll into log entries and keeps them together with a filtered view
 * of them. ReadDebugLines splits the reply and takes the script context off each line;
 * DebugLog::Add then stores the entries, drops old ones and reports what a text view must delete
 * and append. The view is a list of entry numbers, so these must ascend and be renumbered whenever
 * entries leave the front. SetFilter and Clear rebuild or empty that list.
 */
#include "inspect/DebugLog.h"

#include <algorithm>

#include "app/AsciiText.h"
#include "app/CreaturesText.h"
#include "connection/ScriptQueries.h"

namespace {

// Cuts "[family genus species event offset] " off the line. The offset may be missing.
void TakeContext(std::string& line, DebugLineEntry& entry) {
    const auto end = line.find(']');
    if (!line.starts_with('[') || end == line.npos) return;
    std::vector<int> numbers = ParseIntegers(line.substr(1, end - 1));
    // With fewer than four numbers the bracket is the script's own text, so the line stays whole
    // and without context.
    if (numbers.size() < 4) return;
    // "[2 13 7 9 42] hi" gives offset 42 and the text "hi"; "[2 13 7 9] hi" is padded here and
    // gets offset -1.
    numbers.resize(std::max<std::size_t>(numbers.size(), 5), -1);
    entry.script = {numbers[0], numbers[1], numbers[2], numbers[3]};
    entry.offset = numbers[4];
    entry.hasContext = true;
    line.erase(0, end + 1);
    if (line.starts_with(' ')) line.erase(0, 1);
}

} // namespace

std::vector<DebugLineEntry> ReadDebugLines(GameVersion game, const std::string& reply) {
    std::string text = PlainReply(game, reply);
    std::erase(text, '\0');
    std::vector<DebugLineEntry> entries;
    for (const std::string_view each : SplitLines(text)) {
        if (each.empty()) continue;
        std::string line(each);
        std::ranges::replace(line, '\r', ' '); // it would begin another line of the view
        DebugLineEntry entry;
        TakeContext(line, entry);
        entry.text = DecodeCreaturesText(line);
        entries.push_back(std::move(entry));
    }
    return entries;
}

DebugLog::ViewChange DebugLog::Add(std::vector<DebugLineEntry> lines) {
    const std::size_t shown = viewLines.size();
    for (DebugLineEntry& line : lines) {
        // Must come before the push: the size is still the number that this entry will get.
        if (PassesFilter(line)) viewLines.push_back(entries.size());
        entries.push_back(std::move(line));
    }
    // A large batch can push out its own first lines, which the view has never shown. With 3 rows
    // shown and 5 dropped, 3 have to go and appending starts at row 0.
    const std::size_t gone = std::min(DropOldLines(), shown);
    ViewChange change{static_cast<int>(gone)};
    for (std::size_t row = shown - gone; row < viewLines.size(); ++row) {
        if (row > 0) change.appended += '\n';
        change.appended += entries[viewLines[row]].text;
    }
    return change;
}

std::size_t DebugLog::DropOldLines() {
    if (entries.size() <= mostLines) return 0;
    // 10,001 entries lose 2,501 and leave 7,500, so the next trimming is at least 2,501 lines
    // away.
    const std::size_t gone = entries.size() - linesAfterTrimming;
    entries.erase(entries.begin(), entries.begin() + static_cast<std::ptrdiff_t>(gone));
    // The numbers ascend, so the first one not below the count of dropped entries begins the rows
    // that stay.
    const auto firstKept = std::ranges::lower_bound(viewLines, gone);
    const auto goneFromView = static_cast<std::size_t>(firstKept - viewLines.begin());
    viewLines.erase(viewLines.begin(), firstKept);
    for (std::size_t& number : viewLines)
        number -= gone;
    return goneFromView;
}

void DebugLog::Clear() {
    entries.clear();
    viewLines.clear();
}

void DebugLog::SetFilter(const wxString& text) {
    filter = text.Lower();
    ChooseViewLines();
}

wxString DebugLog::ViewText() const {
    wxString text;
    for (const std::size_t number : viewLines) {
        if (number != viewLines.front()) text += '\n';
        text += entries[number].text;
    }
    return text;
}

const DebugLineEntry* DebugLog::EntryAtViewLine(int line) const {
    // A negative line becomes a huge number here, but the test for it comes first. The pointer
    // returned holds until the entries change.
    const auto place = static_cast<std::size_t>(line);
    return line >= 0 && place < viewLines.size() ? &entries[viewLines[place]] : nullptr;
}

bool DebugLog::PassesFilter(const DebugLineEntry& entry) const {
    return filter.empty() || entry.text.Lower().Contains(filter);
}

void DebugLog::ChooseViewLines() {
    viewLines.clear();
    for (std::size_t number = 0; number < entries.size(); ++number)
        if (PassesFilter(entries[number])) viewLines.push_back(number);
}

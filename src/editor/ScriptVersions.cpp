/*
 * Keeps a record for each script of a game, so that a document can tell versions it has dealt with
 * from new ones. Fetching and injecting both end in MakeLast, which files the version as known, as
 * an ancestor of the text and as the last one. Replaced or pasted text empties only the ancestors,
 * so a version can stay known without having led to the text. ToDetails and TakeDetail carry the
 * start and the last version through a recovery copy.
 */
#include "editor/ScriptVersions.h"

#include <cstdio>
#include <utility>

#include "caos/CosScripts.h"
#include "caos/ScriptLayout.h"

namespace {

// Both wxString::Format and sscanf use this, so a change must suit writing and reading.
constexpr char detailFormat[] = "patch start %d %d %d %d %d";

} // namespace

const ScriptVersions::Record& ScriptVersions::Find(const ScriptOfGame& script) const {
    // Shared by all scripts without a record, so that a mere question adds no entry to the map.
    static const Record nothing;
    const auto found = records.find(script);
    return found == records.end() ? nothing : found->second;
}

// Fetch A, inject B, and fetching B again keeps A as the start. Fetching an unknown C replaces the
// whole record: C becomes the start, and A and B are no longer known.
void ScriptVersions::ScriptFetched(const ScriptOfGame& script, const std::string& bytes) {
    Record& record = records[script];
    // A version that the document has made itself is no new start.
    if (!record.start || !record.known.contains(BareScript(bytes))) record = {.start = StoredScript(bytes)};
    record.fetched = bytes;
    MakeLast(script, bytes);
}

bool ScriptVersions::HasFetchedLast(const ScriptOfGame& script, const std::string& bytes) const {
    return Find(script).fetched == bytes;
}

void ScriptVersions::MakeLast(const ScriptOfGame& script, const std::string& version) {
    Remember(script, version);
    records[script].last = BareScript(version);
}

const std::optional<std::string>& ScriptVersions::GetStart(const ScriptOfGame& script) const {
    return Find(script).start;
}

void ScriptVersions::SetStart(const ScriptOfGame& script, const std::string& start) {
    records[script].start = start;
}

bool ScriptVersions::Knows(const ScriptOfGame& script, const std::string& version) const {
    return Find(script).known.contains(BareScript(version));
}

void ScriptVersions::Remember(const ScriptOfGame& script, const std::string& version) {
    Record& record = records[script];
    record.known.insert(BareScript(version));
    record.ancestors.insert(BareScript(version));
}

bool ScriptVersions::HasLedToText(const ScriptOfGame& script, const std::string& version) const {
    return Find(script).ancestors.contains(BareScript(version));
}

void ScriptVersions::TextReplaced() {
    for (auto& [script, record] : records)
        record.ancestors.clear();
}

// Only the classifier is compared, so a paste affects the records of that script for every game.
void ScriptVersions::ScriptsPasted(const std::string& text) {
    for (const CosScriptBlock& pasted : SplitCosScripts(text))
        for (auto& [script, record] : records)
            if (pasted.kind == CosScriptKind::Event && script.classifier == pasted &&
                !record.ancestors.contains(BareScript(pasted.text)))
                record.ancestors.clear();
}

bool ScriptVersions::TakeNews(const ScriptOfGame& script, const std::string& bytes) {
    const std::string version = BareScript(bytes);
    // The version becomes the last one without passing through Remember, so news alone does not
    // make it known.
    return std::exchange(records[script].last, version) != version;
}

// One text for each script: a first line that names it, the last version in the second, then the start.
std::vector<wxString> ScriptVersions::ToDetails() const {
    std::vector<wxString> details;
    for (const auto& [script, record] : records) {
        if (!record.start || IsC3Era(script.game)) continue; // later games have no patches
        const auto& [family, genus, species, event] = script.classifier;
        // After TakeNews or TextReplaced the last version may be no ancestor. Its line then stays
        // empty, and TakeDetail makes no version the last.
        const std::string last = record.ancestors.contains(record.last) ? record.last : std::string();
        const std::string versions = "\n" + last + "\n" + *record.start;
        details.push_back(
            wxString::Format(detailFormat, static_cast<int>(script.game), family, genus, species, event) +
            wxString::From8BitData(versions.data(), versions.size()));
    }
    return details;
}

void ScriptVersions::TakeDetail(const wxString& detail) {
    wxString versions, start;
    const wxString name = detail.BeforeFirst('\n', &versions);
    const wxString last = versions.BeforeFirst('\n', &start);
    ScriptOfGame script;
    int game = 0;
    auto& [family, genus, species, event] = script.classifier;
    // Details of another kind leave here, before a record is made for them.
    if (std::sscanf(name.utf8_str(), detailFormat, &game, &family, &genus, &species, &event) != 5) return;
    script.game = static_cast<GameVersion>(game);
    SetStart(script, start.To8BitData().data());
    if (!last.empty()) MakeLast(script, last.To8BitData().data());
}

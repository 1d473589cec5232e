#include "editor/ScriptVersions.h"

#include <utility>

#include "caos/CosScripts.h"
#include "caos/ScriptLayout.h"

const ScriptVersions::Record& ScriptVersions::Find(const ScriptOfGame& script) const {
    static const Record nothing;
    const auto found = records.find(script);
    return found == records.end() ? nothing : found->second;
}

void ScriptVersions::Fetch(const ScriptOfGame& script, const std::string& bytes) {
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

void ScriptVersions::ScriptsPasted(const std::string& text) {
    for (const CosScriptBlock& pasted : SplitCosScripts(text))
        for (auto& [script, record] : records)
            if (pasted.kind == CosScriptKind::Event && script.classifier == pasted &&
                !record.ancestors.contains(BareScript(pasted.text)))
                record.ancestors.clear();
}

bool ScriptVersions::TakeNews(const ScriptOfGame& script, const std::string& bytes) {
    const std::string version = BareScript(bytes);
    return std::exchange(records[script].last, version) != version;
}

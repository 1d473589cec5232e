#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include <wx/string.h>

#include "GameVersion.h"
#include "ScriptTuple.h"

// An event script of a game.
struct ScriptOfGame {
    GameVersion game = GameVersion::None;
    ScriptTuple classifier{};

    auto operator<=>(const ScriptOfGame&) const = default;
};

// What a document knows of the scripts that games have had in place of its own. It takes them in any form in
// which games and editors hold them.
class ScriptVersions {
public:
    // `bytes` are the script as the game gave it.
    void ScriptFetched(const ScriptOfGame& script, const std::string& bytes);
    bool HasFetchedLast(const ScriptOfGame& script, const std::string& bytes) const;

    void ScriptInjected(const ScriptOfGame& script, const std::string& text) { MakeLast(script, text); }

    // Where a patch starts, as StoredScript: the text as fetched, else what the game had before the first
    // injection, or nothing when it had no such script. None when the document has done neither.
    const std::optional<std::string>& GetStart(const ScriptOfGame& script) const;
    void SetStart(const ScriptOfGame& script, const std::string& start);

    // Whether a version is the document's own work or has been taken into account in it.
    bool Knows(const ScriptOfGame& script, const std::string& version) const;
    void Remember(const ScriptOfGame& script, const std::string& version);

    // Whether the user's own edits have led from the version to what the document holds now.
    bool HasLedToText(const ScriptOfGame& script, const std::string& version) const;
    // By one that comes from elsewhere, such as a file that others have changed.
    void TextReplaced();
    // The same for the event scripts that stand in a pasted text, but for those that the document has held.
    void ScriptsPasted(const std::string& text);

    // Whether the game has another version than the last one that was fetched, injected or told of. Once
    // told, it is no news any more.
    bool TakeNews(const ScriptOfGame& script, const std::string& bytes);

    // What a recovery copy keeps: where patches start, and what the game had last.
    std::vector<wxString> ToDetails() const;
    void TakeDetail(const wxString& detail); // does nothing with those of others

private:
    struct Record {
        std::optional<std::string> start{};
        std::set<std::string> known{};     // each as BareScript
        std::set<std::string> ancestors{}; // those of them that have led to the text
        std::string last{};                // as BareScript
        std::string fetched{};             // bytes
    };

    const Record& Find(const ScriptOfGame& script) const;
    void MakeLast(const ScriptOfGame& script, const std::string& version);

    std::map<ScriptOfGame, Record> records;
};

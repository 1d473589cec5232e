/*
 * Registers canned answers with a FakeEngine: one for each script, one for each batch of scripts
 * and one for the list of all classifiers.
 */
#pragma once

#include <map>
#include <string>

#include "ScriptTuple.h"
#include "connection/ScriptQueries.h"
#include "support/FakeEngine.h"

using InstalledScripts = std::map<ScriptTuple, std::string>;

// Lets a C3-era engine answer every question for its scripts, one by one or twenty with a request.
inline void InstallScripts(FakeEngine& engine, const InstalledScripts& scripts) {
    std::string list = "GIDS1\n", request, reply;
    for (int count = 0; const auto& [script, text] : scripts) {
        const auto& [family, genus, species, event] = script;
        const std::string question = BuildGetScriptQuery(GameVersion::C3, family, genus, species, event);
        // The size in bytes stands in front, as "5 hello", because batched answers are joined
        // without a separator.
        const std::string answer = std::to_string(text.size()) + " " + text;
        engine.Answer(question, answer);
        list += ClassifierText(script) + "\n";
        request += (request.empty() ? "" : "\n") + question;
        reply += answer;
        // A batch closes at every twentieth script and at the last: 45 scripts give batches of 20,
        // 20 and 5.
        if (++count % 20 != 0 && count != static_cast<int>(scripts.size())) continue;
        engine.Answer(request, reply);
        request.clear();
        reply.clear();
    }
    engine.Answer("gids dump", list);
}

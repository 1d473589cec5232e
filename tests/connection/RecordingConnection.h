/*
 * Replaces a live transport: Execute stores each script in sent, then takes the answer from
 * specialAnswers or, if no key matches, from the general fields a test has set.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "connection/ConnectionBase.h"

// A connection for tests that need no engine: it keeps what it is sent and answers as told.
class RecordingConnection : public CreatureConnection::ConnectionBase {
public:
    explicit RecordingConnection(CreatureConnection::Transport transport = CreatureConnection::SharedMemory)
        : ConnectionBase(transport, "ping", Pauses::Exact) {}

    bool Connect() override { return answers; }
    void Disconnect() override {}
    bool Execute(const std::string& script, std::string& reply, int& resultCode) override {
        sent.push_back(script);
        // Keys are tried in sorted order and the first one found in the script wins, even while
        // the general answers is false.
        for (const auto& [part, special] : specialAnswers)
            if (script.find(part) != std::string::npos) {
                reply = special.reply;
                resultCode = special.resultCode;
                return special.answers;
            }
        // On this path the caller's reply and resultCode stay as they were.
        if (!answers) return Fail("no answer", mayStillRun);
        reply = this->reply;
        resultCode = this->resultCode;
        return true;
    }

    struct Answer {
        std::string reply{};
        int resultCode = 0;
        bool answers = true;
    };
    std::map<std::string, Answer> specialAnswers; // to texts that hold the key

    std::vector<std::string> sent;
    bool answers = true;
    bool mayStillRun = false;
    std::string reply;
    int resultCode = 0;
};

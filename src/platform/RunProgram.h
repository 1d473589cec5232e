#pragma once

#include <chrono>
#include <stop_token>
#include <string>
#include <vector>

// Runs a program in a folder to its end and returns its exit code; -1 when it was killed, 127 when it could
// not be started. A stop ends it at once, with all that it has started. So do its time limit `longest`, some
// megabytes of messages, and the end of this process; it gets at most 4 GB of memory. `output` is the
// beginning of what it wrote, its errors last, and why it was killed; for the time being the texts lie in two
// files in the folder. Any thread may call it. All texts are UTF-8.
int RunProgram(const std::string& program, const std::vector<std::string>& arguments,
               const std::string& folder, std::string& output, const std::stop_token& stop,
               std::chrono::seconds longest);

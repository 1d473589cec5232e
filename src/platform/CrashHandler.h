#pragma once

#include <cstddef>
#include <cstdint>

// A place in the call stack. The symbol is null when nothing is known about it.
struct CrashFrame {
    std::uintptr_t address;
    const char* symbol;
};

// What is known about a crash. Exceptions carry the numbers that Windows gives them, on every system.
struct CrashFacts {
    std::uint32_t code;
    std::uintptr_t address; // of the instruction that failed

    bool hasTarget; // for an access violation
    bool isWrite;
    std::uintptr_t target;

    const char* modulePath; // null when unknown
    std::uintptr_t moduleBase;

    const CrashFrame* frames;
    std::size_t frameCount;
};

// Calls `report` on the thread that crashed, then lets the process end as it would have. The process may be
// damaged: the function must not allocate memory.
void SetCrashReporter(void (*report)(const CrashFacts& facts));

// Starts this program anew with the arguments, from within a crash reporter and without waiting for it.
void StartOwnProgramAfterCrash(const char* option, const char* argument);

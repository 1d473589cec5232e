#pragma once

#include <cstddef>
#include <cstdint>

// A place in the call stack. The symbol is null when nothing is known about it.
struct CrashFrame {
    std::uintptr_t address;
    const char* symbol;    // null when unknown
    const char* module;    // null when unknown
    std::uintptr_t offset; // in the module
};

// Why a program crashed, with the numbers that Windows gives to exceptions.
enum class ExceptionCode : std::uint32_t {
    FatalExit = 0x40000015, // the program gave up by itself
    DatatypeMisalignment = 0x80000002,
    AccessViolation = 0xC0000005,
    InPageError = 0xC0000006,
    IllegalInstruction = 0xC000001D,
    ArrayBoundsExceeded = 0xC000008C,
    FloatDivideByZero = 0xC000008E,
    FloatInvalidOperation = 0xC0000090,
    FloatOverflow = 0xC0000091,
    FloatUnderflow = 0xC0000093,
    IntegerDivideByZero = 0xC0000094,
    IntegerOverflow = 0xC0000095,
    StackOverflow = 0xC00000FD,
};

// What is known about a crash.
struct CrashFacts {
    ExceptionCode code;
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

#pragma once

#include <cstdint>

struct CrashFacts;

// Leaves a report in the user's home folder when the program crashes, and tells the user where it is.
void InstallCrashHandler(const char* productTitle, const char* productVersion);

// The parts of it: what happens in the crashed process, and the report's text.
void CrashReportFilter(const CrashFacts& facts);
void WriteCrashReport(int file, const CrashFacts& facts);
const char* ExceptionName(std::uint32_t code);

// The option with which a crashed program starts itself to show the message; the report's path follows it.
inline constexpr char crashMessageOption[] = "--show-crash-message";

#pragma once

// Leaves a report in the user's home folder when the program crashes, and tells the user where it is.
void InstallCrashHandler(const char* productTitle, const char* productVersion);

// The option with which a crashed program starts itself to show the message; the report's path follows it.
inline constexpr char crashMessageOption[] = "--show-crash-message";

/*
 * Turns diagnostics into plain strings in the order given, so that one EXPECT_EQ compares place,
 * length, message and order, and a failed test prints them readably.
 */
#pragma once

#include <string>
#include <vector>

#include "caos/CAOSDiagnostic.h"

using Findings = std::vector<std::string>;

// Every finding as "line:column+length message".
inline Findings Describe(const std::vector<CAOSDiagnostic>& diagnostics) {
    Findings findings;
    for (const CAOSDiagnostic& finding : diagnostics) {
        findings.push_back(std::to_string(finding.line) + ":" + std::to_string(finding.column) + "+" +
                           std::to_string(finding.length) + " " + finding.message);
    }
    return findings;
}

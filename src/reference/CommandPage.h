#pragma once

#include <string>

#include "caos/CAOSReferenceHtml.h"

struct CAOSReferenceEntry;
struct HtmlPageColours;

// One command of the reference: how it is written, what it does, and the same for its use as a function.
// 8-bit text, as the reference has it.
std::string MakeCommandPage(const CAOSReferenceEntry& entry, const CommandLinkTest& isKnown,
                            const HtmlPageColours& colours);

/*
 * Builds COB files for two formats by hand: blocks with a type, a four-byte length and
 * NUL-terminated texts, and the C1 layout of a fixed header followed by texts with a one-byte
 * length.
 */
#pragma once

#include "formats/RawBytes.h"

// COB files as the games and other tools write them.

inline std::string Nul(std::string text) {
    // The NUL is added as a character, since one at the end of a literal would be lost in the
    // conversion to std::string.
    return text + '\0';
}

inline std::string CobBlock(const std::string& type, const std::string& payload) {
    return type + Counted(payload);
}

// An agent with a picture of 2 x 1 pixels, the first transparent.
inline std::string CobAgentBlock(const std::string& name, const std::string& installScript = "inst,endm") {
    return CobBlock("agnt", Number(3, 2) + Number(4) + Number(5) + Number(6, 1) + Number(7, 1) +
                                Number(1998, 2) + "twelve bytes" + Nul(name) + Nul("A pump") +
                                Nul(installScript) + Nul("rscr") + Number(2, 2) +
                                Nul("scrp 2 1 2 3,inst,endm") + Nul("") + Number(1, 2) + Number(1, 2) +
                                Nul("pump") + Number(2, 2) + Number(1, 2) + Number(0, 2) + Number(0xF81F, 2));
}

inline const std::string cobAuthor =
    CobBlock("auth", Number(1, 1) + Number(2, 1) + Number(1999, 2) + Number(3, 1) + Number(4, 1) +
                         Nul("Ann") + Nul("a@example.org") + Nul("") + Nul("Hi"));
inline const std::string cobFile =
    CobBlock("file", Number(1, 2) + Number(9) + Number(4) + Nul("pump.wav") + "RIFF");

inline std::string C1CobHeader(std::uint32_t objectScripts, std::uint32_t installScripts) {
    return Number(1, 2) + Number(3, 2) + Number(7) + Number(6) + Number(1997) + Number(objectScripts, 2) +
           Number(installScripts, 2) + Number(8, 2) + Number(1, 2);
}

inline std::string C1Text(const std::string& text) {
    // The length has one byte, so a text may have at most 255 characters; 256 would be written as
    // 0.
    return Number(static_cast<std::uint32_t>(text.size()), 1) + text;
}

// The picture's lower row comes first.
inline std::string C1Cob() {
    // The header announces one object script and two install scripts, the second of which is
    // empty. The picture is 3 x 2, so its upper row is 1 2 3. The text at the end belongs to no
    // field.
    return C1CobHeader(1, 2) + C1Text("scrp 2 1 2 3,inst,endm") + C1Text("inst") + C1Text("") + Number(3) +
           Number(2) + Number(3, 2) + "\x04\x05\x06\x01\x02\x03" + C1Text("Pump") + C1Text("A pump") +
           "trailing";
}

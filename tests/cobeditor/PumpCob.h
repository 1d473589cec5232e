#pragma once

#include "formats/CobDocument.h"

// A Creatures 2 document with an agent of everything, one of nothing, and an embedded file.
inline CobDocument PumpCob() {
    CobAgent pump;
    pump.name = std::string("Pump\0", 5);
    pump.installScripts = {"inst,new: simp"};
    pump.removeScript = "rscr,enum 2 1 2,kill targ,next";
    pump.eventScripts = {"scrp 2 1 2 1,setv var0 1", "scrp 2 1 2 2, setv var0 2 ,endm"};
    pump.requiredFiles = {{CobSprite, "pump.s16"}, {CobSound, "gat2.wav"}};
    CobAgent other;
    other.installScripts = {""};
    CobDocument document;
    document.agents = {pump, other};
    document.embeddedFiles = {{CobSound, 0, "gat2.wav", {'R', 'I', 'F', 'F'}}};
    return document;
}

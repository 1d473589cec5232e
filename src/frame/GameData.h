#pragma once

#include "GameVersion.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSSyntax.h"
#include "caos/ClassifierNames.h"
#include "reference/ValueDecodeInfo.h"

// What the program has read of one game's language.
struct GameData {
    GameVersion version = GameVersion::None;
    CAOSSyntax syntax;
    CAOSReference reference;
    ClassifierNames classifierNames;
    ValueDecodeInfo decodeInfo;
};

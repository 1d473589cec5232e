#pragma once

#include <string>

#include "GameVersion.h"

// A run of poses from the first to the last, up or down.
struct PoseRun {
    int first = 0;
    int last = 0;
    bool repeats = false;
    bool isCreature = false; // matters to Creatures 1 and 2 only
};

struct AnimationString {
    std::string text;   // empty when the run cannot be written
    std::string status; // its length, or what is wrong
};

int HighestPose(GameVersion game, bool isCreature);

// The run in the form in which the game's scripts take it.
AnimationString MakeAnimationString(GameVersion game, const PoseRun& run);

/*
 * Writes a run of poses as bracketed animation text in one of two forms. The C3 era gets numbers
 * with blanks between them, while earlier games get digits of a fixed width with nothing between.
 * A run beyond the limits gives an empty text, with the reason in the status.
 */
#include "reference/AnimationString.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int loopMarker = 255;
constexpr int mostFrames = 100;
constexpr int mostDigits = 32; // Creatures 2 reads no more

// The width must not be less than the number's length, or the unsigned difference wraps round. The
// caller's check against the highest pose sees to that.
std::string Padded(int pose, int width) {
    const std::string number = std::to_string(pose);
    return std::string(static_cast<std::size_t>(width) - number.size(), '0') + number;
}

// Every pose has the same number of digits, and nothing stands between them.
AnimationString FixedWidthString(GameVersion game, const PoseRun& run, int step) {
    const int highest = HighestPose(game, run.isCreature);
    const int width = static_cast<int>(std::to_string(highest).size());
    if (std::max(run.first, run.last) > highest) {
        if (!run.isCreature) return {"", "Object poses must be single-digit (0-9)."};
        return {"", "Creature poses must be 0-" + std::to_string(highest) + " (" + std::to_string(width) +
                        " digits)."};
    }
    std::string digits;
    // Stopping one step past the last pose takes that pose in, and a single pose runs once. 3 to 1
    // ends at 0 and gives "321".
    for (int pose = run.first; pose != run.last + step; pose += step)
        digits += Padded(pose, width);

    const std::string count = std::to_string(digits.size()) + " digits";
    // The R does not count. C2 creature poses take three digits, so 10 poses make 30 and fit,
    // while 11 make 33.
    if (game == GameVersion::C2 && digits.size() > mostDigits)
        return {"", "Exceeds C2's 32-digit animation string limit (" + count + ")."};
    return {"[" + digits + (run.repeats ? "R]" : "]"), count + (run.repeats ? " + repeat" : "")};
}

AnimationString FrameList(const PoseRun& run, int step) {
    if (std::max(run.first, run.last) >= loopMarker) return {"", "Pose 255 is reserved as the loop marker."};
    // The loop marker counts as a frame: with repeat, 0 to 98 makes 100 and fits, but 0 to 99
    // makes 101.
    const int frames = std::abs(run.last - run.first) + 1 + (run.repeats ? 1 : 0);
    const std::string count = std::to_string(frames) + " frames";
    if (frames > mostFrames) return {"", "Exceeds the 100-frame animation limit (" + count + ")."};

    std::string text = "[" + std::to_string(run.first);
    for (int pose = run.first; pose != run.last; pose += step)
        text += " " + std::to_string(pose + step);
    return {text + (run.repeats ? " 255]" : "]"), count};
}

} // namespace

int HighestPose(GameVersion game, bool isCreature) {
    if (IsC3Era(game)) return loopMarker - 1;
    if (!isCreature) return 9;
    return game == GameVersion::C2 ? 999 : 99;
}

AnimationString MakeAnimationString(GameVersion game, const PoseRun& run) {
    const int step = run.first > run.last ? -1 : 1;
    return IsC3Era(game) ? FrameList(run, step) : FixedWidthString(game, run, step);
}

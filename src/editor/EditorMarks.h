#pragma once

// The numbers of the marks in a script editor. CodeTheme sets the look of the indicators.

inline constexpr int findingSquiggle = 0;
inline constexpr int findingBox = 1;
inline constexpr int wordHighlight = 2;
inline constexpr int blockMatch = 3;
inline constexpr int runningCode = 4; // in the source view of a watch window

inline constexpr int flashMarker = 1; // a line that the caret has jumped to
inline constexpr int tickMarker = 2;  // a line that ends the engine's tick

#pragma once

class IAppFrame;

// The engines of Creatures 3 and later games can measure the scripts that they run. Both need a connection.
void StartCaosProfile(IAppFrame& appFrame);
void SaveCaosProfile(IAppFrame& appFrame); // into a file that the user chooses

#pragma once

// False for a command whose feature is still to come: its menu items stand there, disabled.
bool IsCommandBuilt(int id);

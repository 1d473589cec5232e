#pragma once

// Ends the process with a message when this build needs another processor. CREATURES_CPUCHECK_FORCE_FAIL=1
// shows that message on any.
void StartupProcessorCheck();

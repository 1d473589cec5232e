/*
 * Keeps one process-wide backend pointer, null at first; replacing it is atomic and deletes
 * nothing.
 */
#include "platform/Automation.h"

#include <atomic>

namespace platform {

namespace {

std::atomic<Automation*> registeredBackend{nullptr};

} // namespace

Automation* AutomationBackend() {
    return registeredBackend;
}

void SetAutomationBackend(Automation* backend) {
    registeredBackend = backend;
}

} // namespace platform

#pragma once

#include <cstdint>

struct CpuidRegisters {
    std::uint32_t eax, ebx, ecx, edx;
};

// What the check asks of the processor.
class ProcessorReader {
public:
    virtual ~ProcessorReader() = default;
    virtual CpuidRegisters Cpuid(std::uint32_t leaf) const;
    // The register states that the operating system saves.
    virtual std::uint64_t EnabledStates() const;
};

// Whether the processor can run a build for AVX2.
bool HasAvx2Level(const ProcessorReader& processor);

// Ends the process with a message when this build needs another processor. CREATURES_CPUCHECK_FORCE_FAIL=1
// shows that message on any.
void StartupProcessorCheck();

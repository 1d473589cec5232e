#include "app/ProcessorCheck.h"

#include <cstdlib>
#include <cstring>

#include <cpuid.h>
#include <unistd.h>

#include <wx/msgdlg.h>
#include <wx/utils.h>

#include "app/ProductInfo.h"
#include "app/StandaloneMessage.h"

namespace {

constexpr std::uint32_t Bits(std::initializer_list<int> numbers) {
    std::uint32_t mask = 0;
    for (const int number : numbers)
        mask |= 1u << number;
    return mask;
}

// SSE3, SSSE3, FMA, CMPXCHG16B, SSE4.1, SSE4.2, MOVBE, POPCNT, XSAVE, OSXSAVE, AVX, F16C
constexpr std::uint32_t basicFeatures = Bits({0, 9, 12, 13, 19, 20, 22, 23, 26, 27, 28, 29});
// BMI1, AVX2, BMI2
constexpr std::uint32_t structuredFeatures = Bits({3, 5, 8});
// LAHF and SAHF, LZCNT
constexpr std::uint32_t extendedFeatures = Bits({0, 5});
// SSE and AVX registers
constexpr std::uint64_t registerStates = Bits({1, 2});

bool IsRefused() {
    const char* forced = std::getenv("CREATURES_CPUCHECK_FORCE_FAIL");
    if (forced && std::strcmp(forced, "1") == 0) return true;
#ifdef DOVODIRO_REQUIRE_AVX2
    return !HasAvx2Level(ProcessorReader());
#else
    return false;
#endif
}

void ShowMessage() {
    const wxString page = ProductInfo::downloadPage;
    wxString text =
        wxString::Format("This version of %s needs a processor with AVX2 (most PCs from 2013 onward).\n"
                         "Please download the compatibility version",
                         ProductInfo::name);
    if (page.empty()) {
        ShowStandaloneMessage(text + ".", ProductInfo::name, wxOK | wxICON_ERROR);
        return;
    }
    text += " from " + page + ".\n\nOpen the download page?";
    if (ShowStandaloneMessage(text, ProductInfo::name, wxYES_NO | wxICON_ERROR) == wxYES)
        wxLaunchDefaultBrowser(page);
}

} // namespace

CpuidRegisters ProcessorReader::Cpuid(std::uint32_t leaf) const {
    CpuidRegisters registers{};
    __cpuid_count(leaf, 0, registers.eax, registers.ebx, registers.ecx, registers.edx);
    return registers;
}

std::uint64_t ProcessorReader::EnabledStates() const {
    std::uint32_t low = 0;
    std::uint32_t high = 0;
    __asm__("xgetbv" : "=a"(low), "=d"(high) : "c"(0));
    return std::uint64_t{high} << 32 | low;
}

bool HasAvx2Level(const ProcessorReader& processor) {
    const auto hasAll = [](auto value, auto mask) { return (value & mask) == mask; };
    return processor.Cpuid(0).eax >= 7 && hasAll(processor.Cpuid(1).ecx, basicFeatures) &&
           hasAll(processor.Cpuid(7).ebx, structuredFeatures) &&
           processor.Cpuid(0x80000000).eax >= 0x80000001 &&
           hasAll(processor.Cpuid(0x80000001).ecx, extendedFeatures) &&
           hasAll(processor.EnabledStates(), registerStates);
}

void StartupProcessorCheck() {
    if (!IsRefused()) return;
    ShowMessage();
    _exit(1);
}

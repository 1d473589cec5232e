/*
 * Writes a text report when the process crashes and then starts the program anew to show where it
 * lies. InstallCrashHandler runs first, while all is well: it fills the static buffers and
 * registers CrashReportFilter. At the crash the filter opens a file, lets WriteCrashReport send
 * the facts through a Writer, closes it and hands its path to the new process. The static buffers
 * are the only link between the two phases.
 */
#include "app/CrashReport.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include <fcntl.h>
#include <unistd.h>

#include "app/ProductInfo.h"
#include "platform/CrashHandler.h"

namespace {

// Filled at installation: a crashed process must not allocate memory.
char title[64];
char version[32];
char reportPath[512];
char fallbackName[512];

// Wraps a number to choose the Writer's overload, and so its base, without any format string.
struct Hex {
    std::uintptr_t number;
};

struct Decimal {
    std::uintptr_t number;
};

// Calls write for each piece, with no buffer to flush and no heap: what was written before a
// second failure is already in the file. It doesn't close the descriptor.
class Writer {
public:
    explicit Writer(int file) : file(file) {}

    Writer& operator<<(const char* text) {
        // A failed write costs one piece, not the report.
        [[maybe_unused]] const ssize_t written = write(file, text, std::strlen(text));
        return *this;
    }
    // Pads to eight digits: 0x1F becomes 0x0000001F, and longer numbers keep all their digits. The
    // temporary Digits lives until the whole expression ends, so its text is still valid during
    // the write.
    Writer& operator<<(Hex value) { return *this << "0x" << Digits(value.number, 16, 8).text; }
    Writer& operator<<(Decimal value) { return *this << Digits(value.number, 10, 1).text; }

private:
    // Fills the buffer from its end backwards, since division yields the last digit first. The
    // final byte stays zero and ends the string. The largest 64-bit number has 20 decimal digits,
    // so 24 bytes suffice. `text` points into the object itself, so a copy would point into the
    // old one.
    struct Digits {
        Digits(std::uintptr_t number, unsigned int base, int atLeast) {
            // `atLeast` makes 0 print as a digit; without it the text would be empty.
            for (int i = 0; i < atLeast || number; ++i, number /= base)
                *--text = "0123456789ABCDEF"[number % base];
        }
        char buffer[24] = {};
        char* text = buffer + sizeof buffer - 1;
    };

    int file;
};

struct ExceptionName {
    ExceptionCode code;
    const char* name;
};

constexpr ExceptionName exceptionNames[] = {
    {ExceptionCode::DatatypeMisalignment, "Datatype Misalignment"},
    {ExceptionCode::AccessViolation, "Access Violation"},
    {ExceptionCode::InPageError, "In-Page Error"},
    {ExceptionCode::IllegalInstruction, "Illegal Instruction"},
    {ExceptionCode::ArrayBoundsExceeded, "Array Bounds Exceeded"},
    {ExceptionCode::FloatDivideByZero, "Float Divide by Zero"},
    {ExceptionCode::FloatOverflow, "Float Overflow"},
    {ExceptionCode::FloatUnderflow, "Float Underflow"},
    {ExceptionCode::IntegerDivideByZero, "Integer Divide by Zero"},
    {ExceptionCode::StackOverflow, "Stack Overflow"},
};

const char* NameOf(ExceptionCode code) {
    const auto* row = std::ranges::find(exceptionNames, code, &ExceptionName::code);
    return row == std::end(exceptionNames) ? "Unknown" : row->name;
}

void WriteCrashReport(int file, const CrashFacts& facts) {
    Writer report(file);
    report << "=== " << title << " Crash Report ===\n";
    report << "Version: " << version << "\n\n";
    report << "Exception: " << NameOf(facts.code) << " (" << Hex{static_cast<std::uintptr_t>(facts.code)}
           << ")\n";
    report << "Address: " << Hex{facts.address} << "\n";
    if (facts.hasTarget) {
        report << "Operation: " << (facts.isWrite ? "Write" : "Read") << "\n";
        report << "Target: " << Hex{facts.target} << "\n";
    }
    if (facts.modulePath)
        report << "Module: " << facts.modulePath << " (base " << Hex{facts.moduleBase} << ")\n";

    report << "\n=== Call Stack ===\n";
    for (std::size_t i = 0; i < facts.frameCount; ++i) {
        const CrashFrame& frame = facts.frames[i];
        report << "#" << Decimal{i} << "  " << Hex{frame.address} << "  ";
        if (!frame.symbol && frame.module)
            report << frame.module << "+" << Hex{frame.offset} << "\n";
        else
            report << (frame.symbol ? frame.symbol : "???") << "\n";
    }
    report << "\n=== End of Report ===\n";
    if (ProductInfo::supportAddress[0])
        report << "Please report this to: " << ProductInfo::supportAddress << "\n";
    report << "Include this file and describe what you were doing when the crash occurred.\n";
}

void CrashReportFilter(const CrashFacts& facts) {
    // O_TRUNC replaces the report of an earlier crash; mode 0600 keeps a new file private to the
    // user.
    constexpr int flags = O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC;
    const char* path = reportPath;
    int file = open(path, flags, 0600);
    if (file == -1) {
        path = fallbackName;
        file = open(path, flags, 0600);
    }
    if (file == -1) return;
    WriteCrashReport(file, facts);
    // Must precede the new process, which is given this path.
    close(file);
    // Without a display there is nowhere to show a message, but the report stays.
    if (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY"))
        StartOwnProgramAfterCrash(crashMessageOption, path);
}

} // namespace

// The title comes first because both file names are built from it, and the handler comes last so
// that it never sees empty buffers. Texts too long for a buffer are cut.
void InstallCrashHandler(const char* productTitle, const char* productVersion) {
    std::snprintf(title, sizeof title, "%s", productTitle);
    std::snprintf(version, sizeof version, "%s", productVersion);
    const char* folder = std::getenv("USERPROFILE");
    if (!folder) folder = std::getenv("HOME");
    if (!folder) folder = ".";
    std::snprintf(fallbackName, sizeof fallbackName, "%s_crash.txt", title);
    std::snprintf(reportPath, sizeof reportPath, "%s/%s_crash.txt", folder, title);
    SetCrashReporter(CrashReportFilter);
}

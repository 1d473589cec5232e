/*
 * Catches fatal signals on x86-64 Linux, turns them into CrashFacts and hands these to the
 * reporter. SetCrashReporter prepares beforehand what a crashed process can't easily get: the
 * program's path, a separate stack and a loaded backtrace library. OnSignal then lets one thread
 * through to Report and raises the signal again with its default action. StartOwnProgramAfterCrash
 * relies on the stored path, so SetCrashReporter has to run first.
 */
#include "platform/CrashHandler.h"

#include <atomic>
#include <cerrno>
#include <csignal>

#include <dlfcn.h>
#include <execinfo.h>
#include <spawn.h>
#include <ucontext.h>
#include <unistd.h>

namespace {

constexpr int mostFrames = 128;
constexpr unsigned int secondsForReport = 20;

void (*reporter)(const CrashFacts& facts) = nullptr;
// Is never cleared, as the process doesn't outlive the first report.
std::atomic_flag reporting = ATOMIC_FLAG_INIT;
char programPath[4096];
alignas(16) char signalStack[128 * 1024];

ExceptionCode ArithmeticException(int reason) {
    switch (reason) {
    case FPE_INTDIV:
        return ExceptionCode::IntegerDivideByZero;
    case FPE_INTOVF:
        return ExceptionCode::IntegerOverflow;
    case FPE_FLTDIV:
        return ExceptionCode::FloatDivideByZero;
    case FPE_FLTOVF:
        return ExceptionCode::FloatOverflow;
    case FPE_FLTUND:
        return ExceptionCode::FloatUnderflow;
    case FPE_FLTSUB:
        // Despite its name, this code stands for a subscript out of range.
        return ExceptionCode::ArrayBoundsExceeded;
    default:
        return ExceptionCode::FloatInvalidOperation;
    }
}

// A stack overflows by touching the page below it, which is near the stack pointer.
bool IsStackOverflow(std::uintptr_t target, std::uintptr_t stackPointer) {
    constexpr std::uintptr_t reach = 64 * 1024;
    // Adds on both sides because unsigned subtraction could wrap. A null target with a stack
    // pointer of 0x7ffc00000000 gives 0x10000, which isn't above it, so that is an access
    // violation; a target 8 bytes below the pointer is an overflow.
    return target + reach > stackPointer && target < stackPointer + reach;
}

ExceptionCode ExceptionOf(const siginfo_t& info, std::uintptr_t stackPointer) {
    switch (info.si_signo) {
    case SIGSEGV:
        return IsStackOverflow(reinterpret_cast<std::uintptr_t>(info.si_addr), stackPointer)
                   ? ExceptionCode::StackOverflow
                   : ExceptionCode::AccessViolation;
    case SIGBUS:
        return info.si_code == BUS_ADRALN ? ExceptionCode::DatatypeMisalignment : ExceptionCode::InPageError;
    case SIGFPE:
        return ArithmeticException(info.si_code);
    case SIGILL:
        return ExceptionCode::IllegalInstruction;
    default:
        // SIGABRT ends up here.
        return ExceptionCode::FatalExit;
    }
}

// `frames` must have room for `mostFrames` entries.
std::size_t ReadStack(CrashFrame* frames) {
    void* addresses[mostFrames];
    const int count = backtrace(addresses, mostFrames);
    for (int i = 0; i < count; ++i) {
        // Zeroed, so that names stay null when nothing is found. The offset is then the address
        // itself.
        Dl_info symbol{};
        dladdr(addresses[i], &symbol);
        const auto address = reinterpret_cast<std::uintptr_t>(addresses[i]);
        frames[i] = {address, symbol.dli_sname, symbol.dli_fname,
                     address - reinterpret_cast<std::uintptr_t>(symbol.dli_fbase)};
    }
    return static_cast<std::size_t>(count);
}

void Report(const siginfo_t& info, const ucontext_t& context) {
    const greg_t* registers = context.uc_mcontext.gregs;
    CrashFrame frames[mostFrames];
    CrashFacts facts{};
    facts.code = ExceptionOf(info, static_cast<std::uintptr_t>(registers[REG_RSP]));
    facts.address = static_cast<std::uintptr_t>(registers[REG_RIP]);
    facts.hasTarget = facts.code == ExceptionCode::AccessViolation;
    // Bit 1 of the processor's page fault code marks a write: 6 & 2 is set, 4 & 2 is not.
    facts.isWrite = registers[REG_ERR] & 2;
    facts.target = reinterpret_cast<std::uintptr_t>(info.si_addr);

    Dl_info module{};
    if (dladdr(reinterpret_cast<void*>(facts.address), &module)) {
        // The program itself may be known by a relative path only.
        facts.modulePath = module.dli_fname[0] == '/' ? module.dli_fname : programPath;
        facts.moduleBase = reinterpret_cast<std::uintptr_t>(module.dli_fbase);
    }
    // The array lies on this function's stack, so the reporter can't keep the pointer after it
    // returns.
    facts.frames = frames;
    facts.frameCount = ReadStack(frames);
    reporter(facts);
}

void OnSignal(int number, siginfo_t* info, void* context) {
    // The first thread that crashes reports; the process ends with it.
    while (reporting.test_and_set())
        pause();
    // A damaged process may hang while it reports.
    std::signal(SIGALRM, SIG_DFL);
    // The default action of SIGALRM ends the process, which limits a stuck reporter to 20 seconds.
    alarm(secondsForReport);
    Report(*info, *static_cast<const ucontext_t*>(context));
    std::signal(number, SIG_DFL);
    // The signal is blocked while its handler runs, so it takes effect on return and the process
    // ends by the original signal.
    raise(number);
}

} // namespace

void SetCrashReporter(void (*report)(const CrashFacts& facts)) {
    reporter = report;
    // One byte stays free because readlink writes no terminator. If it fails, the path becomes
    // empty.
    const ssize_t length = readlink("/proc/self/exe", programPath, sizeof programPath - 1);
    programPath[length > 0 ? length : 0] = '\0';
    // The first call loads a library, which a crashed process could not.
    void* warmUp[1];
    backtrace(warmUp, 1);

    stack_t stack{};
    stack.ss_sp = signalStack;
    stack.ss_size = sizeof signalStack;
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_sigaction = OnSignal;
    // After a stack overflow the normal stack has no room for the handler. The alternate stack
    // serves only the thread that registered it.
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    sigemptyset(&action.sa_mask);
    for (const int number : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT})
        sigaction(number, &action, nullptr);
}

void StartOwnProgramAfterCrash(const char* option, const char* argument) {
    char* const arguments[] = {programPath, const_cast<char*>(option), const_cast<char*>(argument), nullptr};
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t none;
    sigemptyset(&none);
    // A child inherits the signal mask, and within the handler the crash signal is blocked. The
    // empty mask keeps it from being blocked in the new program too.
    posix_spawnattr_setsigmask(&attributes, &none);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK);
    pid_t process = 0;
    posix_spawn(&process, programPath, nullptr, &attributes, arguments, environ);
}

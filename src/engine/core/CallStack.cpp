#include "engine/core/CallStack.h"

#include "engine/core/LogTime.h"

#include <fmt/format.h>

#include <array>
#include <csignal>
#include <execinfo.h>
#include <unistd.h>

// Placed by the linker at the two ends of the executable's code.
extern "C" const char __executable_start;
extern "C" const char etext;

namespace Zolvan::CallStack {
namespace {

constexpr int MaximumFrames = 24;
using Line = std::array<char, 64 + 20 * MaximumFrames>;

/// Allocates nothing, since it also runs in a signal handler. Returns the end of the text.
char* Print(char* out)
{
    void* frames[MaximumFrames];
    const int count = backtrace(frames, MaximumFrames);
    out = fmt::format_to(out, "[stack");
    for (int i = 0; i < count; ++i) {
        const auto* call = static_cast<const char*>(frames[i]) - 1;
        if (call > &__executable_start && call < &etext)
            out = fmt::format_to(out, " {:#x}", call - &__executable_start);
    }
    return fmt::format_to(out, "]");
}

void OnFatalSignal(int number)
{
    Line line;
    char* end = Print(fmt::format_to(Log::PrintTime(line.data()), "Fatal signal {} ", number));
    *end++ = '\n';
    std::ignore = write(STDERR_FILENO, line.data(), size_t(end - line.data()));
    std::signal(number, SIG_DFL);
    std::raise(number);
}

} // namespace

std::string Describe()
{
    Line line;
    return {line.data(), Print(line.data())};
}

void PrintOnCrash()
{
    Describe(); // The first backtrace loads the unwinder, which a signal handler must not do.
    for (const int number : {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT, SIGTRAP})
        std::signal(number, OnFatalSignal);
}

} // namespace Zolvan::CallStack

/*
 * Writes each line to standard output behind its time, then hands it to the subscribers of Written
 * if the main thread wrote it. The Info, Warning and Error templates arrive through
 * Detail::Format.
 */
#include "engine/core/Log.h"

#include "engine/core/LogTime.h"

#include <cstdio>
#include <thread>

namespace Zolvan::Log {
namespace {

const std::thread::id MainThread = std::this_thread::get_id();

} // namespace

void Write(Level level, std::string_view line)
{
    std::array<char, 32> time;
    const size_t timeLength = PrintTime(time.data()) - time.data();

    // Holding the stream's lock across all the writes keeps lines from different threads from
    // mixing.
    flockfile(stdout);
    std::fwrite(time.data(), 1, timeLength, stdout);
    std::fwrite(line.data(), 1, line.size(), stdout);
    std::fputc('\n', stdout);
    std::fflush(stdout);
    funlockfile(stdout);

    if (std::this_thread::get_id() != MainThread)
        return;

    // What a listener logs is written, but not handed back to the listeners.
    static bool raising = false;
    // A plain flag is enough, as only the main thread gets here. Raise catches what handlers
    // throw, so the reset below is reached.
    if (std::exchange(raising, true))
        return;
    Written().Raise(level, line);
    raising = false;
}

Event<Level, std::string_view>& Written()
{
    static auto& written = *new Event<Level, std::string_view>; // Static destructors log too.
    return written;
}

void Detail::Format(Level level, fmt::string_view format, fmt::format_args arguments)
{
    Write(level, fmt::vformat(format, arguments));
}

} // namespace Zolvan::Log

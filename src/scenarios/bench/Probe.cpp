/*
 * Supplies the clocks, waits and averages that the probes share. Processor clocks are read before
 * and after a wait, and the difference is divided by the frames that passed. Wall-clock time is
 * used for what a player waits for, namely joining and teleporting. Figures leave through Report
 * as marked lines of text.
 */
#include "scenarios/bench/Probe.h"

#include "game/characters/motor/PlayerMotor.h"
#include "game/world/streaming/ChunkScenePump.h"

#include <ctime>

namespace Zolvan {
namespace {

// Given to each wait separately, so the two steps of Join do not share one allowance.
constexpr double WaitSeconds = 60;

double ReadMs(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    // Seconds and nanoseconds become milliseconds: 3 s and 250,000,000 ns give 3250.
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

} // namespace

void Probe::Report(std::string_view figure, double value) const
{
    Mark(fmt::format("FIGURE {} {:.4f}", figure, value));
}

Task<double> Probe::Join()
{
    const double clickedAt = Clock::Real();
    SignIn(Credentials::FromEnvironment());
    co_await EnterWorld("JOINED", WaitSeconds);
    co_await Until([this] { return player->motor->Enabled(); }, "CAN_WALK", WaitSeconds);
    co_return Clock::Real() - clickedAt;
}

Task<double> Probe::Teleport(Vec3 point)
{
    const double askedAt = Clock::Real();
    // No settling time, since it would be counted in the result.
    co_await Travel(point, {.settleSeconds = 0, .arrivalLabel = "ARRIVED", .arrivalRadius = 3});
    co_return Clock::Real() - askedAt;
}

bool Probe::StreamingDone()
{
    const ChunkScenePump& pump = *Stream().Pump();
    return pump.ActiveOperations() == 0 &&
           std::ranges::all_of(pump.States(), [](const ChunkScenePump::State& state) {
               // True for a chunk that is wanted and loaded, or neither. One that is wanted but
               // still loading keeps the whole answer false.
               return state.Wanted == (state.Status == WorldChunkState::Loaded);
           });
}

Routine Probe::AwaitStreaming()
{
    // Right after a move the pump may still hold the wishes of the old place, and StreamingDone
    // would be true at once. Two polling periods let it notice the new one.
    co_await RealSeconds(2 * Stream().manifest->pollSeconds);
    co_await Until(StreamingDone, "STREAMING_DONE", WaitSeconds);
}

double Probe::ThreadMs()
{
    return ReadMs(CLOCK_THREAD_CPUTIME_ID);
}

double Probe::ProcessMs()
{
    return ReadMs(CLOCK_PROCESS_CPUTIME_ID);
}

Task<double> Probe::MeanFrameMs(double seconds)
{
    const double startMs = ThreadMs();
    const int64_t startFrame = Clock::FrameCount();
    co_await RealSeconds(seconds);
    co_return (ThreadMs() - startMs) / double(Clock::FrameCount() - startFrame);
}

Task<double> Probe::ExtraFrameMs(std::function<void(bool on)> turn)
{
    // A round takes 1.2 seconds and yields one difference, so a figure takes about 18. The last
    // round leaves the thing switched on.
    constexpr int Rounds = 15;
    constexpr double SettleSeconds = 0.1;
    constexpr double SampleSeconds = 0.5;

    std::vector<double> extras;
    for (int round = 0; round < Rounds; ++round) {
        turn(false);
        co_await RealSeconds(SettleSeconds);
        const double without = co_await MeanFrameMs(SampleSeconds);
        turn(true);
        co_await RealSeconds(SettleSeconds);
        extras.push_back(co_await MeanFrameMs(SampleSeconds) - without);
    }
    co_return Median(extras);
}

double Probe::Median(std::vector<double> values)
{
    std::ranges::sort(values);
    // Sorts its own copy. An even count gives the upper middle value, so {1, 2, 3, 4} gives 3; an
    // empty list throws.
    return values.at(values.size() / 2);
}

} // namespace Zolvan

/*
 * Moves a client through the world and measures the time and memory that chunk streaming takes.
 * After joining, the script either makes two equal laps and compares memory between them, or
 * measures tile loading, teleports and a fast ride in turn. Teleports are timed by the wall clock,
 * since the player waits for them, and loading and frames by the main thread's processor time.
 * Tiles picks the same places on each call while the manifest is unchanged, so the laps are
 * comparable.
 */
#include "engine/core/Memory.h"
#include "engine/physics/Walker.h"
#include "engine/scene/Scenes.h"
#include "game/world/graphics/CityGraphics.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "scenarios/bench/Probe.h"

#include <fstream>
#include <unistd.h>

namespace Zolvan {
namespace {

// 1,048,576 bytes, the divisor for the memory figures.
constexpr double MiB = 1 << 20;
constexpr size_t DistrictsToALap = 10;

// Goes by the id's prefix alone. Chunks with other ids count as special places, which
// MeasureTeleports visits in full.
bool IsTile(const WorldChunkDefinition& chunk)
{
    return chunk.id.starts_with("Chunk_District_");
}

double ResidentBytes()
{
    double pages = 0;
    double residentPages = 0;
    // The first two numbers of statm are the total and the resident size in pages, so the first is
    // read only to reach the second. With pages of 4096 bytes, 1000 resident pages are 4,096,000
    // bytes.
    std::ifstream("/proc/self/statm") >> pages >> residentPages;
    return residentPages * double(sysconf(_SC_PAGESIZE));
}

/// A client that travels. Mode "time" measures what streaming takes; mode "memory" what it leaves.
class StreamingProbe final : public Probe {
    Routine Script() override
    {
        CityGraphics::Select(CityGraphicsMode::Beautiful, false);
        co_await Join();
        co_await AwaitStreaming();
        if (mode == "memory")
            co_return co_await MeasureMemory();
        co_await MeasureTiles();
        co_await MeasureTeleports();
        co_await MeasureRide();
    }

    Routine MeasureMemory()
    {
        // The first lap lets caches and pools fill. What the second adds is then growth from
        // repeating the same journey, not the cost of seeing places for the first time.
        co_await Lap();
        const double resident = ResidentBytes();
        const int64_t held = Memory::AllocatedBytes();
        Report("client_memory", resident / MiB);
        co_await Lap();
        Report("client_memory_growth", (ResidentBytes() - resident) / MiB);
        Report("client_heap_growth", double(Memory::AllocatedBytes() - held) / MiB);
    }

    Routine Lap()
    {
        // Copied before the first teleport moves the player. Ending where it began lets both
        // memory readings be taken with the same surroundings loaded.
        const Vec3 home = player->Position();
        for (const WorldChunkDefinition& district : Tiles(DistrictsToALap)) {
            co_await Teleport(district.safePoint);
            co_await AwaitStreaming();
        }
        co_await Teleport(home);
        co_await AwaitStreaming();
    }

    Routine MeasureTiles()
    {
        constexpr size_t Sample = 60;
        double longest = 0;
        for (const WorldChunkDefinition& tile : Tiles(Sample)) {
            // A tile that is already in the world belongs to the streaming, and unloading it here
            // would take it from under the pump.
            if (Scenes::Find(tile.scenePath))
                continue;
            // Nothing is awaited between the two clock readings, so no other frame's work enters
            // the time. Unloading comes after and is not counted.
            const double startMs = ThreadMs();
            Scene& scene = Scenes::LoadNow(tile.scenePath);
            longest = std::max(longest, ThreadMs() - startMs);
            co_await Scenes::Unload(scene);
        }
        Report("tile_build", longest);
    }

    /// Each teleport starts while the last place is still coming in, as an impatient player's does.
    Routine MeasureTeleports()
    {
        // Ten spread tiles first, then each chunk that is not a tile: remove_copy_if leaves out
        // those for which IsTile holds.
        std::vector<WorldChunkDefinition> places = Tiles(DistrictsToALap);
        std::ranges::remove_copy_if(Stream().manifest->chunks, std::back_inserter(places), IsTile);
        double longest = 0;
        for (const WorldChunkDefinition& place : places) {
            const double seconds = co_await Teleport(place.safePoint);
            Mark(fmt::format("TELEPORT {} {:.2f}", place.id, seconds));
            longest = std::max(longest, seconds);
        }
        Report("teleport", longest);
    }

    /// Carries the player faster than any car goes, from the lake through the densest streets to
    /// the Kremlin. Streaming is charged with all that a frame costs beyond the usual.
    Routine MeasureRide()
    {
        // Multiplied by the frame's duration below, so a frame of 0.02 s moves the player by 1.
        constexpr float MetresASecond = 50;
        constexpr Vec3 Route[] = {
            {945, -14, -2000}, {1035, -14, -1195}, {400, -14, -642}, {0, 0, -130}};

        player->characterController->SetEnabled(false);
        // The ride begins at the first goal, whose loop therefore ends at once. Waiting here keeps
        // the loading of the start out of the ride's frames.
        player->Object().SetPosition(Route[0]);
        co_await AwaitStreaming();

        std::vector<double> frames;
        double longest = 0;
        for (const Vec3 goal : Route) {
            while (Distance(player->Position(), goal) > 1) {
                player->Object().SetPosition(
                    MoveTowards(player->Position(), goal, MetresASecond * Clock::Delta()));
                // Read before the frame and again after it, so that a frame in which streaming
                // starts or finishes counts too. Only frames idle at both ends are left out of the
                // longest.
                const bool wasStreaming = Stream().Pump()->ActiveOperations() > 0;
                const double startMs = ThreadMs();
                co_await NextFrame();
                frames.push_back(ThreadMs() - startMs);
                if (!wasStreaming && Stream().Pump()->ActiveOperations() == 0)
                    continue;
                longest = std::max(longest, frames.back());
                Mark(fmt::format("STREAM_FRAME {:.2f} {}", frames.back(),
                                 Stream().Pump()->ShortStatus()));
            }
        }
        // The median is over all frames of the ride. A longest of 14 ms with a median of 6 ms
        // reports 8.
        Report("stream_frame", longest - Median(frames));
    }

    /// That many district tiles, spread evenly over the manifest.
    static std::vector<WorldChunkDefinition> Tiles(size_t count)
    {
        std::vector<WorldChunkDefinition> all;
        std::ranges::copy_if(Stream().manifest->chunks, std::back_inserter(all), IsTile);
        std::vector<WorldChunkDefinition> chosen;
        // Multiplying before dividing spreads the picks: 10 out of 100 tiles gives the indices 9,
        // 18, 27 and so on to 90. The index stays below the size, as i is at most count. With
        // fewer tiles than count some are picked twice, and there must be at least one.
        for (size_t i = 1; i <= count; ++i)
            chosen.push_back(all[i * all.size() / (count + 1)]);
        return chosen;
    }
};

const bool registered = SmokeRegistry::Add<StreamingProbe>(Probe::Setup("streaming"));

} // namespace
} // namespace Zolvan

#include "engine/scene/FrameLoop.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "scenarios/bench/Probe.h"

#include <fmt/ranges.h>

namespace Zolvan {
namespace {

/// Sits in a dedicated server. In mode "frames" it logs how long each frame took, for as long as
/// the server runs; in mode "citizens" it measures what they cost with nobody near.
class ServerProbe final : public Probe {
    Routine Script() override { return mode == "frames" ? LogFrames() : MeasureCitizens(); }

    Routine LogFrames()
    {
        constexpr size_t FramesToALine = 30;
        std::vector<double> frames;
        std::vector<double> work;
        while (true) {
            const double startMs = ThreadMs();
            co_await NextFrame();
            frames.push_back(FrameLoop::LastFrameSeconds() * 1000);
            work.push_back(ThreadMs() - startMs);
            if (frames.size() < FramesToALine)
                continue;
            Mark(fmt::format("FRAME_MS {:.2f}", fmt::join(std::exchange(frames, {}), " ")));
            Mark(fmt::format("CPU_MS {:.2f}", fmt::join(std::exchange(work, {}), " ")));
            co_await NextFrame(); // This frame's time is the probe's own.
        }
    }

    Routine MeasureCitizens()
    {
        co_await Until([] { return WorldChunkStreamer::Active() && Stream().ServerReady(); });
        const auto districts = Objects::FindAll<AmbientDistrict>();
        const auto citizens = Objects::FindAll<AmbientCitizen>();
        Check(!citizens.empty(), "CITIZENS_LOADED");
        Report("server_citizens", co_await ExtraFrameMs([&](bool on) {
                   for (const Ref<AmbientDistrict>& district : districts)
                       district->SetEnabled(on);
                   for (const Ref<AmbientCitizen>& citizen : citizens)
                       citizen->Object().SetActive(on);
               }));
    }
};

const bool registered = SmokeRegistry::Add<ServerProbe>(Probe::Setup("server"));

} // namespace
} // namespace Zolvan

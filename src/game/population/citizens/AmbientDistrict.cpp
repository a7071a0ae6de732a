#include "game/population/citizens/AmbientDistrict.h"

#include "engine/net/NetworkClock.h"
#include "engine/scene/Objects.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/session/player/NetworkPlayer.h"

namespace Zolvan {
namespace {

constexpr float LoungeEffectsWithin = 60;

/// Beyond this no player can meet or hit a citizen, who is then moved only once in so many frames.
constexpr float WatchedWithin = 200;
constexpr int UnwatchedFrames = 30;

/// A server shows nobody: it only has to know where the citizens are that its players can reach.
void MoveForPlayers(const std::vector<Ref<AmbientCitizen>>& citizens, double time)
{
    static std::vector<Vec3> players;
    players.clear();
    for (const NetworkPlayer& player : Objects::Each<NetworkPlayer>())
        players.push_back(player.Position());
    if (players.empty())
        return;

    int64_t turn = Clock::FrameCount();
    for (const Ref<AmbientCitizen>& citizen : citizens) {
        const auto watches = [&citizen](Vec3 player) {
            return Audience::Within(player, citizen->Position(), WatchedWithin);
        };
        if (citizen && (++turn % UnwatchedFrames == 0 || std::ranges::any_of(players, watches)))
            citizen->Present(time, std::nullopt);
    }
}

} // namespace

double AmbientDistrict::SharedTime()
{
    return NetworkClock::Now();
}

void AmbientDistrict::OnFrame()
{
    const Audience::Viewer viewer = Audience::ViewGoal();
    const double time = Audience::Time();
    if (loungeEffects)
        loungeEffects->SetActive(
            Audience::Within(viewer, loungeEffects->Position(), LoungeEffectsWithin));
    if (hidden && !viewer && NpcSimulation::RunsHere())
        return MoveForPlayers(citizens, time);

    hidden = !viewer;
    for (const Ref<AmbientCitizen>& citizen : citizens) {
        if (citizen)
            citizen->Present(time, viewer && citizen->Scheduled() ? viewer : std::nullopt);
    }
}

} // namespace Zolvan

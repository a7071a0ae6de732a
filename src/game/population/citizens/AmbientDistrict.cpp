#include "game/population/citizens/AmbientDistrict.h"

#include "engine/net/NetworkClock.h"
#include "engine/scene/Objects.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/DedicatedServer.h"

namespace Zolvan {
namespace {

constexpr float LoungeEffectsWithin = 60;

/// Beyond this no player can meet or hit a citizen, who is then moved only once in so many frames.
constexpr float WatchedWithin = 200;
constexpr int UnwatchedFrames = 30;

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
    if (hidden && IsDedicatedServer())
        return MoveForPlayers(time);

    hidden = !viewer;
    for (const Ref<AmbientCitizen>& citizen : citizens) {
        if (citizen)
            citizen->Present(time, viewer && citizen->Scheduled() ? viewer : std::nullopt);
    }
}

/// A server shows nobody: it only has to know where the citizens are that its players can reach.
void AmbientDistrict::MoveForPlayers(double time)
{
    static std::vector<Vec3> players;
    players.clear();
    for (const NetworkPlayer& player : Objects::Each<NetworkPlayer>())
        players.push_back(player.Position());
    const auto nearPlayer = [](Vec3 point) {
        return std::ranges::any_of(
            players, [&](Vec3 player) { return Audience::Within(player, point, WatchedWithin); });
    };

    known.resize(citizens.size());
    for (size_t i = 0; i < citizens.size(); ++i) {
        auto& [position, watched] = known[i];
        const bool itsTurn = !players.empty() && (Clock::FrameCount() + i) % UnwatchedFrames == 0;
        if (!(watched || itsTurn || nearPlayer(position)) || !citizens[i])
            continue;

        citizens[i]->Present(time, std::nullopt);
        position = citizens[i]->Position();
        if (watched == nearPlayer(position))
            continue;
        watched = !watched;
        // Its capsule goes along by itself; only its shape and its hours need not be kept up.
        if (const auto body = citizens[i]->Get<CitizenCollisionBody>())
            body->SetEnabled(watched);
    }
}

} // namespace Zolvan

/*
 * Swings the bag on a sine wave while a player trains within reach, and lets its rotation ease
 * back to rest afterwards.
 */
#include "game/economy/lifestyle/BoxingBagMotion.h"

#include "engine/scene/Objects.h"
#include "game/session/progression/NetworkProgression.h"

#include <cmath>

namespace Zolvan {
namespace {

constexpr double SearchSeconds = 0.5;
constexpr float TraineeReach = 3;
constexpr double SwingRate = 5.5; ///< Radians a second.
constexpr float SwingDegrees = 4;
constexpr float MetresPerDegree = 0.008f;
constexpr float FollowRate = 12;

} // namespace

void BoxingBagMotion::OnCreated()
{
    rest = Object().LocalRotation();
    position = Object().LocalPosition();
}

void BoxingBagMotion::OnFrame()
{
    // The search goes through scene objects, so it runs only twice a second and its result is kept
    // between searches.
    if (Clock::Game() >= nextSearch) {
        nextSearch = Clock::Game() + SearchSeconds;
        trainee = Objects::FindFirst<NetworkProgression>([this](const NetworkProgression& player) {
            return player.BoxingTraining() &&
                   Distance(player.Position(), Position()) < TraineeReach;
        });
    }

    // Training is checked again in each frame, so the bag stops without waiting for the next
    // search.
    const bool struck = trainee && trainee->BoxingTraining();
    const float angle =
        struck ? static_cast<float>(std::sin(Clock::Game() * SwingRate)) * SwingDegrees : 0;
    // Built from the rest pose and not from the current one, so swings do not add up. At the full
    // 4 degrees the bag also shifts by 0.032 m.
    const Quat swung = rest * Quat::Euler(angle, 0, 0);
    Object().SetLocalPose(
        position + Vec3::Forward * (angle * MetresPerDegree),
        Slerp(Object().LocalRotation(), swung, Math::Decay(FollowRate, Clock::Delta())));
}

} // namespace Zolvan

/*
 * Flies the owner's camera apart from the body. `Toggle` takes the camera from the walking
 * controller, `OnLate` steers it each frame, and `Stop` gives it back. The server's part is only
 * `InitializeAccount`, whose answer is replicated and checked both at the start and during the
 * flight. Yaw and pitch are kept here between frames, and the position is read back from the
 * camera itself.
 */
#include "game/session/player/AccountDebugFlight.h"

#include "engine/core/Environment.h"
#include "engine/core/Guid.h"
#include "engine/render/Camera.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/input/DesktopInput.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/LateStage.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float DegreesPerScreen = 180;
constexpr float SteepestPitch = 85;
constexpr float Speed = 28; ///< m/s, like the next.
constexpr float FastSpeed = 100;
constexpr float LongestStepSeconds = 0.05f;
constexpr float LowestMetres = 5;
constexpr float HighestMetres = 400;
/// From the air, a walker's near plane leaves too little depth to keep the ground's layers apart.
constexpr float NearClip = 2;

/// The world streams around the flying camera.
void RequestStreaming()
{
    if (WorldChunkStreamer::Active())
        ChunkScenePump::Get().RequestEvaluation();
}

} // namespace

void AccountDebugFlight::InitializeAccount(std::string_view accountId)
{
    // An unset or malformed variable gives no id, and then nobody is allowed, even if the account
    // id cannot be parsed either.
    const auto chosen = Guid::Parse(Environment::Get("ZOLVAN_DEBUG_ACCOUNT_ID").value_or(""));
    allowed.Set(chosen && chosen == Guid::Parse(accountId));
}

Vec3 AccountDebugFlight::Focus() const
{
    return player->OwnerCamera()->Position();
}

// True also when the call ended a flight. A start is refused before anything has been changed.
bool AccountDebugFlight::Toggle()
{
    if (active) {
        Stop();
        return true;
    }
    if (!IsOwner() || !Allowed() || !player->CanUseActions() || PlayerSwimming::InWater(Object()))
        return false;

    const Vec3 angles = player->OwnerCamera()->Rotation().EulerAngles();
    yaw = angles.y;
    // Euler angles may run to 360, while the clamp in `OnLate` needs a signed pitch. Looking up at
    // 350 becomes -10; left as it is, it would be clamped to 85, steeply down.
    pitch = Math::DeltaAngle(0, angles.x);
    active = true;
    VerticalInput = 0;
    // The walker's value is kept for `Stop` to restore.
    walkingNearClip = std::exchange(player->OwnerCamera()->nearClip, NearClip);
    player->cameraController->SetEnabled(false);
    player->SetDebugViewing(true);
    player->joystick->SetEnabled(true);
    player->lookArea->SetEnabled(true);
    player->lookArea->ResetInput();
    return true;
}

void AccountDebugFlight::Stop()
{
    // Being disabled and leaving the network both end up here, so a second call, or one without a
    // flight, must not touch the camera or the input.
    if (!std::exchange(active, false))
        return;
    VerticalInput = 0;
    Fast = false;
    player->lookArea->ResetInput();
    player->joystick->ResetInput();
    player->SetDebugViewing(false);
    player->OwnerCamera()->nearClip = walkingNearClip;
    player->cameraController->SetEnabled(true);
    player->cameraController->ResetView();
    RequestStreaming();
}

void AccountDebugFlight::OnCreated()
{
    player = Get<NetworkPlayer>();
}

void AccountDebugFlight::OnLate()
{
    if (!active)
        return;
    // Checked before any movement, so the frame that ends the flight does not move the camera.
    if (MustLand())
        return Stop();

    const Vec2 turn = player->lookArea->ConsumeDelta() * DegreesPerScreen;
    yaw += turn.x;
    pitch = std::clamp(pitch - turn.y, -SteepestPitch, SteepestPitch);
    const Quat rotation = Quat::Euler(pitch, yaw, 0);

    const Vec2 move = ClampLength(player->joystick->Value() + DesktopInput::Movement(), 1);
    const float climb =
        VerticalInput + float(DesktopInput::Held(Key::E)) - float(DesktopInput::Held(Key::Q));
    // Clamped again after the climb is added, so that climbing while moving is no faster, and the
    // HUD button together with E, 2 in sum, counts as 1.
    const Vec3 direction = ClampLength(rotation * Vec3{move.x, 0, move.y} + Vec3::Up * climb, 1);
    const float speed = Fast || DesktopInput::Held(Key::LeftShift) ? FastSpeed : Speed;
    // A long frame must not throw the camera far: after a hitch of half a second it moves 28 *
    // 0.05 = 1.4 m, or 5 m when fast.
    const float seconds = std::min(Clock::UnscaledDelta(), LongestStepSeconds);
    player->OwnerCamera()->Object().SetPose(KeepOverCity(Focus() + direction * speed * seconds),
                                            rotation);
    RequestStreaming();
}

int AccountDebugFlight::LateOrder() const
{
    return LateStage::Camera;
}

// The body stays in the world, so whatever happens to it, such as death, custody or a ride, ends
// the flight.
bool AccountDebugFlight::MustLand() const
{
    const auto role = Get<NetworkCityRole>();
    return !IsOwner() || !Allowed() || (player->health && !player->health->IsAlive()) ||
           player->InTransport() || player->ModalOpen() || (role && role->CustodySeconds() > 0) ||
           DesktopInput::Pressed(Key::Escape);
}

// `Rect` is flat: its y is the world's z, hence `ground.y` in the last place.
Vec3 AccountDebugFlight::KeepOverCity(Vec3 position) const
{
    const Vec2 ground = cityBounds.ClosestPoint({position.x, position.z});
    return {ground.x, std::clamp(position.y, LowestMetres, HighestMetres), ground.y};
}

} // namespace Zolvan

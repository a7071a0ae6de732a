/*
 * Turns a handful of state flags into which of a player's parts are enabled. Setters store a flag
 * and then call the Refresh methods that depend on it; these recompute the result from all flags
 * rather than toggling, so they can be called again at will. SetLocalState is the switch between
 * avatar and local owner, run at creation, on client start and stop, and when ownership changes. A
 * flag has to be stored before its refresh, since MayWalk and MayAct are read inside it.
 */
#include "game/session/player/PlayerControls.h"

#include "engine/audio/AudioListener.h"
#include "engine/core/Log.h"
#include "engine/net/NetworkTransform.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Objects.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/cameras/VehicleCameraController.h"
#include "game/characters/input/DevelopmentTouchProbe.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/vehicles/VehicleHUD.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/characters/vehicles/VehicleSpawner.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/WorldMap.h"
#include "game/world/graphics/CityGraphics.h"
#include "game/world/graphics/CityGraphicsCamera.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

constexpr float CityFieldOfView = 58;

/// Parts may be missing from a faulty template, and go one by one when a scene is torn down.
void Enable(const Ref<Component>& part, bool on)
{
    if (part)
        part->SetEnabled(on);
}

/// A finger that is down when the control changes hands must not keep steering.
template <class Control>
void ResetAndEnable(const Ref<Control>& control, bool on)
{
    if (control)
        control->ResetInput();
    Enable(control, on);
}

} // namespace

void PlayerControls::SetInventoryOpen(bool open)
{
    // On an avatar an open request is stored as closed, so a panel flag cannot wait there and
    // block the player after ownership arrives.
    inventoryOpen = open && localOwnerActive;
    RefreshLookArea();
    RefreshActions();
}

void PlayerControls::SetDebugViewing(bool viewing)
{
    debugViewing = viewing;
    RefreshActions();
}

void PlayerControls::SetRoleDetained(bool detained)
{
    if (std::exchange(roleDetained, detained) != detained)
        RefreshActions();
}

void PlayerControls::SetStreamingBlocked(bool blocked)
{
    // An unchanged value stops here, which avoids resetting the look area and joystick under the
    // player's finger.
    if (std::exchange(streamingBlocked, blocked) == blocked)
        return;
    RefreshBodies();
    RefreshLookArea();
    RefreshActions();
}

void PlayerControls::SetSeat(const Ref<VehicleSeat>& next)
{
    const bool takingSeat = static_cast<bool>(next);
    // Comparing the references is not enough. When the vehicle is destroyed, `seat` already reads
    // as empty and equals an empty `next`, but `seated` is still true, so the call must go on to
    // restore the colliders and the cameras.
    if ((next == seat && takingSeat == seated) ||
        (takingSeat && (player->InBus() || player->InMetroRide())))
        return;

    // Moving straight from one seat to another must not suspend again: the second pass would
    // record every collider as disabled, and Restore, which applies entries in order, would leave
    // them off.
    if (takingSeat && !seated)
        collidersWhileSeated.Suspend<Collider>(Object());
    else if (!takingSeat)
        collidersWhileSeated.Restore();
    seat = next;
    seated = takingSeat;
    // Both fields are assigned first because SwitchToSeat and RefreshFigure read them. An avatar
    // skips the camera and input work but still hides its figure.
    if (localOwnerActive)
        SwitchToSeat();
    RefreshFigure();
    OnTransportChanged();
}

void PlayerControls::OnTransportChanged()
{
    // On a seat or a ride the player is carried, so its own position stops synchronizing until it
    // is on foot again.
    if (const Ref<NetworkTransform> sync = Get<NetworkTransform>())
        sync->SetSynchronizing(!player->InTransport());
    RefreshBodies();
    RefreshActions();
}

void PlayerControls::OnCreated()
{
    player = Get<NetworkPlayer>();
    if (player->localCamera)
        cameraParent = player->localCamera->Object().Parent();
    if (player->health)
        player->health->LifeStateChanged.Subscribe(*this, &PlayerControls::RefreshActions);
    if (const Ref<NetworkWardrobe> wardrobe = Get<NetworkWardrobe>())
        wardrobe->Dressed.Subscribe(*this, [this] {
            // Dressing can bring in new pieces that are not yet forced off, so a seated player's
            // figure is hidden again.
            if (seated)
                RefreshFigure();
        });
    // Starts as an avatar, with the local parts off, until the client start or an ownership change
    // says otherwise.
    SetLocalState(false);
    if (!IsConfigured())
        Log::Error("NetworkPlayer: назначьте все ссылки на компоненты в шаблоне игрока.");
}

void PlayerControls::OnDestroyed()
{
    // While the player is the local owner the camera has no parent, so destroying the player's
    // object would leave it in the scene. A camera still under the player goes with it.
    if (player && player->localCamera && !player->localCamera->Object().IsUnder(Object())) {
        player->localCamera->Object().SetActive(false);
        player->localCamera->Object().Destroy();
    }
}

void PlayerControls::OnServerStarted()
{
    const Ref<WorldChunkStreamer> streamer = WorldChunkStreamer::Active();
    const Ref<Walker>& walker = player->characterController;
    // The extra body is made only where the active streamer has a vehicle spawner beside it;
    // elsewhere the reference stays empty and Enable skips it.
    if (!streamer || !streamer->Get<VehicleSpawner>() || !walker)
        return;

    SceneObject& body = Object().CreateChild("ServerVehiclePlayerCollision");
    body.SetLayer(Layers::Player);
    serverVehicleCollision = body.Add<CapsuleCollider>();
    serverVehicleCollision->SetCenter(walker->Center());
    serverVehicleCollision->SetHeight(walker->Height());
    serverVehicleCollision->SetRadius(walker->Radius());
    // The capsule copies the walker's shape and sits on the same player, so without this exemption
    // the two would collide with each other.
    Physics::SetPairIgnored(*serverVehicleCollision, *walker, true);
}

void PlayerControls::OnServerStopped()
{
    if (serverVehicleCollision)
        serverVehicleCollision->Object().Destroy();
}

bool PlayerControls::IsConfigured() const
{
    return player->motor && player->characterController && player->cameraController &&
           player->localCamera && player->localAudioListener && player->localUI &&
           player->joystick && player->lookArea;
}

bool PlayerControls::MayWalk() const
{
    // Detention by a role is deliberately absent: MayAct adds it, and RefreshActions needs the
    // answer without it to let a prisoner walk.
    return localOwnerActive && !inventoryOpen && !streamingBlocked && !debugViewing &&
           !player->InTransport() && player->health && player->health->IsAlive();
}

void PlayerControls::SetLocalState(bool active)
{
    // Stored first because everything below reads it. A template with a required reference missing
    // never becomes a local owner, so code behind this flag may use those eight references
    // unchecked.
    localOwnerActive = active && IsConfigured();
    if (!localOwnerActive) {
        inventoryOpen = false;
        if (const auto driving = Get<VehicleInputController>())
            driving->Bind(nullptr);
    }

    SwitchCamera();
    if (player->localUI)
        player->localUI->SetActive(localOwnerActive);
    if (localOwnerActive)
        DevelopmentTouchProbe::Install(*player->localUI);
    RefreshBodies();
    RefreshLookArea();
    RefreshActions();

    if (const Ref<WorldChunkStreamer> streamer = WorldChunkStreamer::Active()) {
        if (localOwnerActive)
            streamer->BindOwner(*player);
        else
            streamer->ForgetOwner(*player);
    }
}

void PlayerControls::SwitchCamera()
{
    // Both go off before the early returns, so an avatar or a player without a camera keeps them
    // off; only the end of the method turns them on.
    Enable(player->localAudioListener, false);
    Enable(player->cameraController, false);
    const Ref<Camera>& camera = player->localCamera;
    if (!camera)
        return;

    // The owner's camera stands alone, so that it does not turn with the body.
    camera->Object().SetParent(localOwnerActive ? nullptr : cameraParent);
    camera->Object().SetActive(localOwnerActive);
    camera->SetEnabled(localOwnerActive);
    if (!localOwnerActive) {
        Enable(camera->Get<VehicleCameraController>(), false);
        return;
    }

    if (const auto map = Objects::FindFirst<WorldMap>(); map && map->kulSharif) {
        camera->farClip = CityGraphics::TopDownDrawDistance();
        camera->clear = CameraClear::Sky;
        camera->occlusionCulling = true;
        camera->fieldOfView = CityFieldOfView;
        camera->Object().GetOrAdd<CityGraphicsCamera>();
        player->cameraController->ConfigureCityView();
    }
    Enable(player->cameraController, !player->topDownView);
    Enable(player->localAudioListener, true);
}

void PlayerControls::SwitchToSeat()
{
    // Listeners hear of the departure before the input and cameras are switched to the vehicle.
    // Leaving a seat raises only DrivingChanged.
    if (seated)
        player->Departing.Raise();
    player->DrivingChanged.Raise(seated);
    auto& input = Object().GetOrAdd<VehicleInputController>();
    input.Bind(seat);
    player->joystick->Object().SetActive(!seated);
    RefreshLookArea();

    auto& drivingCamera = player->localCamera->Object().GetOrAdd<VehicleCameraController>();
    // At most one of the two cameras is enabled here, and neither when a top-down view is set.
    drivingCamera.SetEnabled(seated && !player->topDownView);
    player->cameraController->SetEnabled(!seated && !player->topDownView);
    if (seated) {
        drivingCamera.Bind(seat, input.HUD()->Look);
    } else {
        player->cameraController->ResetView();
        // Walking resumes from a reset view, blended from where the picture is now instead of
        // cutting to it.
        player->cameraController->BlendFromCurrent();
    }
}

void PlayerControls::RefreshFigure()
{
    // The seat shows a figure of its own. Which pieces are enabled is the wardrobe's business.
    for (const Ref<Renderer>& piece : Object().GetAllInChildren<Renderer>(Inactive::Include))
        piece->forceOff = seated;
}

void PlayerControls::RefreshBodies()
{
    const bool onFoot = !player->InTransport();
    // The two bodies exclude each other. On foot, the local owner uses the walker and anyone
    // else's copy on the server uses the capsule; in transport both are off. Blocked streaming
    // switches off the walker alone.
    Enable(player->characterController, localOwnerActive && onFoot && !streamingBlocked);
    Enable(serverVehicleCollision, !localOwnerActive && onFoot);
}

void PlayerControls::RefreshLookArea()
{
    ResetAndEnable(player->lookArea,
                   localOwnerActive && !inventoryOpen && !streamingBlocked && !seated);
}

void PlayerControls::RefreshActions()
{
    // A prisoner walks about the prison but uses nothing; the free camera borrows the joystick.
    const Ref<NetworkCityRole> role = Get<NetworkCityRole>();
    // For a detained prisoner on foot MayAct is false but MayWalk is true, so the motor and
    // joystick run while the interactor stays off.
    const bool walks = MayAct() || (MayWalk() && role && role->InPrison());
    if (player->motor)
        player->motor->SetLocalControl(walks);
    ResetAndEnable(player->joystick, walks || debugViewing);
    Enable(player->interactor, MayAct());
}

} // namespace Zolvan

/*
 * Assembles a player's scene object in stages. `AddCore` and `AddCamera` create the central
 * components and store them in the fields of `NetworkPlayer`; the body, conflict, economy, sound
 * and interface builders then add their parts to the same root; `Connect` finds some of those
 * parts and fills in the remaining links. The stages share that one `NetworkPlayer`, and the later
 * ones follow links that the earlier ones have set, so their order matters.
 */
#include "content/session/PlayerTemplate.h"

#include "content/conflict/PlayerConflict.h"
#include "content/economy/PlayerEconomy.h"
#include "content/people/People.h"
#include "content/session/SessionContent.h"
#include "content/sound/CitySounds.h"
#include "engine/audio/AudioListener.h"
#include "engine/net/NetworkTransform.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "game/characters/cameras/ComicOutlineEffect.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/cameras/VehicleCameraController.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/input/TouchLookArea.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/characters/vehicles/VehicleInputController.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/DedicatedServer.h"
#include "game/shared/Layers.h"
#include "hud/OwnerInterface.h"
#include "hud/views/ConflictViews.h"
#include "hud/views/PlayerViews.h"

namespace Zolvan {
namespace {

/// The player and the progression come first: others ask them things as they are created.
NetworkPlayer& AddCore(SceneObject& root)
{
    root.SetLayer(Layers::Player);
    root.Add<NetworkObject>().templateName = PlayerTemplateName;
    root.Add<NetworkTransform>().authority = NetworkTransform::Authority::Owner;

    NetworkPlayer& player = root.Add<NetworkPlayer>();
    root.Add<NetworkProgression>();
    root.Add<NetworkIdentity>();
    root.Add<NetworkWallet>();
    player.interactor = root.Add<PlayerInteractor>();

    player.characterController = root.Add<Walker>();
    player.characterController->SetRadius(0.3f);
    player.characterController->SetHeight(1.8f);
    // The centre is half the height of 1.8, so the shape spans y 0 to 1.8 and its bottom meets the
    // object's origin at the feet. Change the two together.
    player.characterController->SetCenter({0, 0.9, 0});
    player.motor = root.Add<PlayerMotor>();
    root.Add<PlayerSwimming>();
    root.Add<VehicleInputController>();
    return player;
}

// Needs `motor` and `interactor` from `AddCore`, because both are given their camera here.
void AddCamera(NetworkPlayer& player)
{
    SceneObject& root = player.Object();
    SceneObject& rig = root.CreateChild("PlayerCamera", {0, 2.5, -3.9});
    rig.SetLayer(Layers::Default);
    player.localCamera = rig.Add<Camera>();
    player.localAudioListener = rig.Add<AudioListener>();

    ThirdPersonCamera& orbit = rig.Add<ThirdPersonCamera>();
    // The orbit follows this child at 1.5 m instead of the root at the feet, so the pivot needs no
    // offset of its own.
    orbit.target = root.CreateChild("CameraTarget", {0, 1.5, 0});
    orbit.pivotOffset = Vec3::Zero;
    // Masking to the environment layer keeps the player, who is on another layer, from counting as
    // an obstacle to their own camera.
    orbit.obstacleMask = Layers::Mask(Layers::Environment);
    player.cameraController = orbit;
    // Two controllers share one rig. The vehicle one starts disabled so that they do not both
    // steer it.
    rig.Add<VehicleCameraController>().SetEnabled(false);
    rig.Add<ComicOutlineEffect>();

    player.motor->cameraTransform = rig;
    player.interactor->localCamera = player.localCamera;
}

/// Joins the core to what the other subsystems have added.
void Connect(NetworkPlayer& player)
{
    const SceneObject& root = player.Object();
    player.health = root.Get<NetworkHealth>();
    player.localUI = root.Find("LocalUI");
    // Inactive children are included, so a control that starts hidden is still linked.
    player.joystick = root.GetInChildren<MobileJoystick>(Inactive::Include);
    player.lookArea = root.GetInChildren<TouchLookArea>(Inactive::Include);
    player.motor->movementInput = player.joystick;
    player.cameraController->lookInput = player.lookArea;
    player.interactor->health = player.health;
    player.interactor->view = root.GetInChildren<InteractionView>(Inactive::Include);
}

} // namespace

void BuildPlayer(SceneObject& root)
{
    NetworkPlayer& player = AddCore(root);
    AddCamera(player);

    AddBodyToPlayer(root);

    AddConflictToPlayer(root);

    AddEconomyToPlayer(root);
    AddCitySoundscape(root);

    SceneObject& canvas = AddOwnerInterface(root);
    // The interface itself is built on a dedicated server too; what is left out there is the
    // conflict and economy views.
    if (!IsDedicatedServer()) {
        AddConflictViews(root, canvas);
        AddEconomyViews(root, canvas);
    }

    // Comes last because its lookups find what is on the root at this moment, and nothing repeats
    // them here for parts added later.
    Connect(player);
}

} // namespace Zolvan

/*
 * Sets up a small studio under a scene object: a figure from the look catalog with its arms at
 * rest, a camera that draws only the portrait layer into a texture, and a light kept to the same
 * layer. The constructor leaves the rig hidden. Dress puts a profile on the figure, SetShown
 * switches the rig and its camera together, and Picture hands out the texture that the camera
 * draws to.
 */
#include "hud/panels/CharacterPortrait.h"

#include "engine/render/Camera.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/characters/appearance/CharacterLookCatalog.h"
#include "game/shared/Layers.h"
#include "hud/panels/CharacterPortraitLight.h"

namespace Zolvan {
namespace {

constexpr Vec3 Studio{0, -80, 0};
constexpr int Samples = 2;

struct JointPose {
    const char* path;
    Vec3 degrees;
};

// Degrees for each joint, mirrored between left and right by the sign of z. An elbow hangs under
// its arm, so its bend adds to the arm's. A path that the model lacks is skipped.
constexpr JointPose RestingArms[] = {
    {"leftArm", {-3, 0, -5}},
    {"rightArm", {-3, 0, 5}},
    {"leftArm/Elbow", {-12, 0, 0}},
    {"rightArm/Elbow", {-12, 0, 0}},
};

} // namespace

CharacterPortrait::CharacterPortrait(SceneObject& root,
                                     std::shared_ptr<const CharacterLookCatalog> catalog)
    : catalog(std::move(catalog)), root(root)
{
    root.SetPosition(Studio);
    model = this->catalog->preview->InstantiateUnder(root);
    model->SetName("Model");
    for (const JointPose& joint : RestingArms)
        if (const auto object = model->Find(joint.path))
            object->SetLocalRotation(Quat::Euler(joint.degrees));

    SceneObject& eye = root.CreateChild("PortraitCamera", {0.25f, 1.02f, 3.7f});
    // LookAt takes a point in the world, unlike the child position above, so Studio is added: the
    // eye aims at y = -80 + 0.95 = -79.05.
    eye.LookAt(Studio + Vec3::Up * 0.95f);
    camera = eye.Add<Camera>();
    camera->fieldOfView = 32;
    camera->farClip = 10;
    camera->layerMask = Layers::Mask(Layers::Portrait);
    camera->clear = CameraClear::SolidColor;
    camera->background = {0.09f, 0.13f, 0.17f};
    camera->target = Texture::CreateTarget("CharacterPortrait", Width, Height, Samples);
    eye.Add<CharacterPortraitLight>();

    Light& light = root.CreateChild("PortraitLight", {1, 2, 2}).Add<Light>();
    light.range = 8;
    light.intensity = 0.75f;
    light.layerMask = Layers::Mask(Layers::Portrait);
    SetShown(false);
}

const std::shared_ptr<Texture>& CharacterPortrait::Picture() const
{
    return camera->target;
}

void CharacterPortrait::SetShown(bool shown)
{
    // The rig is a root of the scene, and may be gone before the HUD is.
    if (!root)
        return;
    root->SetActive(shown);
    camera->SetEnabled(shown);
}

/// Dressing may add parts, so the model is made fit for the studio each time.
void CharacterPortrait::Dress(const CharacterProfile& profile)
{
    catalog->Apply(*model, profile);
    model->SetLayerWithChildren(Layers::Portrait);
    // Inactive parts are included because the figure may be dressed while the rig is hidden.
    for (const auto& group : model->GetAllInChildren<DetailGroup>(Inactive::Include))
        group->ForceLevel(0);
    for (const auto& renderer : model->GetAllInChildren<Renderer>(Inactive::Include))
        renderer->castShadows = renderer->receiveShadows = false;
}

} // namespace Zolvan

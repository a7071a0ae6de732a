/*
 * Puts an outline material on the camera as its post effect and keeps a shader global for the mall
 * fill. `Apply` follows the settings and records in `draw` whether lines are wanted;
 * `PreparePicture` then decides before each picture whether they are shown.
 */
#include "game/characters/cameras/ComicOutlineEffect.h"

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "game/economy/lifestyle/CityVenue.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/graphics/CityGraphics.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {

namespace {

constexpr std::string_view MallFill = "_ZolvanMallFill";

bool OwnerInMall()
{
    const auto owner = WorldChunkStreamer::ActiveOwner();
    const auto lifestyle = owner ? owner->Get<NetworkLifestyle>() : nullptr;
    const CityVenue* venue = lifestyle ? lifestyle->Current() : nullptr;
    return venue && venue->IsMall() && venue->Contains(owner->Position());
}

} // namespace

void ComicOutlineEffect::Apply()
{
    const bool wanted = CityGraphics::Outlines();
    // Created once, when first wanted. If the shader is missing or unsupported the material stays
    // empty, nothing is drawn, and the next call tries again.
    if (wanted && !material) {
        const Shader* shader = Shader::Find(Shaders::ComicOutline);
        if (shader && shader->Supported())
            material = std::make_shared<Material>("ComicOutline", *shader);
    }
    SetDrawing(wanted && material);
}

void ComicOutlineEffect::OnEnabled()
{
    view = Require<Camera>();
    view->BeforeDraw.Subscribe(*this, &ComicOutlineEffect::PreparePicture);
    CityGraphics::Changed().Subscribe(*this, &ComicOutlineEffect::Apply);
    Apply();
}

void ComicOutlineEffect::OnDisabled()
{
    // The global outlives this component, so it is reset even when there is no camera.
    ShaderGlobals().SetFloat(MallFill, 0);
    CityGraphics::Changed().Unsubscribe(*this);
    if (!view)
        return;
    view->BeforeDraw.Unsubscribe(*this);
    SetDrawing(false);
}

void ComicOutlineEffect::SetDrawing(bool drawing)
{
    draw = drawing;
    view->postEffect = draw ? material : nullptr;
    // Depth and normals that were already on belong to someone else, and are left on when drawing
    // stops.
    if (draw && !view->depthAndNormals)
        view->depthAndNormals = addedNormals = true;
    else if (!draw && addedNormals)
        view->depthAndNormals = addedNormals = false;
}

void ComicOutlineEffect::PreparePicture()
{
    const bool inMall = OwnerInMall();
    ShaderGlobals().SetFloat(MallFill, inMall ? 1 : 0);
    // The owner can enter or leave a mall without any change of settings, so this is checked for
    // each picture. `draw` stays as it is, and the lines return outside.
    view->postEffect = draw && !inMall ? material : nullptr;
}

} // namespace Zolvan

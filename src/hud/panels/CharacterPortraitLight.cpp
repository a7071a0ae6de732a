/*
 * Swaps one global shader value for the portrait's own just before its camera draws and puts the
 * old one back right after, so that the change does not reach draws outside that pair.
 */
#include "hud/panels/CharacterPortraitLight.h"

#include "engine/render/Camera.h"
#include "engine/render/PropertyBlock.h"

namespace Zolvan {
namespace {

constexpr std::string_view Fill = "_ZolvanMallFill";
constexpr float PortraitFill = 0.7f;

} // namespace

void CharacterPortraitLight::OnEnabled()
{
    Camera& camera = Require<Camera>();
    camera.BeforeDraw.Subscribe(*this, [this] {
        // Read anew for each draw, since the world's value may have changed since the last one.
        previous = ShaderGlobals().GetFloat(Fill);
        ShaderGlobals().SetFloat(Fill, PortraitFill);
    });
    camera.AfterDraw.Subscribe(*this, [this] { ShaderGlobals().SetFloat(Fill, previous); });
}

void CharacterPortraitLight::OnDisabled()
{
    if (const Ref<Camera> camera = Get<Camera>()) {
        camera->BeforeDraw.Unsubscribe(*this);
        camera->AfterDraw.Unsubscribe(*this);
    }
}

} // namespace Zolvan

/*
 * Turns a livery into the list of materials that vehicle meshes index by finish, and supplies the
 * lamp glasses, which are drawn apart from those meshes.
 */
#include "content/vehicles/VehiclePaint.h"

#include "content/kit/Materials.h"
#include <map>

namespace Zolvan {

namespace {

std::shared_ptr<Material> Paint(Color color, float gloss)
{
    static std::map<std::pair<uint32_t, float>, std::shared_ptr<Material>> paints;
    // Looking up a new key inserts a null pointer. Holding a reference to that entry lets the new
    // material be stored in place, so the next call with the same colour and gloss finds it.
    std::shared_ptr<Material>& paint = paints[{color.Packed(), gloss}];
    if (!paint) {
        paint = Material::Create(fmt::format("VehiclePaint{:08x}", color.Packed()),
                                 Shaders::VehicleComic, color);
        paint->SetFloat("_Glossiness", gloss);
    }
    return paint;
}

std::shared_ptr<Material> WindowGlass()
{
    static const auto glass = [] {
        auto material = Material::Create("VehicleGlass", Shaders::Standard,
                                         Color::Hex(0x1d3340).WithAlpha(0.6f));
        material->SetFloat("_Mode", 2);
        material->SetFloat("_TwoSided", 1);
        material->SetFloat("_Glossiness", 0.92f);
        return material;
    }();
    return glass;
}

} // namespace

MaterialList Livery::Materials() const
{
    // The order must be that of `Finish`, because `Use` turns its value into the slot number:
    // paint is 0 and glass is 4.
    return {Paint(paint, gloss), Paint(accent, gloss), Materials::Of(Surface::Matte),
            Materials::Of(Surface::Metal), WindowGlass()};
}

std::shared_ptr<Material> HeadlampGlass()
{
    return Materials::Named("VehicleHeadlamp", Color::Hex(0xe4edf2), 0.9f);
}

std::shared_ptr<Material> TailLampGlass()
{
    return Materials::Named("VehicleTailLamp", Color::Hex(0x9c1216), 0.9f);
}

std::shared_ptr<Material> BeaconGlass()
{
    return Materials::Named("VehicleBeacon", Color::Hex(0x14369c), 0.9f);
}

} // namespace Zolvan

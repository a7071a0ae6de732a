#include "game/economy/lifestyle/MallInteriorSite.h"

#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/WorldText.h"
#include "game/world/props/WorldSign.h"

namespace Zolvan {

void MallInteriorSite::OnCreated()
{
    if (!Graphics::Available())
        return;

    static const auto signMaterial = Material::Create("Mall physical signs", Shaders::WorldSign);
    for (const Ref<WorldText>& sign : Object().GetAllInChildren<WorldText>(Inactive::Include)) {
        sign->SetMainMaterial(signMaterial);
        sign->Object().GetOrAdd<WorldSign>().RefreshAtlas();
    }
}

} // namespace Zolvan

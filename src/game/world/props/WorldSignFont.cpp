/*
 * Gives its font to the text of the scenes already present, then to that of each scene as it
 * loads. Without a font it does nothing.
 */
#include "game/world/props/WorldSignFont.h"

#include "engine/render/WorldText.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Scenes.h"
#include "game/world/props/WorldSign.h"

namespace Zolvan {

void WorldSignFont::OnCreated()
{
    if (!signs)
        return;
    for (const Ref<Scene>& scene : Scenes::All())
        Scan(*scene);
    Scenes::Loaded().Subscribe(*this, &WorldSignFont::Scan);
}

void WorldSignFont::Scan(Scene& scene)
{
    for (WorldText& text : Objects::Each<WorldText>(Inactive::Include)) {
        if (&text.Object().GetScene() != &scene)
            continue;
        text.font = signs;
        // The sign may have bound the atlas of its former font, so it must bind again.
        if (const Ref<WorldSign> sign = text.Get<WorldSign>())
            sign->RefreshAtlas();
    }
}

} // namespace Zolvan

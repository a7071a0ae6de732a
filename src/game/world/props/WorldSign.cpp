/*
 * Puts the font's atlas into the text's own properties, taking the default font where none is set.
 */
#include "game/world/props/WorldSign.h"

#include "engine/render/WorldText.h"
#include "engine/ui/text/Font.h"

namespace Zolvan {

void WorldSign::RefreshAtlas()
{
    if (const Ref<WorldText> sign = Get<WorldText>())
        sign->Properties().SetTexture("_MainTex",
                                      (sign->font ? sign->font : Font::Default())->Atlas());
}

} // namespace Zolvan

/*
 * Trades a figure's plain renderers for new ones in its DetailGroup. Both functions edit a copy of
 * the levels and hand it back with SetLevels, since changing the copy alone leaves the group as it
 * was.
 */
#include "game/characters/appearance/FigureDetail.h"

#include "engine/render/DetailGroup.h"
#include "engine/render/Renderer.h"

#include <algorithm>

namespace Zolvan::FigureDetail {

void Retire(SceneObject& figure, std::span<const Ref<Renderer>> pieces)
{
    for (const Ref<Renderer>& piece : pieces)
        piece->SetEnabled(false);

    const Ref<DetailGroup> group = figure.Get<DetailGroup>();
    if (!group)
        return;
    std::vector<DetailLevel> levels = group->Levels();
    for (DetailLevel& level : levels)
        std::erase_if(level.renderers, [&](const Ref<Renderer>& renderer) {
            return std::ranges::find(pieces, renderer) != pieces.end();
        });
    group->SetLevels(std::move(levels));
}

void Install(SceneObject& figure, const Renderers& renderers)
{
    const Ref<DetailGroup> group = figure.Get<DetailGroup>();
    if (!group) {
        for (size_t level = 1; level < LevelCount; ++level)
            renderers[level]->SetEnabled(false);
        return;
    }
    std::vector<DetailLevel> levels = group->Levels();
    // A group with more levels repeats the coarsest renderer: with five levels, 2, 3 and 4 all get
    // renderers[2].
    for (size_t level = 0; level < levels.size(); ++level)
        levels[level].renderers.push_back(renderers[std::min(level, LevelCount - 1)]);
    group->SetLevels(std::move(levels));
}

} // namespace Zolvan::FigureDetail

/*
 * Polls the active climate about once a second and enables the jets outside winter. Without a
 * climate the renderer keeps the state it has.
 */
#include "game/world/props/SeasonalFountain.h"

#include "engine/render/Renderer.h"
#include "game/world/environment/WorldClimate.h"

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 1;

} // namespace

void SeasonalFountain::Refresh(const Ref<WorldClimate>& climate)
{
    if (jets && climate)
        jets->SetEnabled(climate->Current().season != WorldSeason::Winter);
}

void SeasonalFountain::OnFrame()
{
    if (!nextUpdate.TryStart(RefreshSeconds))
        return;
    Refresh(WorldClimate::Active());
}

} // namespace Zolvan

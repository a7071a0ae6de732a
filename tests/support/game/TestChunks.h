/*
 * Builds small flat chunks for streaming tests and attaches a streamer with one such chunk to the
 * world map. StreamTheRoom needs a loaded WorldMap and a player to bind.
 */
#pragma once

#include "engine/scene/Objects.h"
#include "engine/scene/Scenes.h"
#include "game/world/WorldMap.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "support/Obstacles.h"

namespace Zolvan {

/// A flat chunk, 100 m square around that x, whose scene holds its ground.
inline WorldChunkDefinition TestChunk(const std::string& name, float x)
{
    const std::string id = "Chunk_Test_" + name;
    // The path includes x because the registered scene captures it: the same name at another x
    // must not find the earlier ground.
    const std::string scenePath = fmt::format("{}_{}", id, x);
    if (!Scenes::IsRegistered(scenePath)) {
        Scenes::Register(scenePath, [x](ScenePlan& plan) {
            plan.Add([x](Scene& scene) {
                AddBox({x, -1, 0}, {100, 2, 100}).Object().MoveToScene(scene);
            });
        });
    }
    return {.id = id,
            .scenePath = scenePath,
            .bounds = Bounds::Around({x, 0, 0}, Vec3::One * 100),
            .safePoint = {x, 0, 0}};
}

/// The cards wait for a streamer.
inline void StreamTheRoom(NetworkPlayer& player)
{
    Ref<WorldChunkStreamer> streamer;
    {
        // The manifest is assigned while the hold lasts, so it is in place before the hold ends
        // and BindOwner runs.
        const ActivationHold hold;
        streamer = Objects::FindOnly<WorldMap>().Object().Add<WorldChunkStreamer>();
        streamer->manifest =
            std::make_shared<WorldChunkManifest>(WorldChunkManifest{{TestChunk("Far", 9000)}});
    }
    streamer->BindOwner(player);
}

} // namespace Zolvan

#pragma once

#include "content/Content.h"
#include "content/city/CityChunks.h"
#include "content/city/CityMap.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/shared/Layers.h"
#include "game/world/streaming/WorldChunkManifest.h"
#include "support/EngineTest.h"

#include <fmt/format.h>

namespace Zolvan {

/// The real city with no network. No frame runs: chunks come in as the test asks for them.
class CityTest : public EngineTest {
protected:
    static constexpr uint32_t Environment = Layers::Mask(Layers::Environment);

    CityTest()
    {
        RegisterContent();
        Scenes::LoadNow(CityMap::SceneName);
    }

    /// Loads what the streamer would have in before it lets a player move there.
    static void LoadAt(Vec3 point)
    {
        const auto manifest = CityManifest();
        const float reach = manifest->safetyDistance;
        for (const WorldChunkDefinition& chunk : manifest->chunks) {
            const bool wanted = chunk.required || chunk.DistanceSquaredTo(point) <= reach * reach;
            if (wanted && !Scenes::Find(chunk.id))
                Scenes::LoadNow(chunk.id);
        }
    }

    /// The name of the first thing that a ray meets, or nothing.
    static std::string FirstHit(Vec3 from, Vec3 direction, float distance)
    {
        LoadAt(from);
        const auto hit = Physics::Raycast(from, direction, distance, Environment);
        return hit ? hit->collider->Object().Name() : "";
    }

    static std::string Shown(Vec3 point)
    {
        return fmt::format("({}, {}, {})", point.x, point.y, point.z);
    }
};

} // namespace Zolvan

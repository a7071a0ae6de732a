#pragma once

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

#include <string>
#include <vector>

namespace Zolvan {

/// The real city with no network. No frame runs: chunks come in as the test asks for them.
class CityTest : public EngineTest {
protected:
    static constexpr uint32_t Environment = Layers::Mask(Layers::Environment);

    CityTest();

    /// Loads what the streamer would have in before it lets a player move there.
    static void LoadAt(Vec3 point);
    static void LoadNamedChunks();

    /// The name of the first thing that a ray meets, or nothing.
    static std::string FirstHit(Vec3 from, Vec3 direction, float distance);
    static std::string Shown(Vec3 point);

    /// A teleport there finds ground at about that height, and room.
    static void ExpectStand(Vec3 point, const std::string& what = "");
    static void ExpectStands(Vec3 origin, std::initializer_list<Vec3> offsets,
                             const std::string& what);

    /// Nothing solid is between the two points at the height of a chest.
    static void ExpectClearLine(Vec3 from, Vec3 to);

    /// Drags a walker in straight lines, with room at its shoulders, and tells where it ends.
    static Vec3 ExpectWalk(Vec3 start, const std::vector<Vec2>& path);

    /// The ground is level, and free to the height of a van.
    static void ExpectCorridor(Vec3 from, Vec3 to, float width);
};

} // namespace Zolvan

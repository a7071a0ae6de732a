/*
 * Assembles a drawable car in the scene from a shape and a livery. AddTo takes the shape's meshes
 * from a cache, adds a body for each detail level, then lamps and wheels, and finally puts bodies
 * and wheels into one DetailGroup so that they switch together. Lamps and beacons stay outside the
 * group and are returned as renderers for the caller to work with. Meshes are shared between cars,
 * while the scene objects belong to each car.
 */
#include "content/vehicles/CarModel.h"

#include "content/kit/Kit.h"
#include "content/vehicles/CarBody.h"
#include "content/vehicles/WheelModel.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include <array>
#include <map>

namespace Zolvan {

namespace {

// One threshold for each level, finest first. The length of this list also sets how many bodies
// are built.
constexpr std::array LevelHeights{0.13f, 0.04f, 0.0f};
constexpr int Sides[] = {-1, 1};

// Wheels have one mesh fewer than bodies, as the two coarser levels share one.
struct CarMeshes {
    std::array<std::shared_ptr<Mesh>, LevelHeights.size()> body;
    std::array<std::shared_ptr<Mesh>, 2> wheel;
};

Bounds BoundsOf(const CarShape& shape)
{
    const Vec3 high{shape.halfWidth, shape.loadHeight.value_or(shape.cabin.height), shape.Nose()};
    // Room for parts that reach beyond the body, such as spare wheels, bars and fans. A fitting
    // that sticks out further needs a larger margin here.
    constexpr Vec3 Fittings{0.5, 0.8, 0.3};
    return {Vec3{-shape.halfWidth, 0, shape.Tail()} - Fittings.Flat(), high + Fittings};
}

const CarMeshes& MeshesOf(const CarShape& shape)
{
    // Keyed by address, not by content: a shape must outlive its entry and stay unchanged, or
    // later cars get stale meshes. References into a map survive later insertions, so the one
    // returned stays valid.
    static std::map<const CarShape*, CarMeshes> known;
    const auto [entry, isNew] = known.try_emplace(&shape);
    CarMeshes& meshes = entry->second;
    if (!isNew)
        return meshes;

    for (int level = 0; level < int(meshes.body.size()); ++level) {
        meshes.body[level] =
            Kit::MakeMesh(fmt::format("{}Body_LOD{}", shape.name, level), BoundsOf(shape),
                          [&shape, level](MeshBuilder& mesh) { DrawCarBody(mesh, shape, level); });
    }
    const WheelModel wheel = shape.rugged ? WheelModel{shape.wheelRadius, shape.WheelWidth(), 0.55f,
                                                       8, VehicleTints::DarkSteel}
                                          : WheelModel{shape.wheelRadius, shape.WheelWidth()};
    for (const int level : {0, 1}) {
        meshes.wheel[level] =
            Kit::MakeMesh(fmt::format("{}Wheel_LOD{}", shape.name, level),
                          [=](MeshBuilder& mesh) { wheel.Draw(mesh, level == 0); });
    }
    return meshes;
}

std::vector<Ref<Renderer>> AddLamps(SceneObject& root, const CarShape& shape, int end)
{
    static const auto wide = Kit::MakeMesh("WideLamp", [](MeshBuilder& mesh) {
        mesh.BevelBox({}, {0.34f, 0.115f, 0.14f}, 0.035f);
    });
    static const auto round = Kit::MakeMesh("RoundLamp", [](MeshBuilder& mesh) {
        mesh.Ellipsoid({}, {0.105f, 0.105f, 0.07f});
    });
    const bool front = end > 0;
    std::vector<Ref<Renderer>> lamps;
    for (const int side : Sides) {
        // Lamps are sunk 0.02 into the body, and `end` makes that inwards at both nose and tail.
        // Round headlamps are left where the shape puts them.
        const Vec3 place = shape.Lamp(end) * Vec3{side, 1, 1} -
                           Vec3::Forward * (shape.roundLamps && front ? 0 : 0.02f * end);
        // The product of the signs turns the lamps symmetrically: with a roundness of 1, the right
        // headlamp gets 6 and the left one -6, and at the tail the signs swap.
        lamps.emplace_back(Kit::AddMesh(
            root, front ? "Headlamp" : "TailLamp", front && shape.roundLamps ? round : wide,
            {front ? HeadlampGlass() : TailLampGlass()}, place, 6 * shape.roundness * side * end));
        lamps.back()->castShadows = false;
    }
    return lamps;
}

/// On the cabin's roof, or on the front of a load that would hide them from behind.
Vec3 BeaconPlace(const CarShape& shape)
{
    constexpr float BeaconHeight = 0.18f;
    // With a cabin of 1.5, a load of 1.6 leaves the beacons on the cabin, since they rise above it
    // to 1.68, while a load of 2 moves them onto itself. A shape without a load counts as 0 and
    // never reaches the dereference.
    if (shape.loadHeight.value_or(0) > shape.cabin.height + BeaconHeight)
        return {0, *shape.loadHeight, shape.cabin.rearFoot - 0.3f};
    return {0, shape.cabin.height, shape.cabin.roofFront - 0.35f};
}

} // namespace

CarModel CarModel::AddTo(SceneObject& root, const CarShape& shape, const Livery& livery)
{
    const CarMeshes& meshes = MeshesOf(shape);
    const MaterialList materials = livery.Materials();
    std::vector<DetailLevel> levels;
    for (size_t level = 0; level < LevelHeights.size(); ++level) {
        levels.push_back({LevelHeights[level],
                          {Kit::AddMesh(root, fmt::format("Body_LOD{}", level), meshes.body[level],
                                        materials)}});
    }

    CarModel model{{}, AddLamps(root, shape, 1), AddLamps(root, shape, -1)};
    for (const float axle : shape.axles) {
        for (const int side : Sides) {
            SceneObject& wheel =
                root.CreateChild("WheelVisual", {side * (shape.halfWidth - shape.WheelWidth() / 2),
                                                 shape.wheelRadius, axle});
            levels[0].renderers.emplace_back(
                Kit::AddMesh(wheel, "LOD0", meshes.wheel[0], materials));
            levels[1].renderers.emplace_back(
                Kit::AddMesh(wheel, "LOD1", meshes.wheel[1], materials));
            // The coarsest level lists the same wheel renderer again instead of adding another
            // object.
            levels[2].renderers.push_back(levels[1].renderers.back());
            // The order is axle by axle as in the shape, with the left wheel before the right.
            model.wheels.emplace_back(wheel);
        }
    }

    auto& group = root.Add<DetailGroup>();
    // The list is moved away here, so this has to wait until all wheels are in it.
    group.SetLevels(std::move(levels));
    group.SetExtent(BoundsOf(shape).Center(), shape.Nose() - shape.Tail());
    return model;
}

std::vector<Ref<Renderer>> AddBeacons(SceneObject& root, const CarShape& shape)
{
    static const auto bar = Kit::MakeMesh("BeaconBar", [](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, VehicleTints::Plastic).Box({0, -0.02f, 0}, {1.1f, 0.09f, 0.2f});
        mesh.Use(Surface::Metal, VehicleTints::Steel)
            .BevelBox({0, 0.07f, 0}, {0.24f, 0.11f, 0.2f}, 0.02f);
    });
    static const auto lamp = Kit::MakeMesh("BeaconLamp", [](MeshBuilder& mesh) {
        mesh.BevelBox({0, 0.08f, 0}, {0.42f, 0.13f, 0.22f}, 0.04f);
    });

    const Vec3 place = BeaconPlace(shape) + Vec3::Up * 0.04f;
    Kit::AddMesh(root, "BeaconBar", bar, Materials::Palette(), place);
    std::vector<Ref<Renderer>> beacons;
    // Each lamp is 0.42 wide and so covers 0.13 to 0.55 from the middle: clear of the metal block,
    // which ends at 0.12, and flush with the end of the bar.
    for (const int side : Sides)
        beacons.emplace_back(Kit::AddMesh(root, "Beacon", lamp, {BeaconGlass()},
                                          place + Vec3::Right * (0.34f * side)));
    return beacons;
}

} // namespace Zolvan

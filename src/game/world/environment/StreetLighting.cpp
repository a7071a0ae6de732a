/*
 * Finds the lamps in city chunks as they load, and a few times a second moves a fixed pool of
 * lights to the nearest ones. A lamp is remembered as a reference with a local point, so its world
 * position is worked out afresh at a refresh and a destroyed lamp can be dropped. `OnStarted` must
 * have filled the pool before `LightAround` runs. A dedicated server switches the component off
 * before building any of this.
 */
#include "game/world/environment/StreetLighting.h"

#include "engine/physics/BoxCollider.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Primitives.h"
#include "engine/scene/Scenes.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/DedicatedServer.h"
#include "game/world/environment/ClimateGlobals.h"
#include "game/world/graphics/CityGraphics.h"
#include "game/world/streaming/WorldChunkStreamer.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 0.3;
/// The night amount at which the lamps come on.
constexpr float Dusk = 0.08f;
constexpr float Reach = 90;
constexpr float FullIntensity = 2.6f;

// In a lamp model's frame, or above the centre of a lamp's collision box.
constexpr Vec3 ModelLightPoint{0, 4.65f, 0};
constexpr Vec3 BulbPoint{0, 4.68f, 0};
constexpr Vec3 BulbScale{0.42f, 0.46f, 0.42f};
constexpr Vec3 AboveBoxCenter{0, 2.25f, 0};

} // namespace

int StreetLighting::ActiveLights() const
{
    return int(std::ranges::count_if(
        pool, [](const Ref<Light>& light) { return light && light->Enabled(); }));
}

void StreetLighting::LightAround(std::optional<Vec3> viewer)
{
    // Lamps and bulbs go when their chunk unloads. The dead ones must be removed first, since the
    // loop below uses `lamp` without a check.
    std::erase_if(anchors, [](const Anchor& anchor) { return !anchor.lamp; });
    std::erase_if(bulbs, [](const Ref<SceneObject>& bulb) { return !bulb; });

    const float night = ClimateGlobals::NightAmount();
    nearest.clear();
    // With no viewer or by day the loop does not run, so `nearest` stays empty and the lights are
    // switched off below.
    for (size_t i = 0; viewer && night >= Dusk && i < anchors.size(); ++i) {
        const Vec3 point = anchors[i].lamp->PointToWorld(anchors[i].localPoint);
        const auto distance = [&](Vec3 lamp) { return DistanceSquared(lamp, *viewer); };
        // Inserting in order keeps `nearest` sorted, closest first. Distances stay squared, so the
        // reach of 90 is compared as 8100.
        if (distance(point) < Reach * Reach)
            nearest.insert(std::ranges::upper_bound(nearest, distance(point), {}, distance), point);
    }

    // The budget is 3, 5 or 8 by the lighting level. It must not pass `PoolSize`, or the lamps
    // beyond it would get no light.
    const size_t lit = std::min<size_t>(nearest.size(), CityGraphics::RoadLightBudget());
    for (size_t i = 0; i < pool.size(); ++i) {
        pool[i]->SetEnabled(i < lit);
        if (i < lit) {
            pool[i]->Object().SetPosition(nearest[i]);
            // Lamps brighten with the dark: at the threshold of 0.08 the intensity is 2.6 * 0.08 =
            // 0.208.
            pool[i]->intensity = FullIntensity * night;
        }
    }
}

void StreetLighting::OnStarted()
{
    if (IsDedicatedServer())
        return SetEnabled(false);

    for (size_t i = 0; i < pool.size(); ++i) {
        auto& light = Object().CreateChild(fmt::format("RoadLight{}", i)).Add<Light>();
        light.range = 18;
        light.color = {1, 0.79f, 0.47f};
        light.intensity = FullIntensity;
        light.SetEnabled(false);
        pool[i] = light;
    }
    // Covers the scenes that are already loaded; the subscription below handles those that load
    // later.
    for (const Ref<Scene>& scene : Scenes::All())
        Scan(*scene);
    Scenes::Loaded().Subscribe(*this, &StreetLighting::Scan);
}

void StreetLighting::OnFrame()
{
    if (!next.TryStart(RefreshSeconds))
        return;
    const Ref<NetworkPlayer> player = WorldChunkStreamer::ActiveOwner();
    LightAround(player ? std::optional(player->Position()) : std::nullopt);
}

void StreetLighting::OnDestroyed()
{
    // The bulbs are children of the lamps, not of this object, so they would stay behind in the
    // scene if they were not destroyed here.
    for (const Ref<SceneObject>& bulb : bulbs) {
        if (bulb)
            bulb->Destroy();
    }
}

void StreetLighting::Scan(Scene& scene)
{
    if (!scene.IsLoaded() || !scene.Name().starts_with(WorldChunkManifest::ScenePrefix))
        return;
    for (SceneObject* root : scene.Roots())
        ScanBelow(*root);
}

void StreetLighting::ScanBelow(SceneObject& object)
{
    // Children come before the object itself, so a bulb added below is not visited and the list of
    // children does not grow while it is walked.
    for (SceneObject* child : object.Children())
        ScanBelow(*child);

    const std::string& name = object.Name();
    // The bracket admits copies such as "PF_Lamp(Clone)" but not other names that merely begin
    // with "PF_Lamp".
    if (name == "PF_Lamp" || name.starts_with("PF_Lamp(")) {
        anchors.push_back({object, ModelLightPoint});
        AddBulb(object);
    } else if (const auto box = name == "LampCollision" ? object.Get<BoxCollider>() : nullptr) {
        // A lamp known only by its collision box gets an anchor but no bulb.
        anchors.push_back({object, box->Center() + AboveBoxCenter});
    }
}

void StreetLighting::AddBulb(SceneObject& lamp)
{
    SceneObject& bulb = lamp.CreateChild("LampBulbGlow", BulbPoint);
    bulb.SetLocalScale(BulbScale);
    MeshRenderer::AddTo(bulb, Primitives::Sphere(), {bulbMaterial});
    bulbs.emplace_back(bulb);
}

} // namespace Zolvan

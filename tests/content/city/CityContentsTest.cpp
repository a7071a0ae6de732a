/*
 * Checks the city's content: the manifest of chunks, the objects and components in the scenes,
 * mesh bounds and the map atlas. The helpers pick objects by name prefix or count components by
 * kind, so a table or a list of numbers can state what a scene must hold. Other tests compare two
 * sources that must agree: a chunk with its second build, promised bounds with built ones, and
 * atlas places with the positions of things in the world. Many names and counts here are exact, so
 * they have to change along with the content.
 */
#include "CityTest.h"

#include "content/city/land/Convex.h"
#include "content/economy/Catalogs.h"
#include "content/kit/Surface.h"
#include "engine/core/Application.h"
#include "engine/core/Random.h"
#include "engine/net/NetworkObject.h"
#include "engine/physics/CollisionMesh.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Resources.h"
#include "game/characters/appearance/ClothingStand.h"
#include "game/characters/vehicles/VehicleSpawnPoint.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/conflict/health/NetworkDamageZone.h"
#include "game/conflict/incidents/CityDispatch.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/economy/business/BusinessEconomy.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/lifestyle/MallInteriorSite.h"
#include "game/economy/sport/CourtLighting.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/population/animals/CityAnimal.h"
#include "game/population/boats/RiverBoatTraffic.h"
#include "game/population/boats/RiverVessel.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/places/CityDestination.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/MetroLine.h"
#include "game/session/interaction/NetworkPickupSpawner.h"
#include "game/world/graphics/CityDecoration.h"
#include "game/world/props/CityClockHands.h"
#include "game/world/props/DamSite.h"
#include "game/world/props/SeasonalFountain.h"
#include "game/world/props/SuyumbikeLandmark.h"
#include "game/world/props/TandemSite.h"
#include "game/world/props/UniversitySite.h"
#include "game/world/sound/StreetMusicVolume.h"
#include "hud/map/CityMapAtlas.h"

#include <algorithm>
#include <set>

namespace Zolvan {
namespace {

class CityContents : public CityTest {
protected:
    // Looks under the first root of the scene and keeps what starts with the prefix. An empty
    // prefix keeps everything, which Fingerprint relies on. The order of the descendants is kept,
    // so at(0) is the first match among them.
    static std::vector<Ref<SceneObject>> Named(const Scene& scene, std::string_view prefix)
    {
        std::vector<Ref<SceneObject>> found = scene.Roots().front()->Descendants();
        std::erase_if(found,
                      [&](const auto& object) { return !object->Name().starts_with(prefix); });
        return found;
    }

    // A scene that is already there is used as it stands, so the many lookups in one chunk do not
    // build it again. A test that needs a fresh build calls LoadNow itself.
    static Scene& Loaded(std::string_view name)
    {
        const Ref<Scene> scene = Scenes::Find(name);
        return scene ? *scene : Scenes::LoadNow(name);
    }

    /// Every object's name and place, and every vertex that is seen or touched.
    static uint64_t Fingerprint(const Scene& scene)
    {
        std::string bytes;
        const auto add = [&](const std::vector<Vec3>& points) {
            // Points go in as raw bytes, so a difference in the last bit of a float counts.
            // Nothing is rounded.
            bytes.append(reinterpret_cast<const char*>(points.data()),
                         points.size() * sizeof(Vec3));
            // The text is replaced by the digits of its own hash after each list. It stays short
            // for a scene with many vertices, and each new hash still depends on all that came
            // before, including the order.
            bytes = std::to_string(Random::Hash(bytes));
        };
        for (const Ref<SceneObject>& object : Named(scene, "")) {
            bytes += object->Name();
            add({object->Position(), object->Forward()});
            if (const auto renderer = object->Get<MeshRenderer>())
                add(renderer->mesh->Data().positions);
            // Collider vertices are added on their own, since a collider may have another shape
            // than the mesh that is drawn.
            if (const auto collider = object->Get<MeshCollider>())
                add(collider->Mesh()->Vertices());
        }
        return Random::Hash(bytes);
    }
};

TEST_F(CityContents, ManifestIsSound)
{
    const auto manifest = CityManifest();
    ASSERT_EQ(manifest->chunks.size(), 630u);
    EXPECT_TRUE(manifest->chunks[0].required);
    // These indices are fixed, so a chunk put in ahead of them fails the test.
    EXPECT_EQ(manifest->IndexOf("Chunk_Park"), 3);
    EXPECT_EQ(manifest->IndexOf("Chunk_Far_Road"), 6);

    std::set<std::string> ids;
    for (const WorldChunkDefinition& chunk : manifest->chunks) {
        SCOPED_TRACE(chunk.id);
        // The second part of the result is false when the id is already in the set, so this finds
        // duplicates.
        EXPECT_TRUE(ids.insert(chunk.id).second);
        EXPECT_TRUE(Scenes::IsRegistered(chunk.scenePath));
        // For two flags, unequal means that exactly one is set: a chunk with both or with neither
        // fails.
        EXPECT_NE(chunk.serverRequired, chunk.serverStreamed);
        EXPECT_TRUE(chunk.dependencies.empty());
        // A graphics preset that sees farther must not change the avenue's colliders.
        if (chunk.serverStreamed)
            EXPECT_GT(chunk.DistanceSquaredTo({-7, 0, -145}), 324 * 324);
    }
}

TEST_F(CityContents, NamedThingsAreInTheirScenes)
{
    constexpr size_t Many = 10'000;
    // A row with just a scene and a prefix asks for at least one match and sets no real upper
    // limit. Levels of 0 leave the detail group unchecked.
    struct Expected {
        std::string_view scene;
        const char* prefix;
        size_t fewest = 1;
        size_t most = Many;
        /// Of the group on the first of them.
        size_t levels = 0;
    };
    // Rows match by prefix, so one count can include another: the 18 of Incident_ take in the 6 of
    // Incident_Civilian and the 1 of Incident_Bank, and KulSharifInterior is one of the 2 for
    // KulSharif. A new object whose name starts the same way alters such a count.
    const Expected table[]{
        {CityMap::SceneName, "ParkingApproach", 12, 12},
        {CityMap::SceneName, "PF_Tree_Linden_LOD0", 60},
        {CityMap::SceneName, "BulakWater", 1, 1},
        {CityMap::SceneName, "ParkingFurniture", 12},
        {CityMap::SceneName, "DistrictParking407", 1, 1},
        {CityMap::SceneName, "AdditionalCityTrees", 1, 1},
        {CityMap::SceneName, "Incident_", 18, 18},
        {CityMap::SceneName, "Incident_Civilian", 6, 6},
        {CityMap::SceneName, "Incident_Bank", 1, 1},
        {CityMap::SceneName, "CombatTrainer", 3, 3},
        {CityMap::SceneName, "WeaponVendor", 2, 2},
        {CityMap::SceneName, "ParkedTaxi", 2, 2},
        {CityMap::SceneName, "TaxiDriver", 2, 2},
        {CityMap::SceneName, "Staff", 3, 3},
        {CityMap::SceneName, "CoffeePoint", 1, 1},
        {CityMap::SceneName, "place_", 14},
        {"Chunk_Courtyard", "KremlinCourtyardPaving", 1, 1},
        {"Chunk_Courtyard", "KremlinFenceCollision", 2},
        {"Chunk_Courtyard", "KulSharifInterior", 1, 1},
        {"Chunk_Courtyard", "KulSharif", 2, 2, 3},
        {"Chunk_Courtyard", "ContemporaryMinaretColliders"},
        {"Chunk_Courtyard", "SurfaceDecals_Road"},
        {"Chunk_South_Avenue", "PlanterBase", 30},
        {"Chunk_South_Avenue", "LampCollision", 20},
        {"Chunk_Suyumbike", "SuyumbikeTower", 4, 4, 3},
        {"Chunk_Suyumbike", "SuyumbikeUplight"},
        {"Chunk_Palace", "PalaceOfFarmers"},
        {"Chunk_Embankment", "EmbankmentFurniture4", 1, 1},
        {"Chunk_Embankment", "SurfaceDecals_River"},
        {"Chunk_Embankment", "SwimmingSlipway"},
        {"Chunk_Profsoyuznaya_0", "ProfFacades", 2, Many, 2},
        {"Chunk_Profsoyuznaya_0", "CafeTableCollision", 2},
        {"Chunk_Millennium_Bridge", "MillenniumMPylon"},
        {"Chunk_Millennium_Bridge", "MillenniumGoldenStays"},
        {"Chunk_Millennium_Bridge", "MillenniumMainRoadRoute", 1, 1},
        {"Chunk_Millennium_Uram", "MillenniumUramSports"},
        {"Chunk_Millennium_Uram", "UramVisitor"},
        {"Chunk_Profsoyuznaya_0", "EveningGroup", 15, 15},
        {"Chunk_Profsoyuznaya_1", "EveningGroup", 15, 15},
        {"Chunk_Profsoyuznaya_2", "EveningGroup", 15, 15},
        {"Chunk_Profsoyuznaya_0", "ResidentBackpack"},
        {"Chunk_Baumana_0", "BaumanaWalker"},
        {"Chunk_Baumana_1", "BaumanaWalker"},
        {"Chunk_Baumana_2", "BaumanaWalker"},
        {"Chunk_Baumana_0", "Link_", 2, 2},
        {"Chunk_Baumana_1", "Link_", 3, 3},
        {"Chunk_Baumana_2", "Link_", 1, 1},
        {"Chunk_Bulak", "BusStop407", 6, 6},
        {"Chunk_South_Avenue", "CoffeeSeller", 1, 1},
        {"Chunk_South_Avenue", "BoxingArea", 1, 1},
        {"Chunk_South_Avenue", "ShootingLane", 1, 1},
        {"Chunk_Embankment", "BoxingArea", 1, 1},
        {"Chunk_Embankment", "ShootingLane", 1, 1},
        {"Chunk_Baumana_2", "EpiphanyBellTower"},
        {"Chunk_Baumana_2", "ClockFace", 4, 4},
        {"Chunk_Baumana_2", "BaumanaLabel", 1, 1},
        {"Chunk_KabanNorth", "OldKamalBlueSail"},
        {"Chunk_KabanNorth", "KoltsoGoldenRing"},
        {"Chunk_KabanSouth", "NewKamalIceFlowers"},
        {"Chunk_Chasha", "ChashaArchitecture", 4, 4, 3},
        {"Chunk_Chasha", "ChashaDistantNeighborhoods", 1, 1},
        {"Chunk_ZevudMall", "ZevudMallFacade", 4, 4, 3},
        {"Chunk_Tandem", "TandemLOD", 4, 4, 3},
        {"Chunk_University_kgeu", "University_kgeuV", 4, 4, 3},
        {"Chunk_University_kgeu", "University_kgeuA", 4, 4, 3},
        {"Chunk_University_kgeu", "University_kgeuD", 4, 4, 3},
        {"Chunk_University_kfu", "University_kfu", 4, 4, 3},
        {"Chunk_University_kai", "University_kai", 4, 4, 3},
        {"Chunk_Growth_Landmark_tandem", "Growth_tandemDetail", 1, 1},
        {"Chunk_Growth_Landmark_parkhouse", "Growth_parkhouseDetail", 1, 1},
        {"Chunk_Growth_Landmark_kfu", "Growth_kfuDetail", 1, 1},
        {"Chunk_Growth_Landmark_kai", "Growth_kaiDetail", 1, 1},
        {"Chunk_Growth_Landmark_kgeu", "Growth_kgeuDetail", 1, 1},
        {"Chunk_Dam_kirov", "DamDetails_", 4, Many, 3},
        {"Chunk_Dam_kremlin", "DamDetails_", 4, Many, 3},
        {"Chunk_Dam_east", "DamDetails_", 4, Many, 3},
        {"Chunk_Dam_third", "DamDetails_", 4, Many, 3},
    };
    for (const auto& [scene, prefix, fewest, most, levels] : table) {
        SCOPED_TRACE(prefix);
        const std::vector<Ref<SceneObject>> found = Named(Loaded(scene), prefix);
        EXPECT_GE(found.size(), fewest);
        EXPECT_LE(found.size(), most);
        // Only the first match is asked for its group, so the object with the group must come
        // before others with the same prefix. On an empty list at() throws, which fails the test
        // instead of reading past the end.
        if (levels > 0)
            EXPECT_EQ(found.at(0)->Require<DetailGroup>().LevelCount(), levels);
    }

    const auto mesh = [](std::string_view scene, const char* name) {
        return Named(Loaded(scene), name).at(0)->Require<MeshRenderer>().mesh;
    };
    EXPECT_EQ(mesh("Chunk_Courtyard", "KremlinCourtyardPaving")->VertexCount(), 24u);
    EXPECT_NEAR(mesh("Chunk_Courtyard", "Mosque_LOD0")->Data().ComputeBounds().max.y, 56.25, 0.2);
    EXPECT_GT(mesh("Chunk_South_Avenue", "PF_Tree_")->TriangleCount(), 2000u);

    for (const char* section :
         {"Chunk_Profsoyuznaya_0", "Chunk_Profsoyuznaya_1", "Chunk_Profsoyuznaya_2"}) {
        std::set<std::string> styles;
        // The underscore leaves out the ProfFacades objects that the table above counts.
        for (const Ref<SceneObject>& facade : Named(Loaded(section), "ProfFacade_")) {
            styles.insert(facade->Name());
            // Takes the point 18 in front of each facade and sets its height to -13.8, so that the
            // space before the door is tested and not the facade's own place.
            ExpectStand((facade->Position() + facade->Forward() * 18).WithY(-13.8f), section);
        }
        EXPECT_EQ(styles.size(), 6u) << section;
    }
}

/// How many active components of a kind a scene holds, or the whole city when none is named.
template <class T>
size_t Count(std::string_view scene = "", bool (*accepts)(const T&) = nullptr)
{
    // A named scene must be loaded already, because the result of Find is used directly. Without
    // accepts, each component found counts.
    const auto all = scene.empty() ? Objects::FindAll<T>() : Scenes::Find(scene)->FindAll<T>();
    return std::ranges::count_if(all, [&](const Ref<T>& one) { return !accepts || accepts(*one); });
}

// The activity is a template argument because Count takes a plain function pointer, and a lambda
// that captures a value cannot become one.
template <AmbientActivity Activity>
bool Does(const AmbientCitizen& citizen)
{
    return citizen.activity == Activity;
}

template <CityAnimalKind Kind>
bool Is(const CityAnimal& animal)
{
    return animal.kind == Kind;
}

TEST_F(CityContents, ThingsComeInTheRightNumbers)
{
    // Must come first: the counts below look at scenes that are loaded, and those without a scene
    // name add up all of them.
    LoadNamedChunks();
    constexpr std::string_view Map = CityMap::SceneName;
    const auto& metro = Objects::FindOnly<MetroLine>();
    EXPECT_EQ(Count<VehicleSpawnPoint>(Map), 31u);
    // Of the 31 points above, 4 leave the template open and the other 27 name one.
    EXPECT_EQ(Count<VehicleSpawnPoint>(Map, [](auto& one) { return !one.templateOverride; }), 4u);
    EXPECT_EQ(Count<CityDispatch>(Map), 4u);
    EXPECT_EQ(Count<CityIncident>(Map, [](auto& one) { return one.eventControlled; }), 4u);
    EXPECT_EQ(Count<NetworkSportCourt>(Map), 4u);
    EXPECT_EQ(Count<CourtLighting>(Map), 2u);
    EXPECT_EQ(Count<CityDestination>(Map), 25u);
    EXPECT_EQ(Count<DamSite>(Map), 4u);
    EXPECT_EQ(Count<UniversitySite>(Map), 5u);
    EXPECT_EQ(Count<TandemSite>(Map), 1u);
    EXPECT_EQ(Count<ClothingStand>(Map), 1u);
    EXPECT_EQ(Objects::FindOnly<CourierRoute>().deliveries.size(), 1u);
    EXPECT_EQ(Objects::FindOnly<RiverBoatTraffic>().boats.size(), 4u);
    EXPECT_EQ(metro.stations.size(), 11u);
    EXPECT_EQ(metro.trains.size(), 2u);
    EXPECT_EQ(CityBusTraffic::Active()->buses.size(), 9u);
    EXPECT_EQ(CityBusTraffic::Active()->stopIndices.size(), 6u);
    // Counts cannot be negative, so a sum of 0 means that there are none of either.
    EXPECT_EQ(Count<NetworkDamageZone>() + Count<NetworkPickupSpawner>(), 0u);
    // The whole city has as many as the map scene alone, so no loaded chunk carries a network
    // object.
    EXPECT_EQ(Count<NetworkObject>(), Count<NetworkObject>(Map));

    EXPECT_EQ(Count<SuyumbikeLandmark>(), 1u);
    EXPECT_EQ(Count<CityClockHands>(), 4u);
    EXPECT_EQ(Count<MallInteriorSite>(), 4u);
    EXPECT_EQ(Count<RiverVessel>("Chunk_Embankment"), 6u);
    EXPECT_EQ(Count<RobotCitizen>("Chunk_Technopark"), 4u);
    EXPECT_GE(Count<SeasonalFountain>("Chunk_Baumana_2"), 1u);
    EXPECT_GE(Count<CityDecoration>("Chunk_South_Avenue"), 60u);
    for (const std::string key : {"tandem", "parkhouse", "kfu"})
        EXPECT_GE(Count<StreetMusicVolume>("Chunk_Growth_Landmark_" + key), 1u) << key;
    for (const std::string key : {"tandem", "parkhouse", "kfu", "kai", "kgeu"})
        EXPECT_GE(Count<AmbientCitizen>("Chunk_Growth_Landmark_" + key), 1u) << key;

    EXPECT_EQ(Count<AmbientCitizen>(Map, Does<AmbientActivity::Scooter>), 4u);
    EXPECT_EQ(Count<AmbientCitizen>(Map, Does<AmbientActivity::Lounge>), 3u);
    EXPECT_EQ(Count<AmbientCitizen>("Chunk_Profsoyuznaya_0", Does<AmbientActivity::Guitar>), 1u);
    // The empty scene name searches all loaded scenes, since these six are told by their names and
    // not by their chunk.
    EXPECT_EQ(
        Count<AmbientCitizen>("", [](auto& one) { return one.Name().starts_with("Suyumbike"); }),
        6u);
    EXPECT_EQ(Count<CityAnimal>("Chunk_Bulak", Is<CityAnimalKind::Dog>), 1u);
    EXPECT_GE(Count<CityAnimal>("Chunk_KabanNorth", Is<CityAnimalKind::Duck>), 1u);
    EXPECT_GE(Count<CityAnimal>("Chunk_KabanMiddle"), 1u);
    EXPECT_GE(Count<CityAnimal>("Chunk_KabanSouth"), 1u);
    // The set counts kinds and not animals: three ducks add one.
    std::set<CityAnimalKind> kinds;
    for (const Ref<CityAnimal>& animal : Loaded("Chunk_CityZoo").FindAll<CityAnimal>())
        kinds.insert(animal->kind);
    EXPECT_GE(kinds.size(), 10u);

    // Names that must be gone from the city. The check runs after the loading above, so it covers
    // those scenes too.
    for (const Ref<SceneObject>& object : Objects::AllObjects()) {
        for (const char* retired :
             {"JobTerminal", "ParcelDepot", "CafeDelivery", "Future407_Roofscape",
              "Landmark_bowlDetail", "Hookah", "LoungeSmoke", "AdultLoungeFurniture"})
            EXPECT_FALSE(object->Name().starts_with(retired)) << object->Path();
    }

    // Street lamps are lit by the map scene, so that a chunk costs no lights.
    EXPECT_EQ(Count<Light>(), Count<Light>(Map) + Count<Light>("Chunk_Suyumbike"));
}

/// Bounds that are promised before a mesh is built must hold it, or it is culled while in view.
TEST_F(CityContents, MeshesAreBuiltLateAndStayWithinTheirBounds)
{
    for (const CityChunk& chunk : CityChunks()) {
        if (!chunk.place)
            continue;
        for (const Ref<MeshRenderer>& renderer : Loaded(chunk.id).FindAll<MeshRenderer>()) {
            const Mesh& mesh = *renderer->mesh;
            // This has to be asked before Data() below, which reads the vertices that a late mesh
            // does not have yet.
            if (mesh.Name() == "Fine" || mesh.Name() == "Mosque_LOD0")
                EXPECT_FALSE(mesh.Built()) << chunk.id;
            // LocalBounds is read before the mesh data, so this is the promise and not a
            // measurement of the result. A slack of half a unit is allowed.
            const Bounds promised = mesh.LocalBounds().Grown(0.5f);
            const Bounds built = mesh.Data().ComputeBounds();
            // A mesh without vertices has no extent to compare and passes. For the others, both
            // extreme corners inside the promised box mean that the whole built box is inside.
            EXPECT_TRUE(mesh.VertexCount() == 0 ||
                        (promised.Contains(built.min) && promised.Contains(built.max)))
                << chunk.id << " " << renderer->Object().Path() << " " << Shown(built.min)
                << Shown(built.max) << " in " << Shown(promised.min) << Shown(promised.max);
        }
    }
}

TEST_F(CityContents, TheFootwaysThatMeetAtACornerLieInPlanesOfTheirOwn)
{
    // A tiny four-sided patch around the corner, in world x and z, to find what lies over that one
    // spot.
    const Outline corner = Convex::Disc({-7780.5f, 10194.5f}, 0.1f, 4);
    std::vector<float> heights;
    for (const Ref<SceneObject>& ground : Named(Loaded("Chunk_District_04_24"), "Terrain")) {
        const MeshData& mesh = ground->Require<MeshRenderer>().mesh->Data();
        const std::vector<uint32_t>& paving = mesh.submeshes[size_t(Surface::Paving)];
        for (size_t i = 0; i < paving.size(); i += 3) {
            Outline triangle;
            // Vertices are moved to world coordinates and flattened, since the patch is given in
            // them.
            for (const uint32_t vertex : std::span(paving).subspan(i, 3))
                triangle.push_back(ground->PointToWorld(mesh.positions[vertex]).XZ());
            if (Convex::Overlap(Convex::From(triangle), corner))
                heights.push_back(mesh.positions[paving[i]].y);
        }
    }
    // Four triangles must cover the spot, with one height each, taken from the first vertex. The
    // set drops equal heights, so 1, 1, 2, 3 would leave 3 of 4 and fail: two surfaces in one
    // plane would flicker when drawn.
    EXPECT_EQ(heights.size(), 4);
    EXPECT_EQ(std::set(heights.begin(), heights.end()).size(), heights.size());
}

TEST_F(CityContents, EachDecorationLevelAddsSomethingThatIsNotSolid)
{
    const std::pair<const char*, Vec3> places[] = {
        {"the avenue", {0, 0, -280}},    {"Profsoyuznaya", {500, -14, -602}},
        {"Baumana", {400, -14, -642}},   {"the canal", {420, -14, -1100}},
        {"the lake", {905, -14, -1385}}, {"the prison", {6694, -14, -985}}};
    for (const auto& [name, point] : places) {
        // Batch mode is off just for the load and on again before the checks, so that no later
        // test inherits the change.
        Application::SetBatchMode(false);
        LoadAt(point);
        Application::SetBatchMode(true);
        std::set<int> levels;
        for (const CityDecoration& decoration : Objects::Each<CityDecoration>()) {
            // Decorations of level 0 and those more than 20 from the point are passed over.
            // Distances are squared on both sides, so no root is taken.
            if (decoration.minimumQuality == 0 ||
                decoration.Renderers().at(0)->WorldBounds().DistanceSquaredTo(point) > 20 * 20)
                continue;
            levels.insert(decoration.minimumQuality);
            // What appears at one quality setting and not at another must not be solid, or the
            // setting would change what a player bumps into.
            EXPECT_FALSE(decoration.Object().GetInChildren<Collider>());
            // The search starts at the parent, so that a decoration does not find itself. A nested
            // one would depend on two levels at once.
            EXPECT_FALSE(decoration.Object().Parent()->GetInParents<CityDecoration>());
        }
        // Equality asks for both levels near each place, and for no third.
        EXPECT_EQ(levels, (std::set{1, 2})) << name;
    }
}

TEST_F(CityContents, MiraWaitsBesideTheWayToTheWarehouse)
{
    const Vec3 way = Named(Loaded("Chunk_South_Avenue"), "WarehouseKeeper").at(0)->Position() -
                     BusinessEconomy::Warehouse;
    // At least 4 aside along z but less than 6 in all, so the rest of the offset is below the root
    // of 36 - 16, about 4.5.
    EXPECT_GE(std::abs(way.z), 4);
    EXPECT_LT(way.Length(), 6);
}

TEST_F(CityContents, AChunkIsTheSameEveryTime)
{
    // LoadNow is called twice and not Loaded, which would find the first scene and compare it with
    // itself.
    for (const char* id : {"Chunk_Courtyard", "Chunk_Far_Road", "Chunk_District_03_20"})
        EXPECT_EQ(Fingerprint(Scenes::LoadNow(id)), Fingerprint(Scenes::LoadNow(id))) << id;
}

TEST_F(CityContents, AtlasAgreesWithTheWorld)
{
    const auto atlas = Resources::Require<CityMapAtlas>(CityMapAtlas::Path);
    const auto markers = Objects::FindAll<VehicleSpawnPoint>();
    int parkings = 0;
    for (const CityMapPlace& place : atlas->places) {
        EXPECT_TRUE(atlas->worldBounds.Contains(place.position)) << place.title;
        // A marker counts when its id and its place both agree, to within 0.1 seen from above. A
        // parking drawn in the wrong spot is not counted, and the total falls short of 12.
        parkings += std::ranges::count_if(markers, [&](const Ref<VehicleSpawnPoint>& marker) {
            return marker->stableId == place.parkingId &&
                   Distance(marker->Position().XZ(), place.position) < 0.1f;
        });
    }
    EXPECT_EQ(parkings, 12);

    // Looks a title up and compares the place in plan, without height. ASSERT leaves only this
    // lambda, so a missing title is reported before its iterator is used, and the next one is
    // still checked.
    const auto expectMarked = [&](const std::string& title, Vec3 point) {
        const auto place = std::ranges::find(atlas->places, title, &CityMapPlace::title);
        ASSERT_NE(place, atlas->places.end()) << title;
        EXPECT_LT(Distance(place->position, point.XZ()), 0.1f) << title;
    };
    for (const MetroStation& station : Objects::FindOnly<MetroLine>().stations)
        expectMarked("Метро · " + station.title, station.entrance);
    for (const CityVenue& venue : CityVenues()->venues)
        expectMarked(venue.title, venue.entrance);
    for (const NetworkSportCourt& court : Objects::Each<NetworkSportCourt>())
        expectMarked(court.title, court.Entrance());
    for (const WeaponVendor& vendor : Objects::Each<WeaponVendor>())
        expectMarked(vendor.vendorName, vendor.Position());
    expectMarked("Магазин одежды", Objects::FindOnly<ClothingStand>().Position());
    expectMarked("Курьер", Objects::FindOnly<CourierRoute>().terminal->Position());

    for (const CityDestination& sight : Objects::Each<CityDestination>()) {
        // The journal leads to the approach, and the map shows the sight itself or its door.
        constexpr float Approach = 100;
        // Zero would mean a sight left off the map, two a sight marked twice. The alias serves
        // places that carry another title than the sight.
        EXPECT_EQ(std::ranges::count_if(
                      atlas->places,
                      [&](const CityMapPlace& place) {
                          return (place.title == sight.title || place.alias == sight.title) &&
                                 Distance(place.position, sight.Position().XZ()) < Approach;
                      }),
                  1)
            << sight.title;
    }

    // Turns a world point into a share of the area and then into a pixel: a quarter of the way
    // across a picture 1000 wide is column 250. The point must lie inside the area, short of its
    // far edge, where the index would equal the width.
    const auto ink = [](const Texture& picture, const Rect& area, Vec2 point) {
        const Vec2 share = (point - area.Min()) / area.Size();
        return picture.Pixels().At(int(share.x * picture.Width()), int(share.y * picture.Height()));
    };
    const auto detail = [&](Vec2 point) {
        return ink(*atlas->detailTexture, atlas->detailBounds, point);
    };
    // Colours are compared with each other and not with fixed values, so a new palette passes as
    // long as like things still match and unlike ones differ.
    const Vec2 river{300, 700};
    EXPECT_EQ(detail(river), ink(*atlas->texture, atlas->worldBounds, river));
    EXPECT_EQ(detail(river), detail({1000, -1600})) << "the lake";
    EXPECT_EQ(detail({0, 32}), detail({425, 267})) << "the mosque and the palace";
    EXPECT_NE(detail({0, 32}), detail({0, -60})) << "the mosque and its plaza";
    EXPECT_NE(detail({0, -300}), detail({9, -300})) << "the avenue and its footway";
}

TEST_F(CityContents, TheMapMarksNothingTwice)
{
    // Places no farther apart than this are taken for one building with two marks.
    constexpr float SameBuilding = 20;
    const auto atlas = Resources::Require<CityMapAtlas>(CityMapAtlas::Path);
    for (auto place = atlas->places.begin(); place != atlas->places.end(); ++place) {
        // Stopping at place gives each pair once and never a place with itself: three places make
        // 3 comparisons.
        for (auto other = atlas->places.begin(); other != place; ++other)
            EXPECT_GT(Distance(place->position, other->position), SameBuilding)
                << place->title << " is also " << other->title;
        // The journal's names for sights that are larger than that.
        for (const char* sight : {"Городской канал", "Новое здание", "Речной мост"})
            EXPECT_NE(place->title, sight);
    }
}

} // namespace
} // namespace Zolvan

/*
 * Places animals on short routes and registers their models. AddAnimals picks the haunts of the
 * chunk's scene from a fixed table, AddHaunt spreads the animals of each side by side, and
 * AddAnimal creates the object with its route and simple rig. RegisterAnimals supplies the catalog
 * of models and two line-up templates, which create their animals through the same AddAnimal.
 */
#include "content/population/animals/Animals.h"

#include "content/city/land/Terrain.h"
#include "content/kit/Kit.h"
#include "content/population/animals/Species.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "game/population/animals/CityAnimal.h"

#include <boost/describe/enum_to_string.hpp>

namespace Zolvan {
namespace {

using enum CityAnimalKind;

// One group of a kind and the line it moves along. The ends are (x, z) points, to which AddHaunt
// adds the height of the water or the ground. They have to differ, because their difference gives
// the direction.
struct Haunt {
    std::string_view chunk;
    CityAnimalKind kind;
    int count;
    Vec2 from;
    Vec2 to;
    float speed;
};

constexpr std::string_view Zoo = "Chunk_CityZoo";
constexpr Haunt Haunts[] = {
    {"Chunk_Courtyard", Pigeon, 6, {-30, -40}, {30, -34}, 5},
    {"Chunk_Courtyard", Cat, 1, {-22, -8}, {-10, -9}, 0.3f},
    {"Chunk_Embankment", Pigeon, 4, {380, 520}, {450, 530}, 5},
    {"Chunk_Embankment", Duck, 4, {385, 554}, {405, 557}, 0.4f},
    {"Chunk_Baumana_2", Pigeon, 5, {1010, -1200}, {1060, -1190}, 5},
    {"Chunk_Bulak", Dog, 1, {560, -1180}, {568, -1188}, 0.8f},
    {"Chunk_Bulak", Pigeon, 3, {520, -1170}, {570, -1220}, 5},
    {"Chunk_KabanNorth", Duck, 5, {880, -1690}, {878, -1662}, 0.4f},
    {"Chunk_KabanNorth", Duck, 4, {975, -1360}, {958, -1384}, 0.4f},
    {"Chunk_KabanNorth", Cat, 1, {1030, -1242}, {1022, -1248}, 0.3f},
    {"Chunk_KabanMiddle", Duck, 4, {972, -2100}, {978, -2128}, 0.4f},
    {"Chunk_KabanSouth", Duck, 4, {1412, -3036}, {1410, -3008}, 0.4f},
    {Zoo, Elephant, 2, {1970, -4060}, {1984, -4064}, 0.8f},
    {Zoo, Giraffe, 2, {2050, -4060}, {2064, -4063}, 0.9f},
    {Zoo, Tiger, 1, {2130, -4060}, {2142, -4056}, 0.9f},
    {Zoo, Zebra, 3, {1960, -4117}, {1978, -4119}, 0.9f},
    {Zoo, Lion, 2, {2042, -4116}, {2058, -4118}, 0.8f},
    {Zoo, Hippo, 1, {2124, -4115}, {2136, -4117}, 0.5f},
    {Zoo, Bear, 1, {1964, -4026}, {1976, -4024}, 0.6f},
    {Zoo, Deer, 3, {2122, -4024}, {2136, -4022}, 0.8f},
    {Zoo, Cat, 1, {2047, -3985}, {2047, -3996}, 0.3f},
    {Zoo, Dog, 1, {2053, -3990}, {2053, -4012}, 0.8f},
};

/// A plain body on four legs, which serves only where the catalog has no model.
void AddSimpleRig(CityAnimal& animal)
{
    // Both meshes are made on the first call and shared by later animals.
    static const auto trunk = Kit::MakeMesh("SimpleAnimal", [](MeshBuilder& mesh) {
        mesh.Tint(Color::Hex(0xa98456))
            .Capsule({0, 0.42, -0.2}, {0, 0.44, 0.2}, 0.12f, 0.13f)
            .Sphere({0, 0.6, 0.36}, 0.1f);
    });
    static const auto leg = Kit::MakeMesh("SimpleAnimalLeg", [](MeshBuilder& mesh) {
        mesh.Tint(Color::Hex(0xa98456)).Rod({}, {0, -0.38, 0}, 0.03f);
    });
    animal.body = Kit::AddMesh(animal.Object(), "SimpleRig", trunk).Object();
    // Fore legs come first, and -x before +x, the same order as in LegOf. The legs are children of
    // the body and so move with it. A rod of 0.38 from a hip at 0.38 ends at height 0.
    for (const Vec2 hip : {Vec2{-0.07, 0.2}, {0.07, 0.2}, {-0.07, -0.2}, {0.07, -0.2}})
        animal.legs.emplace_back(
            Kit::AddMesh(*animal.body, "Leg", leg, Materials::Palette(), Vec3::FromXZ(hip, 0.38f))
                .Object());
}

CityAnimal& AddAnimal(SceneObject& parent, CityAnimalKind kind, std::vector<Vec3> route)
{
    // The object starts at the first point, so the route must not be empty, and it is read here
    // before it is moved away below.
    auto& animal =
        parent.CreateChild(boost::describe::enum_to_string(kind, "Animal"), route.front())
            .Add<CityAnimal>();
    animal.kind = kind;
    animal.route = std::move(route);
    AddSimpleRig(animal);
    return animal;
}

/// Those of a haunt keep beside each other, the first on the line itself.
void AddHaunt(SceneObject& chunk, const Haunt& haunt)
{
    const Vec2 ahead = (haunt.to - haunt.from).Normalized();
    const float gap = IsLarge(haunt.kind) ? 3.2f : 0.9f;
    for (int index = 0; index < haunt.count; ++index) {
        const auto place = [&](Vec2 point) {
            // Steps sideways from the line on alternating sides: with a gap of 0.9, indices 0 to 4
            // are offset by 0, 0.9, -0.9, 1.8 and -1.8. Both ends get the same offset, which keeps
            // the routes parallel.
            point +=
                Vec2{ahead.y, -ahead.x} * (gap * ((index + 1) / 2) * (index % 2 == 0 ? -1 : 1));
            return haunt.kind == Duck ? Vec3::FromXZ(point, Terrain::WaterLevel)
                                      : Terrain::Ground(point);
        };
        CityAnimal& animal = AddAnimal(chunk, haunt.kind, {place(haunt.from), place(haunt.to)});
        animal.speed = haunt.speed;
        animal.phase = (haunt.kind == Duck ? 0.7f : 7.3f) * index;
        animal.resting = haunt.kind != Duck && haunt.kind != Dog;
    }
}

void RegisterLineUp(const std::string& name, std::vector<CityAnimalKind> kinds, float gap)
{
    ObjectTemplate::Register(name, [=](SceneObject& row) {
        Vec3 start;
        for (const CityAnimalKind kind : kinds) {
            // Only the pigeon's own route is lowered; start keeps its height for the kinds that
            // follow. With a gap of 3, the last of eight animals stands 21 from the first, towards
            // -x.
            const Vec3 place = kind == Pigeon ? start + Vec3::Down * 8.6f : start;
            CityAnimal& animal = AddAnimal(row, kind, {place, place + Vec3{-0.7, 0, 0.7} * gap});
            animal.speed = 0.1f * gap;
            start.x -= gap;
        }
    });
}

} // namespace

void RegisterAnimals()
{
    Resources::Register<NaturalAnimalCatalog>(NaturalAnimalCatalog::Path, [] {
        auto catalog = std::make_shared<NaturalAnimalCatalog>(NaturalAnimalCatalog{BeastModels()});
        catalog->models.push_back(DuckModel());
        catalog->models.push_back(PigeonModel());
        return catalog;
    });
    RegisterLineUp("ZooLineUp", {Elephant, Hippo, Giraffe, Zebra, Deer, Bear, Lion, Tiger}, 3);
    RegisterLineUp("PetLineUp", {Dog, Cat, Duck, Pigeon}, 0.9f);
}

void AddAnimals(SceneObject& chunk)
{
    for (const Haunt& haunt : Haunts) {
        // A chunk may have several haunts, so the search goes on after a match. A scene without
        // one gets nothing.
        if (haunt.chunk == chunk.GetScene().Name())
            AddHaunt(chunk, haunt);
    }
}

} // namespace Zolvan

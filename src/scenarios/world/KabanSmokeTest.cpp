/*
 * Runs a client through the lake district and records named checks along the way. Script fixes the
 * order: settings and connection first, then the chunks, the shore walk, the sights and the dog,
 * and last a trip to Plaza that lets the district unload. A Sight ties a destination to the object
 * that must stand there and to the camera for its picture. The animal checks search the loaded
 * objects, so they have to run while the player is still in the district.
 */
#include "engine/core/Text.h"
#include "game/population/animals/CityAnimal.h"
#include "game/population/animals/NaturalAnimalCatalog.h"
#include "hud/map/CityMapAtlas.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

constexpr const char* JournalTitles[] = {"Городской канал", "Южное озеро", "Старое здание",
                                         "Новое здание", "ТЦ Кольцо"};
// Used as a filter only: VisitChunks goes through them in the order of the manifest, not in this
// one.
constexpr const char* LakeChunks[] = {"Chunk_Bulak", "Chunk_KabanNorth", "Chunk_KabanMiddle",
                                      "Chunk_KabanSouth"};

constexpr Vec3 TukaySquare{1035, -13.9, -1195};
// The first point has the x of TukaySquare and lies 43 further along z, so the walk starts where
// the travel before it ends.
const std::vector<Vec3> Shore = {{1035, -14, -1238}, {998, -14, -1270}, {945, -14, -1338},
                                 {869, -14, -1430},  {820, -14, -1518}, {827, -14, -1565}};

struct Sight {
    const char* destination;
    const char* landmark;
    const char* picture;
    Vec3 eye;
    Vec3 target;
};
constexpr Sight OldTheatre{
    "place_old_kamal", "OldKamalBlueSail", "old", {860, 28, -1590}, {759, 2, -1700}};
constexpr Sight NewTheatre{
    "place_new_kamal", "NewKamalIceFlowers", "new", {1350, 48, -2990}, {1516, 2, -3036}};
constexpr Sight Mall{
    "place_koltso", "KoltsoGoldenRing", "koltso", {1070, 12, -1140}, {1175, 0, -1260}};
constexpr Sight Canal{"place_bulak", "BulakWater", "bulak", {465, 25, -1060}, {540, -8, -1200}};

std::vector<Ref<CityAnimal>> Animals(CityAnimalKind kind)
{
    return Where(Objects::FindAll<CityAnimal>(),
                 [kind](const CityAnimal& each) { return each.kind == kind; });
}

/// The lake and the canal: the shore on foot, four sights, the animals, and that it all unloads.
class KabanSmokeTest final : public CityTour {
    Routine Script() override
    {
        travel = {.readyLabel = "WORLD_READY",
                  .settleSeconds = 0.6,
                  .arrivalLabel = "ARRIVED_ON_GROUND",
                  .offset = Vec3::Up * 0.1f};
        shot = {.phoneFile = "kaban-{}.png", .leadSeconds = 0.4, .settleSeconds = 0.9};
        ConnectAsClient();
        co_await EnterWorld("AUTHENTICATED_WORLD", 65);
        const std::string listing = co_await ReadJournal();
        for (const char* title : JournalTitles)
            Check(Text::Contains(listing, title), fmt::format("JOURNAL_{}", title));

        Daylight();
        co_await VisitChunks();
        co_await WalkTheShore();
        co_await See(OldTheatre);
        // Ducks are looked up among the loaded objects, so this comes before the tour moves on to
        // the other sights.
        CheckDucks();
        for (const Sight& sight : {NewTheatre, Mall, Canal})
            co_await See(sight);
        co_await MeetDog();

        // The point is 3 short of the new theatre's camera target on both axes, so it fails if the
        // map stops before that building.
        Check(Map().atlas->worldBounds.Contains({1513, -3033}), "MAP_COVERS_NEW_THEATRE");
        Check(MapMarks("Камала • новый") && MapMarks("Булак"), "NEW_MAP_MARKERS");
        co_await PhoneMapShot(player->Position() + Vec3::Up);

        co_await Travel(Plaza);
        // The landmark check below means something only once the chunk has gone, hence the wait
        // first.
        co_await Until([] { return ChunkUnloaded("Chunk_KabanSouth"); }, "DISTANT_KABAN_UNLOAD",
                       30);
        Check(!Objects::FindByName(NewTheatre.landmark), "NO_ORPHAN_THEATRE");
        // The journal is read anew instead of reusing the first listing, to show that the entry
        // does not hang on the loaded chunk.
        Check(Text::Contains(co_await ReadJournal(), "Новое здание"), "JOURNAL_SURVIVES_UNLOAD");
        Climate().ClearPreview();
    }

    Routine VisitChunks()
    {
        for (const WorldChunkDefinition& chunk : Stream().manifest->chunks) {
            if (std::ranges::count(LakeChunks, chunk.id) == 0)
                continue;
            co_await Travel(chunk.safePoint);
            Check(ChunkLoaded(chunk.id), "STREAMED_" + chunk.id);
            Check(Objects::FindFirst<CityAnimal>(), "ANIMALS_IN_" + chunk.id);
        }
    }

    Routine WalkTheShore()
    {
        co_await Travel(TukaySquare);
        WalkStyle style = Brisk(60);
        style.tolerance = 0.35f;
        co_await Walk(Shore, style);
        // The shore points lie at -14, which leaves half a unit of slack; a player who fell
        // through the ground ends up lower.
        Check(player->Position().y > -14.5f, "TUKAY_TO_KABAN_ON_FOOT");
    }

    // Taken by value, so the coroutine keeps its own copy across the waits.
    Routine See(Sight sight)
    {
        co_await Travel(Destination(sight.destination));
        Check(Objects::FindByName(sight.landmark), fmt::format("LANDMARK_{}", sight.landmark));
        co_await PhoneShot(sight.picture, sight.eye, sight.target);
    }

    void CheckDucks()
    {
        const auto ducks = Animals(CityAnimalKind::Duck);
        Check(!ducks.empty(), "DUCKS_ON_KABAN");
        const CityAnimal& duck = *ducks.front();
        const Vec3 at = duck.Sample(30);
        // The two samples are 4 apart on the clock, and the duck must have moved more than 0.4
        // between them.
        Check(Distance(at, duck.Sample(34)) > 0.4f, "DUCK_MOVES");
        // Asks for moment 30 again after 34: the place must depend on the time alone and not on
        // earlier calls. The limit is on the squared distance, so 1e-10 allows a drift of 0.00001.
        Check(DistanceSquared(duck.Sample(30), at) < 1e-10f, "SHARED_TIME_DETERMINISTIC");
    }

    Routine MeetDog()
    {
        // Throws if no dog is loaded.
        const Ref<CityAnimal> dog = Animals(CityAnimalKind::Dog).at(0);
        const Vec3 position = dog->Sample(40);
        const Vec3 beside = position + Vec3::Right * 2;
        // Switched off while Present poses the dog by hand with a chosen time and viewpoint, and
        // on again below.
        dog->SetEnabled(false);
        dog->Present(40, beside);
        Check(dog->Visible() && dog->Reacting(), "ANIMAL_REACTS_NEAR_PLAYER");

        const Ref<SceneObject> leg =
            dog->body->FindDescendant(fmt::format("AnimalJoint{}", AnimalJoint::FirstLeg));
        // Kept before the next pose; 0.3 later on the clock the leg must have turned by more than
        // one degree.
        const Quat first = leg->LocalRotation();
        dog->Present(40.3, beside);
        Check(Angle(first, leg->LocalRotation()) > 1, "ANIMATED_LEGS");
        // Same time as the first pose, so only the viewpoint, now 400 away instead of 2, can
        // account for the dog being hidden.
        dog->Present(40, position + Vec3::Right * 400);
        Check(!dog->Visible(), "DISTANT_ANIMAL_CULLED");
        dog->SetEnabled(true);

        co_await Travel(dog->route.at(0));
        co_await Seconds(0.4);
        co_await PhoneShot("animals", dog->Position() + Vec3{2, 1.1, 3},
                           dog->Position() + Vec3::Up * 0.55f);
    }
};

const bool registered = SmokeRegistry::Add<KabanSmokeTest>({
    .flag = "-zolvan-kaban-smoke",
    .objectName = "KabanSmoke",
    .word = "KABAN",
    .deadline = 280,
});

} // namespace
} // namespace Zolvan

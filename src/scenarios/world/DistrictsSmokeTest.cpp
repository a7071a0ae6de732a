/*
 * Travels between far-off map tiles and named estates, checking at each stop that there is ground,
 * that the player has control and that few chunks stay loaded. CheckGeography must run first,
 * since it fills the tile list from which TileNearest picks. Estates are found through the map's
 * own search, and the position it returns is turned into a street point by casting a ray at the
 * loaded ground. Return goes back to the centre and waits for the distant chunks to be let go.
 */
#include "engine/physics/Physics.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/shared/Layers.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "hud/map/CityMapAtlas.h"
#include "hud/map/CityMapSurface.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

// Rough targets, not tile positions: the nearest suitable tile is looked up for each.
constexpr Vec3 FarApart[] = {{2250, -14, 3850},
                             {-2500, -14, 4400},
                             {3500, -14, -7300},
                             {11200, -14, -18000},
                             {-8000, -14, 10200}};
constexpr const char* Estates[] = {"Атмосфера", "Беседа", "Барселона", "Литл Токио", "Art City"};
constexpr Vec3 OldCentre{0, 0.2, -121};

constexpr int MostStreamedChunks = 29;
constexpr float ReleasedBeyond = 3000;

// Empty when nothing lies within the depth. Only the environment layer is hit, so a person or a
// car in the way is not taken for ground.
std::optional<CastHit> GroundBelow(Vec3 point, float depth)
{
    return Physics::Raycast(point, Vec3::Down, depth, Layers::Mask(Layers::Environment));
}

/// The tiles round the old centre: they stream in under a traveller, stay few, and leave again.
class DistrictsSmokeTest final : public CityTour {
    Routine Script() override
    {
        shot = {.path = "Logs/Districts/" + mode + "-{}.png",
                .phoneFile = "districts-{}.png",
                .leadSeconds = 0.4,
                .settleSeconds = 0.8,
                .line = CaptureLine::None};
        // A phone needs its account before the connection is made, so signing in comes ahead of
        // PressConnect.
        if (PhoneMode())
            SignIn(co_await TakeFixture("districts-fixture.json", "FIXTURE", 45));
        PressConnect();
        co_await EnterWorld("AUTH", 120);
        co_await Seconds(1);
        // An open menu would count as a modal window and fail the control check that follows.
        hud->Close();
        Check(InControl(), "PLAYER_CONTROL_ENABLED");
        CheckGeography();

        Daylight();
        for (const Vec3 target : FarApart)
            co_await VisitTile(TileNearest(target));
        // The search finishes before the journey starts, because its result is the destination.
        for (const char* title : Estates)
            co_await VisitEstate(title, co_await FindOnMap(title));

        Map().Open();
        // Fitting comes before the span is read; otherwise the value would be that of whatever
        // zoom the searches left behind.
        Map().FitCity();
        Check(Map().Map().span > 30'000, "MAP_FITS_ALL_DISTRICTS");
        co_await Shot("map");
        Map().Close();
        co_await Return();
        Climate().ClearPreview();
    }

    void CheckGeography()
    {
        tiles = ChunksNamed("Chunk_District_");
        // Also guards TileNearest, which dereferences its result and so needs a list that is not
        // empty.
        Check(tiles.size() > 500, "EXPANDED_DISTRICT_TILES");
        Check(std::ranges::all_of(
                  tiles,
                  [](const auto& tile) { return tile.serverStreamed && !tile.serverRequired; }),
              "SERVER_STREAMS_DISTRICTS");
        const CityMapAtlas& atlas = *Map().atlas;
        Check(atlas.worldBounds.height > 34'000 && atlas.worldBounds.width > 26'000,
              "FULL_GEOGRAPHIC_BOUNDS");
        Check(atlas.detailTexture, "CENTRAL_RADAR_RETAINS_DETAIL");
    }

    const WorldChunkDefinition& TileNearest(Vec3 target) const
    {
        return *std::ranges::min_element(tiles, {}, [target](const WorldChunkDefinition& tile) {
            // Tiles with a safe point at or below -16 are given infinite distance. One at -20
            // right under the target therefore loses to one at -14 that is thousands away.
            return tile.safePoint.y > -16 ? Distance(tile.safePoint, target) : Math::Infinity;
        });
    }

    // Takes the tile by value, so the definition stays valid across every wait in the routine.
    Routine VisitTile(WorldChunkDefinition tile)
    {
        co_await Travel(tile.safePoint,
                        {.requestLabel = "TRANSFER_REQUEST_{}",
                         .readyLabel = "TRANSFER_READY_{}",
                         .seconds = 70,
                         .settleSeconds = 1,
                         .arrivalLabel = "ARRIVED_{}"},
                        tile.id);
        // The ray starts one above the player and runs for three, so it finds ground down to two
        // below the player's position.
        Check(GroundBelow(player->Position() + Vec3::Up, 3), "GROUND_" + tile.id);
        Check(Map().Radar().MainTexture() == Map().atlas->texture,
              "NEW_DISTRICT_RADAR_TEXTURE_" + tile.id);
        Check(ChunkLoaded(tile.id), "SCENE_LOADED_" + tile.id);
        Check(ResidencyBounded(), "BOUNDED_RESIDENCY_" + tile.id);
        Check(InControl(), "GRAVITY_ACTIVE_" + tile.id);

        // Taken after the journey has settled. Two seconds of free fall would cover about 20, so a
        // limit of 0.6 catches missing ground and still forgives a small slope or step.
        const Vec3 landed = player->Position();
        co_await Seconds(2);
        Check(std::abs(player->Position().y - landed.y) < 0.6f, "NO_FALL_" + tile.id);
        if (mode == "host")
            co_await FramedShot(tile.id, landed + Vec3{100, 100, -130}, landed + Vec3::Up * 5);
    }

    /// Searches, picks the first result and tracks it, as a player would.
    Task<Vec2> FindOnMap(std::string title)
    {
        Map().Open();
        NamedBelow<UiInputField>(Map(), "PlaceSearch").SetValue(title);
        co_await NextFrame();
        // Asks the map for the same title that was typed, to learn which result comes first. The
        // button is then found by that result's title, which may differ from the words searched
        // for.
        const std::vector<CityMapPlace> found = Map().SearchPlaces(title);
        Check(!found.empty(), "ESTATE_SEARCH_" + title);
        const CityMapPlace& place = found.front();

        const auto offersIt = [&place](const UiButton& button) {
            // Buttons without text, such as icons, have no label and are passed over.
            const auto label = button.Object().GetInChildren<UiText>();
            return label && label->text == place.title;
        };
        const Ref<UiButton> result = Single(Where(ShownButtons(Map()), offersIt), place.title);
        Check(result->Object().ActiveInHierarchy(), "ESTATE_SEARCH_BUTTON_" + title);
        if (mode == "host" && title == Estates[0])
            co_await Shot("search");

        result->Click();
        Check(SamePlace(Map().SelectionPosition(), place.position), "ESTATE_SELECTED_" + title);
        Map().TrackSelection();
        Check(SamePlace(Map().TargetPosition(), place.position), "ESTATE_TRACKED_" + title);
        co_return place.position;
    }

    Routine VisitEstate(std::string title, Vec2 place)
    {
        // The map's second coordinate is the world's z, so (1200, 3400) becomes (1200, -13.8,
        // 3400). The height is only a guess that serves to load the area.
        const Vec3 guess{place.x, -13.8, place.y};
        co_await Travel(guess,
                        {.requestLabel = "ESTATE_LOAD_{}",
                         .readyLabel = "ESTATE_READY_{}",
                         .seconds = 70,
                         .settleSeconds = 1},
                        title);
        // Starts at about 166 and reaches down to about -34, which covers ground well above or
        // below the guess. This works only after the first journey has loaded the estate.
        const auto ground = GroundBelow(guess + Vec3::Up * 180, 200);
        Check(ground, "ESTATE_GROUND_" + title);
        // A ray from above may meet a roof first; a hit at 5 or higher is taken for one and fails.
        Check(ground->point.y < 5, "ESTATE_STREET_NOT_ROOF_" + title);

        // Slightly above the hit, so that the player does not start inside the ground. This second
        // journey goes to a measured height, and only it has an arrival label.
        const Vec3 street = ground->point + Vec3::Up * 0.2f;
        co_await Travel(street,
                        {.requestLabel = "ESTATE_ACCESS_{}",
                         .readyLabel = "ESTATE_ACCESS_READY_{}",
                         .seconds = 70,
                         .settleSeconds = 2,
                         .arrivalLabel = "ESTATE_ARRIVED_{}"},
                        title);
        Check(InControl(), "ESTATE_CONTROL_" + title);
        Check(ResidencyBounded(), "ESTATE_BOUNDED_RESIDENCY_" + title);
        if (mode == "host")
            co_await FramedShot(title, street + Vec3{45, 30, -60}, street + Vec3::Up * 4);
    }

    Routine Return()
    {
        co_await Travel(OldCentre, {.requestLabel = "RETURN_REQUEST",
                                    .readyLabel = "RETURN_READY",
                                    .seconds = 60,
                                    .settleSeconds = 0});
        // Anything short of Unloaded still lingers, including a chunk on its way out. Distance is
        // taken to the centre of its bounds: one at 2900 may stay, one at 3100 must go.
        const auto lingers = [this](const ChunkScenePump::State& state) {
            return state.Definition.serverStreamed && state.Status != WorldChunkState::Unloaded &&
                   Distance(state.Definition.bounds.Center(), player->Position()) > ReleasedBeyond;
        };
        co_await Until([&] { return std::ranges::none_of(Stream().Pump()->States(), lingers); },
                       "DISTANT_DISTRICTS_RELEASED", 45);
        // The centre lies near height zero while the districts visited are around -14, so this
        // also shows that the player really came back up.
        Check(std::abs(player->Position().y) < 1, "OLD_CENTRE_PRESERVED");
    }

    bool InControl() const { return player->motor->Enabled() && !player->ModalOpen(); }

    // Counts streamed chunks that are fully loaded, so those still loading and those not streamed
    // by the server do not use up the allowance. Exactly 29 passes and 30 fails.
    static bool ResidencyBounded()
    {
        const auto resident = [](const ChunkScenePump::State& state) {
            return state.Definition.serverStreamed && state.Status == WorldChunkState::Loaded;
        };
        return std::ranges::count_if(Stream().Pump()->States(), resident) <= MostStreamedChunks;
    }

    // Filled once by CheckGeography and only read after that.
    std::vector<WorldChunkDefinition> tiles;
};

// With no mode word the scenario runs as "host", the mode that also takes the framed shots at each
// stop.
const bool registered = SmokeRegistry::Add<DistrictsSmokeTest>({
    .flag = "-zolvan-districts-smoke",
    .modeWord = ModeWord::Optional,
    .defaultMode = "host",
    .objectName = "DistrictsSmoke",
    .word = "DISTRICTS",
    .deadline = 850,
    .timeoutFormat = "{} timeout",
});

} // namespace
} // namespace Zolvan

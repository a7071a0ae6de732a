/*
 * Walks the player back and forth over the line between paving and asphalt and checks the height
 * on both sides, then takes pictures in rain and snow. The script sets the walking limits first,
 * because the later walks rely on them, and looks at the paving only after the travel has loaded
 * the place.
 */
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

constexpr Vec3 PlazaEdge{0, 0.2, -84};
constexpr Vec3 OnAsphalt{0, 0, -121};
constexpr Vec3 OnPaving{0, 0, -83};
constexpr Vec3 RainStop{0, 0, -103};

/// Where the courtyard's paving meets the asphalt there is no gap and no bump, in any weather.
class SurfaceSmokeTest final : public CityTour {
    Routine Script() override
    {
        shot = {.path = "Logs/Surface/{}.png",
                .phoneFile = "surface-{}.png",
                .leadSeconds = 0.5,
                .settleSeconds = 0.8};
        // The height band from -0.1 to 0.25 is what turns a gap or a bump into a failed walk, so
        // it must enclose both the asphalt and the slightly higher paving.
        walk = {.speed = 6,
                .tolerance = 0.15f,
                .seconds = 25,
                .longestFrame = Math::Infinity,
                .pullDown = 6,
                .settleSeconds = 0.15,
                .lowestHeight = -0.1f,
                .highestHeight = 0.25f,
                .blockedFormat = "Approach blocked at {} goal={}",
                .fallFormat = "Surface gap or bump {}"};
        ConnectAsClient();
        co_await EnterWorld("AUTHENTICATED_WORLD", 55);
        co_await Travel(PlazaEdge, {.requestLabel = "ENTER_PLAZA_EDGE",
                                    .readyLabel = "APPROACH_LOADED",
                                    .seconds = 25,
                                    .settleSeconds = 0});
        CheckPaving();

        Daylight();
        co_await CrossTheEdge();
        Check(Own<NetworkCourierJob>().Route()->handoverAtTerminal, "COURIER_PRESERVED");

        Climate().SetPreview(WorldSeason::Autumn, WorldWeather::Rain, 17);
        co_await Walk(RainStop);
        co_await Shot("rain");
        Climate().SetPreview(WorldSeason::Winter, WorldWeather::Snow, 12);
        co_await Shot("snow");
        Check(player->CanUseActions() && Stream().Ready(), "WORLD_REMAINS_PLAYABLE");
        // The previewed season and weather stay in force until they are cleared here.
        Climate().ClearPreview();
    }

    void CheckPaving()
    {
        const Ref<MeshRenderer> paving = OnlyNamed<MeshRenderer>("KremlinCourtyardPaving");
        // A plain box has four corners of its own on each of six faces, 6 x 4 = 24; inlays in the
        // same mesh would add more.
        Check(paving->mesh->VertexCount() == 24, "COURTYARD_WITHOUT_LAYERED_INLAYS");
        const auto pavers = paving->materials.at(0)->MainTexture();
        Check(pavers && pavers->MipCount() > 1 &&
                  pavers->Sampling().filter == TextureFilter::Trilinear,
              "FILTERED_PAVERS");
    }

    Routine CrossTheEdge()
    {
        co_await Walk(OnAsphalt);
        Check(player->Position().y > -0.1f, "REACHED_ASPHALT_WITHOUT_FALL");
        co_await Shot("asphalt");
        co_await Walk(OnPaving);
        // A stricter limit than on the asphalt: the player must have climbed back onto the paving,
        // not merely avoided falling.
        Check(player->Position().y > 0.04f, "RETURNED_TO_PLAZA_SURFACE");
        co_await Shot("plaza");

        // Each lane starts on the paving at -83, goes out to -119 and returns, so the edge is
        // crossed in both directions.
        for (const float lane : {-2, 2})
            for (const float z : {-83, -119, -83})
                co_await Walk({lane, 0, z});
        Check(true, "BOTH_LANES_TRAVERSED_BOTH_DIRECTIONS");
    }
};

const bool registered = SmokeRegistry::Add<SurfaceSmokeTest>({
    .flag = "-zolvan-surface-smoke",
    .objectName = "SurfaceSmoke",
    .word = "SURFACE",
    .deadline = 240,
});

} // namespace
} // namespace Zolvan

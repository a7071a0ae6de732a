/*
 * Visits a landmark that comes and goes with the streamed world. The script reads the journal at
 * the spawn, travels to the tower, walks its paths and looks at it by day and by night, then goes
 * far away until it is unloaded and comes back to count it again. The landmark reference is taken
 * after the first travel and serves the checks up to the departure; from then on the world is
 * searched afresh.
 */
#include "engine/core/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/Light.h"
#include "engine/render/WorldText.h"
#include "engine/ui/text/Font.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/shared/Layers.h"
#include "game/world/props/SuyumbikeLandmark.h"
#include "hud/HudFontRefresh.h"
#include "hud/journal/QuestJournal.h"
#include "scenarios/world/CityTour.h"

namespace Zolvan {
namespace {

constexpr const char* JournalTitle = "Сигнальная башня";
constexpr Vec3 BehindMosque{43, 0.1, 79};
constexpr Vec3 FarAway{1035, -13.9, -1195};
constexpr Vec3 BeforeTower{24, 0.05, 272};

size_t Towers()
{
    return Objects::FindAll<SuyumbikeLandmark>().size();
}

// A label can carry the right text and still draw nothing, so the mesh built for its present place
// must have vertices. A caption that no label shows gives false.
bool HasGlyphs(std::string_view caption)
{
    const auto label =
        Objects::FindFirst<UiText>([caption](const UiText& each) { return each.text == caption; });
    return label && !label->MeshFor(label->Require<UiRect>().Placement()).vertices.empty();
}

/// The leaning tower: the walk to it and round it, its gate and lights, and that it loads once.
class SuyumbikeSmokeTest final : public CityTour {
    Routine Script() override
    {
        travel = {.requestLabel = "TRAVEL_REQUEST",
                  .seconds = 25,
                  .settleSeconds = 0.5,
                  .arrivalLabel = "ARRIVED_ON_GROUND"};
        shot = {.path = "Logs/Suyumbike/{}.png",
                .phoneFile = "suyumbike-{}.png",
                .leadSeconds = 0,
                .settleSeconds = 0.8};
        ConnectAsClient();
        co_await EnterWorld("AUTHENTICATED_WORLD", 55);
        // Read before any travel, so the entry cannot depend on the player having been at the
        // tower.
        Check(Text::Contains(co_await ReadJournal(), JournalTitle),
              "DESTINATION_VISIBLE_FROM_SPAWN");

        co_await Travel(BehindMosque);
        // Only possible after the travel, which brings the tower into the world.
        landmark = Objects::FindFirst<SuyumbikeLandmark>();
        Check(landmark, "TOWER_LOADED");
        Check(Towers() == 1, "SINGLE_TOWER");
        Check(landmark->tower->Require<DetailGroup>().LevelCount() == 3, "THREE_MOBILE_LODS");
        co_await Follow(landmark->approach, "APPROACH_FROM_KUL_SHARIF");
        co_await Follow(landmark->walkLoop, "FULL_TOWER_WALKING_LOOP");
        Check(AllBeginning<AmbientCitizen>("Suyumbike").size() == 6, "SIX_VISITORS");
        CheckGate();

        co_await SeeByDay();
        co_await SeeByNight();

        co_await Travel(FarAway);
        co_await Until([] { return Towers() == 0; }, "DISTANT_TOWER_UNLOADED", 25);
        // Searched by name across the world, because the landmark that listed its lights is gone
        // by now.
        Check(AllBeginning<Light>("SuyumbikeUplight").empty(), "NO_ORPHAN_UPLIGHTS");
        Check(Text::Contains(co_await ReadJournal(), JournalTitle), "DESTINATION_SURVIVES_UNLOAD");
        co_await Travel(BeforeTower);
        Check(Towers() == 1, "TOWER_RELOADED_ONCE");
    }

    // The points must not be empty, as the last one is read to see whether the walk ended within 1
    // unit of it. The label names both the check and the message for a blocked walk, where the
    // braces are left for Walk to fill.
    Routine Follow(std::vector<Vec3> points, std::string label)
    {
        WalkStyle style = Brisk(45);
        style.blockedFormat = label + " stuck at {}";
        co_await Walk(points, style);
        Check(Distance(player->Position(), points.at(points.size() - 1)) < 1, "WALKED_" + label);
    }

    void CheckGate()
    {
        const SceneObject& tower = *landmark->tower;
        const BoxCollider& gate = tower.Find("SuyumbikeClosedGate")->Require<BoxCollider>();
        // The ray starts in front of the tower at 9 in its own frame and runs 6 units back towards
        // it, which is enough to reach a recessed gate.
        const auto hit = Physics::Raycast(tower.PointToWorld({0, 2, 9}), -tower.Forward(), 6,
                                          Layers::Mask(Layers::Environment));
        // The first thing hit must be the gate's own collider; a wall or prop in front of it fails
        // the check as well.
        Check(hit && hit->collider.Get() == &gate, "CLOSED_RECESSED_GATE");
    }

    Routine SeeByDay()
    {
        Climate().SetPreviewDay(Saturday);
        Daylight();
        // The lamps get a moment to follow the new hour before they are read.
        co_await Seconds(1);
        Check(Every(landmark->uplights, [](const Light& lamp) { return !lamp.Enabled(); }),
              "DAY_UPLIGHTS_OFF");
        co_await CheckFonts();
        co_await TowerShot("tower");
        co_await Capture("gate", landmark->tower->PointToWorld({9, 3, 19}),
                         landmark->tower->PointToWorld({0, 4.2, 5}));
    }

    Routine CheckFonts()
    {
        const Ref<UiText> listing = Own<QuestJournal>().listing;
        Check(Every(Objects::FindAll<WorldText>(),
                    [&](const WorldText& sign) {
                        // Compares addresses: the signs must use another font object than the
                        // journal, not just another look.
                        return &sign.ActiveFont() != &listing->ActiveFont();
                    }),
              "ALL_WORLD_SIGNS_HAVE_SEPARATE_FONT");
        const auto refresh = Objects::FindFirst<HudFontRefresh>();
        Check(refresh, "HUD_FONT_REFRESH_INSTALLED");
        co_await Seconds(0.3);
        Check(listing->font == refresh->interfaceFont && !listing->ActiveFont().IsDynamic(),
              "HUD_HAS_FIXED_ATLAS");
    }

    Routine SeeByNight()
    {
        Daylight(22);
        co_await Seconds(1.2);
        Check(Every(landmark->uplights,
                    [](const Light& lamp) { return lamp.Enabled() && lamp.intensity > 0; }),
              "NIGHT_UPLIGHTS_ON");
        co_await TowerShot("night");
    }

    // Not a coroutine itself, it hands on the routine of Capture, which takes its arguments by
    // value and so keeps them after this call has returned.
    Routine TowerShot(std::string name)
    {
        return Capture(std::move(name), {64, 6, 230}, landmark->tower->Position() + Vec3::Up * 25);
    }

    Routine Capture(std::string name, Vec3 eye, Vec3 target)
    {
        // Held until the routine ends, so the camera stays framed through the wait, the label
        // checks and the shot.
        const OnExit framed = Frame(eye, target);
        co_await Seconds(0.5);
        Check(HasGlyphs("Журнал"), "HUD_LABEL_Журнал • K");
        Check(HasGlyphs("Рюкзак"), "HUD_LABEL_Рюкзак");
        co_await Shot(name);
    }

    Ref<SuyumbikeLandmark> landmark;
};

// The test is entered in the registry while this constant is initialised.
const bool registered = SmokeRegistry::Add<SuyumbikeSmokeTest>({
    .flag = "-zolvan-suyumbike-smoke",
    .objectName = "SuyumbikeSmoke",
    .word = "SUYUMBIKE",
    .deadline = 240,
});

} // namespace
} // namespace Zolvan

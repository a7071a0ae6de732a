/*
 * Checks body motion in a public game, first by walking and then by a collision with a citizen.
 * Script creates the character and looks up the visual, arm and knee, which the later routines
 * sample, so it must do that before it starts them. Walking and running both go through Steer,
 * which turns a direction in the world into stick input. The collision part travels to a fixed
 * area, picks a suitable citizen, runs at him and follows whoever actually fell until both are up
 * again.
 */
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "engine/render/Camera.h"
#include "game/characters/body/CharacterVisual.h"
#include "game/characters/body/GroundedBodyPose.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/simulation/NpcActor.h"
#include "game/session/player/NetworkIdentity.h"
#include "scenarios/characters/Measures.h"
#include "scenarios/characters/Steering.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestProfile.h"

#include <boost/describe/enum_to_string.hpp>

namespace Zolvan {
namespace {

constexpr float StickStrengths[] = {0.3f, 1};
// The four sides add up to zero, so a full lap ends near its start. The distance check at the end
// of WalkSquares counts on that.
constexpr Vec3 SquareSides[] = {{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}};
constexpr Vec3 ContactArea{17.4, 0, -145.5};

// Copies the references into a list of its own before filtering, so callers can keep the result
// across frames. The result may be empty.
std::vector<Ref<NpcActor>> Citizens(const auto& accepts)
{
    std::vector<Ref<NpcActor>> all;
    for (const auto& [id, citizen] : NpcActor::All())
        all.push_back(citizen);
    return Where(std::move(all), accepts);
}

// Accepts a clearance between -0.01 and 0.04: 0.03 counts as lying on the ground, 0.05 as floating
// and -0.02 as sunk in.
bool LiesOnGround(const SceneObject& visual)
{
    return std::abs(visual.Require<GroundedBodyPose>().LastClearance() - 0.015f) < 0.025f;
}

/// The player walks a square at two speeds, then runs into a citizen: both fall and get up.
class PublicNaturalMotionSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = ShotStyle::Silent("natural-motion-{}.png", 1);
        Check(Silent(), "SILENT");
        co_await JoinPublicGame("natural-motion-fixture.json");
        Own<NetworkIdentity>().Create(TestProfile("Проверка Движения", 1));
        co_await Until([this] { return Own<NetworkIdentity>().Created(); }, "TEST_CHARACTER", 30);
        co_await Seconds(1);
        hud->Close();

        visual = Own<CharacterVisual>();
        arm = visual->Object().Find("leftArm");
        knee = visual->Object().Find("leftLeg/Knee");
        Check(player->motor->Enabled() && !player->ModalOpen(), "INPUT_AVAILABLE");
        co_await WalkSquares();
        co_await LookAtResidents();
        co_await ContactReview();
        Mark(
            "DETAILS Walking, and the fall and recovery of a player and a citizen who collide, ran "
            "on the real server; vehicle flight is tested separately.");
    }

    // Walks the square once for each strength, 2 x 4 x 1.1 s or nearly nine seconds of game time,
    // and gathers the limb extremes over both laps.
    Routine WalkSquares()
    {
        const Vec3 start = player->Position();
        const OnExit steering = TakeStick(player->motor);
        Extremes armSwing, kneeBend;
        int sampled = 0;
        for (const float strength : StickStrengths) {
            for (const Vec3 side : SquareSides) {
                Steer(side * strength);
                for (const double end = Clock::Game() + 1.1; Clock::Game() < end; ++sampled) {
                    co_await NextFrame();
                    // The arm swings both ways, so only the size of its angle matters. The knee
                    // keeps its sign, because a negative value would mean a leg bent the wrong
                    // way.
                    armSwing.Note(std::abs(SignedPitch(*arm)));
                    kneeBend.Note(SignedPitch(*knee));
                }
                Check(visual->MotionBlend() > 0.5f,
                      fmt::format("MOVING_POSE_{}_{}", strength, side));
            }
        }
        // The frame count comes first for a reason: with only a few samples the limb limits would
        // prove little.
        Check(sampled > 30 && armSwing.high < 46 && kneeBend.low >= 0 && kneeBend.high < 120,
              fmt::format("BOUNDED_LIMBS arm={} knee={}..{}", armSwing.high, kneeBend.low,
                          kneeBend.high));

        // The stick is set to zero while the guard still holds it, and the blend gets a second to
        // run out. The next check wants exactly 0, not merely a small value.
        Steer({});
        co_await Seconds(1);
        Check(visual->MotionBlend() == 0, "STOP_HAS_NO_GHOST_STEPS");
        Check(player->health->IsAlive(), "PLAYER_ALIVE");
        Check(Distance(start, player->Position()) < 5, "CONTROLLED_WALK_REMAINS_ON_PLAZA");
        co_await Shot("idle");
    }

    Routine LookAtResidents()
    {
        const auto residents = Citizens([](const NpcActor& citizen) {
            return citizen.Scheduled() && !citizen.Down() &&
                   citizen.Rig()->visual->ActiveInHierarchy();
        });
        const auto poseIsFinite = [](const Ref<NpcActor>& citizen) {
            return std::isfinite(citizen->Rig()->leftArm->LocalRotation().x);
        };
        // Needed before the next check, because all_of is true for an empty list.
        Check(!residents.empty(), "LIVE_RESIDENTS_VISIBLE");
        Check(std::ranges::all_of(residents, poseIsFinite), "NPC_POSES_FINITE");
        co_await Shot("world");
    }

    Routine ContactReview()
    {
        co_await Visit(ContactArea, "VISIT_CONTACT_AREA", "CONTACT_AREA_READY", 1);
        const Ref<NpcActor> target =
            Nearest(Citizens([this](const NpcActor& citizen) { return MayRunInto(citizen); }),
                    player->Position());
        Mark(fmt::format("TARGET {} {}", target->Name(), target->Position()));
        // Stands the player four units in front of the citizen, on the side he faces, which leaves
        // room for a run-up.
        co_await Visit(target->Position() + target->Object().Forward() * 4, "APPROACH_RESIDENT",
                       "APPROACH_READY", 0.6);

        // Has to be taken before the run. Citizens who were already lying down would otherwise
        // pass for victims of this collision.
        const auto alreadyDown = Citizens(std::mem_fn(&NpcActor::Down));
        // Looks afresh on every call, so the wait below can poll it. It accepts any citizen within
        // 4 units who went down after the list above was made, because the player may hit somebody
        // other than the target.
        const auto knockedDown = [&] {
            return Citizens([&](const NpcActor& citizen) {
                return citizen.Down() && Distance(citizen.Position(), player->Position()) < 4 &&
                       std::ranges::count(alreadyDown, citizen.stableId, &NpcActor::stableId) == 0;
            });
        };
        co_await RunInto(target);
        co_await Until([&] { return Stumbling() && !knockedDown().empty(); },
                       "SERVER_CONFIRMED_CONTACT_FALL", 2);
        // Follows the nearest citizen who really fell, who need not be the target.
        co_await WatchFall(Nearest(knockedDown(), player->Position()));
    }

    // Aims again on each frame, so a citizen who walks on is still met. Running out of the 8 s is
    // not a failure here: the caller's wait for the fall decides. The stick guard ends with this
    // routine, before the fall is examined.
    Routine RunInto(Ref<NpcActor> target)
    {
        const OnExit steering = TakeStick(player->motor);
        for (const double end = Clock::Game() + 8; !Stumbling() && Clock::Game() < end;) {
            Steer((target->Position() - player->Position()).Flat().Normalized());
            co_await NextFrame();
        }
        Mark(fmt::format("CONTACT_STATE player={} npc={} distance={}", Text::Flag(Stumbling()),
                         boost::describe::enum_to_string(target->State().mood, ""),
                         Distance(target->Position(), player->Position())));
    }

    // Looks at the fall first, 0.95 s in, while both are expected to be down, and only then waits
    // for the recovery. Swapping the two would leave nothing to measure.
    Routine WatchFall(Ref<NpcActor> fallen)
    {
        Mark("ACTUAL_CONTACT " + fallen->Name());
        co_await Seconds(0.95);
        // The sign is dropped, so falling forwards and falling backwards both count.
        Check(std::abs(SignedPitch(visual->Object())) > 50, "PLAYER_FALL_PRESENTED");
        Check(SignedPitch(*knee) > 15, "FALL_KNEES_REMAIN_BENT");
        Check(LiesOnGround(visual->Object()), "PLAYER_GROUND_CONTACT");
        Check(LiesOnGround(*fallen->Rig()->visual), "NPC_GROUND_CONTACT");
        co_await Shot("contact");

        co_await Until([&] { return !Stumbling() && !fallen->Down(); }, "AUTHORITATIVE_RECOVERY",
                       12);
        co_await Seconds(0.5);
        Check(Angle(visual->Object().LocalRotation(), Quat{}) < 5, "UPRIGHT_AFTER_RECOVERY");
        Check(player->health->IsAlive(), "CONTACT_NOT_FATAL");
    }

    // The labels are taken by value because a coroutine keeps its parameters across suspensions,
    // where a reference to a caller's temporary could dangle.
    Routine Visit(Vec3 point, std::string requestLabel, std::string readyLabel, double settle)
    {
        co_await Travel(point, TravelStyle{.requestLabel = requestLabel,
                                           .readyLabel = readyLabel,
                                           .seconds = 90,
                                           .settleSeconds = settle});
        hud->Close();
    }

    /// A calm passer-by, where falls are allowed and no other player is in the way.
    bool MayRunInto(const NpcActor& citizen) const
    {
        // Skips the test's own player, who would otherwise rule out every citizen within 12 units
        // of him.
        const auto standsNear = [&](const NetworkPlayer& other) {
            return player != &other && Distance(other.Position(), citizen.Position()) <= 12;
        };
        return citizen.Scheduled() && !citizen.Active() && !citizen.Get<CityIncident>() &&
               !KremlinPeaceZone::Contains(citizen.Position(), 5) &&
               !Objects::FindFirst<NetworkPlayer>(standsNear);
    }

    /// Holds the stick so that the player walks that way in the world.
    void Steer(Vec3 way)
    {
        // Flattening keeps the camera's tilt out of the result. The stick's x is the part of the
        // way along the camera's right, its y the part along its forward. With the camera facing
        // +x, right is -z, so a way of {0, 0, 1} gives {-1, 0}, full left. A flat way keeps its
        // length, so strength 0.3 stays 0.3. The camera must not look straight up or down, as it
        // then has no flat forward.
        const Vec3 forward = player->localCamera->Object().Forward().Flat().Normalized();
        player->motor->DevelopmentMovement = {Dot(way, Cross(Vec3::Up, forward)),
                                              Dot(way, forward)};
    }

    bool Stumbling() const { return Own<NetworkCombat>().Stumbling(); }

    Ref<CharacterVisual> visual;
    Ref<SceneObject> arm;
    Ref<SceneObject> knee;
};

const bool registered =
    SmokeRegistry::Add<PublicNaturalMotionSmokeTest>({.flag = "-zolvan-public-natural-motion",
                                                      .modeWord = ModeWord::None,
                                                      .objectName = "PublicNaturalMotionSmoke",
                                                      .word = "HUMAN",
                                                      .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan

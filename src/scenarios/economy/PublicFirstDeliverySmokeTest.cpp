/*
 * Takes a new character through contract 0, from choosing it in the first steps to collecting the
 * wage, by steering along routes from the walk network. Route building is tested on fixed points
 * first, since the later walks depend on it. Each stage then waits for the work, the credits or
 * the balance to change before the next begins. The wage is not paid on arrival: it waits as an
 * unclaimed credit until it is asked for, and the test checks the balance on both sides of that
 * claim.
 */
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/characters/motor/PlayerSwimming.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "hud/map/StarterWalkRoute.h"
#include "hud/map/WorkNavigation.h"
#include "scenarios/economy/PublicResidentSmokeTest.h"

namespace Zolvan {
namespace {

constexpr const char* Fixture = "first-delivery-fixture.json";
constexpr Vec3 Shop = NetworkBusiness::Shop;
constexpr Vec3 Warehouse = NetworkBusiness::Warehouse;
constexpr int64_t Wage = 40'000;

/// A new player's first contract, walked with the real motor, paid once and kept over a reconnect.
class PublicFirstDeliverySmokeTest final : public PublicResidentSmokeTest {
    Routine Script() override
    {
        shot = ShotStyle::Silent("first-delivery-{}.png", 1);
        Check(Silent(), "SILENT");
        CheckRouteRules();

        co_await JoinPublicGame(Fixture);
        co_await CreateCharacter("Первый Курьер");
        co_await UntilExchangeIdle("WORK_READY");
        co_await Seconds(1);

        // Both are read before acceptance. The later checks expect exactly 40'000 more money and
        // one more job, also after the reconnect.
        cash = Balance();
        jobs = Jobs();
        co_await Accept();
        co_await Deliver();
        co_await Claim();

        co_await Leave(3);
        co_await JoinPublicGame(Fixture);
        co_await Until([this] { return Balance() == cash + Wage; }, "RECONNECT_PRESERVES_WAGE", 30);
        Check(Jobs() == jobs + 1, "RECONNECT_PRESERVES_JOURNEY");
        co_await Leave(3);
    }

    void CheckRouteRules()
    {
        using StarterWalkRoute::TryBuild;
        std::vector<Vec3> points;
        // Measures whatever route was built last, because the calls share one vector, so it has to
        // follow the TryBuild that it judges.
        const auto measures = [&](float metres) {
            return std::abs(StarterWalkRoute::Length(points) - metres) < 0.1f;
        };
        Check(TryBuild(Warehouse, Shop, points), "WAREHOUSE_ROUTE");
        // Four points make three legs: out along one spur, along the sidewalk and in along the
        // other spur.
        Check(measures(191) && points.size() == 4, "USES_BOTH_SPURS_AND_SIDEWALK");
        // The start lies partway along an edge. Walking to the end of that edge first would make
        // the route longer than the expected 105.5 metres.
        Check(TryBuild({-7, 0.12, -300}, Warehouse, points), "MID_EDGE_START");
        Check(measures(105.5f), "NO_DETOUR_TO_GRAPH_ENDPOINT");
        // A failed build must also empty the vector, or the route found just before would still be
        // there to follow.
        Check(!TryBuild({-40, 0.12, -300}, Shop, points) && points.empty(), "NO_ROUTE_ACROSS_LAWN");
        // The same spot on the ground plan as the start that worked, but at a height of 10, so
        // height has to count when a start is matched.
        Check(!TryBuild({-7, 10, -300}, Shop, points), "NO_ROUTE_ON_OTHER_FLOOR");
        // Covers a grid of four columns and two rows. For i = 5 the remainder is 1 and the
        // quotient 1, so x = -10 + 6 = -4 and z = -60 + 8 = -52.
        for (int i = 0; i < 8; ++i)
            Check(TryBuild({-10 + 6 * (i % 4), 0.12, -60 + 8 * (i / 4)}, Warehouse, points),
                  fmt::format("SPAWN_LINK_{}", i));
    }

    Routine Accept()
    {
        hud->Close();
        hud->OpenFirstSteps();
        Click(hud, "Выбрать доставку");
        // The first steps lead only as far as the briefing, and no job may exist before the player
        // accepts it.
        Check(hud->ContractBriefingOpen() && !Work(), "FIRST_STEPS_EXPLICIT_CHOICE");
        const auto accept = [this] {
            if (!Work() && hud->ContractBriefingOpen())
                Click(hud->WorkView(), "Принять контракт");
        };
        co_await RequestUntil(
            accept,
            [this] {
                // Acceptance has to close the work panel and start the guidance without another
                // click.
                return Work() && Work()->job == 0 && !hud->WorkOpen() && hud->WorkRouteTracked();
            },
            "SERVER_ACCEPT_AND_AUTO_GUIDANCE", 30);
        co_await Until([this] { return hud->workNavigation->HasRoute(); },
                       "SPAWN_CONNECTED_TO_WALK_NETWORK", 30);
        co_await CheckAfter(
            0.7, [&] { return Text::Contains(hud->WorkCompassCaption(), "по дорожкам"); },
            "HUD_ROUTE_DISTANCE");

        // The route is already tracked at this point, so choosing it in the journal has to keep it
        // tracked and not switch it off.
        Own<QuestJournal>().Toggle();
        co_await Seconds(0.6);
        Own<QuestJournal>().Track();
        Check(Own<QuestJournal>().IsTrackingWork() && hud->WorkRouteTracked(),
              "JOURNAL_SUPPORTS_WALK_ROUTE");
        co_await Shot("pickup");

        hud->OpenWorkCompass();
        co_await NextFrame();
        Check(Map().IsOpen() && Map().ActiveWalkRoute(), "ROUTE_ON_MAP");
        co_await Shot("map");
        Map().Close();
    }

    Routine Deliver()
    {
        co_await WalkRoute(Warehouse);
        // Arriving is enough: no button is pressed, and the test only waits for the work to report
        // the pickup.
        co_await Until([this] { return Work() && Work()->IsPicked(); }, "PICKUP_CONFIRMED", 40);
        co_await CheckAfter(
            0.6,
            [&] {
                return hud->workNavigation->HasRoute() &&
                       Text::Contains(hud->WorkCompassCaption(), "2/2");
            },
            "NEXT_STAGE_AFTER_SERVER_CONFIRMATION");
        // The whole route measured 191 metres in the rule checks, so more than 180 should remain
        // just after the pickup.
        Check(hud->workNavigation->Metres() > 180, "DELIVERY_NOT_STRAIGHT_LINE");
        co_await Shot("delivery");

        co_await WalkRoute(Shop);
        // Looks for a credit of exactly the wage that is still unclaimed. Claimed ones do not
        // count, so an earlier payment cannot satisfy the wait.
        const auto wageWaits = [this] {
            return std::ranges::any_of(Business().Board().credits, [](const WorkCredit& credit) {
                return !credit.claimed && credit.amount == Wage;
            });
        };
        co_await Until([&] { return !Work() && wageWaits() && ExchangeIdle(); },
                       "DELIVERY_COMPLETED_ON_SERVER", 40);
        Check(Balance() == cash, "NO_AUTOMATIC_CLIENT_PAYMENT");
        co_await Seconds(0.6);
        co_await Shot("payment");
        Check(!hud->workNavigation->HasRoute() && !Map().ActiveWalkRoute(),
              "ROUTE_CLEARS_ON_COMPLETION");
    }

    Routine Claim()
    {
        hud->OpenWorkCompass();
        // Clicks only while the balance is unchanged, so a call after the payment does not ask
        // again.
        const auto claim = [this] {
            if (Balance() == cash)
                Click(hud->WorkView(), "Получить выплаты");
        };
        co_await RequestUntil(
            claim, [this] { return Balance() == cash + Wage && ExchangeIdle(); }, "WAGE_SAVED", 40);
        co_await Seconds(1);
        // Sends another claim directly, without the screen, after the wage has been collected. The
        // balance must stay where it was.
        co_await WhenWorkIsFree([this] { Business().RequestWork("claim", "", 0, 50'000); });
        co_await Seconds(2);
        Check(Balance() == cash + Wage, "NO_DUPLICATE_WAGE");
        Check(Jobs() == jobs + 1, "JOURNEY_ADVANCES_BY_REAL_JOB");

        hud->Close();
        co_await Until([this] { return !hud->WorkCompassVisible(); }, "PAYMENT_CLEARS_COMPASS", 30);
        Check(!player->ModalOpen(), "INPUT_RESTORED");
    }

    Routine WalkRoute(Vec3 goal)
    {
        std::vector<Vec3> points;
        Check(StarterWalkRoute::TryBuild(player->Position(), goal, points), "ROUTE_FROM_PLAYER");
        // Starts at 1 because the first point is where the player already stands.
        for (size_t i = 1; i < points.size(); ++i)
            co_await WalkTo(points[i]);
        Mark("CHECK WALKED_WITH_PLAYER_MOTOR");
    }

    Routine WalkTo(Vec3 destination)
    {
        const Ref<PlayerMotor> motor = player->motor;
        motor->DevelopmentOverride = true;
        // Hands control back however the walk ends, also when one of the checks below throws.
        // Otherwise the motor would keep the last movement it was given. The reference is tested
        // because the motor may be gone by then.
        const OnExit release([motor] {
            if (motor) {
                motor->DevelopmentMovement = {};
                motor->DevelopmentOverride = false;
            }
        });

        const double end = Clock::Game() + 140;
        double lastCheck = Clock::Game();
        Vec3 last = player->Position();
        // Only the distance on the ground counts, so a waypoint slightly above or below the player
        // can still be reached.
        while (FlatDistance(player->Position(), destination) > 0.55f) {
            const Vec3 position = player->Position();
            if (Clock::Game() > end)
                throw std::runtime_error(
                    fmt::format("WALK_TIMEOUT {} -> {}", position, destination));

            // Full tilt from 2 metres away and less when closer: 10 metres gives 5, cut to 1,
            // while 1 metre gives 0.5. The slowdown helps to avoid overshooting the point.
            const Vec3 stick = ClampLength((destination - position).Flat() / 2, 1);
            const Vec3 forward = player->localCamera->Object().Forward().Flat().Normalized();
            // The motor takes movement relative to the camera, so the world direction is split
            // into a sideways and a forward part. A distant target straight ahead of the camera
            // gives {0, 1}.
            motor->DevelopmentMovement = {Dot(stick, Cross(Vec3::Up, forward)),
                                          Dot(stick, forward)};

            // Compares positions about 7 seconds apart. Less than 1 metre of progress means that
            // the player is stuck, which is reported long before the 140 second limit. The
            // exchange stores the new position and yields the old one in a single step.
            if (Clock::Game() - lastCheck > 7) {
                if (FlatDistance(std::exchange(last, position), position) < 1)
                    throw std::runtime_error(BlockedMessage(destination));
                lastCheck = Clock::Game();
            }
            if (position.y < -0.5f || PlayerSwimming::InWater(player->Object()))
                throw std::runtime_error(fmt::format("LEFT_GROUND {}", position));
            co_await NextFrame();
        }
    }

    // Gathers what could explain a stop: the colliders within 2 metres, triggers included, and
    // whether the motor is off or a modal panel holds the input.
    std::string BlockedMessage(Vec3 destination) const
    {
        std::vector<Ref<Collider>> nearby;
        Physics::OverlapSphere(player->Position() + Vec3::Up, 2, nearby, AllLayers,
                               Triggers::Include);
        std::vector<std::string> names;
        for (const Ref<Collider>& collider : nearby)
            names.push_back(collider->Name());
        return fmt::format("WALK_BLOCKED {} -> {} motor={} modal={} delta={} nearby: {}",
                           player->Position(), destination, Text::Flag(player->motor->Enabled()),
                           Text::Flag(player->ModalOpen()), Clock::Delta(), Text::Join(names, ","));
    }

    NetworkBusiness& Business() const { return Own<NetworkBusiness>(); }
    CityNavigation& Map() const { return Own<CityNavigation>(); }
    int Jobs() const { return Own<NetworkProgression>().PersonalFacts().jobs; }

    int64_t cash = 0;
    int jobs = 0;
};

// Adds the scenario to the registry as the program starts.
const bool registered =
    SmokeRegistry::Add<PublicFirstDeliverySmokeTest>({.flag = "-zolvan-public-first-delivery",
                                                      .modeWord = ModeWord::None,
                                                      .objectName = "PublicFirstDeliverySmoke",
                                                      .word = "DELIVERY",
                                                      .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan

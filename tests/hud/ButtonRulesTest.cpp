#include "engine/core/RecordJson.h"
#include "engine/scene/Objects.h"
#include "engine/ui/UiGroup.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/combat/WeaponVendor.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/population/transit/CityBusTraffic.h"
#include "game/population/transit/CityBusVisual.h"
#include "game/population/transit/MetroLine.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/UiKit.h"
#include "game/world/WaterSurface.h"
#include "hud/map/CityNavigation.h"
#include "hud/panels/city/CivicPanel.h"
#include "hud/panels/city/LivingPanel.h"
#include "hud/views/CityRoleHud.h"
#include "support/game/DrivingTest.h"

#include <set>

namespace Zolvan {
namespace {

/// A world for one press, whose player owns a little of everything.
class World : public GameTest {
public:
    using EngineTest::RunFor;
    using GameTest::Await;
    using GameTest::network;
    using GameTest::Own;
    using GameTest::Place;
    using GameTest::player;
    using GameTest::SpawnBystander;

    // The character is filled in before Host, because hosting is what brings the player in with
    // it.
    explicit World(bool created)
    {
        if (created)
            backend.character.profile = {
                .name = "Алсу", .endurance = 3, .strength = 3, .customizationVersion = 1};
        // Enough money, a licence of jobs, a business, a home and two weapons, so that a refusal
        // comes from the state under test and not from poverty.
        backend.character.balance = 1'000'000;
        backend.character.living.jobs = 3;
        backend.character.business = {1};
        backend.character.ownedHome = 1;
        backend.character.items = {
            {.slot = 0, .itemId = WeaponCatalog::PersonalPistol, .quantity = 1},
            {.slot = 1, .itemId = WeaponCatalog::Automatic, .quantity = 1}};
        backend.intercept = [this](const StandInBackend::Request& request) {
            board.serverNow = Clock::UnixSeconds();
            return request.path.starts_with("/internal/work/")
                       ? std::optional(StandInBackend::Reply{200, RecordJson::ToJson(board)})
                       : std::nullopt;
        };
        // RunFor(0.4) is then about eight frames.
        frameSeconds = 0.05;
        Host();
        hud = Own<CompactCityHud>();
        // Starts with the bare street, so that each button's own step decides which panel is open.
        hud->Close();
        AddGround();
        Place({0, 0, -3});
        player->Departing.Subscribe(*this, [this] { ++departures; });
    }

    // World is built by hand inside a test and not run as one, but the fixture's pure virtual
    // method must be defined before it can be constructed.
    void TestBody() override {}

    Vec3 Here() const { return player->Position(); }

    /// There and back.
    void Errand(Vec3 place, const std::function<void()>& action)
    {
        // For states that are entered at a fixed place but tested where the button is. The
        // position is restored afterwards, while whatever the action began goes on.
        const Vec3 start = Here();
        AddGround(place);
        Place(place);
        action();
        // Gives the request time to be handled while the player is still at the place.
        RunFor(0.3);
        Place(start);
    }

    /// With that point of its interior where the player stands.
    void AddVenue(VenueKind kind, Vec3 spot = {})
    {
        // The interior is shifted so that the wanted point falls on the player: from (0, 0, -3)
        // and a spot of (2, 0, 1) it becomes (-2, 0, -4). The entrance is here too, so entering
        // needs no walk. The catalogue is replaced as a whole, so the last call wins.
        Own<NetworkLifestyle>().catalog = std::make_shared<CityVenueCatalog>(CityVenueCatalog{
            {{.title = "Место", .kind = kind, .entrance = Here(), .interior = Here() - spot}}});
    }

    void EnterGym(Vec3 spot)
    {
        AddVenue(VenueKind::Gym, spot);
        Own<NetworkLifestyle>().ApplyOnServer(LifestyleAction::Enter, 0);
    }

    void StartZooShift()
    {
        // The entrance and the only care point both lie where the player stands, so the shift goes
        // on without walking.
        Own<NetworkCityLiving>().catalog = std::make_shared<CityLivingCatalog>(
            CityLivingCatalog{.zooEntrance = Here(), .care = {{"Слоны", Here()}}});
        Own<NetworkCityLiving>().Request(LivingAction::StartZoo);
        RunFor(3.1);
    }

    void GetIntoACar()
    {
        SceneObject& car = Resources::Require<ObjectTemplate>(VehicleTemplates::Sedan)
                               ->Instantiate({Here() + Vec3::Right * 1.8f, {}});
        network->Server().Spawn(car);
        // The car must have been spawned for a few frames before the player takes the seat.
        RunFor(0.3);
        car.Require<VehicleSeat>().TryInteractOnServer(*player->interactor);
    }

    void WaitForABus()
    {
        SceneObject& street = SceneObject::Create("Street");
        {
            // Holds back activation until the block ends, so the traffic starts with its route,
            // stops and bus already set.
            const ActivationHold hold;
            auto& traffic = street.Add<CityBusTraffic>();
            // A square loop with sides of 60 and stops at two opposite corners.
            traffic.route = {{0, 0, -100}, {60, 0, -100}, {60, 0, -160}, {0, 0, -160}};
            traffic.stopIndices = {0, 2};
            auto& visual = street.CreateChild("Bus").Add<CityBusVisual>();
            visual.visual = visual.Object().CreateChild("Body");
            traffic.buses = {visual};
        }
        const auto bus = [&] {
            return street.Require<CityBusTraffic>().Evaluate(CityBusTraffic::SharedTime(), 0);
        };
        // Waits for the bus to be moving first, so that the boarding which follows is a new stop
        // and not the tail end of one.
        Await([&] { return bus().speed > 2; }, 30);
        Await([&] { return CityBusTraffic::BoardingOpen(bus()); }, 120);
        Place(bus().ToWorld(CityBusVisual::BoardingOffset).WithY(0));
    }

    template <class T>
    T& Spawn(Vec3 offset, const std::function<void(T&)>& prepare = {})
    {
        // The component is prepared before the spawn, so its first networked state is already the
        // wanted one. The network object is added first, as the component belongs to it.
        SceneObject& object = SceneObject::Create("Spawned");
        object.SetPosition(Here() + offset);
        object.Add<NetworkObject>();
        T& component = object.Add<T>();
        if (prepare)
            prepare(component);
        network->Server().Spawn(object);
        return component;
    }

    /// One that can be pressed, if there is one.
    Ref<UiButton> Find(std::string_view caption) const
    {
        // The first bright match wins, and failing that the last dim one: dim A, bright B, bright
        // C gives B, while dim A, dim B gives B as well. The result is null when no caption
        // matches.
        Ref<UiButton> found;
        for (const auto& button : Objects::FindAll<UiButton>())
            if (const auto text = button->Object().GetInChildren<UiText>();
                text && text->text.starts_with(caption) && !(found && found->IsInteractable()))
                found = button;
        return found;
    }

    /// What a press may bring about on the server.
    auto Deeds() const
    {
        // The tuple holds copies, so it can be compared after the press. A value added here must
        // not change by itself within the time after a press, or a dim button would seem to have
        // acted.
        const auto& role = Own<NetworkCityRole>();
        const auto& life = Own<NetworkLifestyle>();
        const auto& growth = Own<NetworkProgression>();
        return std::tuple(Own<NetworkWallet>().BalanceKopeks(), Own<NetworkCombat>().Equipped(),
                          role.Detained(), role.Busy(), role.ArmyOrder(), life.Inside(),
                          life.WorkingOut(), growth.Training(), growth.OwnedCar(),
                          Own<NetworkCityLiving>().ZooStage(), departures);
    }

    /// All that can be read, without its numbers, which change by themselves.
    std::multiset<std::string> Words() const
    {
        // A multiset, because a second copy of a text already on the screen also counts as news.
        std::multiset<std::string> read;
        for (const auto& text : Objects::FindAll<UiText>()) {
            const auto group = text->Object().GetInParents<UiGroup>();
            std::string words = text->text;
            // Clocks and prices would otherwise look like answers: \"900 монет\" is kept as \"
            // монет\". The unsigned parameter matters, since the bytes of Cyrillic letters may be
            // negative as char, which isdigit does not allow.
            std::erase_if(words, [](unsigned char c) { return std::isdigit(c); });
            // Text under a fully transparent group is in the scene but cannot be read.
            if (!group || group->alpha > 0)
                read.insert(std::move(words));
        }
        return read;
    }

    // What the backend says about work. States fill in its offers or its active contract.
    WorkBoard board;
    Ref<CompactCityHud> hud;
    int departures = 0;
};

using Step = std::function<void(World&)>;

const Step Nothing = [](World&) {};

// Keeps copies of the method and its arguments and looks up the HUD when the step runs, since the
// tables are built before any world exists.
Step Open(auto panel, auto... arguments)
{
    return [=](World& w) { std::invoke(panel, *w.hud, arguments...); };
}

/// What the player is taken up with, or has.
const struct {
    const char* name;
    Step begin;
    // Only the state without a hero turns this off, which leaves the profile out of the character.
    bool created = true;
} States[] = {
    {"free", Nothing},
    {"without a hero", Nothing, false},
    {"some steps away", [](World& w) { w.Place(w.Here() + Vec3::Right * 9); }},
    {"wanted",
     [](World& w) { w.Own<NetworkCityRole>().RecordOffenceOnServer(GameOffence::Assault); }},
    {"detained",
     [](World& w) {
         // The offence comes first, so that there is a case to be arrested for.
         w.Own<NetworkCityRole>().RecordOffenceOnServer(GameOffence::Assault);
         w.Own<NetworkCityRole>().ArrestOnServer();
     }},
    {"unconscious", [](World& w) { w.Own<NetworkHealth>().SetOnServer(0); }},
    {"stumbling",
     [](World& w) {
         w.Own<NetworkCombat>().StumbleOnServer({3, 0, 0});
     }},
    {"swimming",
     [](World& w) {
         // The triangles have to be in place before the water is activated.
         const ActivationHold hold;
         // The surface lies one swimmer's depth above the player, and the triangle reaches far
         // enough round to cover that spot.
         const Vec3 level = w.Here() + Vec3::Up * WaterSurface::SwimmerDepth;
         SceneObject::Create("Lake").Add<WaterSurface>().triangles = {
             level + Vec3{-30, 0, -30}, level + Vec3{-30, 0, 90}, level + Vec3{90, 0, -30}};
     }},
    {"at the wheel", &World::GetIntoACar},
    {"wanted at the wheel",
     [](World& w) {
         w.GetIntoACar();
         w.Own<NetworkCityRole>().RecordOffenceOnServer(GameOffence::Assault);
     }},
    {"in the Kremlin", [](World&) { KremlinPeaceZone::LiftWhileAlive(Tracked()); }},
    {"at home",
     [](World& w) {
         // Enters at the real entrance and comes back, so the player counts as being at home while
         // standing by the button.
         w.Errand(NetworkHousing::Entrance, [&] { w.Own<NetworkHousing>().RequestEnter(); });
     }},
    {"practising", [](World& w) { w.Own<NetworkProgression>().TryPracticeOnServer(); }},
    {"working out",
     [](World& w) {
         // This replaces a venue that the button's own approach may have set up, because states
         // begin after the approach.
         w.EnterGym(CityVenue::StandardCounter);
         w.Own<NetworkLifestyle>().ApplyOnServer(LifestyleAction::Workout, -1);
     }},
    {"fighting a fire",
     [](World& w) {
         // The role must be held before the work can begin, and the fire lies two units ahead,
         // within reach.
         w.Own<NetworkCityRole>().SelectOnServer(CityRole::Firefighter);
         const auto& fire = w.Spawn<CityIncident>(Vec3::Forward * 2, [](CityIncident& incident) {
             // Set before the spawn, so the incident never appears without its kind or its visual.
             incident.kind = IncidentKind::Fire;
             incident.visual = incident.Object().CreateChild("Visual");
         });
         w.Own<NetworkCityRole>().BeginOnServer(fire.NetObject());
     }},
    {"on patrol",
     [](World& w) {
         // Both the role and the order are taken at the recruiting point, and the patrol goes on
         // after the return.
         w.Errand(CivicLocations::Recruit, [&] {
             w.Own<NetworkCityRole>().SelectOnServer(CityRole::Army);
             w.Own<NetworkCityRole>().ArmyOnServer(NetworkCityRole::Patrol);
         });
     }},
    {"with a client",
     [](World& w) {
         // Someone else must be the accused: an offence, an arrest and a plea for defence, in this
         // order, make a case that the player could take up.
         auto& client = w.SpawnBystander(w.Here() + Vec3::Right * 2).Require<NetworkCityRole>();
         client.RecordOffenceOnServer(GameOffence::Bank);
         client.ArrestOnServer();
         client.RequestDefenseOnServer();
     }},
    {"with a batch",
     [](World& w) {
         // Supply is asked at the warehouse, and the batch then comes along to the button.
         w.Errand(NetworkBusiness::Warehouse,
                  [&] { w.Own<NetworkBusiness>().Request(BusinessAction::Supply); });
     }},
    {"with a contract",
     [](World& w) {
         // The deadline counts from the time last reported to the server, 900 seconds ahead.
         w.board.active = {.id = "order", .status = "accepted", .expires = w.board.serverNow + 900};
         // The server learns of the contract only from its next request to the backend, so the
         // state waits for that.
         w.Await([&] { return w.Own<NetworkBusiness>().ContractActive(); }, 40);
     }},
    {"with three offers",
     [](World& w) {
         w.board.offers.assign(3, {.id = "offer", .employer = "shop", .status = "open"});
         // Two offers stay alike and the last is a raid, so the list shows more than one kind of
         // job.
         w.board.offers.back().job = WorkRoutes::Raid;
         w.Await([&] { return w.Own<NetworkBusiness>().Board().offers.size() == 3; }, 40);
     }},
    {"with a full backpack",
     [](World& w) {
         constexpr int Medkit = 1;
         // Adds one at a time until refused, so it fills a backpack of any size.
         while (w.Own<NetworkInventory>().TryAddOnServer(Medkit, 1)) {
         }
     }},
    {"with empty hands", [](World& w) { w.Own<NetworkCombat>().EquipOnServer(0); }},
    {"with a place chosen",
     [](World& w) {
         w.hud->Navigation()->Open();
         w.hud->Navigation()->Pick({50, 50});
         // Closes the map again, so that the button's own step starts from the street with the
         // place still chosen.
         w.hud->Navigation()->Close();
     }},
};

/// How its caption begins, where the player must be for it, and what shows it.
const struct {
    // Matched from the start of the text, so a price or a name that follows may change freely.
    const char* caption;
    Step approach;
    Step open;
} Buttons[] = {
    {"Войти в ТЦ", [](World& w) { w.AddVenue(VenueKind::Mall); }, Nothing},
    {"Взять", Nothing, Open(&CompactCityHud::OpenArsenal)},
    {"Без оружия", Nothing, Open(&CompactCityHud::OpenArsenal)},
    {"900 монет", [](World& w) { w.Spawn<WeaponVendor>(Vec3::Right * 2); },
     Open(&CompactCityHud::OpenArsenal)},
    {"Купить · 1 500 ₽", Nothing, Open(&CompactCityHud::OpenFirstSteps)},
    {"Начать тренировку", Nothing,
     [](World& w) {
         // The panel must be open before its page can be selected.
         w.hud->OpenDevelopment();
         w.hud->SelectDevelopment(true);
     }},
    {"Бокс ·", [](World& w) { w.EnterGym(NetworkProgression::BoxingSpot({})); },
     Open(&CompactCityHud::OpenLifestyle)},
    {"Тир ·", [](World& w) { w.EnterGym(NetworkProgression::ShootingSpot({})); },
     Open(&CompactCityHud::OpenLifestyle)},
    {"Тренироваться", [](World& w) { w.EnterGym(CityVenue::StandardCounter); },
     Open(&CompactCityHud::OpenLifestyle)},
    {"Добровольно сдаться", Nothing, Open(&CompactCityHud::OpenCivic, CivicPanel::MyCase)},
    {"Отменить наряд", Nothing, Open(&CompactCityHud::OpenCivic, CivicPanel::Army)},
    {"Изучить дело",
     [](World& w) {
         // The desk is far from the ground that the world starts with, so ground is laid before
         // the player is put there.
         AddGround(CivicLocations::LegalDesk);
         w.Place(CivicLocations::LegalDesk);
         w.Own<NetworkCityRole>().SelectOnServer(CityRole::Lawyer);
     },
     Open(&CompactCityHud::OpenCivic, CivicPanel::LegalHelp)},
    {"Передать корм", [](World& w) { w.StartZooShift(); },
     Open(&CompactCityHud::OpenLiving, LivingPanel::Zoo)},
    {"Вернуть транспорт", &World::GetIntoACar, Nothing},
    {"Начать работу курьера",
     [](World& w) {
         // The terminal is one that exists in the world already, and the player stops a step and a
         // half short of it.
         w.Place(Objects::FindFirst<CourierPoint>([](const CourierPoint& point) {
                     return point.kind == CourierPointKind::Terminal;
                 })->Position() +
                 Vec3::Back * 1.5f);
     },
     Nothing},
    {"Спуститься на платформу",
     [](World& w) {
         // The first station has its entrance at the player, and the second gives the line
         // somewhere to go.
         SceneObject::Create("Metro").Add<MetroLine>().stations = {
             {.center = {0, 0, -400}, .entrance = w.Here()},
             {.center = {0, 0, -150}, .entrance = {50, 0, -150}}};
     },
     Nothing},
    {"Сесть пассажиром", &World::WaitForABus, Nothing},
    {"Маршрут", Nothing, Open(&CompactCityHud::OpenWork)},
    {"Другие заказы", Nothing, Open(&CompactCityHud::OpenWork)},
    {"Отслеживать", Nothing, [](World& w) { w.hud->Navigation()->Open(); }},
    {"Карта ·", Nothing, Nothing},
    {"Полиция", Nothing, [](World& w) { w.Own<CityRoleHud>().Toggle(); }},
};

TEST(ButtonRules, APressIsAnsweredAndADimButtonWouldDoNothing)
{
    for (const auto& [caption, approach, open] : Buttons) {
        // Counts the states in which the button answered, for the check after the loop.
        int answers = 0;
        for (const auto& [state, begin, created] : States) {
            SCOPED_TRACE(fmt::format("{}, {}", caption, state));
            // A new world for each pair, so that one press cannot affect the next.
            World world(created);
            // The approach goes first, so a state acts on a player who is already in place: \"some
            // steps away\" then moves nine units off the very spot that the button needs.
            approach(world);
            begin(world);
            world.RunFor(0.4);
            // Read before the panel opens, to know later which words belong to the street.
            const auto street = world.Words();
            open(world);
            world.RunFor(0.4);
            const Ref<UiButton> button = world.Find(caption);
            // A state may hide the button altogether, and then there is nothing to press.
            if (!button)
                continue;

            // Read before the press, which may itself dim the button or close its panel.
            const bool bright = button->IsInteractable();
            const auto panel = world.Words();
            const auto before = world.Deeds();
            // A dim button is pressed as well, since the point is to see whether the server would
            // have acted.
            button->Click();
            world.RunFor(0.8);
            const bool done = world.Deeds() != before;
            // Only the server's state is checked here, so a dim button may still explain itself in
            // words.
            if (!bright) {
                EXPECT_FALSE(done) << "It is dim, but the server does it";
                continue;
            }
            const auto after = world.Words();
            const bool told = std::ranges::any_of(after, [&](const std::string& words) {
                // Words count as news only if there are more of them than on the street and on the
                // panel alike. A panel that closes and uncovers the street has street 1, panel 0,
                // after 1, which is no answer, while a notice has 0, 0, 1, which is.
                return after.count(words) > std::max(street.count(words), panel.count(words));
            });
            EXPECT_TRUE(done || told);
            answers += done || told;
        }
        // Without this a caption that matches no button would be skipped in each state and the
        // test would pass.
        EXPECT_GT(answers, 0) << caption;
    }
}

} // namespace
} // namespace Zolvan

/*
 * Supplies the steps the conflict tests share: signing in, asking for roles and actions, finding
 * incidents, visiting venues and taking pictures. Most pair a request with a wait on the player's
 * own state, so success is judged by what comes back and not by the request itself. The Try
 * methods expect a refusal and only wait for one, which leaves the caller to check that nothing
 * changed. Travel and shot settings are shared members and hold for all later steps once set.
 */
#include "scenarios/conflict/ConflictSmokeTest.h"

#include "engine/physics/BoxCollider.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/shared/Layers.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {
namespace {

/// Every venue's interior lies below this.
constexpr float InteriorCeiling = -250;
constexpr double VenueSeconds = 10;

} // namespace

// A phone signs in with the fixture it waits for. Elsewhere the button is pressed and the fixture,
// label and time limit go unused.
Routine ConflictSmokeTest::Connect(std::string_view button, std::string fixture, std::string label,
                                   double seconds)
{
    if (PhoneMode())
        SignIn(co_await TakeFixture(fixture, label, seconds));
    else
        Press(button);
}

Routine ConflictSmokeTest::TakeRole(CityRole role, std::string label, double seconds)
{
    Role().RequestRole(role);
    return Until([this, role] { return Role().Role() == role; }, std::move(label), seconds);
}

// Waits only until the action has begun. Callers have to wait for its end and check its result
// themselves.
Routine ConflictSmokeTest::StartAction(Ref<NetworkComponent> target, std::string label,
                                       double seconds)
{
    Role().RequestAction(target->NetObject());
    return Until([this] { return Role().Busy(); }, std::move(label), seconds);
}

Routine ConflictSmokeTest::TryRole(CityRole role, double seconds)
{
    return AskInVain([this, role] { Role().RequestRole(role); }, seconds);
}

Routine ConflictSmokeTest::TryAction(Ref<NetworkComponent> target, double seconds)
{
    return AskInVain([this, target] { Role().RequestAction(target->NetObject()); }, seconds);
}

Routine ConflictSmokeTest::TryArmyOrder(int order, double seconds)
{
    return AskInVain([this, order] { Role().RequestArmy(order); }, seconds);
}

// A refusal is recognised by any change in the notice time, so that time is read before the
// request goes out. The request is taken by value because it must outlive the caller's statement.
Routine ConflictSmokeTest::AskInVain(std::function<void()> request, double seconds)
{
    const double before = TestAccess::NoticeUntil(Role());
    request();
    co_await AwaitRefusal(seconds, [&] { return TestAccess::NoticeUntil(Role()) != before; });
}

Routine ConflictSmokeTest::TryAttack(CombatAction action, double seconds)
{
    const int before = Combat().Rejected();
    Combat().DevelopmentRequest(action, Vec3::Forward);
    // Only a server instance can compare the rejection count. On a pure client the condition holds
    // at once and shows nothing about the attack.
    co_await AwaitRefusal(seconds,
                          [&] { return !Combat().IsServer() || Combat().Rejected() > before; });
}

Task<Ref<NetworkCityRole>>
ConflictSmokeTest::AwaitOther(std::function<bool(const NetworkCityRole&)> accepts,
                              std::string label, double seconds)
{
    Ref<NetworkCityRole> found;
    // Searches again at each poll and skips the player's own role, so found holds the match that
    // ended the wait.
    const auto search = [&] {
        found = Objects::FindFirst<NetworkCityRole>(
            [&](const NetworkCityRole& other) { return !other.IsOwner() && accepts(other); });
        return bool(found);
    };
    co_await Until(search, label, seconds);
    co_return found;
}

std::vector<Ref<CityIncident>> ConflictSmokeTest::Incidents(IncidentKind kind)
{
    return Where(CityIncident::All(),
                 [kind](const CityIncident& incident) { return incident.kind == kind; });
}

Ref<CityIncident> ConflictSmokeTest::Incident(IncidentKind kind, int index)
{
    // Built from kind and index, so the objects' names must keep this pattern and be unique.
    const std::string name = fmt::format("Incident_{}{}", ToString(kind), index);
    return Single(
        Where(CityIncident::All(), [&](const CityIncident& each) { return each.Name() == name; }),
        name);
}

Routine ConflictSmokeTest::CheckPatrols(Ref<CityIncident> walker, std::string label)
{
    const Vec3 from = walker->Position();
    co_await CheckAfter(
        1, [&] { return Distance(walker->Position(), from) > 0.5f; }, label);
}

// The walker moves on during each journey, so this repeats until the player is within the role's
// reach less 0.2. With a reach of 2.5 it stops at 2.3 or nearer. The offset has to be shorter than
// that.
Routine ConflictSmokeTest::CatchUp(Ref<CityIncident> walker, Vec3 offset)
{
    do
        co_await Travel(walker->Position() + offset);
    while (Distance(player->Position(), walker->Position()) > SpecOf(Role().Role()).reach - 0.2f);
}

NetworkHealth& ConflictSmokeTest::Dummy()
{
    return Objects::FindByName("CombatTrainer0")->Require<NetworkHealth>();
}

// The wall lasts as long as the returned guard, so the caller must keep it; dropping the result
// removes the wall at once.
OnExit ConflictSmokeTest::BuildWall(std::string name, const Pose& pose, Vec3 size)
{
    SceneObject& wall = SceneObject::Create(std::move(name));
    wall.SetLayer(Layers::Environment);
    wall.SetPose(pose);
    wall.Add<BoxCollider>().SetSize(size);
    return OnExit([wall = Ref(wall)] { wall->Destroy(); });
}

void ConflictSmokeTest::UseVenueStyles(const std::string& test)
{
    travel = {.requestLabel = "TRAVEL_REQUEST",
              .readyLabel = "TRAVEL_READY",
              .seconds = 40,
              .settleSeconds = 0.8,
              .closesHud = true};
    shot = {.path = test + "-{}.png",
            .phoneFile = test + "-{}.png",
            .inCaptureFolder = true,
            .leadSeconds = 0,
            .settleSeconds = 2};
}

Task<CityVenue> ConflictSmokeTest::EnterVenue(VenueKind kind, std::string label)
{
    NetworkLifestyle& life = Own<NetworkLifestyle>();
    const std::vector<CityVenue>& venues = life.catalog->venues;
    // An unknown kind gives an index equal to the size, which at() then rejects with an exception.
    const int index = int(std::ranges::find(venues, kind, &CityVenue::kind) - venues.begin());
    const CityVenue venue = venues.at(index);

    co_await Travel(venue.entrance);
    life.Request(LifestyleAction::Enter, index);
    // Inside counts from one and uses 0 for outdoors, so the venue at index 2 reads as 3. The
    // height is checked too, as the state could change before the player has been moved.
    const auto inside = [&] {
        return Own<NetworkLifestyle>().Inside() == index + 1 && Settled() &&
               player->Position().y < InteriorCeiling;
    };
    co_await Until(inside, label, VenueSeconds);
    co_return venue;
}

Routine ConflictSmokeTest::LeaveVenue(std::string label)
{
    Own<NetworkLifestyle>().Request(LifestyleAction::Exit);
    const auto outside = [this] {
        return Own<NetworkLifestyle>().Inside() == 0 && Settled() &&
               player->Position().y > InteriorCeiling;
    };
    return Until(outside, std::move(label), VenueSeconds);
}

// The point is given in the body's own space, so the same values hit the same spot wherever the
// body stands or faces.
bool ConflictSmokeTest::Strike(NetworkHealth& body, int damage, Vec3 point, InjuryCause cause)
{
    return body.ApplyImpactOnServer(damage, body.Object().PointToWorld(point), cause);
}

// Closes the panel again after the picture, as an open one could block the steps that follow.
Routine ConflictSmokeTest::PanelShot(std::string name, std::function<void()> open)
{
    open();
    co_await Shot(name);
    hud->Close();
}

Routine ConflictSmokeTest::PhoneShot(std::string name)
{
    if (PhoneMode())
        co_await Shot(name);
}

} // namespace Zolvan

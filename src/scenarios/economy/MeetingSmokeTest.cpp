/*
 * Runs the same script on two peers and brings them through a gym visit side by side. At the door,
 * in the room and back in the street, each tells the other that it has arrived, then checks the
 * distance between them and that it is not pushed from its own place.
 */
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

constexpr double WaitSeconds = 60;
constexpr double StandingSeconds = 10;
// How far a standing player may drift before it counts as moved.
constexpr float Step = 0.3f;
constexpr double MakingRoomSeconds = 1.5;
/// Two bodies that touch, and two steps.
constexpr float Nearest = 0.6f;
constexpr float Farthest = 2.5f;

/// Two friends go to the gym together. Every transfer takes both of them to one spot, where the
/// second is put a step beside the first.
class MeetingSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        PressConnect();
        co_await EnterWorld("JOINED", 2 * WaitSeconds);
        co_await AwaitPlayers(2, "FRIEND_JOINED", 2 * WaitSeconds);
        hud->Close();
        walk.speed = 2;

        const Ref<NetworkLifestyle> life = player->Get<NetworkLifestyle>();
        const auto& venues = life->catalog->venues;
        // Finds the first gym by its kind. The catalog must hold one, as the result is used
        // without a test, and its offset from the start is the index the server expects.
        const auto gym = std::ranges::find(venues, VenueKind::Gym, &CityVenue::kind);
        co_await Travel(gym->entrance);
        co_await StandTogether("AT_THE_DOOR");

        life->Request(LifestyleAction::Enter, int(gym - venues.begin()));
        co_await Until([&] { return gym->Contains(player->Position()) && Settled(); }, "ENTERED",
                       WaitSeconds);
        co_await StandTogether("IN_THE_GYM");
        co_await Walk(gym->Exit());

        life->Request(LifestyleAction::Exit);
        co_await Until([&] { return !gym->Contains(player->Position()) && Settled(); }, "LEFT",
                       WaitSeconds);
        co_await StandTogether("IN_THE_STREET");
        // The one further along z walks on and the other walks back, so they part without
        // crossing.
        const bool northern = player->Position().z > RemotePlayer()->Position().z;
        co_await Walk(player->Position() + (northern ? Vec3::Forward : Vec3::Back) * 2);
        // The host stays until the friend has gone, so that its own leaving does not cut the
        // other's run short.
        if (mode == "host")
            co_await AwaitPlayers(1, "FRIEND_LEFT", WaitSeconds);
        co_await Leave();
    }

    Routine StandTogether(std::string place)
    {
        co_await Seconds(MakingRoomSeconds);
        // Taken after the time for making room, since arriving players may still be pushed apart.
        // Both later checks measure from here.
        const Vec3 spot = player->Position();
        // The place is part of the line, so an answer from an earlier stop cannot release this
        // one.
        const std::string answer = (mode == "host" ? "client " : "host ") + place;
        Say(mode + " " + place);
        co_await Heard(answer);
        co_await CheckAfter(
            1,
            [&] {
                const float apart = FlatDistance(RemotePlayer()->Position(), spot);
                return apart > Nearest && apart < Farthest;
            },
            "TOGETHER_" + place);
        co_await Seconds(StandingSeconds);
        Check(FlatDistance(player->Position(), spot) < Step, "STAYS_" + place);
    }
};

const bool registered = SmokeRegistry::Add<MeetingSmokeTest>(
    {.flag = "-zolvan-meeting-smoke", .objectName = "MeetingSmokeTest", .word = "MEETING"});

} // namespace
} // namespace Zolvan

/*
 * Takes two clients through the mall venues of the catalog: in by a request at the entrance, up
 * the stairs, past the food counter and a shop, and out to the same entrance. Both run this
 * script, and the label decides which side each keeps to. The loop sets the index before anything
 * else, since the venue lookup, the membership test and the check names read it. Chat lines serve
 * as meeting points, so neither client moves on until it has seen both. Requests that must be
 * refused are tested along the way.
 */
#include "engine/core/Environment.h"
#include "engine/core/MathFormat.h"
#include "engine/core/Text.h"
#include "engine/physics/Physics.h"
#include "engine/render/Graphics.h"
#include "engine/render/WorldText.h"
#include "engine/ui/text/Font.h"
#include "game/economy/lifestyle/MallInteriorSite.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/shared/Layers.h"
#include "game/world/props/WorldSign.h"
#include "scenarios/economy/EconomySteps.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestProfile.h"

namespace Zolvan {
namespace {

constexpr double TransferSeconds = 90;
constexpr float StoreyHeight = 6;
constexpr int NoSuchVenue = 9999;

/// Two players tour the four malls side by side, and keep in step through the city chat.
class PublicMallSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = ShotStyle::Silent("MallRuntime-{}.png");
        Check(Silent(), "SILENT");
        co_await Arrive();

        const std::vector<int> malls = MallIndices();
        Check(malls.size() == 4, "FOUR_MALLS");
        // Sent from the arrival point without going to the entrance first, so a valid mall has to
        // be refused because of distance.
        co_await FailToEnter(malls.front(), "REMOTE_ENTRY_REJECTED");
        co_await FailToEnter(NoSuchVenue, "INVALID_VENUE_REJECTED");

        // Limits the run to entering and picturing the first mall. Both clients need the same
        // setting, because one that tours would wait for an exit line that the other never sends.
        const bool visualOnly = Environment::Get("ZOLVAN_MALL_VISUAL_ONLY") == "1";
        for (const int mall : malls) {
            index = mall;
            co_await Enter();
            if (visualOnly) {
                co_await Seconds(3);
                break;
            }
            co_await Tour();
            co_await Exit();
        }
        co_await Leave(visualOnly ? 2 : 3);
    }

    // The timeout may strike before the world is joined, when neither reference is set, so each
    // falls back to an empty text.
    std::string TimeoutDetail() const override
    {
        return fmt::format(" notice={} position={}", life ? life->Notice() : "",
                           player ? fmt::format("{}", player->Position()) : "");
    }

    Routine Arrive()
    {
        Press("LoginButton");
        co_await EnterWorld("PUBLIC_WORLD_READY", 150);
        life = player->Get<NetworkLifestyle>();
        Own<NetworkIdentity>().Create(
            TestProfile(first ? "Посетитель Первый" : "Посетитель Второй"));
        co_await Until([this] { return Own<NetworkIdentity>().Created(); }, "PROFILE_READY", 30);
        hud->Close();
        co_await AwaitPlayers(2, "TWO_PLAYERS", 90);
    }

    std::vector<int> MallIndices() const
    {
        std::vector<int> malls;
        // Positions in the catalog are kept, not the venues, because the enter request takes a
        // position.
        for (int i = 0; i < std::ssize(life->catalog->venues); ++i)
            if (life->catalog->venues[i].IsMall())
                malls.push_back(i);
        return malls;
    }

    Routine Enter()
    {
        // Each player stands 1.2 metres to their own side, which keeps the two 2.4 metres apart.
        co_await MoveTo(Mall().entrance + Aside(1.2f));
        life->Request(LifestyleAction::Enter, index);
        co_await Until(
            [this] {
                // Membership, loading and position may not change together, so entry counts only
                // when the three agree.
                return InMall(*player) && Stream().Ready() && Mall().Contains(player->Position());
            },
            Numbered("ENTERED"), TransferSeconds);
        const auto inMall = [this](const NetworkPlayer& visitor) { return InMall(visitor); };
        // Each client must see both players as members of this mall, not just itself.
        co_await Until(
            [&] { return Players().size() == 2 && Where(Players(), inMall).size() == 2; },
            Numbered("SHARED_INTERIOR"), TransferSeconds);

        co_await Seconds(0.5);
        // Only one client takes the picture, as both would use the same name.
        if (first)
            co_await Shot(std::to_string(index));
        co_await MeetInChat(std::to_string(index), "INTERIOR_CHAT", 35);
    }

    Routine Tour()
    {
        const Ref<MallInteriorSite> site = Single(
            Where(Objects::FindAll<MallInteriorSite>(),
                  [this](const MallInteriorSite& each) { return each.venueIndex == index; }));
        if (Graphics::Available())
            CheckSigns(*site);
        // There is one flight fewer than there are floors: three floors are climbed from 0 and
        // from 1.
        for (int floor = 0; floor < site->floors - 1; ++floor)
            co_await ClimbFrom(floor);
        // Asked where the climb ended, away from the exit, so the request has to be refused and
        // the player must remain inside.
        life->Request(LifestyleAction::Exit);
        co_await AwaitRefusal(1, NewNotice(life));
        Check(InMall(*player), Numbered("DISTANT_EXIT_REJECTED"));

        co_await MoveTo(Mall().Counter() + Aside(1));
        // The ray starts 1 metre above the player and is 2 metres long, so the floor has to lie
        // within 1 metre below the player's position.
        Check(Physics::Raycast(player->Position() + Vec3::Up, Vec3::Down, 2,
                               Layers::Mask(Layers::Environment)),
              Numbered("FOOD_COURT_GROUND"));
        life->Request(LifestyleAction::Meal);
        // The expected outcome is a refusal: the notice has to say that there is not enough.
        co_await Until([this] { return Text::Contains(life->Notice(), "Недостаточно"); },
                       Numbered("FOOD_COUNTER_SERVER_VALIDATION"), 12);

        co_await MoveTo(Mall().interior + Vec3{-25, 0.12, first ? -21 : -7});
        Check(InMall(*player), Numbered("SHOP_ACCESS"));
    }

    void CheckSigns(MallInteriorSite& site)
    {
        const std::vector<Ref<WorldText>> signs = AllBelow<WorldText>(site);
        const auto physical = [](const Ref<WorldText>& sign) {
            const auto material = sign->MainMaterial();
            return sign->Get<WorldSign>() && material &&
                   material->ShaderName() == "Zolvan/WorldSign";
        };
        // The test for emptiness is needed because all_of accepts an empty list, so a mall without
        // signs would pass.
        Check(!signs.empty() && std::ranges::all_of(signs, physical),
              Numbered("PHYSICAL_SIGN_DEPTH"));
        // A sign that still pointed to an earlier atlas of its font would draw the wrong glyphs,
        // so both have to be the same texture.
        for (const Ref<WorldText>& sign : signs)
            Check(sign->Properties().GetTexture("_MainTex") == sign->ActiveFont().Atlas(),
                  Numbered("SIGN_ATLAS_CURRENT"));
    }

    Routine ClimbFrom(int floor)
    {
        const Vec3 level = Mall().interior + Vec3::Up * (floor * StoreyHeight);
        co_await MoveTo(level + Aside(4) + Vec3{0, 0.12, -4});
        co_await Push({0, -1, -2}, 9);
        // The player has to end within 0.2 metres of the next storey or higher. From floor 1 the
        // level is 6 above the interior, so the limit is 6 + 6 - 0.2 = 11.8.
        Check(player->Position().y > level.y + StoreyHeight - 0.2f,
              fmt::format("STAIRS_WALKED_{}_{}", index, floor));
        Check(InMall(*player), Numbered("UPPER_FLOOR_MEMBERSHIP"));
    }

    Routine Exit()
    {
        // The topic differs from the one used on entry, whose lines may still be in the chat and
        // would end this wait at once.
        co_await MeetInChat(fmt::format("exit-{}", index), "BOTH_READY_TO_EXIT", 40);
        co_await MoveTo(Mall().Exit() + Aside(1.2f) + Vec3::Forward);
        life->Request(LifestyleAction::Exit);
        co_await Until(
            [this] { return life->Inside() == 0 && Stream().Ready() && Near(Mall().entrance); },
            Numbered("EXITED_TO_CORRECT_DOOR"), TransferSeconds);
        co_await Seconds(2);
    }

    // The transfer is only queued by the call, so arrival is awaited: settled and less than 2
    // metres from the point.
    Routine MoveTo(Vec3 point)
    {
        Check(Stream().DevelopmentTeleportTo(point), "TRANSFER_QUEUED");
        co_await Until([&] { return Settled() && Near(point); }, "GROUNDED_DESTINATION",
                       TransferSeconds);
        co_await Seconds(1.5);
    }

    // Has to be called from outside, because still being outside is the proof of refusal.
    Routine FailToEnter(int venue, std::string check)
    {
        life->Request(LifestyleAction::Enter, venue);
        co_await AwaitSilentRefusal(1);
        Check(life->Inside() == 0, check);
    }

    Routine MeetInChat(std::string topic, std::string check, double seconds)
    {
        // Builds lines such as r1-2-a for run r1, mall 2 and player a. The run keeps lines of
        // different runs apart, and the topic those of different meetings.
        const auto lineOf = [&](std::string_view who) {
            return fmt::format("{}-{}-{}", run, topic, who);
        };
        const auto heard = [&](std::string_view who) {
            return std::ranges::count(player->ChatLines(), lineOf(who), &CityChatLine::body) > 0;
        };
        player->SendChat("/g " + lineOf(label));
        // Waits for exactly the labels a and b, so the two clients must be started with these.
        co_await Until([&] { return heard("a") && heard("b"); }, Numbered(check), seconds);
    }

    const CityVenue& Mall() const { return life->catalog->venues[index]; }
    // Inside holds the catalog position plus 1, because 0 means outside: mall 0 is reported as 1.
    bool InMall(const NetworkPlayer& visitor) const
    {
        return visitor.Require<NetworkLifestyle>().Inside() == index + 1;
    }
    bool Near(Vec3 point) const { return Distance(player->Position(), point) < 2; }
    /// The first player keeps to the east, the second to the west.
    Vec3 Aside(float metres) const { return (first ? Vec3::Right : Vec3::Left) * metres; }
    std::string Numbered(std::string_view check) const
    {
        return fmt::format("{}_{}", check, index);
    }

    const std::string label = Environment::Get("ZOLVAN_PUBLIC_LABEL").value_or("");
    const std::string run = Environment::Get("ZOLVAN_PUBLIC_RUN").value_or("");
    // Declared after the label because members are initialised in order of declaration, and this
    // one reads it.
    const bool first = label == "a";
    Ref<NetworkLifestyle> life;
    int index = 0; ///< Of the mall being visited, in the catalog.
};

// The registry learns of the scenario before main runs, through this initialiser.
const bool registered =
    SmokeRegistry::Add<PublicMallSmokeTest>({.flag = "-zolvan-public-mall-smoke",
                                             .modeWord = ModeWord::None,
                                             .objectName = "PublicMallSmoke",
                                             .word = "MALL",
                                             .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan

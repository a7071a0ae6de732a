/*
 * Runs a server and several clients inside one process and compares the server's objects with the
 * copies that clients hold. A test starts the server, joins peers one at a time, spawns a probe
 * and changes it, then lets frames pass before it looks at a copy. The probes write callbacks and
 * calls into a diary, so a test can check their order as well as their number. Server and clients
 * share the frames that Step and RunFor advance, so nothing is exchanged between two statements
 * unless one of them runs frames.
 */
#include "engine/core/Random.h"
#include "engine/net/NetworkAuthenticator.h"
#include "engine/net/NetworkManager.h"
#include "engine/net/NetworkTransform.h"
#include "engine/net/internal/PoseSample.h"
#include "engine/net/internal/Protocol.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "support/EngineTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using testing::ElementsAre;

/// Keeps a diary of everything the network does to it.
class Probe final : public NetworkComponent {
public:
    Replicated<int> score{*this, &Probe::OnScore};
    Replicated<int64_t> secret{*this, Readers::Owner};
    Replicated<float> heat{*this, {.interval = 0.5f}};
    Replicated<NetworkRef> partner{*this};
    ServerCall<std::string> Ask{*this, &Probe::Note};
    OpenServerCall<> Knock{*this, &Probe::OnKnock};
    ObserversCall<std::string> Announce{*this, &Probe::Note};
    TargetCall<std::string> Whisper{*this, &Probe::Note};

    std::vector<std::string> diary;

private:
    void Note(std::string entry) { diary.push_back(std::move(entry)); }
    void OnKnock(const ConnectionPtr& sender) { Note(fmt::format("knock {}", sender->Id())); }
    void OnServerStarted() override { Note("server"); }
    // Noting the value here shows whether the state had already arrived when the callback ran: a
    // late joiner must write "client 7", not "client 0".
    void OnClientStarted() override { Note(fmt::format("client {}", score.Value())); }
    void OnClientStopped() override { Note("client stopped"); }

    // Reads the partner's score as well as its own, so that an entry such as "score 1/2" proves
    // that both objects were up to date before the callback ran. Without a partner the second
    // number is 0.
    void OnScore()
    {
        const NetworkRef& other = partner.Value();
        Note(fmt::format("score {}/{}", score.Value(),
                         other ? other->Get<Probe>()->score.Value() : 0));
    }
};

constexpr Broadcast<std::string> Password{1, Senders::Anyone};
constexpr Broadcast<std::string> Greeting{2};

// Admits a connection whose password is "open". The reply goes out before the verdict is raised,
// so a client that is turned away still hears it.
class Doorman final : public NetworkAuthenticator {
    void OnRemoteConnection(const ConnectionPtr&) override {}

    void InitializeOnce(NetworkManager& network) override
    {
        NetworkServer& server = network.Server();
        server.Listen(Password, *this, [&](const ConnectionPtr& sender, const std::string& word) {
            server.Send(sender, Greeting, "heard " + word);
            OnAuthenticationResult.Raise(sender, word == "open");
        });
    }
};

class NetworkTest : public EngineTest {
protected:
    NetworkTest()
    {
        ObjectTemplate::Register("NetProbe", [](SceneObject& root) {
            root.Add<NetworkObject>().templateName = "NetProbe";
            root.Add<NetworkTransform>().authority = NetworkTransform::Authority::Owner;
            root.Add<Probe>();
        });
    }

    static NetworkManager& NewManager() { return SceneObject::Create("Net").Add<NetworkManager>(); }

    // Port 0 lets the system choose a free port, which Join then asks the server for. A failed
    // ASSERT leaves only this helper, not the test that called it.
    void StartServer()
    {
        ASSERT_TRUE(server.Start(0));
        ASSERT_TRUE(RunUntil([&] { return server.Started(); }));
    }

    // Takes the newest connection to be the peer's, so peers must join one after another. The wait
    // ends when the list has grown and its last entry has loaded the start scenes.
    ConnectionPtr Join(NetworkManager& peer)
    {
        // Counted before the client starts; otherwise the connection of an earlier peer could
        // satisfy the wait at once.
        const size_t before = server.Connections().size();
        EXPECT_TRUE(peer.Client().Start("127.0.0.1", server.Port()));
        EXPECT_TRUE(RunUntil([&] {
            return server.Connections().size() > before &&
                   server.Connections().back()->LoadedStartScenes();
        }));
        Settle();
        return server.Connections().back();
    }

    // Instantiates the template and hands it to the server. Without an owner the probe belongs to
    // no client.
    Probe& Spawn(const ConnectionPtr& owner = nullptr)
    {
        SceneObject& object = Resources::Require<ObjectTemplate>("NetProbe")->Instantiate();
        server.Spawn(object, owner);
        return object.Require<Probe>();
    }

    // Looks the copy up by the object's network id. The peer must already have received the
    // object, so let frames run between Spawn and this call.
    static Probe& CopyOn(NetworkManager& peer, const Probe& original)
    {
        return peer.Client().Objects().Find(original.ObjectId())->Require<Probe>();
    }

    void Settle() { RunFor(0.2); }

    // Must be declared before `server`, whose initializer calls it.
    NetworkManager& host = NewManager();
    NetworkServer& server = host.Server();
    NetworkManager& alice = NewManager();
    NetworkManager& bob = NewManager();
};

TEST_F(NetworkTest, OwnersAndLateJoinersSeeWhatTheyMay)
{
    StartServer();
    Probe& probe = Spawn(Join(alice));
    probe.score.Set(7);
    probe.secret.Set(99);
    Settle();
    Join(bob);

    EXPECT_TRUE(CopyOn(alice, probe).IsOwner());
    EXPECT_FALSE(CopyOn(bob, probe).IsOwner());
    EXPECT_EQ(CopyOn(bob, probe).OwnerId(), alice.Client().ConnectionId());
    // Bob joined after the score was set, so his copy starts with 7 in place and its change
    // callback follows the start.
    EXPECT_THAT(CopyOn(bob, probe).diary, ElementsAre("client 7", "score 7/0"));

    probe.secret.Set(100);
    // A client's own Set must not stick: the server never changed the score, yet Alice's copy has
    // to read 7 again below.
    CopyOn(alice, probe).score.Set(1);
    Settle();
    EXPECT_EQ(CopyOn(alice, probe).secret.Value(), 100);
    // The secret went to the owner alone, so Bob's copy keeps its default.
    EXPECT_EQ(CopyOn(bob, probe).secret.Value(), 0);
    EXPECT_EQ(CopyOn(alice, probe).score.Value(), 7);

    // A Ref turns null when its object is destroyed. Alice's leaving must remove her probe from
    // the server and from Bob's scene as well.
    const Ref<Probe> bobsCopy = CopyOn(bob, probe);
    alice.Client().Stop();
    Settle();
    EXPECT_EQ(server.Objects().Count(), 0);
    EXPECT_FALSE(bobsCopy);
}

TEST_F(NetworkTest, TheServerChecksWhoCalls)
{
    StartServer();
    const ConnectionPtr owner = Join(alice);
    const ConnectionPtr other = Join(bob);
    Probe& probe = Spawn(owner);
    Settle();

    // Alice still believes that she is the owner when her call leaves.
    CopyOn(alice, probe).Ask("mine");
    Settle();
    CopyOn(alice, probe).Ask("stale");
    // No frame runs between the call and this change, so "stale" reaches a server that already has
    // another owner on record and is dropped. Knock is open to anyone and still gets through.
    server.SetOwner(*probe.NetObject(), other);
    CopyOn(alice, probe).Knock();
    Settle();
    CopyOn(bob, probe).Ask("now mine");
    // A TargetCall goes to the connection that is named, so Alice hears it although she no longer
    // owns the probe.
    probe.Whisper(owner, "psst");
    Settle();

    EXPECT_THAT(probe.diary,
                ElementsAre("server", "mine", fmt::format("knock {}", owner->Id()), "now mine"));
    EXPECT_THAT(CopyOn(alice, probe).diary, ElementsAre("client 0", "psst"));
    EXPECT_THAT(CopyOn(bob, probe).diary, ElementsAre("client 0"));
}

TEST_F(NetworkTest, OneFramesChangesArriveTogetherAndBeforeItsCalls)
{
    StartServer();
    Join(alice);
    Probe& first = Spawn();
    Settle();

    // Called before the values are set, yet expected after them in the diary, because a frame's
    // changes go ahead of its calls.
    first.Announce("look");
    first.score.Set(1);
    Probe& second = Spawn();
    // Refers to an object spawned in this same frame. The client must have created it and applied
    // its score of 2 before `first` runs its callback, or the entry would not read "score 1/2".
    first.partner.Set(second.NetObject());
    second.score.Set(2);
    Settle();
    EXPECT_THAT(CopyOn(alice, first).diary, ElementsAre("client 0", "score 1/2", "look"));
}

TEST_F(NetworkTest, AValueWithAnIntervalWaitsForItAndNoLonger)
{
    StartServer();
    Join(alice);
    Probe& probe = Spawn();
    Settle();
    // The first change goes out at once and starts the interval of 0.5 s. The 2 set at 0.1 s is
    // still held back at 0.4 s and has arrived by 0.6 s.
    probe.heat.Set(1);
    RunFor(0.1);
    probe.heat.Set(2);
    RunFor(0.3);
    EXPECT_EQ(CopyOn(alice, probe).heat.Value(), 1);
    RunFor(0.2);
    EXPECT_EQ(CopyOn(alice, probe).heat.Value(), 2);
}

TEST_F(NetworkTest, AHostSharesItsObjectsAndCanRestart)
{
    Scenes::Register("NetYard", [](ScenePlan& plan) {
        plan.Add([](Scene& scene) {
            SceneObject& gate = scene.CreateObject("Gate");
            gate.Add<NetworkObject>();
            gate.Add<Probe>();
        });
    });
    // The gate is loaded before any session and outlives them all, so the loop meets the same
    // object twice.
    Probe& gate = Scenes::LoadNow("NetYard").FindRoot("Gate")->Require<Probe>();

    for (int session = 0; session < 2; ++session) {
        StartServer();
        server.LoadGlobalScene("NetYard");
        // The host joins its own server, so server and client work on one and the same object
        // rather than on a copy.
        const ConnectionPtr own = Join(host);
        EXPECT_TRUE(own->IsLocal() && own->HasLoadedScene("NetYard"));
        EXPECT_TRUE(gate.IsServer() && gate.IsClient());
        // In the second round this shows that the 3 set during the first session has been put back
        // to 0.
        EXPECT_EQ(gate.score.Value(), 0);
        gate.score.Set(3);

        const Ref<Probe> player = Spawn(own);
        Settle();
        player->score.Set(5);
        player->Ask("queued");
        // The score callback has run inside Set, while the call made after it is not in the diary
        // yet: even on a host, calls wait for a later frame.
        EXPECT_EQ(player->diary.back(), "score 5/0");
        Settle();
        EXPECT_THAT(player->diary, ElementsAre("server", "client 0", "score 5/0", "queued"));

        // Stopping the server must also end the host's client. The spawned player is gone
        // afterwards, whereas the gate belongs to the scene and merely stops being spawned.
        server.Stop();
        ASSERT_TRUE(RunUntil([&] { return host.Client().State() == ConnectionState::Stopped; }));
        Step();
        EXPECT_FALSE(player);
        EXPECT_FALSE(gate.IsSpawned());
    }
}

TEST_F(NetworkTest, ASessionKeepsTheScenesItSharesWithTheLastOneAndReplacesTheRest)
{
    for (const char* name : {"NetLawn", "NetHall", "NetShed"}) {
        Scenes::Register(name, [](ScenePlan& plan) {
            plan.Add([](Scene& scene) { scene.CreateObject("Gate").Add<NetworkObject>(); });
        });
    }
    // Plays one session with the given scenes and checks that exactly these are open after it, in
    // this order. Each scene holds one networked gate, so the client must know as many objects as
    // there are names.
    const auto play = [&](const std::vector<std::string>& names) {
        StartServer();
        for (const std::string& name : names)
            server.LoadGlobalScene(name);
        Join(host);
        EXPECT_EQ(host.Client().Objects().Count(), names.size());
        server.Stop();
        ASSERT_TRUE(RunUntil([&] { return host.Client().State() == ConnectionState::Stopped; }));

        std::vector<std::string> open;
        for (const Ref<Scene>& scene : Scenes::All())
            open.push_back(scene->Name());
        EXPECT_EQ(open, names);
    };
    play({"NetLawn", "NetHall"});
    const Ref<Scene> hall = Scenes::Find("NetHall");
    play({"NetHall", "NetShed"});
    // The Ref was taken after the first session, so it is still set only if the hall was kept and
    // not loaded anew.
    EXPECT_TRUE(hall);
    play({"NetLawn"});
}

TEST_F(NetworkTest, ACallMayExceedADatagram)
{
    StartServer();
    Probe& probe = Spawn(Join(alice));
    Settle();
    // At 20,000 bytes the text is far larger than a usual Ethernet packet of 1500, so it has to
    // travel in pieces and be joined again.
    const std::string essay(20'000, 'x');
    CopyOn(alice, probe).Ask(essay);
    EXPECT_TRUE(RunUntil([&] { return probe.diary.back() == essay; }));
}

TEST_F(NetworkTest, OnlyThePasswordIsHeardBeforeAuthentication)
{
    host.Object().Add<Doorman>();
    StartServer();
    // Gives the admitted client one object to receive, which the count at the end looks for.
    Spawn();
    std::vector<std::string> heard;
    // Server and clients write into the same list, so a greeting that slipped past the check would
    // show up between the two replies.
    server.Listen(Greeting, host, [&](const ConnectionPtr&, auto text) { heard.push_back(text); });

    for (const auto& [peer, word] : {std::pair{&alice, "shut"}, {&bob, "open"}}) {
        NetworkClient& client = peer->Client();
        client.Listen(Greeting, *peer, [&](const std::string& text) { heard.push_back(text); });
        client.Start("127.0.0.1", server.Port());
        ASSERT_TRUE(RunUntil([&] { return client.Started(); }));
        // The client has started but is not authenticated yet. Greeting, unlike Password, is not
        // open to such senders, so this must vanish.
        client.Send(Greeting, std::string("too early"));
        client.Send(Password, std::string(word));
        Settle();
    }
    EXPECT_THAT(heard, ElementsAre("heard shut", "heard open"));
    EXPECT_EQ(alice.Client().State(), ConnectionState::Stopped);
    EXPECT_EQ(bob.Client().Objects().Count(), 1);
}

TEST_F(NetworkTest, RandomBytesDoNoHarm)
{
    StartServer();
    // Packets are handed straight to Receive on behalf of this connection, and the probe is its
    // own, so messages that only an owner may send are covered too.
    const ConnectionPtr forger = server.AcceptDetached();
    Step();
    Probe& probe = Spawn(forger);
    Random random(1);
    for (int i = 0; i < 20'000; ++i) {
        std::vector<uint8_t> packet(2 + random.Int(0, 24));
        // Small values are favored, as wholly random bytes would seldom form a known message or a
        // low object id.
        for (uint8_t& byte : packet)
            byte = static_cast<uint8_t>(random.Int(0, random.Chance(0.6f) ? 4 : 256));
        // The second byte gives the number of bytes after it: a packet of 10 bytes carries 8 here.
        // The first one stays random.
        packet[1] = static_cast<uint8_t>(packet.size() - 2);
        server.Receive(forger, packet);
        if (i % 100 == 0)
            Step();
    }
    EXPECT_TRUE(probe.Object().WorldPose().IsFinite());
    EXPECT_EQ(probe.score.Value(), 0);
}

TEST_F(NetworkTest, AFloodOfPosesCostsOtherClientsNothing)
{
    StartServer();
    const ConnectionPtr flooder = Join(alice);
    Join(bob);
    Probe& probe = Spawn(flooder);
    Settle();

    WireWriter sample;
    PoseSample{{Vec3::Up, {}}, host.Time(), true, true}.Write(sample);
    WireWriter flood;
    // Packs 100,000 copies of one pose message into a single buffer, which the server receives in
    // one go before its next frame.
    for (int i = 0; i < 100'000; ++i)
        WriteMessage(flood, Message::Pose, sample.Bytes(), WireId(probe.ObjectId()));
    server.Receive(flooder, flood.Bytes());
    probe.score.Set(5);
    Settle();
    // Both the value set after the flood and the pose itself must reach Bob within the usual
    // settling time.
    EXPECT_EQ(CopyOn(bob, probe).score.Value(), 5);
    EXPECT_EQ(CopyOn(bob, probe).Position(), Vec3::Up);
}

TEST_F(NetworkTest, AClientIsDroppedRatherThanLeftWithoutAReliablePacket)
{
    StartServer();
    const ConnectionPtr connection = Join(alice);
    // `2 << 20` makes a text of 2,097,152 bytes. If it cannot be delivered, the connection has to
    // end, because later reliable messages would otherwise follow a gap.
    server.Send(connection, Greeting, std::string(2 << 20, 'x'));
    Settle();
    EXPECT_EQ(alice.Client().State(), ConnectionState::Stopped);
}

TEST_F(NetworkTest, MotionStaysEvenOnALossyLinkAndEndsExactly)
{
    StartServer();
    // Set before anyone joins, so that joining and spawning have to survive the loss as well.
    host.Transport().simulatedLoss = bob.Transport().simulatedLoss = 0.1f;
    Join(bob);
    Probe& probe = Spawn(Join(alice));
    Settle();
    // The template gives authority to the owner, so Alice's copy is the one to move; the server
    // and Bob follow it.
    SceneObject& driven = CopyOn(alice, probe).Object();
    const SceneObject& watched = CopyOn(bob, probe).Object();

    constexpr float Speed = 4;
    for (int tenth = 0; tenth < 200; ++tenth) {
        const float serverFrom = probe.Position().x;
        const float watchedFrom = watched.Position().x;
        // Six frames at 1/60 s make a tenth of a second, in which the object advances 6 * 4 / 60 =
        // 0.4. The checks multiply by 10 to get back to units per second.
        for (int frame = 0; frame < 6; ++frame) {
            driven.SetPosition(driven.Position() + Vec3::Right * Speed / 60);
            Step();
        }
        // The first second is left out, while the receivers are still catching up with the motion.
        if (tenth < 10)
            continue;
        ASSERT_NEAR((probe.Position().x - serverFrom) * 10, Speed, 0.6) << tenth;
        // Bob's copy may cover 0.25 to 0.55 in each tenth. A copy that stalled on a lost packet
        // and then jumped would leave this range.
        ASSERT_NEAR((watched.Position().x - watchedFrom) * 10, Speed, 1.5) << tenth;
    }
    RunFor(1);
    EXPECT_LT(Distance(watched.Position(), driven.Position()), 0.003f);

    driven.SetPosition({90, 0, 5});
    driven.Require<NetworkTransform>().Teleport();
    // The walk went along x only, so a positive z can come from nothing but the teleport. On the
    // first frame that shows it the copy must be exactly at the target, not gliding towards it.
    ASSERT_TRUE(RunUntil([&] { return watched.Position().z > 0; }));
    EXPECT_EQ(watched.Position(), driven.Position());
}

TEST_F(NetworkTest, SixteenMovingClientsFitTheirBudgetAndStillOnesCostNothing)
{
    StartServer();
    std::vector<SceneObject*> walkers;
    for (int i = 0; i < 16; ++i) {
        NetworkManager& peer = i == 0 ? alice : NewManager();
        Probe& probe = Spawn(Join(peer));
        Settle();
        // Each walker is the copy on its owner's side, since that is where movement has to begin.
        walkers.push_back(&CopyOn(peer, probe).Object());
    }
    // Measures what Alice's client receives over 120 frames, or two seconds, hence the division by
    // 2. A speed of 0 still calls SetPosition each frame, so writing an unchanged position must
    // cost nothing either.
    const auto bytesPerSecond = [&](float speed) {
        const uint64_t before = alice.Transport().ClientTraffic().receivedBytes;
        for (int frame = 0; frame < 120; ++frame) {
            for (SceneObject* walker : walkers)
                walker->SetPosition(walker->Position() + Vec3::Forward * speed / 60);
            Step();
        }
        return (alice.Transport().ClientTraffic().receivedBytes - before) / 2;
    };

    RunFor(1);
    EXPECT_LT(bytesPerSecond(0), 50u);
    // Gathers everyone far from the origin, so the budget has to hold for large coordinates. The
    // second that follows keeps the jump itself out of the measurement.
    for (SceneObject* walker : walkers)
        walker->SetPosition({4000, -14, -7000});
    RunFor(1);
    // With 15 other walkers in sight, 2000 bytes leave about 133 per second for each.
    EXPECT_LT(bytesPerSecond(4), 2000u);
}

} // namespace
} // namespace Zolvan

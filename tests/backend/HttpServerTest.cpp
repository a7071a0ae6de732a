/*
 * Tests the HTTP server with raw connections: endless, slow and crowded callers, the wait for game
 * servers during a stop, and TLS certificates. Tests that need other limits restart the service
 * with new settings, which also gives it a new port. Stops that must overlap with calls run on a
 * second thread, and the future that stands for them blocks in its destructor until the stop is
 * done.
 */
#include "ServiceTest.h"

#include <sys/resource.h>

#include <list>

namespace Zolvan::Backend {
namespace {

using namespace std::chrono_literals;

// Ends after the request line, so a test can go on with header fields or leave the head
// unfinished.
const std::string LoginLine = "POST /api/auth/login HTTP/1.1\r\n";
const std::string ChunkedHead = LoginLine + "Transfer-Encoding: chunked\r\n\r\n";

class HttpServerTest : public ServiceTest {
protected:
    // The settings stay in `http` for later starts too. The port changes here, so an address taken
    // from OwnAddress before this call is out of date.
    void RestartWith(HttpServer::Settings settings)
    {
        Stop();
        http = std::move(settings);
        Start();
    }

    /// Lets this process have a thousand connections at once.
    static void AllowCrowds()
    {
        // Both ends of a connection live in this process, so a thousand callers need two thousand
        // descriptors. The soft limit may go up to the hard one without privileges.
        rlimit files{};
        getrlimit(RLIMIT_NOFILE, &files);
        files.rlim_cur = files.rlim_max;
        setrlimit(RLIMIT_NOFILE, &files);
    }

    std::string OwnAddress() const { return fmt::format("127.0.0.1:{}", port); }

    /// The call of a game server that has reached the service at this address, and may call again.
    static std::string FromGuest(const std::string& reached, const std::string& line,
                                 const std::string& body = "")
    {
        return fmt::format("{} HTTP/1.1\r\nX-Game-Server: {}\r\nX-Game-Server-Stays: {}\r\n"
                           "Content-Length: {}\r\n\r\n{}",
                           line, Credential, reached, body.size(), body);
    }

    /// Tells the service to stop, and returns once it turns players away.
    std::future<void> BeginStop(const std::string& token)
    {
        // Stop blocks until the service has ended, so it gets its own thread. Polling goes on
        // while tickets are still handed out, and the first other status must be 503.
        std::future<void> stopped = std::async(std::launch::async, [this] { Stop(); });
        int status = 200;
        while (status == 200)
            status = WithToken("/api/auth/game-ticket", token).status;
        EXPECT_EQ(status, 503);
        return stopped;
    }

    static bool Succeeds(const std::string& command) { return std::system(command.c_str()) == 0; }

    std::string MakeCertificate(const std::string& file, const std::string& keyFile)
    {
        EXPECT_TRUE(Succeeds(fmt::format("openssl req -x509 -newkey ed25519 -nodes -subj "
                                         "/CN=localhost -out {} -keyout {} 2>/dev/null",
                                         PathOf(file), PathOf(keyFile))));
        return PathOf(file);
    }

    /// A call is answered under exactly this certificate.
    bool Shows(const std::string& certificate) const
    {
        // The certificates are self-signed, so openssl accepts just the one given as its CA file
        // and gives up on another. The result is that of grep, the last command in the pipe, which
        // finds the server's answer to an unknown path.
        return Succeeds(fmt::format(R"(printf 'GET / HTTP/1.1\r\n\r\n' | openssl s_client -quiet )"
                                    "-verify_return_error -CAfile {} -connect 127.0.0.1:{} "
                                    "2>/dev/null | grep -q 'no such call'",
                                    certificate, port));
    }
};

TEST_F(HttpServerTest, AnEndlessRequestIsCutOffInWhicheverPartItGoesOn)
{
    // 32 MiB, far more than should be taken in. A write that fails before that shows the server
    // has hung up.
    constexpr size_t Endless = 32 << 20;
    const std::string letters(1000, 'a');
    // Whatever belongs to the head, or is read as lines like it, ends in 431, and too much body in
    // 413. In the chunks case `3e8` is hexadecimal for 1000, the length of `letters`, so the
    // framing is valid and just the total is too large.
    const struct {
        const char* part;
        std::string opening, repeated;
        int status;
    } cases[] = {
        {"request line", "GET /", letters, 431},
        {"one field", LoginLine + "A: ", letters, 431},
        {"small fields", LoginLine, "A: b\r\n", 431},
        {"chunk size", ChunkedHead + "1;", letters, 431},
        {"trailer", ChunkedHead + "0\r\n", "A: " + letters + "\r\n", 431},
        {"chunks", ChunkedHead, "3e8\r\n" + letters + "\r\n", 413},
        {"declared body", LoginLine + "Content-Length: 99999999\r\n\r\n", letters, 413},
        {"nonsense", "\x16\x03\x01\r\n\r\n", letters, 400},
    };
    for (const auto& request : cases) {
        Caller caller(port);
        caller.Write(request.opening);
        size_t sent = 0;
        while (sent < Endless && caller.Write(request.repeated))
            sent += request.repeated.size();
        ASSERT_LT(sent, Endless) << request.part;
        EXPECT_EQ(caller.Reply().status, request.status) << request.part;
    }
}

TEST_F(HttpServerTest, ARequestMayComeInChunksAndByteByByte)
{
    // The body `{}` is split into two chunks of one byte. The query string and the lower-case
    // field name must not get in the way either.
    const std::string request =
        "POST /api/auth/game-ticket?x=1 HTTP/1.1\r\nauthorization: Bearer " + LocalToken("alsu") +
        "\r\nTransfer-Encoding: chunked\r\n\r\n1\r\n{\r\n1\r\n}\r\n0\r\n\r\n";
    Caller caller(port);
    for (const char byte : request) {
        caller.Write({&byte, 1});
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(caller.Reply().status, 200);
}

TEST_F(HttpServerTest, TricklingDoesNotPutTheDeadlineOff)
{
    RestartWith({.patience = 300ms});
    Caller caller(port);
    caller.Write(LoginLine + "A: ");
    int bytes = 0;
    // A byte every 100 ms would keep renewing a 300 ms deadline that restarted with each one, and
    // all 200 would get through in about 20 seconds.
    for (; bytes < 200 && caller.Write("a"); ++bytes)
        std::this_thread::sleep_for(100ms);
    EXPECT_LT(bytes, 200);
}

/// Their deadline is out of reach, so a service that waited for them would hang this test.
TEST_F(HttpServerTest, ACrowdOfDawdlersHoldsUpNeitherASaveNorAStop)
{
    AllowCrowds();
    RestartWith({.patience = 1h});

    const std::string id = NewCharacter("alsu");
    // A list, because a Caller can be neither copied nor moved and has to be built in place. Half
    // of them send a request line and the other half nothing.
    std::list<Caller> dawdlers;
    while (dawdlers.size() < 1000) {
        Caller& caller = dawdlers.emplace_back(port);
        if (dawdlers.size() % 2)
            caller.Write(LoginLine);
    }
    EXPECT_EQ(Save(id, Snapshot(0, 100)).status, 200);
    // Reply returns when the server hangs up, so status 0 means the oldest caller was dropped
    // without an answer while the service was still running.
    EXPECT_EQ(dawdlers.front().Reply().status, 0);
    Stop();
    EXPECT_EQ(dawdlers.back().Reply().status, 0);
}

TEST_F(HttpServerTest, GameServersThatStayLeavePlacesForPlayers)
{
    AllowCrowds();
    RestartWith({.patience = 1h});
    const std::string id = NewCharacter("alsu");
    std::list<Caller> gameServers;
    while (gameServers.size() < 300) {
        // Waiting for each reply makes sure that the server has answered this connection, and
        // knows it as one that stays, before the next one opens.
        gameServers.emplace_back(port).Write(FromGuest(OwnAddress(), "GET " + StatePath(id)));
        ASSERT_TRUE(gameServers.back().Hears()) << gameServers.size();
    }
    EXPECT_EQ(WithToken("/api/auth/game-ticket", LocalToken("alsu")).status, 200);
}

TEST_F(HttpServerTest, AStopWaitsForTheLastSavesOfAGameServerThatIsStillThere)
{
    const std::string id = NewCharacter("alsu");
    const std::string token = LocalToken("alsu");
    std::optional<Caller> gameServer(port);
    gameServer->Write(FromGuest(OwnAddress(), "GET " + StatePath(id)));
    ASSERT_TRUE(gameServer->Hears());
    // This made-up ticket is refused on the same connection, which must not cost the game server
    // its standing in the stop that follows.
    gameServer->Write(
        FromGuest(OwnAddress(), "POST /internal/game-tickets/consume", R"({"ticket": "made up"})"));
    ASSERT_TRUE(gameServer->Hears());

    const std::future<void> stopped = BeginStop(token);
    EXPECT_EQ(Save(id, Snapshot(0, 100)).status, 200) << "It was refused something else before";
    // The server named the service's own address, so its hanging up means it is gone, and the stop
    // has nothing left to wait for.
    gameServer.reset();
    EXPECT_EQ(stopped.wait_for(2s), std::future_status::ready);
}

TEST_F(HttpServerTest, ThatServerMayHaveLostItsConnection)
{
    const std::string id = NewCharacter("alsu");
    const std::string token = LocalToken("alsu");
    {
        Caller proxy(port);
        // The address named here is not the one the service listens on, so the end of this
        // connection may be a proxy's doing and says nothing about the game server behind it.
        proxy.Write(FromGuest("192.168.1.20:443", "GET " + StatePath(id)));
        ASSERT_TRUE(proxy.Hears());
    }
    const auto expectSaveDuringStop = [&](const char* reason) {
        const int64_t version = Load(id).at("version");
        // The future's destructor waits at the end of the lambda, so the old service is gone
        // before Start makes another.
        const std::future<void> stopped = BeginStop(token);
        EXPECT_EQ(Save(id, Snapshot(version, 100)).status, 200) << reason;
    };
    expectSaveDuringStop("A proxy has hung up");
    Start();
    expectSaveDuringStop("The service has only just started again");
}

TEST_F(HttpServerTest, ASlowDiskDoesNotEndThatWait)
{
    const std::string id = NewCharacter("alsu");
    const auto save = [&, this](int64_t version) {
        return FromGuest(OwnAddress(), "PUT " + StatePath(id), Snapshot(version, 100).dump());
    };
    Caller gameServer(port);
    gameServer.Write(save(0));
    ASSERT_TRUE(gameServer.Hears());

    // The service's clock takes this mutex, so the save sent next gets stuck inside the service as
    // if the disk had stalled.
    std::unique_lock stalled(disk);
    gameServer.Write(save(1));
    const std::future<void> stopped = std::async(std::launch::async, [this] { Stop(); });
    std::this_thread::sleep_for(3500ms);
    stalled.unlock();
    ASSERT_TRUE(gameServer.Hears());

    // The stop began 4 seconds ago, yet a new save is still accepted, so the stall was not counted
    // against the game server. `stopped` is destroyed before `gameServer`, so the stop must then
    // finish by itself with that connection still open.
    std::this_thread::sleep_for(500ms);
    EXPECT_EQ(Save(id, Snapshot(2, 100)).status, 200);
}

TEST_F(HttpServerTest, WithACertificateItSpeaksTlsAndWaitsNoLongerForAHandshake)
{
    const std::string certificate = MakeCertificate("cert.pem", "key.pem");
    const std::string key = PathOf("key.pem");

    RestartWith({certificate, key});
    EXPECT_TRUE(Shows(certificate));
    EXPECT_EQ(Send("GET", "/", "").status, 0);

    RestartWith({certificate, key, 300ms});
    // This caller never begins a handshake, and is hung up on once the 300 ms are over.
    EXPECT_EQ(Caller(port).Reply().status, 0);
    EXPECT_THROW(RestartWith({key, certificate}), std::runtime_error);
}

/// The paths are links into a folder of each issue, as some tools lay them out.
TEST_F(HttpServerTest, ARenewedCertificateIsTakenOnceItsKeyIsThereToo)
{
    const std::string first = MakeCertificate("cert1.pem", "key1.pem");
    const std::string second = MakeCertificate("cert2.pem", "key2.pem");
    // The link is made under a spare name and renamed over the old one, which replaces it in a
    // single step, so the service never finds the name missing.
    const auto link = [this](const std::string& target, const std::string& name) {
        std::filesystem::create_symlink(target, PathOf("new"));
        std::filesystem::rename(PathOf("new"), PathOf(name));
    };
    link("cert1.pem", "cert.pem");
    link("key1.pem", "key.pem");
    RestartWith({PathOf("cert.pem"), PathOf("key.pem")});
    EXPECT_TRUE(Shows(first));

    link("cert2.pem", "cert.pem");
    EXPECT_TRUE(Shows(first)) << "The key is still the old one";
    link("key2.pem", "key.pem");
    EXPECT_TRUE(Shows(second));

    std::filesystem::remove(PathOf("key.pem"));
    EXPECT_TRUE(Shows(second)) << "A key that is gone";
    // This puts the first certificate into the file that `second` names, and `cert.pem` links to
    // that file. With its key moved into place as well, Shows now expects the first certificate,
    // although it is given the path `second`.
    std::filesystem::rename(first, second);
    std::filesystem::rename(PathOf("key1.pem"), PathOf("key.pem"));
    EXPECT_TRUE(Shows(second)) << "Replaced by files";
}

} // namespace
} // namespace Zolvan::Backend

/*
 * Checks how character state is saved and loaded through the service, including bad input, a
 * locked database and a killed process. A save names the version it was made from and a save id;
 * the service answers with the next version, repeats its answer for a repeated save, and refuses a
 * version that is not the current one. The kill test runs the service in a forked child, so that
 * its death leaves the test process alive.
 */
#include "ServiceTest.h"

#include "backend/storage/Transaction.h"

#include <sys/wait.h>

namespace Zolvan::Backend {
namespace {

using CharactersTest = ServiceTest;

TEST_F(CharactersTest, KeepsASnapshotAsSentExceptForItsOwnKeys)
{
    const std::string id = NewCharacter("Alsu");
    Document expected = {{"characterId", id}, {"name", "Alsu"}, {"stateSchema", 10},
                         {"balance", 0},      {"version", 0},   {"items", Document::array()}};
    EXPECT_EQ(Load(id), expected);

    Document snapshot = Snapshot(0, 8'999'999'999'999'999);
    snapshot["profile"] = {{"name", "Алсу"}};
    // The forged name and schema must be ignored, as `expected` keeps its own values for both. An
    // empty work action is accepted, and neither it nor the save id comes back on load, while an
    // unfamiliar key such as `profile` does.
    snapshot["name"] = "forged";
    snapshot["stateSchema"] = 3;
    snapshot["work"] = {{"action", ""}};
    EXPECT_EQ(Save(id, snapshot).body.at("version"), 1);

    expected["balance"] = snapshot["balance"];
    expected["version"] = 1;
    expected["profile"] = snapshot["profile"];
    EXPECT_EQ(Load(id), expected);
}

TEST_F(CharactersTest, ARepeatedSaveGetsItsFirstReplyAndAStaleOneIsRefused)
{
    const std::string id = NewCharacter("alsu");
    // Kept in a variable because Snapshot makes a new save id at each call, and a repeat must
    // carry the old one. The repeat is answered with version 1 although the character is at
    // version 2 by then, and the balance stays 200.
    const Document first = Snapshot(0, 100);
    Save(id, first);
    Save(id, Snapshot(1, 200));

    EXPECT_EQ(Save(id, first).body.at("version"), 1);
    EXPECT_EQ(Save(id, Snapshot(1, 300)).status, 409);
    EXPECT_EQ(Save(id, Snapshot(3, 300)).status, 409);
    EXPECT_EQ(Load(id).at("balance"), 200);
    EXPECT_EQ(Load(id).at("version"), 2);
}

TEST_F(CharactersTest, BadRequestsChangeNothing)
{
    const std::string id = NewCharacter("alsu");
    const std::string state = StatePath(id);
    // Well formed but belonging to no character, so these calls get past the check of the id and
    // fail at the lookup.
    const std::string nobody = Secrets::NewGuid();
    const auto with = [](const char* key, const Document& value) {
        Document snapshot = Snapshot(0, 100);
        snapshot[key] = value;
        return snapshot.dump();
    };
    const auto action = [&](const std::string& actor, const char* name) {
        return Document{{"actor", actor}, {"order", nobody}, {"action", name}}.dump();
    };
    // The nested and padded bodies are about 40'000 and 30'000 bytes, well under the one that
    // earns 413, so their 400 is not about size. The Russian password has 11 letters but 22 bytes
    // in UTF-8, which shows that letters are counted.
    const struct {
        int status;
        std::string method, path, body;
        std::string credential = Credential;
    } cases[] = {
        {401, "GET", state, "", ""},
        {401, "PUT", state, with("balance", 1), "wrong"},
        {401, "GET", "/internal/work/" + id, "", "test-credentia"},
        {401, "POST", "/api/auth/game-ticket", "{}"},
        {404, "GET", StatePath(nobody), ""},
        {409, "PUT", StatePath(nobody), with("balance", 1)},
        {404, "GET", "/internal/work/" + nobody, ""},
        {404, "POST", "/internal/work/action", action(nobody, "npc")},
        {400, "GET", StatePath("1'OR'1"), ""},
        {400, "PUT", state, "{\"balance\":"},
        {400, "PUT", state, "[]"},
        {400, "PUT", state, "{\"a\":" + std::string(20'000, '[') + std::string(20'000, ']') + "}"},
        {400, "PUT", state, with("padding", std::vector(10'000, Document::object()))},
        {400, "PUT", state, with("balance", -1)},
        {400, "PUT", state, with("balance", 9'000'000'000'000'001)},
        {400, "PUT", state, with("balance", 1.5)},
        {400, "PUT", state, with("balance", "1")},
        {400, "PUT", state, with("saveId", "first")},
        {400, "PUT", state, with("work", {{"action", "steal"}})},
        {400, "POST", "/internal/work/action", action(id, "steal")},
        {400, "POST", "/api/auth/register", R"({"login":"ab","password":"long enough indeed"})"},
        {400, "POST", "/api/auth/register", R"({"login":"a b","password":"long enough indeed"})"},
        {400, "POST", "/api/auth/register", R"({"login":"abc","password":"одиннадцать"})"},
        {413, "PUT", state, with("padding", std::string(65 * 1024, 'x'))},
    };

    const Document before = Load(id);
    for (const auto& call : cases) {
        const HttpReply reply =
            Send(call.method, call.path, call.body, {{"X-Game-Server", call.credential}});
        EXPECT_EQ(reply.status, call.status) << call.path << " " << call.body.substr(0, 100);
    }
    EXPECT_EQ(Load(id), before);
}

TEST_F(CharactersTest, ALockedFileIsPassingTroubleNotARefusal)
{
    const std::string id = NewCharacter("alsu");
    const Document snapshot = Snapshot(0, 100);
    {
        // A second connection holds a transaction open on the same file, so the save can't get in.
        // Leaving the block releases it without a commit, and the same snapshot then succeeds, so
        // the 503 was not remembered as its reply.
        Database otherProcess(DatabasePath());
        const Transaction lock(otherProcess);
        EXPECT_EQ(Save(id, snapshot).status, 503);
    }
    EXPECT_EQ(Save(id, snapshot).status, 200);
}

TEST_F(CharactersTest, ASecondServiceCannotTakeThePort)
{
    EXPECT_THROW(Service(Settings()).Bind("127.0.0.1", port), std::runtime_error);
}

TEST_F(CharactersTest, EveryAcknowledgedSaveSurvivesAKill)
{
    const std::string id = NewCharacter("alsu");
    // A fork copies just the calling thread, so the running service has to end first and a new one
    // is made in the child.
    Stop();

    int portPipe[2];
    ASSERT_EQ(pipe(portPipe), 0);
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    if (child == 0) {
        Service doomed(Settings());
        const int bound = doomed.Bind("127.0.0.1", 0);
        if (write(portPipe[1], &bound, sizeof bound) > 0)
            doomed.Run();
        // Leaves without running destructors, as the fixture's would delete the folder that the
        // parent still uses.
        _exit(1);
    }
    // With the parent's copy of the write end closed, the read below returns 0 if the child dies
    // before sending its port, instead of blocking.
    close(portPipe[1]);
    ASSERT_GT(read(portPipe[0], &port, sizeof port), 0);
    close(portPipe[0]);

    constexpr int64_t savesBeforeKill = 30;
    int64_t acknowledged = 0;
    // The kill comes from another thread while saves go on, so it can strike at any stage of one.
    std::jthread killer;
    while (Save(id, Snapshot(acknowledged, acknowledged + 1)).status == 200) {
        if (++acknowledged == savesBeforeKill)
            killer = std::jthread([child] { kill(child, SIGKILL); });
    }
    // Assigning an empty thread joins the old one, so its kill can't be sent after waitpid has
    // freed the process id.
    killer = {};
    // Ends the child also when a save failed before the thirtieth and no killer was started;
    // waitpid would block otherwise.
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);

    Start();
    const Document stored = Load(id);
    EXPECT_GE(acknowledged, savesBeforeKill);
    // A save may be stored and its reply lost in the kill, so the version can be ahead of the
    // count. Each snapshot carries the balance of the version it will become, so the two must
    // match.
    EXPECT_GE(stored.at("version"), acknowledged);
    EXPECT_EQ(stored.at("balance"), stored.at("version"));
}

} // namespace
} // namespace Zolvan::Backend

/*
 * Carries out numbered commands from a file and reports its state in another, both named after
 * this process's label in a common folder. Script starts the reports first, brings up the server
 * or a client, sets `ready` and then obeys until "stop". The number of the last finished command
 * goes into the reports, so the runner can tell when a step is done. The duplicate login takes no
 * commands; it only has to be refused.
 */
#include "engine/core/Application.h"
#include "engine/core/Environment.h"
#include "engine/core/Files.h"
#include "engine/core/RecordJson.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/living/NetworkCityLiving.h"
#include "game/session/connection/GameTicketAuthenticator.h"
#include "game/session/connection/WorldSession.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/world/graphics/CityGraphics.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestProfile.h"

namespace Zolvan {
namespace {

constexpr double WaitSeconds = 90;
constexpr double StatusSeconds = 0.5;
constexpr int ClientCount = 10;
constexpr int64_t FirstGoalReward = 10'000;

// Ids have to rise. An id of 0 is not obeyed, because lastCommand starts at 0.
struct Command {
    int32_t id = 0;
    std::string action;
    std::string value;
};
BOOST_DESCRIBE_STRUCT(Command, (), (id, action, value))

/// One of twelve processes that the runner steers through files: a server, ten clients, and a
/// second login of an account that is in play.
class AlphaLoadTest final : public SmokeTest {
    Routine Script() override
    {
        // Runs beside the rest of the script, so reports appear while the world is still loading.
        Run(PublishStatus());
        Check(Silent(), "SILENT_PROCESS");
        // Both file paths are built from these two values.
        Check(std::filesystem::is_directory(folder) && !label.empty(),
              "ISOLATED_CONTROL_DIRECTORY");
        Check(Environment::GetInt("ZOLVAN_SMOKE_PORT") == ui->port, "TEST_PORT");
        CityGraphics::Select(CityGraphicsMode::Performance, false);
        Application::SetTargetFrameRate(30);

        // Returns before `ready` is set, so this process reports false there to the end.
        if (mode == "duplicate")
            co_return co_await BeRefused();
        if (mode == "server") {
            Press("ServerButton");
            co_await Await(
                [this] {
                    return network->Server().Started() && network->Require<WorldSession>().Ready();
                },
                "SERVER_WORLD_READY");
        } else {
            // With "1" the account is expected to have its character and reward already, and
            // Connect creates neither.
            co_await Connect(Environment::Get("ZOLVAN_LOAD_RESTORE") == "1");
        }
        ready = true;
        co_await ObeyCommands();
    }

    Routine BeRefused()
    {
        // Subscribed before the button is pressed, so that an early answer is not missed. The |=
        // keeps a refusal even if a later result passes.
        network->Require<GameTicketAuthenticator>().ClientResult.Subscribe(
            *this, [this](bool passed) { refused |= !passed; });
        Press("ClientButton");
        co_await Await([this] { return refused; }, "DUPLICATE_ACCOUNT_REJECTED");
        co_await Await([this] { return ClientStopped(); }, "DUPLICATE_DISCONNECTED");
        Check(Players().empty(), "DUPLICATE_NEVER_SPAWNED");
    }

    // Serves both the first arrival and each return. A fresh character is created and claims its
    // reward; a restored one must already have both. From there the two cases share the same
    // checks.
    Routine Connect(bool restore)
    {
        Press("ClientButton");
        // Exactly one owned player must be known before it is bound; the calls to Own below come
        // after that.
        co_await Await([this] { return Owners() == 1 && WorldReady(); }, "CLIENT_SPAWNED");
        Bind(OwnedPlayer());
        co_await Await([this] { return Own<NetworkBusiness>().WorkReady(); }, "WORK_BOARD_READY");
        hud->CloseIdentity();
        hud->Close();

        NetworkIdentity& identity = Own<NetworkIdentity>();
        if (!restore) {
            Check(!identity.Created() && Balance() == 0, "FRESH_CHARACTER");
            identity.Create(TestProfile(characterName));
            co_await Await([&] { return identity.Created(); }, "PROFILE_CREATED_BY_RPC");
            ClaimFirstGoal();
            co_await Await([this] { return Rewarded(); }, "SERVER_REWARD_RECEIVED");
        }
        Check(identity.DisplayName() == characterName && Rewarded(), "PROFILE_AND_REWARD_INTACT");

        // Claims the goal a second time, and the pause after it leaves time for a wrong payment to
        // show. The balance must still be 10,000, not 20,000.
        co_await RealSeconds(0.8);
        ClaimFirstGoal();
        co_await RealSeconds(1);
        Check(Balance() == FirstGoalReward, "REWARD_NOT_DUPLICATED");
        Check(Owners() == 1, "ONE_OWNER");
    }

    Routine ObeyCommands()
    {
        while (true) {
            // A missing file reads as empty text. When no command comes out of it, the loop tries
            // again after 0.2 seconds.
            const auto command =
                RecordJson::Read<Command>(Files::Read(PathOf(".command.json")).value_or(""));
            // The file stays in place after a command, so the id keeps it from running twice:
            // after command 3, ids up to 3 are passed over and 4 or 5 is obeyed.
            if (!command || command->id <= lastCommand) {
                co_await RealSeconds(0.2);
                continue;
            }
            co_await Obey(*command);
            // Set only after Obey has returned, so a reported id means a finished command. If Obey
            // throws, the id is not reported.
            lastCommand = command->id;
            if (command->action == "stop")
                co_return;
        }
    }

    // Only the two chat actions use the value. With the value "hello", client3 sends
    // "hello-client3", the form that VerifyChat looks for. An unknown action throws.
    Routine Obey(Command command)
    {
        if (command.action == "stop")
            co_await Stop();
        else if (command.action == "chat")
            player->SendChat("/g " + command.value + "-" + label);
        else if (command.action == "verify-chat")
            co_await VerifyChat(command.value);
        else if (command.action == "work")
            co_await TakeContract();
        else if (command.action == "reconnect")
            co_await LeaveAndReturn();
        else if (command.action == "move")
            co_await Move();
        else
            throw std::runtime_error("Unknown test command " + command.action);
    }

    Routine Stop()
    {
        ui->CancelAccountConnection();
        // Serves clients and server alike: Seen picks the list that fits the mode, and it must be
        // empty with no save left waiting.
        co_await Await([this] { return Seen().empty() && PendingSaves() == 0; }, "CLEAN_SHUTDOWN");
    }

    Routine VerifyChat(std::string word)
    {
        // Expects the labels client0 to client9. A line that arrives twice fails the comparison
        // with 1 just as a missing one does, and the wait then runs to its limit.
        const auto everyoneHeardOnce = [&] {
            for (int client = 0; client < ClientCount; ++client)
                if (std::ranges::count(player->ChatLines(),
                                       fmt::format("{}-client{}", word, client),
                                       &CityChatLine::body) != 1)
                    return false;
            return true;
        };
        co_await Await(everyoneHeardOnce, "TEN_CHAT_SENDERS_RECEIVED_ONCE");

        // The bodies alone could all come from one connection. Ten different sender ids show that
        // each line had its own.
        std::set<int> senders;
        for (const CityChatLine& line : player->ChatLines())
            if (line.body.starts_with(word + "-"))
                senders.insert(line.sender);
        Check(senders.size() == ClientCount, "CHAT_HAS_TEN_AUTHENTICATED_SENDERS");
    }

    Routine TakeContract()
    {
        NetworkBusiness& business = Own<NetworkBusiness>();
        // RequestUntil may call this more than once; the test for an active contract keeps a
        // repeat from asking for another.
        const auto request = [&] {
            if (!business.ContractActive())
                business.RequestWork("npc", {}, 0, 50'000);
        };
        co_await RequestUntil(
            request, [&] { return business.ContractActive() && !business.WorkBusy(); },
            "CONTRACT_ACCEPTED", WaitSeconds);
    }

    Routine LeaveAndReturn()
    {
        // Read while the player is still bound, to be compared after the return.
        const std::string contract = ContractId();
        ui->CancelAccountConnection();
        // WriteStatus runs beside this routine and asks for balance, goals and contract only while
        // `player` is set. Clearing it here makes the reports give zeros and no contract until
        // Connect binds the new object.
        player = nullptr;
        co_await Await([this] { return Players().empty() && ClientStopped(); },
                       "OLD_CLIENT_OBJECTS_REMOVED");
        // A camera still enabled here would belong to the player object that has just gone.
        Check(CountEnabled<Camera>() == 0, "OLD_OWNER_CAMERA_REMOVED");
        co_await RealSeconds(2);
        co_await Connect(true);
        Check(ContractId() == contract, "CONTRACT_SURVIVES_RECONNECT");
    }

    Routine Move()
    {
        const Vec3 start = player->Position();
        co_await Push(Vec3::Forward, 2);
        Check(Distance(start, player->Position()) > 0.5f, "OWNER_MOVED");
    }

    Routine PublishStatus()
    {
        // Ends with the verdict; OnVerdict then writes the last report itself, the only one that
        // can say "passed".
        while (!Finished()) {
            WriteStatus(false);
            co_await RealSeconds(StatusSeconds);
        }
    }

    std::string OnVerdict(bool passed) override
    {
        WriteStatus(passed);
        return {};
    }

    void WriteStatus(bool passed)
    {
        // Without a network there is nothing to report, and without a folder there is nowhere to
        // put it.
        if (!network || folder.empty())
            return;
        Json peers = Json::Array();
        for (const Ref<NetworkPlayer>& peer : Seen()) {
            const Vec3 at = peer->Position();
            peers.Add(Json::Object(
                {{"id", peer->ObjectId()},
                 {"name", peer->Require<NetworkIdentity>().DisplayName()},
                 {"position", Json::Object({{"x", at.x}, {"y", at.y}, {"z", at.z}})}}));
        }
        // While the test runs, both "failed" and "passed" are false: a failure needs a finished
        // run as well as no pass. The player count, owners and peers come from Seen, so the server
        // reports its own list and a client the players it knows.
        const Json status = Json::Object({
            {"ready", ready},
            {"failed", Finished() && !passed},
            {"passed", passed},
            {"command", lastCommand},
            {"players", Seen().size()},
            {"owners", Owners()},
            {"authenticated", std::ranges::count_if(network->Server().Connections(),
                                                    &NetworkConnection::IsAuthenticated)},
            {"pending", PendingSaves()},
            {"balance", player ? Balance() : 0},
            {"goals", player ? Own<NetworkCityLiving>().State().goals : 0},
            {"error", Failure()},
            {"work", player ? ContractId() : ""},
            {"uptime", Clock::Real()},
            {"peers", peers},
        });
        // A failed write does not fail the test; the publishing loop writes afresh half a second
        // later.
        if (!Files::Replace(PathOf(".status.json"), status.ToString()))
            Log::Warning("The status file could not be written.");
    }

    Routine Await(Condition condition, std::string what)
    {
        return Until(std::move(condition), std::move(what), WaitSeconds);
    }
    std::string PathOf(const char* suffix) const { return folder + "/" + label + suffix; }
    std::vector<Ref<NetworkPlayer>> Seen() const
    {
        return mode == "server" ? ServerPlayers() : Players();
    }
    int Owners() const
    {
        return int(
            Where(Seen(), [](const NetworkPlayer& known) { return known.IsOwner(); }).size());
    }
    int PendingSaves() const { return network->Require<CharacterPersistence>().PendingCount(); }
    bool ClientStopped() const { return network->Client().State() == ConnectionState::Stopped; }
    std::string ContractId() const { return Own<NetworkBusiness>().Board().active.id; }
    bool Rewarded() const
    {
        // Both the money and the lowest goal bit must have arrived. The & binds tighter than &&,
        // so the bit test is the right-hand operand.
        return Balance() == FirstGoalReward && Own<NetworkCityLiving>().State().goals & 1;
    }
    void ClaimFirstGoal() { Own<NetworkCityLiving>().Request(LivingAction::ClaimGoal, 0); }

    const std::string folder = Environment::Get("ZOLVAN_LOAD_DIR").value_or("");
    const std::string label = Environment::Get("ZOLVAN_LOAD_ID").value_or("");
    const std::string characterName = Environment::Get("ZOLVAN_LOAD_NAME").value_or("");
    int lastCommand = 0;
    bool ready = false;
    bool refused = false;
};

const bool registered = SmokeRegistry::Add<AlphaLoadTest>({.flag = "-zolvan-alpha-load",
                                                           .objectName = "AlphaLoadTest",
                                                           .word = "LOAD",
                                                           .deadline = 1500,
                                                           .timeoutFormat = "{}",
                                                           .takesPort = true});

} // namespace
} // namespace Zolvan

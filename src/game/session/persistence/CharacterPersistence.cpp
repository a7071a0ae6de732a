#include "game/session/persistence/CharacterPersistence.h"

#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/core/Guid.h"
#include "engine/core/Log.h"
#include "engine/net/NetworkManager.h"
#include "game/session/backend/AccountRecords.h"
#include "game/session/backend/BackendHttp.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/persistence/PersistentParts.h"
#include "game/session/persistence/SaveSnapshot.h"
#include "game/session/player/NetworkIdentity.h"

namespace Zolvan {
namespace {

/// A burst of changes makes one save.
constexpr double SaveDebounceSeconds = 0.5;
/// From the first change of a burst that goes on. With the wait for a frame it is two seconds.
constexpr double LongestDebounceSeconds = 1.9;
/// After the first failures in a row; the last delay repeats for as long as the trouble lasts.
constexpr std::array RetrySeconds{1.0, 2.0, 4.0, 8.0};
/// The count of failures stops short of this, which marks a snapshot refused for good.
constexpr int RefusedAttempts = 100;
constexpr double DrainSeconds = 60;

/// The backend will never take this snapshot.
bool RefusesSnapshot(const BackendResult& result)
{
    return !result.Refusal.empty() && (result.Status == 400 || result.Status == 409);
}

/// It takes nothing from this server until somebody has mended the credential.
bool RefusesServer(const BackendResult& result)
{
    return !result.Refusal.empty() && (result.Status == 401 || result.Status == 403);
}

} // namespace

struct CharacterPersistence::Record {
    IdentityReply identity;
    ConnectionPtr connection; ///< Null once the player has left.
    std::optional<CharacterSnapshot> state;
    Ref<SceneObject> player;
    /// The subscriber to the player's changes; dropping it ends the captures.
    std::optional<Tracked> watch;

    /// Each capture is a revision; the record is dirty until the backend has the latest.
    int64_t revision = 0;
    int64_t storedRevision = 0;
    std::optional<SaveSnapshot> pending;
    int64_t pendingRevision = 0;
    bool saving = false;
    int attempts = 0;
    double due = 0; ///< Unscaled seconds.
    /// Of the oldest change that is in no snapshot yet.
    std::optional<double> changedAt;

    bool Dirty() const { return revision != storedRevision; }
    bool Refused() const { return attempts == RefusedAttempts; }

    /// A change may bring a retry forward, but never puts one off.
    void Debounce()
    {
        const double now = Clock::Unscaled();
        const double latest = pending ? due : changedAt.value_or(now) + LongestDebounceSeconds;
        due = std::min(now + SaveDebounceSeconds, latest);
    }
};

CharacterPersistence::CharacterPersistence() = default;
CharacterPersistence::~CharacterPersistence() = default;

bool CharacterPersistence::IsClaimed(const std::string& characterId) const
{
    return records.size() >= MaximumRecords || std::ranges::any_of(records, [&](const auto& held) {
               return held->identity.characterId == characterId;
           });
}

void CharacterPersistence::Reserve(const ConnectionPtr& connection, const IdentityReply& identity)
{
    Record& record = *records.emplace_back(std::make_unique<Record>());
    record.identity = identity;
    record.connection = connection;
    Log::Info("ZOLVAN_CHARACTER_CLAIMED {}", identity.characterId);
}

bool CharacterPersistence::Load(const ConnectionPtr& connection, CharacterSnapshot snapshot)
{
    // A criminal case that makes no sense is dropped, and costs nobody the character.
    if (!JusticeState::Valid(snapshot.justice))
        snapshot.justice = {};
    Record* record = Find(connection);
    if (!record || snapshot.characterId != record->identity.characterId || !snapshot.Valid())
        return false;
    if (NetworkIdentity::Empty(snapshot.profile))
        snapshot.profile.reset();
    record->state = std::move(snapshot);
    return true;
}

void CharacterPersistence::ReleaseReservation(const ConnectionPtr& connection)
{
    if (const Record* record = Find(connection); record && !record->player)
        Detach(connection);
}

bool CharacterPersistence::Prepare(const ConnectionPtr& connection, SceneObject& player)
{
    Record* record = Find(connection);
    if (!record || !record->state || !connection->IsAuthenticated())
        return false;
    record->player = player;
    return PersistentParts::HandOver(player, record->identity, *record->state);
}

void CharacterPersistence::Bind(const ConnectionPtr& connection)
{
    Record* record = Find(connection);
    if (record && record->player)
        PersistentParts::Watch(*record->player, record->watch.emplace(),
                               [this, record] { Capture(*record); });
}

int CharacterPersistence::PendingCount() const
{
    return static_cast<int>(std::ranges::count_if(records, &Record::Dirty));
}

void CharacterPersistence::OnStarted()
{
    NetworkServer& server = Require<NetworkManager>().Server();
    server.RemoteStateChanged.Subscribe(
        *this, [this](const ConnectionPtr& connection, ConnectionState state) {
            if (state == ConnectionState::Stopped)
                Detach(connection);
        });
    Application::QuitRequested().Subscribe(*this, &CharacterPersistence::OnQuitRequested);
}

void CharacterPersistence::OnFrame()
{
    // A save cannot be answered within the call that starts it, so the list holds still.
    for (const std::unique_ptr<Record>& record : records) {
        if (record->Dirty() && !record->saving && !record->Refused() &&
            Clock::Unscaled() >= record->due)
            Run(Save(record.get()));
    }
}

CharacterPersistence::Record* CharacterPersistence::Find(const ConnectionPtr& connection) const
{
    const auto found = std::ranges::find(records, connection, &Record::connection);
    return connection && found != records.end() ? found->get() : nullptr;
}

void CharacterPersistence::Capture(Record& record)
{
    PersistentParts::ReadBack(*record.player, *record.state);
    ++record.revision;
    record.changedAt = record.changedAt.value_or(Clock::Unscaled());
    record.Debounce();
}

/// The record stays at least until this has its answer, as it is dirty and not yet refused.
Routine CharacterPersistence::Save(Record* record)
{
    if (!record->pending) {
        record->pending = SaveSnapshot{Guid::New().ToString(), *record->state};
        record->pendingRevision = record->revision;
        record->changedAt.reset();
    }
    const BackendCall call{
        .url = Require<BackendSettings>().CharacterStateUrl(record->identity.characterId),
        .method = "PUT",
        .body = record->pending->ToJsonText(),
        .server = true};

    record->saving = true;
    const BackendResult result = co_await BackendHttp::Send(call);
    record->saving = false;

    // Without a version, the reply is not the backend's.
    if (const std::optional<SaveReply> reply = result.Reply<SaveReply>();
        reply && reply->version > 0)
        OnSaved(*record, reply->version);
    else
        OnSaveFailed(*record, result);
}

void CharacterPersistence::OnSaved(Record& record, int64_t version)
{
    const std::optional<WorkMutation> work = record.pending->state.work;
    record.pending.reset();
    record.storedRevision = record.pendingRevision;
    record.state->version = version;
    record.attempts = 0;
    // Whoever has left makes no more changes, and a service that is stopping does not wait long.
    record.due = Clock::Unscaled();
    if (record.connection)
        record.Debounce();

    if (record.state->work == work)
        record.state->work.reset();
    if (work && record.player)
        PersistentParts::ConfirmWork(*record.player, *work);
    DropFinishedRecords();
}

void CharacterPersistence::OnSaveFailed(Record& record, const BackendResult& result)
{
    const size_t step = std::min<size_t>(record.attempts, RetrySeconds.size() - 1);
    record.due = Clock::Unscaled() + RetrySeconds[step];
    record.attempts = std::min(record.attempts + 1, RefusedAttempts - 1);
    if (RefusesSnapshot(result))
        record.attempts = RefusedAttempts;
    if (record.connection && (record.Refused() || RefusesServer(result)))
        record.connection->Disconnect(DisconnectMode::AfterQueuedMessages);
    Log::Warning("ZOLVAN_SAVE_PENDING status={} attempt={}; snapshot retained in memory.",
                 result.Status, record.attempts);
    if (record.Refused())
        DropFinishedRecords();
}

void CharacterPersistence::Detach(const ConnectionPtr& connection)
{
    Record* record = Find(connection);
    if (!record)
        return;
    record->watch.reset();
    record->player = nullptr;
    record->connection = nullptr;
    record->due = Clock::Unscaled();
    DropFinishedRecords();
}

void CharacterPersistence::DropFinishedRecords()
{
    std::erase_if(records, [this](const auto& held) {
        if (held->connection || (held->Dirty() && !held->Refused()))
            return false;
        if (held->Refused()) {
            Log::Error("ZOLVAN_SAVE_ABANDONED character={}; the backend refused its latest "
                       "changes, and they are lost.",
                       held->identity.characterId);
            lostProgress = quitting;
        }
        Log::Info("ZOLVAN_CHARACTER_RELEASED {}", held->identity.characterId);
        return true;
    });
}

void CharacterPersistence::OnQuitRequested(bool& refused)
{
    if (quitAllowed || PendingCount() == 0)
        return;
    refused = true;
    if (!std::exchange(quitting, true))
        Run(Drain());
}

Routine CharacterPersistence::Drain()
{
    NetworkManager& network = Require<NetworkManager>();
    network.Client().Stop();
    network.Server().Stop();

    // Nor does a save wait for its next retry.
    for (const std::unique_ptr<Record>& record : records)
        record->due = Clock::Unscaled();

    const double deadline = Clock::Unscaled() + DrainSeconds;
    while (PendingCount() > 0 && Clock::Unscaled() < deadline)
        co_await NextFrame();
    if (PendingCount() > 0) {
        lostProgress = true;
        Log::Error("ZOLVAN_SHUTDOWN_UNSAVED: persistence unavailable; pending progress could not "
                   "be flushed.");
    }
    quitAllowed = true;
    Application::Quit(lostProgress ? EXIT_FAILURE : EXIT_SUCCESS);
}

} // namespace Zolvan

/*
 * Puts a player into the world for a connection whose start scenes have loaded. TrySpawn takes the
 * points from the current map if there is a world session, picks a free standing place, creates
 * the player, lets the persistence prepare it and only then spawns it on the network. The player
 * map serves both to prevent a second player for one connection and to keep newcomers at a
 * distance, so entries go when their connection stops.
 */
#include "game/session/connection/NetworkPlayerSpawner.h"

#include "engine/core/Log.h"
#include "engine/net/NetworkManager.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Walker.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Scenes.h"
#include "game/session/connection/WorldSession.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/shared/Layers.h"
#include "game/world/WorldMap.h"

namespace Zolvan {
namespace {

// The ground under a spawn point is looked for from above it; lengths in metres.
constexpr float ProbeHeight = 0.75f;
// The ray starts 0.75 m above the point and ends 0.5 m below it, so ground outside that span is
// not found.
constexpr float ProbeLength = 1.25f;
// The cosine of the steepest slope allowed, about 37 degrees.
constexpr float LeastUpwardNormal = 0.8f;
// Lifts the body off the ground it was placed on. The environment is among the blocking layers, so
// a capsule touching the floor could count as obstructed.
constexpr float GroundClearance = 0.08f;

constexpr LayerMask Blocking =
    Layers::Mask(Layers::Environment, Layers::Vehicle, Layers::CitizenBody, Layers::Player);

} // namespace

void NetworkPlayerSpawner::OnStarted()
{
    worldSession = Get<WorldSession>();
    if (!Validate()) {
        SetEnabled(false);
        return;
    }

    NetworkServer& server = networkManager->Server();
    server.ClientLoadedStartScenes.Subscribe(*this, [this](const ConnectionPtr& connection) {
        // A repeated event for a connection that has its player does nothing, instead of creating
        // another or dropping the connection.
        if (connection->IsActive() && !players.contains(connection) && !TrySpawn(connection))
            connection->Disconnect(DisconnectMode::Immediately);
    });
    server.RemoteStateChanged.Subscribe(
        *this, [this](const ConnectionPtr& connection, ConnectionState state) {
            if (state == ConnectionState::Stopped)
                players.erase(connection);
        });
    server.StateChanged.Subscribe(*this, [this](ConnectionState state) {
        if (state == ConnectionState::Stopped) {
            players.clear();
            nextPoint = 0;
        }
    });
}

bool NetworkPlayerSpawner::Validate() const
{
    if (!networkManager || !playerTemplate || (!worldSession && spawnPoints.empty())) {
        Log::Error("NetworkPlayerSpawner: назначьте сетевой менеджер, шаблон игрока и точки "
                   "появления.");
        return false;
    }
    // With a world session the points come from the map at each spawn, so the checks below do not
    // apply to them.
    if (worldSession)
        return true;

    for (auto point = spawnPoints.begin(); point != spawnPoints.end(); ++point) {
        if (!*point) {
            Log::Error("NetworkPlayerSpawner: массив содержит пустую точку появления.");
            return false;
        }
        const auto crowds = [&](const auto& other) { return Crowds(other, (*point)->Position()); };
        // Comparing with earlier points only tests each pair once. The first point has none before
        // it and passes.
        if (std::any_of(spawnPoints.begin(), point, crowds)) {
            Log::Error(
                "NetworkPlayerSpawner: разнесите точки появления минимум на Minimum Separation.");
            return false;
        }
    }
    return true;
}

bool NetworkPlayerSpawner::TrySpawn(const ConnectionPtr& connection)
{
    Scene* scene = &Scenes::Active();
    if (worldSession) {
        const Ref<WorldMap> map = worldSession->FindMap();
        // The map must be loaded here and the scene on the client too, or the player would be
        // spawned into a scene the client does not have.
        if (!map || !connection->HasLoadedScene(worldSession->Selected()))
            return false;
        spawnPoints = map->spawnPoints;
        scene = &map->Object().GetScene();
    }

    const std::optional<Pose> pose = SelectFreePoint();
    if (!pose) {
        Log::Warning("NetworkPlayerSpawner: свободной точки нет; новый клиент отключён.");
        return false;
    }

    SceneObject& player = playerTemplate->Instantiate(*scene, *pose);
    const Ref<CharacterPersistence> persistence = networkManager->Get<CharacterPersistence>();
    // Done before the network spawn, so that a player whose character cannot be prepared is
    // destroyed without having been spawned to anyone.
    if (!persistence || !persistence->Prepare(connection, player)) {
        player.Destroy();
        return false;
    }
    players[connection] = player;
    networkManager->Server().Spawn(player, connection);
    persistence->Bind(connection);
    return true;
}

std::optional<Pose> NetworkPlayerSpawner::SelectFreePoint()
{
    const Ref<Walker> body = playerTemplate->Prototype().Get<Walker>();
    if (!body)
        return std::nullopt;

    // When every point is taken, the places in a ring around the points are tried.
    const float ring = std::max(minimumSeparation + 0.5f, 2.0f);
    for (const Vec3 side : {Vec3::Zero, Vec3::Right, Vec3::Left, Vec3::Forward, Vec3::Back}) {
        // Each point itself is tried before a place beside any of them. With four points and
        // nextPoint at 3 the order is 3, 0, 1, 2. With the default separation the ring is 2 m out.
        for (size_t turn = 0; turn < spawnPoints.size(); ++turn) {
            const size_t index = (nextPoint + turn) % spawnPoints.size();
            const Ref<SceneObject>& point = spawnPoints[index];
            if (!point)
                continue;
            if (const auto place = StandingPlace(point->Position() + side * ring, *body)) {
                // May equal the number of points; the remainder above brings it back to 0.
                nextPoint = index + 1;
                return Pose{*place, Quat::FromYaw(point->Yaw())};
            }
        }
    }
    return std::nullopt;
}

std::optional<Vec3> NetworkPlayerSpawner::StandingPlace(Vec3 candidate, const Walker& body) const
{
    const auto ground = Physics::Raycast(candidate + Vec3::Up * ProbeHeight, Vec3::Down,
                                         ProbeLength, Layers::Mask(Layers::Environment));
    if (!ground || ground->normal.y < LeastUpwardNormal)
        return std::nullopt;

    const Vec3 feet = candidate.WithY(ground->point.y + GroundClearance);
    const Vec3 center = feet + body.Center();
    // From the middle to the centre of each rounded end. A body 1.8 high with radius 0.3 gives
    // 0.6. The lower bound turns a body shorter than its diameter into a sphere.
    const Vec3 half = Vec3::Up * std::max(body.Height() / 2 - body.Radius(), 0.0f);
    if (Physics::AnyInCapsule(center - half, center + half, body.Radius(), Blocking))
        return std::nullopt;
    if (std::ranges::any_of(players, [&](const auto& entry) { return Crowds(entry.second, feet); }))
        return std::nullopt;
    return feet;
}

bool NetworkPlayerSpawner::Crowds(const Ref<SceneObject>& other, Vec3 place) const
{
    // Height is ignored, so a player on the floor above also keeps a place taken. A distance
    // exactly equal to the minimum is allowed, and an empty reference crowds nothing.
    return other && FlatDistance(other->Position(), place) < minimumSeparation;
}

} // namespace Zolvan

#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/economy/sport/CourtBall.h"
#include "game/shared/Cooldown.h"

#include <memory>
#include <optional>
#include <string>

namespace Zolvan {

class Material;
class NetworkLifestyle;
class ObjectTemplate;

/// An open-air court along the world's axes. The server plays the ball; clients only draw it.
class NetworkSportCourt final : public NetworkComponent {
public:
    int courtId = 0;
    std::string title;
    int sport = Sport::Football;
    Vec2 halfSize{18, 30}; ///< Along x and z.
    std::shared_ptr<Material> ballMaterial;
    /// Optional, 1 m across: the look of the football.
    std::shared_ptr<ObjectTemplate> footballTemplate;

    static Ref<NetworkSportCourt> Find(int id);
    /// Within 100 m.
    static Ref<NetworkSportCourt> Nearest(Vec3 point);
    static Ref<NetworkSportCourt> NearestFootball(Vec3 point);
    /// The nearest, when its game reaches to the point: up to 5 m outside the lines.
    static Ref<NetworkSportCourt> Around(Vec3 point);

    bool Contains(Vec3 point, float margin) const;
    /// From the middle of a court to its gate.
    static Vec3 GateOffset(Vec2 halfSize) { return {-halfSize.x - 1, 0.12, 0}; }
    Vec3 Entrance() const { return Position() + GateOffset(halfSize); }
    float Radius() const { return CourtBall::Radius(sport); }
    /// How near to the ball a player must be to play it.
    float KickReach() const;

    Vec3 Ball() const { return ball.Value(); }
    int Home() const { return home.Value(); }
    int Away() const { return away.Value(); }
    std::string Score() const;
    std::string LastGoal() const;

    /// The player stands on the court, with the ball near, ahead and in sight.
    bool CanReachBall(const SceneObject& player) const;
    bool KickOnServer(NetworkLifestyle& player, bool pass);

    /// Server only: puts the ball there, at rest and ready to be played.
    void DevelopmentPlaceBall(Vec3 point);
    Vec3 DevelopmentVelocity() const { return played.velocity; }

private:
    friend struct TestAccess;

    void OnServerStarted() override;
    void OnClientStarted() override;
    void OnClientStopped() override;
    void OnPhysicsStep() override;
    void OnFrame() override;

    void CountGoal(CourtBall::Goal goal);
    void RewardLastPlayer(int grams, int fitness);

    Replicated<Vec3> ball{*this, {.interval = 0.05f}};
    Replicated<int32_t> home{*this};
    Replicated<int32_t> away{*this};
    /// Absent until the first goal, empty between goals.
    Replicated<std::optional<std::string>> lastGoal{*this, {.interval = 0.1f}};

    CourtBall played;
    Cooldown kicks;
    std::optional<double> resetAt; ///< After a goal: when the ball returns to the centre.
    Cooldown exercise;
    Ref<NetworkLifestyle> lastPlayer;
    Ref<SceneObject> visual;
};

} // namespace Zolvan

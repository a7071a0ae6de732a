// The way of an attack through `NetworkCombat`: the owner aims, the server strikes, clients show.

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/combat/Arsenal.h"
#include "game/conflict/combat/CombatHitbox.h"
#include "game/conflict/combat/CombatPresentation.h"
#include "game/conflict/combat/NetworkCombat.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/incidents/CityIncident.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/population/Audience.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/Reach.h"

namespace Zolvan {
namespace {

// At most 20 attack calls a second get as far as the combat checks; `HandleAttack` turns away any
// that come sooner. The quickest weapon in the catalogue attacks every 0.14 s, so its normal pace
// fits.
constexpr double AttackCallSeconds = 0.05;
// Metres. It also widens the path of a blow when `Attack` tests it against the peace zone.
constexpr float BlowRadius = 0.3f;
/// The sine of the steepest blow.
constexpr float SteepestBlow = 0.5f;
/// An attack from this close to a wall could start behind it.
constexpr float WallClearance = 0.08f;
/// How far past the weapon's range the camera, which stands behind the player, looks for a target.
constexpr float AimOvershoot = 15;
// A player must be this near for the effects of someone else's attack to be played.
constexpr float EffectMetres = 100;
constexpr float RangeShotMetres = 50;

/// The first thing in the way that is solid or a hitbox, and not the attacker's own.
std::optional<CastHit> Trace(const Ray& ray, float range, float radius, const SceneObject& attacker)
{
    // Walls, vehicles and players in a single cast, so whatever stands in front shields what is
    // behind it.
    constexpr uint32_t Targets = Reach::WallsAndVehicles | Layers::Mask(Layers::Player);
    std::vector<CastHit> hits;
    // Triggers are included because a hitbox may be one; the loop below drops the other triggers.
    if (radius > 0)
        Physics::SphereCastAll(ray.origin, radius, ray.direction, range, hits, Targets,
                               Triggers::Include);
    else
        Physics::RaycastAll(ray.origin, ray.direction, range, hits, Targets, Triggers::Include);

    // Taking the first match relies on the casts listing their hits from near to far.
    for (const CastHit& hit : hits) {
        const Collider& collider = *hit.collider;
        // The ray starts at the attacker's own body, so everything under that object is skipped. A
        // trigger without a `CombatHitbox` lets the attack pass through.
        if (!collider.Object().IsUnder(attacker) &&
            (!collider.IsTrigger() || collider.Get<CombatHitbox>()))
            return hit;
    }
    return std::nullopt;
}

/// A swept fist misses whatever it starts in, which in a clinch is the opponent. Its centre line
/// still finds them.
std::optional<CastHit> TraceBlow(const Ray& ray, float range, const SceneObject& attacker)
{
    const std::optional<CastHit> swept = Trace(ray, range, BlowRadius, attacker);
    // The line goes no farther than the sweep did. If the sweep stops at 1.2 m, the line looks 1.2
    // m ahead, so it can only find something the sweep started in or passed over, which then takes
    // precedence.
    const std::optional<CastHit> line = Trace(ray, swept ? swept->distance : range, 0, attacker);
    return line ? line : swept;
}

/// Whoever a hit collider belongs to.
struct Victim {
    Ref<NpcActor> citizen;
    Ref<NetworkHealth> health;

    // Colliders may sit on child objects, so the owner is sought among the parents. A miss or a
    // plain wall leaves both references empty, and `Strike` then returns false.
    explicit Victim(const std::optional<CastHit>& hit)
    {
        if (!hit)
            return;
        citizen = hit->collider->Object().GetInParents<NpcActor>();
        health = hit->collider->Object().GetInParents<NetworkHealth>();
    }

    /// False when the blow did nothing.
    bool Strike(NetworkCombat& attacker, const AttackReport& attack) const
    {
        const int damage = attacker.EffectiveDamage(attack.action);
        const InjuryCause cause =
            attack.action == CombatAction::Shoot ? InjuryCause::Ballistic : InjuryCause::Blunt;
        // A citizen goes through the simulation, and `health` is not touched even if both were
        // found.
        if (citizen)
            return NpcSimulation::Hit(*citizen, attacker, damage, attack.direction * 2, false,
                                      attack.point, cause);
        return health && health->ApplyImpactOnServer(damage, attack.point, cause);
    }

    /// Someone whom the police and the army may use force on.
    bool IsOutlaw() const
    {
        // Wanted time is looked up beside the health, a criminal incident beside the citizen;
        // either one is enough.
        const Ref<NetworkCityRole> role = health ? health->Get<NetworkCityRole>() : nullptr;
        const Ref<CityIncident> incident = citizen ? citizen->Get<CityIncident>() : nullptr;
        return (role && role->WantedSeconds() > 0) ||
               (incident && incident->kind == IncidentKind::Criminal);
    }

    // True for an empty victim too, so it means something only after `Strike` has succeeded.
    bool Bleeds() const { return !citizen || !citizen->Get<RobotCitizen>(); }
};

} // namespace

// Turns down hopeless attacks before they cost a call to the server, which decides again in
// `MayAttack` by its own state.
bool NetworkCombat::Request(CombatAction action)
{
    if (!CanActLocally() || !LimbAllows(action) || !Knows(action) || Reloading())
        return false;
    // `TryStart` stands last because it claims the interval: an attack refused for another reason
    // must not delay the next one.
    if ((action == CombatAction::Shoot && !ReadyToFire()) ||
        !localAttacks.TryStart(AttackInterval(action)))
        return false;
    // Just the action and the direction are sent. The server takes the origin from its own
    // position of the player.
    AttackServerRpc(action, Aim(action));
    return true;
}

// Sends the direction as given, without the local checks and the interval that `Request` applies.
void NetworkCombat::DevelopmentRequest(CombatAction action, Vec3 direction)
{
    if (IsOwner())
        AttackServerRpc(action, direction);
}

Vec3 NetworkCombat::Aim(CombatAction action) const
{
    const NetworkPlayer& player = Require<NetworkPlayer>();
    if (player.TopDownEnabled())
        return Object().Forward();
    // Blows follow the camera's heading but stay level, however far the player looks up or down.
    if (action != CombatAction::Shoot)
        return player.localCamera->Object().Forward().Flat().Normalized();

    // The camera stands apart from the shooter, so its own direction would miss what is at the
    // centre of the view. The sight ray finds the point there, and the shot is then aimed at that
    // point from its own height.
    const Ray sight = player.localCamera->ViewportRay({0.5, 0.5});
    const std::optional<CastHit> hit = Trace(sight, Weapon().Range + AimOvershoot, 0, Object());
    // With the 65 m pistol the sight looks 80 m ahead; if nothing is there, the aim goes to the
    // point 65 m along the sight.
    const Vec3 target = hit ? hit->point : sight.At(Weapon().Range);
    return (target - Position() - Vec3::Up * OriginHeight(action)).Normalized();
}

void NetworkCombat::HandleAttack(CombatAction action, Vec3 direction)
{
    if (attackCalls.TryStart(AttackCallSeconds))
        TryAttackOnServer(action, direction);
    else
        ++rejected;
}

// Raises exactly one of the two counters per call. The direction is normalized after `MayAttack`,
// which has to judge the length as it was sent.
bool NetworkCombat::TryAttackOnServer(CombatAction action, Vec3 direction)
{
    const bool made = MayAttack(action, direction) && Attack(action, direction.Normalized());
    ++(made ? accepted : rejected);
    return made;
}

bool NetworkCombat::MayAttack(CombatAction action, Vec3 direction) const
{
    if (!IsServer() || !EquipmentAllowed() || InPeaceZone() || !LimbAllows(action) ||
        !Knows(action))
        return false;
    // Shots and blows wait on different conditions of the arsenal, and a reload holds up both.
    if (Reloading() || !(action == CombatAction::Shoot ? arsenal->ShotDue() : arsenal->Rested()))
        return false;
    // Leaves room for rounding around a unit vector: lengths from about 0.89 to 1.10 pass.
    // `IsFinite` is needed as well, because comparisons with NaN are false and would let it
    // through.
    if (!direction.IsFinite() || direction.LengthSquared() < 0.8f ||
        direction.LengthSquared() > 1.2f)
        return false;
    if (action == CombatAction::Shoot)
        return ReadyToFire() && HasServerAccess();
    // In a unit vector `y` is the sine of the pitch, so 0.5 allows blows up to 30 degrees up or
    // down. Shots have no such limit.
    return std::abs(direction.Normalized().y) <= SteepestBlow;
}

// Every refusal comes before `SpendAttack`, so a refused attack costs neither ammunition nor time.
// A miss is not a refusal: it is spent and shown like a hit.
bool NetworkCombat::Attack(CombatAction action, Vec3 direction)
{
    const CombatRules::Move move = MoveFor(action);
    const Ray ray{Position() + Vec3::Up * move.originHeight, direction};
    if (Physics::AnyInSphere(ray.origin, WallClearance, Reach::WallsAndVehicles))
        return false;

    const bool shot = action == CombatAction::Shoot;
    const std::optional<CastHit> hit =
        shot ? Trace(ray, move.range, 0, Object()) : TraceBlow(ray, move.range, Object());
    const Victim victim(hit);
    // Without a hit the attack ends at full range, and the normal points back at the attacker.
    AttackReport attack{action,
                        direction,
                        ray.origin,
                        hit ? hit->point : ray.At(move.range),
                        hit ? hit->normal : -direction,
                        hit.has_value()};
    // The whole path is tested, not just its ends, since a shot may cross the zone from outside to
    // outside. The victim's own position counts too: the point hit may lie outside while they
    // stand within.
    if (KremlinPeaceZone::Crosses(ray.origin, attack.point, shot ? 0 : BlowRadius) ||
        (victim.health && KremlinPeaceZone::Contains(victim.health->Position())))
        return false;

    arsenal->SpendAttack(move.interval, shot);
    if (victim.Strike(*this, attack)) {
        attack.blood = victim.Bleeds();
        const Ref<NetworkCityRole> role = Get<NetworkCityRole>();
        // Force goes unrecorded only if both hold: an issued weapon and an outlaw as the victim.
        // An officer who hits a bystander commits an assault like anyone else.
        if (role && !(HasIssuedWeapon() && victim.IsOutlaw()))
            role->RecordOffenceOnServer(GameOffence::Assault);
    }
    AttackObserversRpc(attack);
    return true;
}

// A shot for show: it deals no damage and spends nothing from the arsenal.
void NetworkCombat::RangeShotOnServer(Vec3 target)
{
    const Ref<NetworkProgression> growth = Get<NetworkProgression>();
    const Ref<NetworkLifestyle> lifestyle = Get<NetworkLifestyle>();
    const CityVenue* gym = lifestyle ? lifestyle->Current() : nullptr;
    if (!IsServer() || !gym || !growth || !growth->ShootingTraining() || !growth->AtShootingLane())
        return;

    const Vec3 origin = Position() + Vec3::Up * OriginHeight(CombatAction::Shoot);
    // The squared limit means 0.00001 m, so the target must be practically the gym's own one, and
    // no other point can be shown.
    if (DistanceSquared(target, NetworkProgression::ShootingTarget(*gym)) < 1e-10f &&
        !KremlinPeaceZone::Crosses(origin, target))
        RangeShotObserversRpc(origin, target);
}

void NetworkCombat::ShowAttack(const AttackReport& attack)
{
    // Tested again on the receiving side, by where this player is now.
    if (InPeaceZone() || KremlinPeaceZone::Crosses(attack.origin, attack.point))
        return;
    // Counted before the presentation is looked up, so the numbers also grow where nothing can be
    // drawn.
    ++receivedAttacks;
    bloodHits += attack.blood;

    const Ref<CombatPresentation> presentation = Get<CombatPresentation>();
    if (!presentation)
        return;
    presentation->Play(attack.action, attack.direction);
    // Owners see the effects of their own attacks at any distance.
    if (IsOwner() || Audience::PlayerWithin(attack.origin, EffectMetres))
        CombatEffects::Play(attack, presentation->EffectStyle(UsesHeat()));
}

// There is no attacker to animate here, so just the effects are played, with the normal pointing
// up.
void NetworkCombat::ShowNpcImpact(Vec3 point, Vec3 /*force*/, bool /*car*/, bool blood)
{
    const Ref<CombatPresentation> presentation = Get<CombatPresentation>();
    if (presentation && Audience::PlayerWithin(point, EffectMetres))
        CombatEffects::Play(
            {.origin = point, .point = point, .normal = Vec3::Up, .hit = true, .blood = blood},
            presentation->EffectStyle(false));
}

void NetworkCombat::ShowRangeShot(Vec3 origin, Vec3 target)
{
    if (KremlinPeaceZone::Crosses(origin, target))
        return;
    ++rangeShotsSeen;

    const Ref<CombatPresentation> presentation = Get<CombatPresentation>();
    if (!presentation)
        return;
    const AttackReport shot{CombatAction::Shoot, target - origin, origin, target, Vec3::Back, true};
    presentation->Play(shot.action, shot.direction);
    if (Audience::PlayerWithin(origin, RangeShotMetres))
        CombatEffects::Play(shot, presentation->EffectStyle(true));
}

} // namespace Zolvan

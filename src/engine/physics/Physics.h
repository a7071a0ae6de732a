#pragma once

#include "engine/core/Pose.h"
#include "engine/physics/Collider.h"
#include "engine/physics/LayerMask.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace Zolvan {

/// Whether a query sees trigger colliders.
enum class Triggers : uint8_t { Ignore, Include };

/// Where a cast met a collider.
struct CastHit {
    Ref<Collider> collider;
    Vec3 point;
    Vec3 normal;        ///< Of the surface, facing the cast.
    float distance = 0; ///< Travelled by the ray, or by the centre of the shape.
};

/// The physics world of all loaded scenes. Main thread only.
///
/// Queries see colliders where their objects are now. Directions need not be unit vectors. A cast
/// ignores a collider that it starts in; both sides of a mesh's triangles are solid. Queries with
/// many results replace the contents of the caller's vector, so one that is kept never allocates.
namespace Physics {

constexpr float Gravity = -9.81f; ///< m/s², along y.

std::optional<CastHit> Raycast(Vec3 origin, Vec3 direction, float distance, LayerMask mask,
                               Triggers triggers = Triggers::Ignore);
std::optional<CastHit> Linecast(Vec3 from, Vec3 to, LayerMask mask,
                                Triggers triggers = Triggers::Ignore);
std::optional<CastHit> SphereCast(Vec3 origin, float radius, Vec3 direction, float distance,
                                  LayerMask mask, Triggers triggers = Triggers::Ignore);
std::optional<CastHit> BoxCast(Vec3 center, Vec3 halfSize, Quat rotation, Vec3 direction,
                               float distance, LayerMask mask,
                               Triggers triggers = Triggers::Ignore);

/// One hit for each collider, the nearest first.
void RaycastAll(Vec3 origin, Vec3 direction, float distance, std::vector<CastHit>& hits,
                LayerMask mask, Triggers triggers = Triggers::Ignore);
void SphereCastAll(Vec3 origin, float radius, Vec3 direction, float distance,
                   std::vector<CastHit>& hits, LayerMask mask,
                   Triggers triggers = Triggers::Ignore);
void BoxCastAll(Vec3 center, Vec3 halfSize, Quat rotation, Vec3 direction, float distance,
                std::vector<CastHit>& hits, LayerMask mask, Triggers triggers = Triggers::Ignore);

/// Whether any collider overlaps the shape. A capsule is given by the centres of its two ends.
bool AnyInSphere(Vec3 center, float radius, LayerMask mask, Triggers triggers = Triggers::Ignore);
bool AnyInCapsule(Vec3 first, Vec3 second, float radius, LayerMask mask,
                  Triggers triggers = Triggers::Ignore);
bool AnyInBox(Vec3 center, Vec3 halfSize, Quat rotation, LayerMask mask,
              Triggers triggers = Triggers::Ignore);

void OverlapSphere(Vec3 center, float radius, std::vector<Ref<Collider>>& found, LayerMask mask,
                   Triggers triggers = Triggers::Ignore);
void OverlapCapsule(Vec3 first, Vec3 second, float radius, std::vector<Ref<Collider>>& found,
                    LayerMask mask, Triggers triggers = Triggers::Ignore);
void OverlapBox(Vec3 center, Vec3 halfSize, Quat rotation, std::vector<Ref<Collider>>& found,
                LayerMask mask, Triggers triggers = Triggers::Ignore);

/// Takes in new and moved colliders now. Every query and step does so by itself.
void Sync();

/// The layer matrix: all layers collide until told otherwise. Queries go by their mask alone.
void SetLayersCollide(int first, int second, bool collide);
bool LayersCollide(int first, int second);

/// Two colliders that pass through each other whatever their layers.
void SetPairIgnored(Collider& first, Collider& second, bool ignored);
bool PairIgnored(const Collider& first, const Collider& second);

} // namespace Physics

} // namespace Zolvan

/*
 * Moves an upright capsule among a given set of pieces, sliding along what it meets, climbing
 * steps and following the ground. Move first pushes it out of overlaps, then cuts the displacement
 * into strides, each going up and across or across and down. Sweep tests the way and keeps a gap
 * of Skin; the result goes straight into the caller's State, whose groundHeight tells the next
 * move whether it stands. The pieces have to cover the whole path, step height included, as
 * nothing else is looked at.
 */
#include "engine/physics/internal/WalkerSolver.h"

#include <LinearMath/btAabbUtil2.h>

#include <algorithm>
#include <cmath>

namespace Zolvan {

namespace {

constexpr double LongestStride = 0.1;
constexpr int MaximumStrides = 400;
constexpr int MaximumSlides = 4;
constexpr double Negligible = 1e-7;
/// A contact met at a shallower angle is the seam between two faces of one surface.
constexpr double GrazingCosine = 0.02;
constexpr double CeilingNormalY = -0.5;
/// The capsule's round foot rests on an edge only while the edge is this far under it.
constexpr double EdgeNormalY = 0.05;
constexpr double StepTolerance = 0.002;

const btVector3 Up(0, 1, 0);

btVector3 Flat(const btVector3& vector)
{
    return {vector.x(), 0, vector.z()};
}

btVector3 AlongPlane(const btVector3& vector, const btVector3& normal)
{
    return vector - normal * vector.dot(normal);
}

} // namespace

// Bullet measures a capsule between the centres of its round ends: height 1.8 and radius 0.3 give
// 1.2. A build lower than its diameter becomes a sphere.
WalkerSolver::WalkerSolver(const Build& build, State& state, std::span<const ConvexPiece> pieces)
    : build(build), state(state), pieces(pieces),
      capsule(build.radius, std::max(build.height - 2 * build.radius, 0.0))
{
}

WalkerContacts WalkerSolver::Move(const btVector3& displacement)
{
    LeaveOverlaps();

    // A move of 0.25 makes three strides. A zero move still makes one, so the ground is looked for
    // again; beyond 40 m the strides grow instead of their number.
    const double count =
        std::clamp<double>(std::ceil(displacement.length() / LongestStride), 1, MaximumStrides);
    const btVector3 stride = displacement / count;
    const bool rising = stride.y() > 0;
    for (int index = 0; index < count; ++index) {
        if (rising)
            Rise(stride.y());
        Advance(Flat(stride), !rising);
        if (!rising)
            Descend(-stride.y());
    }
    // Rise clears the ground height and a rising stride may not step, so a rising move ends with
    // this false.
    contacts.below = state.groundHeight.has_value();
    return contacts;
}

void WalkerSolver::LeaveOverlaps()
{
    for (int push = 0; push < MaximumPushes; ++push) {
        // What is nearer than half the gap pushes, and it pushes out to the full gap, so resting
        // at Skin sets off no push. An overlap of 0.1 asks for a move of 0.105, limited by the
        // radius.
        Separation deepest{Skin / 2, Up, Up};
        btVector3 intruder = state.center;
        const ConvexProbe probe = ProbeAt(state.center);
        for (const ConvexPiece& piece : pieces) {
            if (!Near(piece, state.center, state.center))
                continue;
            if (const Separation contact = probe.SeparationFrom(piece);
                contact.distance < deepest.distance) {
                deepest = contact;
                intruder = (piece.low + piece.high) / 2;
            }
        }
        if (deepest.distance >= Skin / 2)
            return;

        // The shortest way out of a lorry that has driven into someone leads through the road.
        const bool pressedDown = state.groundHeight && deepest.normal.y() < CeilingNormalY &&
                                 -deepest.distance > build.radius;
        const btVector3 way =
            pressedDown ? Flat(state.center - intruder).safeNormalize() : deepest.normal;
        btVector3 move = way * std::min(Skin - deepest.distance, build.radius);
        // What it was clear of still stops it.
        for (int slide = 0; slide < MaximumSlides; ++slide) {
            const auto contact = Travel(move, Skin / 2);
            if (!contact)
                break;
            move = AlongPlane(move, contact->normal);
        }
    }
}

void WalkerSolver::Rise(double height)
{
    state.groundHeight.reset();
    btVector3 move = Up * height;
    for (int slide = 0; slide < MaximumSlides; ++slide) {
        const auto contact = Travel(move);
        if (!contact)
            return;
        // Normals within 60 degrees of straight down end the rise; others deflect it.
        if (contact->normal.y() < CeilingNormalY) {
            contacts.above = true;
            return;
        }
        move = AlongPlane(move, contact->normal);
    }
}

void WalkerSolver::Advance(btVector3 stride, bool mayStep)
{
    const btVector3 wanted = stride;
    for (int slide = 0; slide < MaximumSlides; ++slide) {
        const auto contact = Travel(stride);
        if (!contact || (mayStep && StepOver(Flat(stride))))
            return;

        const btVector3& normal = contact->normal;
        // The horizontal part is kept and height added until the stride lies in the slope: 0.1
        // along x against the normal (-0.6, 0.8, 0) rises by 0.075.
        if (normal.y() >= build.walkableNormalY) {
            // Up the slope, at the same speed over the ground.
            stride.setY(-Flat(stride).dot(normal) / normal.y());
            continue;
        }
        contacts.sides = true;
        if (Flat(normal).length2() < Negligible)
            return;
        // Both are flattened, so that a leaning wall turns the stride without lifting or lowering
        // it.
        stride = AlongPlane(Flat(stride), Flat(normal).normalized());
        if (stride.dot(wanted) <= 0) // Cornered: sliding on would shake between the walls.
            return;
    }
}

// Tries the way up, across and down with sweeps, and writes to the state only once there is a
// landing that supports the foot. The way across has to be clear for the whole rest of the stride.
bool WalkerSolver::StepOver(const btVector3& stride)
{
    const auto ceiling = Sweep(state.center, Up * build.stepHeight);
    const double lift = ceiling ? ceiling->travel : build.stepHeight;
    const btVector3 raised = state.center + Up * lift;
    if (Sweep(raised, stride))
        return false;

    const auto landing = Sweep(raised + stride, Up * -(lift + Skin));
    if (!landing || !Supports(landing->contact))
        return false;

    state.center = raised + stride - Up * landing->travel;
    state.groundHeight = landing->contact.point.y();
    return true;
}

void WalkerSolver::Descend(double depth)
{
    // Whoever stands on the ground follows it down stairs and slopes.
    const double reach = depth + (state.groundHeight ? build.stepHeight : Skin);
    // Supports still measures from the old ground height here, so this comes before the reset.
    if (const auto ground = Sweep(state.center, Up * -reach); ground && Supports(ground->contact)) {
        state.center -= Up * ground->travel;
        state.groundHeight = ground->contact.point.y();
        return;
    }

    state.groundHeight.reset();
    btVector3 move = Up * -depth;
    std::optional<btVector3> previousNormal;
    for (int slide = 0; slide < MaximumSlides; ++slide) {
        const auto contact = Travel(move);
        if (!contact)
            return;
        // Two successive faces that push from opposite sides hold it in a groove, which counts as
        // standing though neither supports it.
        const bool wedged = previousNormal && Flat(*previousNormal).dot(Flat(contact->normal)) < 0;
        if (wedged || Supports(*contact)) {
            state.groundHeight = FootHeight();
            return;
        }
        previousNormal = contact->normal;
        move = AlongPlane(move, contact->normal);
    }
}

std::optional<SweepHit> WalkerSolver::Sweep(const btVector3& from, const btVector3& move,
                                            double clearance) const
{
    double length = move.length();
    if (length < Negligible)
        return std::nullopt;

    const btVector3 direction = move / length;
    const ConvexProbe probe = ProbeAt(from);
    std::optional<SweepHit> first;
    for (const ConvexPiece& piece : pieces) {
        if (!Near(piece, from, from + direction * length))
            continue;
        const auto hit = probe.Sweep(piece, direction, length, Skin);
        if (!hit || hit->contact.distance < clearance || (first && hit->travel >= first->travel))
            continue;
        const double closing = -direction.dot(hit->contact.normal);
        // A gap of 0.005 closing at 0.01 over 0.1 more leaves 0.004, and the contact is ignored.
        // Over 0.3 more it leaves 0.002, less than half of Skin, and the contact counts.
        const double gapLeft = hit->contact.distance - closing * (length - hit->travel);
        if (closing < GrazingCosine && gapLeft > Skin / 2)
            continue;
        first = hit;
    }
    return first;
}

std::optional<Separation> WalkerSolver::Travel(btVector3& move, double clearance)
{
    const auto hit = Sweep(state.center, move, clearance);
    // Normalizing needs a length, which a hit guarantees: Sweep reports none for a negligible
    // move.
    const btVector3 made = hit ? move.normalized() * hit->travel : move;
    state.center += made;
    move -= made;
    return hit ? std::optional(hit->contact) : std::nullopt;
}

bool WalkerSolver::Supports(const Separation& contact) const
{
    // The step limit is measured from the foot or from the last ground, whichever is higher.
    const double base = std::max(FootHeight(), state.groundHeight.value_or(-BT_LARGE_FLOAT));
    if (contact.normal.y() < EdgeNormalY ||
        contact.point.y() > base + build.stepHeight + StepTolerance)
        return false;
    if (contact.normal.y() >= build.walkableNormalY)
        return true;

    // A steep normal is either a steep face or the edge of a level one: look just behind it.
    constexpr double Inset = 0.015;
    constexpr double Reach = 0.03;
    // The ray runs from 0.03 above the contact to 0.03 below it. Behind a kerb's edge it meets the
    // level top, on a steep face the same steep normal again. An upright normal has already passed
    // as walkable, so the flat part has a length.
    const btVector3 above = contact.point - Flat(contact.normal).normalized() * Inset + Up * Reach;
    return std::ranges::any_of(pieces, [&](const ConvexPiece& piece) {
        const auto hit = CastRay(piece, above, -Up, 2 * Reach);
        return hit && hit->contact.normal.y() >= build.walkableNormalY;
    });
}

double WalkerSolver::FootHeight() const
{
    return state.center.y() - capsule.getHalfHeight() - build.radius - Skin;
}

ConvexProbe WalkerSolver::ProbeAt(const btVector3& center) const
{
    // Bullet's capsule stands along y, so no rotation is needed. The probe refers to the solver's
    // own capsule and must not outlive it.
    return {capsule, btTransform(btMatrix3x3::getIdentity(), center)};
}

bool WalkerSolver::Near(const ConvexPiece& piece, const btVector3& from, const btVector3& to) const
{
    // Twice the gap, so that a piece which would stop the sweep at Skin is not discarded
    // beforehand.
    const double reach = build.radius + 2 * Skin;
    const btVector3 extents(reach, reach + capsule.getHalfHeight(), reach);
    btVector3 low = from;
    btVector3 high = from;
    low.setMin(to);
    high.setMax(to);
    return TestAabbAgainstAabb2(low - extents, high + extents, piece.low, piece.high);
}

} // namespace Zolvan

/*
 * Plans citizens and adds them to an AmbientDistrict. Next turns a path into a plan with a fresh
 * number and random traits, and Add creates the citizen from it; callers may edit the plan in
 * between. Walkers, Standing and Company work out positions and then go through these two steps.
 * The number, the random generator and the current floor and disturbable settings are shared by
 * all calls, so inserting a citizen changes those that follow.
 */
#include "content/population/citizens/Crowd.h"

#include "content/city/land/Terrain.h"
#include "game/population/citizens/AmbientDistrict.h"

namespace Zolvan {
namespace {

/// Shares no factor with the counts of garments and builds, so that neighbours differ in both.
constexpr int NumberStep = 9;
constexpr float LongestStretch = 70;

} // namespace

// The block seeds the generator and sets the number range. Block 1 starts at 1010, so its first
// citizen is 1019; it would reach block 10's first number, 10019, only after 1000 others.
Crowd::Crowd(SceneObject& parent, std::string districtName, int block)
    : name("Resident"),
      district(parent.CreateChild(std::move(districtName)).Add<AmbientDistrict>()), random(block),
      number(1000 * block + 10)
{
}

Vec3 Crowd::Ground(Vec2 point) const
{
    return Terrain::Ground(point) + Vec3::Up * floor;
}

// The path needs at least one point, because Add reads the front of the route.
CitizenPlan Crowd::Next(AmbientActivity activity, std::span<const Vec2> path)
{
    CitizenPlan plan{.number = number += NumberStep, .activity = activity, .schedule = schedule};
    plan.attire.female = random.Chance(0.5f);
    for (const Vec2 point : path)
        plan.route.push_back(Ground(point));
    plan.speed = random.Range(1, 1.4f);
    plan.pause = 1;
    plan.disturbable = disturbable;
    plan.bold = random.Chance(plan.attire.female ? 0.1f : 0.4f);
    // Counts the citizens already added, so walkers planned as the 4th, 9th or 14th of the
    // district carry one, provided each plan is added before the next is made.
    plan.backpack = activity == AmbientActivity::Walk && district.citizens.size() % 5 == 3;
    return plan;
}

AmbientCitizen& Crowd::Add(const CitizenPlan& plan, float yaw, std::string ownName)
{
    if (ownName.empty())
        ownName = fmt::format("{}{}", name, plan.number);
    AmbientCitizen& citizen =
        AddCitizen(district.Object(), std::move(ownName), plan.route.front(), yaw, plan);
    district.citizens.emplace_back(citizen);
    return citizen;
}

void Crowd::Walker(std::span<const Vec2> path)
{
    Add(Next(AmbientActivity::Walk, path));
}

void Crowd::Walkers(int count, Rect area)
{
    const bool northward = area.height > area.width;
    const auto at = [&](float lane, float along) {
        return Vec2{area.x, area.y} +
               Vec2{area.width, area.height} * (northward ? Vec2{lane, along} : Vec2{along, lane});
    };
    for (int walker = 0; walker < count; ++walker) {
        // Keeps each walker in a strip of their own, even though the lane is drawn anew for each
        // of the three points. With 10 walkers across 26, strips are 2.6 wide and the first stays
        // between 0.52 and 2.08.
        const auto lane = [&] { return (walker + random.Range(0.2f, 0.8f)) / count; };
        Walker(std::array{at(lane(), random.Range(0, 0.15f)), at(lane(), random.Range(0.4f, 0.6f)),
                          at(lane(), random.Range(0.85f, 1))});
    }
}

void Crowd::Walkers(int count, const Street& street, Vec2 along, Vec2 aside)
{
    const float stretch = std::min(LongestStretch, along.y - along.x);
    for (int walker = 0; walker < count; ++walker) {
        // Spreads the starts so that no path runs past along.y. For 0 to 200 and 4 walkers, starts
        // lie between 0 and 130; a range of 70 or less makes everyone start at along.x.
        const float start =
            Math::Lerp(along.x, along.y - stretch, (walker + random.Value()) / count);
        const float lane = random.Range(aside.x, aside.y) * (walker % 2 == 0 ? 1 : -1);
        Walker(std::array{street.At(start, lane),
                          street.At(start + stretch * random.Range(0.75f, 1), lane)});
    }
}

AmbientCitizen& Crowd::Standing(AmbientActivity activity, Vec2 point, float yaw,
                                std::string ownName)
{
    return Add(Next(activity, {&point, 1}), yaw, std::move(ownName));
}

// Spaces the members evenly on a circle, each facing its middle. Two stand 0.64 from it, 180
// degrees apart; an empty list adds nobody.
void Crowd::Company(Vec2 middle, std::initializer_list<AmbientActivity> activities)
{
    const float radius = 0.4f + 0.12f * activities.size();
    float yaw = random.Range(0, 360);
    for (const AmbientActivity activity : activities) {
        Standing(activity, middle - (Quat::FromYaw(yaw) * Vec3::Forward).XZ() * radius, yaw);
        yaw += 360.0f / activities.size();
    }
}

} // namespace Zolvan

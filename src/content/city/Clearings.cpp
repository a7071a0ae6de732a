#include "content/city/Clearings.h"

#include "content/city/land/Convex.h"

#include <algorithm>

namespace Zolvan::Clearings {
namespace {

struct Round {
    Vec2 center;
    float radius;
};

constexpr Round Rounds[]{
    // Incidents and service calls
    {{36, -225}, 10},
    {{-70, -225}, 10},
    {{-32, -335}, 10},
    {{-25, -170}, 6},
    {{38, -368}, 6},
    {{68, -398}, 8},
    {{68, -186}, 8},
    {{-56, -150}, 7},
    {{68, -320}, 7},
    // Vendors, the lawn by the gate, the lounge and the guitarist
    {{-14, -238}, 5},
    {{40, -121}, 4},
    {{-40, -300}, 3},
    {{575, 482}, 12},
    {{285, -448}, 6},
    // Banks, and venues that share a street's front
    {{605.5, -671.2}, 4},
    {{1010, -1215}, 5},
    {{330, 440}, 6},
    {{120, 1700}, 8},
    {{506, -594}, 4},
    {{656.6, -846.6}, 4},
    // Metro entrances
    {{-1260, 7590}, 30},
    {{-1260, 6090}, 30},
    {{-1260, 4590}, 30},
    {{-760, 3090}, 30},
    {{60, 1660}, 30},
    {{50, -140}, 11},
    {{1070, -1180}, 12},
    {{1865, -2160}, 30},
    {{2540, -3330}, 20},
    {{3740, -4410}, 30},
    {{4990, -5410}, 30},
    // Scooters, and where tiles begin that have no crossing in their middle
    {{1084, -1210}, 11},
    {{2391, 640}, 12},
    {{5225, 2700}, 6},
};

/// x0, x1, z0, z1.
constexpr float Spans[][4]{
    {-50, -20, -216, -178},   // the green where people gather
    {-140, -96, -410, -146},  // the courts, and the strollers beside them
    {40, 56, -244, -146},     // strollers by East Street
    {-86, -78, -394, -326},   // a prowler's beat
    {-62, -18, -136, -128},   // strollers under the wall
    {372, 528, 476, 517},     // the palace park's lawn
    {-162, -110, 2556, 2583}, // the view of the Tandem's door
};

} // namespace

const std::vector<Outline>& All()
{
    static const std::vector<Outline> all = [] {
        std::vector<Outline> figures;
        for (const auto& [center, radius] : Rounds)
            figures.push_back(Convex::Disc(center, radius, 8));
        for (const auto& [x0, x1, z0, z1] : Spans)
            figures.push_back(Convex::Span(x0, x1, z0, z1));
        return figures;
    }();
    return all;
}

bool Touch(const Outline& figure)
{
    return std::ranges::any_of(
        All(), [&](const Outline& clearing) { return Convex::Overlap(clearing, figure); });
}

} // namespace Zolvan::Clearings

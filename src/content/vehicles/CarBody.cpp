/*
 * Builds a car's shell, cabin and close-up details as mesh parts from the curves and sizes of a
 * CarShape. The constructor fixes a sorted list of stations along z; Sections turns a stretch of
 * them into rows of points, and neighbouring parts meet because they read the same stations and
 * the same Rim. Draw runs the parts in turn, with one-sided parts written for the right (+x) and
 * repeated in the mirror. Higher levels use fewer stations and points, and level 2 has no seats or
 * side details. DrawSideBand stands apart from the class, so that fittings can lay bands on the
 * same skin.
 */
#include "content/vehicles/CarBody.h"

#include "content/vehicles/VehiclePaint.h"
#include <algorithm>

namespace Zolvan {

namespace {

using namespace VehicleTints;
using Rows = std::vector<MeshBuilder::Ring>;

// The height of a lid's bow at the car's centre line. Lid and End both use it, so that their
// shared edge matches.
constexpr float Crown = 0.045f;
/// The width of the body's top edge beside the cockpit.
constexpr float Ledge = 0.07f;

// Lives only for one drawing, as it keeps references to the mesh and the shape. Members are set up
// in the order they are declared, and `stations` has to stay last because Stations() reads
// `shape`, `cabin` and `level`.
class CarBody {
public:
    CarBody(MeshBuilder& mesh, const CarShape& shape, int level)
        : mesh(mesh), shape(shape), cabin(shape.cabin), level(level), stations(Stations())
    {
    }

    void Draw()
    {
        BothSides([&] { Flank(); });
        Lid(cabin.screenFoot, shape.Nose());
        Lid(shape.Tail(), cabin.rearFoot);
        End(1);
        End(-1);
        Cockpit();
        Windscreen();
        if (!cabin.open)
            Roof();
        if (level < 2) {
            BothSides([&] { SideDetails(); });
            Seats();
        }
    }

private:
    // Runs `draw` twice, the second time while `left` holds the mirroring. Since `draw` runs again
    // from its start, it must set its own finish rather than count on one left by an earlier part.
    void BothSides(const std::function<void()>& draw)
    {
        draw();
        const auto left = mesh.MirroredInX();
        draw();
    }

    /// Where the body is sectioned: evenly, so that it can dent, and more closely where it curves.
    std::vector<float> Stations() const
    {
        // Sections can only pick from this list, so the feet of the screen and the rear window
        // must be in it for the lids and the cockpit to end exactly there.
        std::vector<float> places{cabin.screenFoot, cabin.rearFoot};
        for (const Vec2 corner : shape.deck)
            places.push_back(corner.x);
        // The shift grows with the level: steps of 0.13, 0.52 and 2.08 for levels 0, 1 and 2.
        for (float z = shape.Tail(); z < shape.Nose(); z += 0.13f * float(1 << 2 * level))
            places.push_back(z);
        for (const float inset : {0.04f, 0.1f, 0.2f, 0.34f}) {
            if (level == 0 || inset == 0.2f)
                places.insert(places.end(), {shape.Tail() + inset, shape.Nose() - inset});
        }
        const int archSteps = 12 / (level + 1);
        for (const float axle : shape.axles) {
            // One station just outside the arch and one just inside it confine the jump in the hem
            // to a strip of 0.003, so the arch gets a crisp edge instead of a long slope.
            places.insert(places.end(),
                          {axle - shape.ArchRadius() - 0.002f, axle + shape.ArchRadius() + 0.002f});
            // Even angles rather than even distances: the stations crowd towards the arch's two
            // ends, where its curve is steepest. Level 2 has 4 steps, at 0, 45, 90, 135 and 180
            // degrees.
            for (int step = 0; step <= archSteps; ++step)
                places.push_back(axle + (shape.ArchRadius() - 0.001f) *
                                            std::cos(Math::Pi * step / archSteps));
        }
        std::ranges::sort(places);
        // Removes only exact repeats, and only works on a sorted list. A repeat would add two
        // equal rows and a strip without area.
        places.erase(std::unique(places.begin(), places.end()), places.end());
        return places;
    }

    Rows Sections(float from, float to,
                  const std::function<MeshBuilder::Ring(float)>& section) const
    {
        Rows rows;
        for (const float z : stations) {
            // Both ends count, so two parts that meet at a station each get a row there and leave
            // no gap.
            if (z >= from && z <= to)
                rows.push_back(section(z));
        }
        return rows;
    }

    Vec3 Shoulder(float z) const { return shape.Side(z, shape.DeckAt(z)); }
    Vec3 Rim(float z) const { return Shoulder(z) + Vec3{-Ledge, 0.02f, 0}; }
    // Takes its width at z = 0 whatever the `z` asked for, so the roof's edge runs straight even
    // where the body narrows.
    Vec3 RoofCorner(float z) const { return {Rim(0).x - cabin.lean, cabin.height - 0.05f, z}; }

    MeshBuilder::Ring FlankSection(float z) const
    {
        const int steps = 6 - 2 * level;
        MeshBuilder::Ring points;
        for (int step = 0; step <= steps; ++step) {
            // The sine crowds the points towards the deck, where the skin turns over. With 6 steps
            // the first covers 0.26 of the height and the last only 0.03.
            const float share = std::sin(Math::Pi / 2 * step / steps);
            points.push_back(shape.Side(z, Math::Lerp(shape.HemAt(z), shape.DeckAt(z), share)));
        }
        points.push_back(Rim(z));
        return points;
    }

    /// A line across the car from a point on the right to its mirror image, bowed by `bulge`.
    MeshBuilder::Ring Across(Vec3 right, Vec3 bulge) const
    {
        const int steps = level == 0 ? 8 : 4;
        MeshBuilder::Ring points;
        for (int step = 0; step <= steps; ++step) {
            // `side` goes from 1 on the right to -1 on the left. With 4 steps the bulge counts 0,
            // 0.75, 1, 0.75 and 0 times, so the ends stay exactly on the given point and its
            // mirror image.
            const float side = 1 - 2.0f * step / steps;
            points.push_back(right * Vec3{side, 1, 1} + bulge * (1 - side * side));
        }
        return points;
    }

    void Flank()
    {
        Use(mesh, Finish::Paint).Sheet(Sections(shape.Tail(), shape.Nose(), [&](float z) {
            return FlankSection(z);
        }));
        // The underside, from the centre line out to the hem. Over a wheel the hem rises above the
        // floor, and the two points at `well` form the inner wall of the wheel housing; where the
        // hem is no higher than the floor's limit, they fall together and the wall vanishes.
        Use(mesh, Finish::Trim, Shadow).Sheet(Sections(shape.Tail(), shape.Nose(), [&](float z) {
            const Vec3 hem = shape.Side(z, shape.HemAt(z));
            const float well = shape.halfWidth - shape.WheelWidth() - 0.14f;
            const float floor = std::min(hem.y, shape.sill + 0.06f);
            return MeshBuilder::Ring{{0, floor, z}, {well, floor, z}, {well, hem.y, z}, hem};
        }));
    }

    void Lid(float from, float to)
    {
        Use(mesh, Finish::Paint).Sheet(Sections(from, to, [&](float z) {
            return Across(Rim(z), Vec3::Up * Crown);
        }));
    }

    /// The nose (1) or the tail (-1), drawn as a nose and mirrored.
    void End(int end)
    {
        const float z = end > 0 ? shape.Nose() : shape.Tail();
        // Flipping z for the tail makes positive z point out of the car at both ends, so the
        // offsets below serve for either. It also means that points given here must have their own
        // z taken out first.
        const auto frame = mesh.At({0, 0, z}, Quat::Identity, {1, 1, end});
        Rows rows;
        for (const Vec3 edge : FlankSection(z))
            rows.push_back(Across({edge.x, edge.y, 0}, Vec3::Forward * 0.035f));
        // The topmost row is bowed upwards like the lid's last row, not outwards like the others,
        // so the two sheets close along it.
        rows.back() = Across(Rim(z) * Vec3{1, 1, 0}, Vec3::Up * Crown);
        // Rows were gathered from the hem up; turning them round also turns round the winding of
        // the sheet.
        std::ranges::reverse(rows);
        Use(mesh, Finish::Paint).Sheet(rows);

        const float half = shape.Side(z, shape.sill + 0.2f).x;
        const float bumper = shape.sill + 0.14f;
        Use(mesh, Finish::Trim, Plastic)
            .BevelBox({0, bumper, -0.04f}, {2 * half + 0.08f, 0.19f, 0.22f}, 0.05f);
        if (level == 2)
            return;
        // The bumper's face lies at 0.07 and this box reaches 0.079, so it shows in front. The
        // amber boxes below reach 0.074 for the same reason.
        Use(mesh, Finish::Trim, Color::Grey(0.93f))
            .Box({0, bumper + 0.02f, 0.073f}, {0.46f, 0.1f, 0.012f});
        const Vec3 lamp = shape.Lamp(end);
        BothSides([&] {
            Use(mesh, Finish::Trim, Amber)
                .Box({lamp.x + 0.04f, bumper + 0.02f, 0.068f}, {0.13f, 0.04f, 0.012f});
        });
        const float grille = 2 * lamp.x - 0.42f;
        // The tail ends here with a strip between the lamps and a single pipe on one side; what
        // follows is for the nose.
        if (end < 0) {
            Use(mesh, Finish::Chrome, Steel).Box({0, lamp.y, 0.03f}, {grille, 0.025f, 0.03f});
            mesh.Rod({-half * 0.6f, shape.sill + 0.03f, -0.2f},
                     {-half * 0.6f, shape.sill + 0.03f, 0.08f}, 0.032f);
            return;
        }
        const float top = lamp.y + 0.07f;
        const float height = std::max(0.17f, (top - bumper) * 0.55f);
        Use(mesh, Finish::Trim, Shadow)
            .BevelBox({0, top - height / 2, 0.02f}, {grille, height, 0.06f}, 0.02f);
        // Slats fill whatever height the grille got. At the least height of 0.17 they sit at
        // 0.037, 0.085 and 0.133 below the top, and the next would pass the limit of 0.14.
        for (float drop = 0.037f; drop < height - 0.03f; drop += 0.048f)
            Use(mesh, Finish::Chrome, Steel)
                .Box({0, top - drop, 0.052f}, {grille - 0.05f, 0.013f, 0.012f});
    }

    void Cockpit()
    {
        const auto section = [&](float z) {
            const Vec3 rim = Rim(z);
            // The floor lies 0.2 below the driver's hips, but is lifted where the hem comes
            // higher, so that it stays above the wheel arches.
            const float floor = std::max(shape.HemAt(z) + 0.02f, shape.DriverHips().y - 0.2f);
            return MeshBuilder::Ring{rim, rim.WithY(floor), {-rim.x, floor, z}, {-rim.x, rim.y, z}};
        };
        const Rows rows = Sections(cabin.rearFoot, cabin.screenFoot, section);
        Use(mesh, Finish::Trim, shape.upholstery.Shaded(0.6f)).Sheet(rows);

        // A box across the cabin just under the rim, centred on its own stretch of z. One fills
        // the space ahead of the steering wheel, the other closes the rear; each overlaps the
        // cockpit's end by 0.02.
        const auto bulkhead = [&](float from, float to) {
            const Vec3 rim = Rim((from + to) / 2) - Vec3{0.05f, 0.015f, 0};
            const float low = shape.DriverHips().y - 0.2f;
            Use(mesh, Finish::Trim, Plastic)
                .Block({-rim.x, std::max(low, rim.y - 0.3f), from}, {rim.x, rim.y + 0.03f, to});
        };
        bulkhead(shape.SteeringWheel().z + 0.14f, cabin.screenFoot + 0.02f);
        bulkhead(cabin.rearFoot - 0.02f, cabin.rearFoot + 0.2f);
    }

    void Windscreen()
    {
        const Vec3 foot = Rim(cabin.screenFoot);
        const Vec3 top = RoofCorner(cabin.roofFront);
        // Top and foot share one bow, so the glass curves only across the car. A roundness of 1
        // pushes the middle 0.09 forward and 0.036 up; 0 leaves the glass flat.
        const Vec3 bow = Vec3{0, 0.4f, 1} * (0.09f * shape.roundness);
        Use(mesh, Finish::Glass).Sheet({Across(top, bow), Across(foot, bow)});
        Use(mesh, Finish::Trim, Plastic).Tube(Across(foot, bow), {0.018f}, 4);
        BothSides([&] { Use(mesh, Finish::Paint).Capsule(foot, top, 0.04f, 0.033f, 6); });
        // Without a roof the glass would end in a bare edge, so an open car gets a rail along it.
        if (cabin.open)
            Use(mesh, Finish::Chrome, Steel).Tube(Across(top, bow), {0.026f}, 6);
    }

    void Roof()
    {
        const Vec3 front = RoofCorner(cabin.roofFront);
        const Vec3 rear = RoofCorner(cabin.roofRear);
        const Vec3 foot = Rim(cabin.rearFoot);
        Rows rings;
        for (const float share : {0.0f, 0.08f, 0.25f, 0.5f, 0.75f, 0.92f, 1.0f}) {
            // Near 0 at both ends and 1 in the middle, so the roof swells between front and rear.
            // The factor 0.999 keeps the sine from rounding to just below zero at share 1, where
            // the root would be no number.
            const float arch = std::sqrt(std::sin(Math::Pi * share * 0.999f));
            const Vec3 edge =
                Lerp(rear - Vec3::Forward * 0.04f, front + Vec3::Forward * 0.04f, share);
            // The forward bow grows from nothing at the rear, where the window is straight, to the
            // windscreen's own 0.09 times roundness at the front, so that the roof's edge follows
            // the glass.
            const Vec3 bow{0, 0.03f + 0.025f * arch, 0.09f * shape.roundness * Math::Square(share)};
            MeshBuilder::Ring ring = Across(edge + Vec3{-0.02f, 0.012f + 0.025f * arch, 0}, bow);
            // Across ends on the left, so the two lower corners go left first and then right to
            // close the ring without crossing it.
            ring.insert(ring.end(), {edge * Vec3{-1, 1, 1} + Vec3{-0.03f, -0.02f, 0},
                                     edge + Vec3{0.03f, -0.02f, 0}});
            rings.push_back(ring);
        }
        Use(mesh, Finish::Accent).Loft(rings);
        Use(mesh, Finish::Glass).Sheet({Across(foot, {}), Across(rear, {})});

        BothSides([&] {
            const Vec3 screenFoot = Rim(cabin.screenFoot);
            Use(mesh, Finish::Glass).Quad(foot, rear, front, screenFoot);
            // A pillar between two points in whatever finish is current. Its width runs forward
            // from the point, and it reaches 0.014 outside the glass line and 0.05 inside it.
            const auto post = [&](Vec3 low, float lowWidth, Vec3 high, float highWidth) {
                const auto section = [](Vec3 at, float width) {
                    return MeshBuilder::Ring{
                        at + Vec3{0.014f, 0, -0.02f}, at + Vec3{0.014f, 0, width},
                        at + Vec3{-0.05f, 0, width}, at + Vec3{-0.05f, 0, -0.02f}};
                };
                mesh.Loft({section(low, lowWidth), section(high, highWidth)}, Shading::Flat);
            };
            Use(mesh, Finish::Paint);
            post(foot - Vec3::Up * 0.02f, cabin.rearPillar * 1.8f, rear, cabin.rearPillar);
            Use(mesh, Finish::Trim, Plastic);
            for (const float z : cabin.pillars)
                post(Rim(z), 0.06f, RoofCorner(z - 0.04f), 0.05f);
        });
    }

    void Seats()
    {
        const Vec3 hips = shape.DriverHips();
        const auto seat = [&](Vec3 at) {
            Use(mesh, Finish::Trim, shape.upholstery)
                .BevelBox(at + Vec3{0, -0.14f, 0.14f}, {0.5f, 0.14f, 0.52f}, 0.05f);
            const auto back = mesh.At(at + Vec3{0, -0.1f, -0.17f}, Quat::Euler(-12, 0, 0));
            mesh.BevelBox({0, 0.29f, 0}, {0.48f, 0.6f, 0.13f}, 0.05f);
            mesh.BevelBox({0, 0.69f, 0}, {0.24f, 0.17f, 0.1f}, 0.04f);
        };
        BothSides([&] {
            seat(hips);
            // A second row is drawn only at the finest level, and only where the roof reaches more
            // than 0.6 behind the driver's hips.
            if (level == 0 && hips.z - cabin.roofRear > 0.6f)
                seat(hips + Vec3{0, -0.04f, -0.78f});
        });
        // Outside BothSides, so that only the driver's side gets a wheel. In this tilted frame the
        // rim lies flat around the origin and the column is simply a rod down the local y axis.
        const auto column = mesh.At(shape.SteeringWheel(), Quat::Euler(-68, 0, 0));
        Use(mesh, Finish::Trim, Rubber)
            .Torus({}, 0.17f, 0.02f, 14)
            .Box({}, {0.33f, 0.025f, 0.06f})
            .Rod({}, {0, -0.25f, 0}, 0.03f);
    }

    void SideDetails()
    {
        const Vec3 mirror = Shoulder(cabin.screenFoot - 0.18f) + Vec3{0.12f, 0.09f, 0};
        Use(mesh, Finish::Trim, Plastic).Rod(Rim(mirror.z), mirror, 0.016f, 5);
        Use(mesh, shape.rugged ? Finish::Trim : Finish::Paint,
            shape.rugged ? Plastic : Color::Grey(1))
            .BevelBox(mirror, {0.17f, shape.rugged ? 0.18f : 0.11f, 0.08f}, 0.03f);
        for (const float axle : shape.axles) {
            std::vector<Vec3> arch;
            for (int step = 0; step <= 12; ++step) {
                const Vec2 round =
                    Vec2{std::cos(Math::Pi * step / 12), std::sin(Math::Pi * step / 12)} *
                    shape.ArchRadius();
                arch.push_back(shape.Side(axle + round.x, shape.wheelRadius + round.y));
            }
            // The arc starts and ends at axle height. These extra points carry the lip down to the
            // sill, and at least 0.02 below the axle, so the tube never turns back upwards.
            arch.insert(arch.begin(), shape.Side(arch.front().z,
                                                 std::min(shape.sill, shape.wheelRadius - 0.02f)));
            arch.push_back(
                shape.Side(arch.back().z, std::min(shape.sill, shape.wheelRadius - 0.02f)));
            // No finish is set here: the lip takes the one chosen for the mirror housing above,
            // plastic on a rugged car and paint on others.
            mesh.Tube(arch, {shape.rugged ? 0.045f : 0.02f}, 5);
        }
        if (level > 0)
            return;

        Use(mesh, Finish::Chrome, Steel)
            .Box(mirror - Vec3::Forward * 0.04f, {0.12f, 0.07f, 0.006f});
        // Door seams, to be kept from front to rear, since the sill strip below runs from the last
        // to the first. A shape with no pillars gets a second seam 1.15 behind the first; one with
        // a single pillar gets a third, 0.92 behind that pillar. Neither may come nearer than 0.1
        // to the rear window's foot.
        std::vector<float> seams{cabin.screenFoot - 0.08f};
        seams.insert(seams.end(), cabin.pillars.begin(), cabin.pillars.end());
        if (seams.size() < 3)
            seams.push_back(std::max(seams.back() - (cabin.pillars.empty() ? 1.15f : 0.92f),
                                     cabin.rearFoot + 0.1f));
        for (const float z : seams) {
            Use(mesh, Finish::Trim, Shadow);
            DrawSideBand(mesh, shape, z - 0.005f, z + 0.005f, shape.sill + 0.06f, shape.DeckAt(z));
            // A handle belongs to the door ahead of its seam, so the foremost seam has none.
            if (z != seams.front())
                Use(mesh, Finish::Chrome, Steel)
                    .Box(shape.Side(z + 0.17f, shape.DeckAt(z) - 0.14f), {0.04f, 0.028f, 0.15f});
        }
        Use(mesh, Finish::Trim, Plastic);
        DrawSideBand(mesh, shape, seams.back(), seams.front(), shape.sill, shape.sill + 0.07f);
    }

    MeshBuilder& mesh;
    const CarShape& shape;
    const CarShape::Cabin& cabin;
    int level;
    std::vector<float> stations;
};

} // namespace

void DrawCarBody(MeshBuilder& mesh, const CarShape& shape, int level)
{
    CarBody(mesh, shape, level).Draw();
    // Fittings come after the body and get the same level, so they have to thin themselves out for
    // the coarser ones.
    if (shape.fittings)
        shape.fittings(mesh, shape, level);
}

void DrawSideBand(MeshBuilder& mesh, const CarShape& shape, float fromZ, float toZ, float low,
                  float high)
{
    // Lifts the band off the skin; lying in the same surface, the two would flicker.
    constexpr float Proud = 0.005f;
    // Rounding up keeps columns within 0.1: a length of 1.15 gives 12. Both spans must be greater
    // than zero, as the counts are divided by below.
    const int columns = Math::CeilToInt((toZ - fromZ) / 0.1f);
    const int steps = Math::CeilToInt((high - low) / 0.07f);
    Rows rows(columns + 1);
    for (int column = 0; column <= columns; ++column) {
        const float z = Math::Lerp(fromZ, toZ, float(column) / columns);
        for (int step = 0; step <= steps; ++step) {
            const float y = Math::Lerp(low, high, float(step) / steps);
            // Heights are held between hem and deck, so a band that meets a wheel arch is squeezed
            // up along its edge instead of crossing the opening.
            rows[column].push_back(
                shape.Side(z, Math::Clamp(y, shape.HemAt(z), shape.DeckAt(z)), Proud));
        }
    }
    mesh.Sheet(rows);
}

} // namespace Zolvan

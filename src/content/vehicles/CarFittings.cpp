/*
 * Draws the extra parts that turn a plain body into a particular model, placing them by the
 * measures of the same CarShape. Each public function can serve as a shape's `fittings`, which
 * DrawCarBody calls once the body is done; some build on others, as OffRoadKit does on RoofRails.
 * Parts on both sides are either placed by the sign in Sides or drawn for the right in a frame
 * that flips x. The finish on the mesh carries over from one call to the next, so the order of Use
 * and the drawing calls matters. Higher levels leave out the small parts.
 */
#include "content/vehicles/CarFittings.h"

#include "content/vehicles/CarBody.h"
#include "content/vehicles/VehiclePaint.h"
#include "content/vehicles/WheelModel.h"

namespace Zolvan {

using namespace VehicleTints;

namespace {

// Serves both as a factor for x and as the x scale of a mirroring frame.
constexpr int Sides[] = {-1, 1};

/// The box behind a cab, up to the shape's load height.
Bounds LoadSpace(const CarShape& shape)
{
    // The shape must have a load height, as it is read here without a check. The box starts 0.04
    // below the deck at the tail, so that no gap shows beneath it, and stops 0.02 short of the
    // cab's rear foot.
    return {{-shape.halfWidth, shape.DeckAt(shape.Tail()) - 0.04f, shape.Tail()},
            {shape.halfWidth, *shape.loadHeight, shape.cabin.rearFoot - 0.02f}};
}

void SpareWheel(MeshBuilder& mesh, const CarShape& shape, int level)
{
    // Holds the turned frame while the wheel is drawn, which puts it 0.13 behind the tail.
    const auto onTheTail =
        mesh.At({0, shape.DeckAt(shape.Tail()) - 0.1f, shape.Tail() - 0.13f}, 90);
    WheelModel{shape.wheelRadius * 0.88f, 0.22f, 0.55f, 6, DarkSteel}.Draw(mesh, level == 0);
}

void Steps(MeshBuilder& mesh, const CarShape& shape)
{
    // Counts on the front axle coming first in `axles`: the length below is front minus rear and
    // has to be positive.
    const float front = shape.axles[0] - shape.ArchRadius() - 0.06f;
    const float rear = shape.axles[1] + shape.ArchRadius() + 0.06f;
    for (const int side : Sides) {
        Use(mesh, Finish::Trim, Plastic)
            .Box({side * shape.halfWidth, shape.sill, (front + rear) / 2},
                 {0.16f, 0.05f, front - rear});
    }
}

} // namespace

void CarFittings::RoofRails(MeshBuilder& mesh, const CarShape& shape, int level)
{
    if (level == 2)
        return;
    const CarShape::Cabin& cabin = shape.cabin;
    for (const int side : Sides) {
        // Follows the roof, not the body: the cabin's lean is taken off the half width before the
        // inset.
        const float x = side * (shape.halfWidth - cabin.lean - 0.24f);
        // The end points lie 0.02 below the cabin's height, so the rails grow out of the roof
        // instead of hovering over it.
        Use(mesh, Finish::Chrome, shape.rugged ? DarkSteel : Steel)
            .Tube({{x, cabin.height - 0.02f, cabin.roofRear + 0.1f},
                   {x, cabin.height + 0.07f, cabin.roofRear + 0.22f},
                   {x, cabin.height + 0.07f, cabin.roofFront - 0.35f},
                   {x, cabin.height - 0.02f, cabin.roofFront - 0.2f}},
                  {0.02f}, 6);
    }
}

void CarFittings::FoldedHood(MeshBuilder& mesh, const CarShape& shape, int level)
{
    const float z = shape.cabin.rearFoot;
    const float deck = shape.DeckAt(z);
    Use(mesh, Finish::Trim, shape.upholstery.Shaded(0.7f))
        .BevelBox({0, deck + 0.07f, z - 0.1f}, {1.42f, 0.13f, 0.42f}, 0.06f);
    if (level == 2)
        return;
    for (const int side : Sides) {
        // A torus lies flat in its own frame; the quarter turn stands it up behind the seats.
        const auto hoop = mesh.At({side * 0.38f, deck + 0.06f, z + 0.16f}, Quat::Euler(90, 0, 0));
        Use(mesh, Finish::Chrome, Steel).Torus({}, 0.17f, 0.024f, 14);
    }
}

void CarFittings::OffRoadKit(MeshBuilder& mesh, const CarShape& shape, int level)
{
    // The rails thin themselves out by level; the spare wheel and the steps are drawn at every
    // level because they change the outline. Only the front bar is kept for level 0.
    RoofRails(mesh, shape, level);
    SpareWheel(mesh, shape, level);
    Steps(mesh, shape);
    if (level > 0)
        return;
    const float top = shape.DeckAt(shape.Nose()) - 0.02f;
    const float z = shape.Nose() + 0.12f;
    Use(mesh, Finish::Chrome, DarkSteel)
        .Tube({{-0.42f, shape.sill + 0.1f, z - 0.06f},
               {-0.42f, top - 0.08f, z},
               {-0.34f, top, z},
               {0.34f, top, z},
               {0.42f, top - 0.08f, z},
               {0.42f, shape.sill + 0.1f, z - 0.06f}},
              {0.028f}, 6);
}

// The level goes unused, but has to be there to match the other fittings.
void CarFittings::Spoiler(MeshBuilder& mesh, const CarShape& shape, int)
{
    Use(mesh, Finish::Accent)
        .BevelBox({0, shape.cabin.height - 0.03f, shape.cabin.roofRear - 0.1f},
                  {1.1f, 0.04f, 0.26f}, 0.015f);
}

void CarFittings::Brightwork(MeshBuilder& mesh, const CarShape& shape, int level)
{
    RoofRails(mesh, shape, level);
    // Has to follow RoofRails, which sets a finish of its own. From here one finish serves the
    // bumpers and both side bands.
    Use(mesh, Finish::Chrome, Steel);
    for (const float z : {shape.Nose() + 0.03f, shape.Tail() - 0.03f})
        mesh.BevelBox({0, shape.sill + 0.235f, z}, {2 * shape.halfWidth - 0.1f, 0.07f, 0.14f},
                      0.03f);
    for (const int side : Sides) {
        // DrawSideBand knows only the right side, so a scale of -1 in x carries its band over to
        // the left.
        const auto frame = mesh.At({}, Quat::Identity, {side, 1, 1});
        DrawSideBand(mesh, shape, shape.Tail() + 0.1f, shape.Nose() - 0.1f, 0.765f, 0.79f);
    }
}

void CarFittings::AmbulanceBox(MeshBuilder& mesh, const CarShape& shape, int level)
{
    const Bounds box = LoadSpace(shape);
    const Vec3 middle = box.Center();
    const Color red = Color::Hex(0xd8262c);
    Use(mesh, Finish::Paint).BevelBox(middle, box.Size(), 0.09f, Shading::Flat);
    for (const int side : Sides) {
        const auto frame = mesh.At({}, Quat::Identity, {side, 1, 1});
        Use(mesh, Finish::Trim, red);
        DrawSideBand(mesh, shape, shape.Tail(), shape.Nose() - 0.3f, 0.85f, 1.02f);
        const Vec3 cross{box.max.x, middle.y + 0.2f, middle.z - 0.65f};
        // The two bars differ in thickness, 0.012 and 0.014, so their faces don't coincide where
        // they cross.
        mesh.Box(cross, {0.012f, 0.56f, 0.18f}).Box(cross, {0.014f, 0.18f, 0.56f});
        if (level == 2)
            continue;
        // Both windows are drawn in the mirrored frame: the first gives one on each flank, the
        // second a pair in the rear wall at 0.42 either side of the middle.
        Use(mesh, Finish::Chrome, Color::Hex(0x54707e))
            .Box({box.max.x, cross.y, middle.z + 0.55f}, {0.014f, 0.46f, 0.95f})
            .Box({0.42f, cross.y, box.min.z}, {0.6f, 0.46f, 0.014f});
    }
    // The line between the rear doors lies on the centre, so it is drawn once, outside the loop.
    Use(mesh, Finish::Trim, Shadow)
        .Box({0, middle.y, box.min.z}, {0.015f, box.Size().y - 0.2f, 0.012f});
}

void CarFittings::FireGear(MeshBuilder& mesh, const CarShape& shape, int level)
{
    const Bounds box = LoadSpace(shape);
    Use(mesh, Finish::Paint).BevelBox(box.Center(), box.Size(), 0.05f, Shading::Flat);
    Steps(mesh, shape);
    for (const int side : Sides) {
        const auto frame = mesh.At({}, Quat::Identity, {side, 1, 1});
        Use(mesh, Finish::Accent);
        DrawSideBand(mesh, shape, shape.Tail(), shape.Nose(), 1.16f, 1.32f);
        for (int locker = 0; locker < 3; ++locker) {
            // Doors sit in the middle of equal thirds of the box, at 1/6, 1/2 and 5/6 of its
            // length.
            const Vec3 door{box.max.x, box.Center().y,
                            Math::Lerp(box.min.z, box.max.z, (locker + 0.5f) / 3)};
            Use(mesh, Finish::Chrome, Steel).Box(door, {0.02f, 0.8f, 1.05f});
            // The level is part of the loop's condition, so coarser levels draw no slats. They are
            // 0.006 thicker than the door and so stand 0.003 proud of it.
            for (int slat = -3; slat <= 3 && level == 0; ++slat)
                Use(mesh, Finish::Trim, DarkSteel)
                    .Box(door + Vec3::Up * (0.1f * slat), {0.026f, 0.01f, 1.05f});
        }
    }

    // Everything below is placed in this frame, which starts over the rear edge of the box, runs
    // forward along z and is tipped by 3 degrees.
    const auto ladder = mesh.At({0, box.max.y + 0.16f, box.min.z + 0.05f}, Quat::Euler(-3, 0, 0));
    Use(mesh, Finish::Trim, DarkSteel)
        .Cylinder({0, -0.2f, 0.6f}, 0.42f, 0.18f)
        .Box({0, -0.16f, 3.4f}, {0.7f, 0.32f, 0.08f});
    Use(mesh, Finish::Chrome, Steel);
    for (const int side : Sides)
        mesh.Box({side * 0.3f, 0.03f, 2.5f}, {0.05f, 0.13f, 5});
    // Rungs run from 0.2 to 4.85 and so stay within the rails, which reach from 0 to 5.
    for (int rung = 0; rung < 16 && level < 2; ++rung)
        mesh.Box({0, 0.03f, 0.2f + 0.31f * rung}, {0.6f, 0.035f, 0.035f});
}

void CarFittings::CanvasBed(MeshBuilder& mesh, const CarShape& shape, int level)
{
    const Bounds box = LoadSpace(shape);
    const float boards = box.min.y + 0.45f;
    Use(mesh, Finish::Paint).Block(box.min, box.max.WithY(boards));
    std::vector<MeshBuilder::Ring> hoops;
    for (int station = 0; station <= 8; ++station) {
        // Every second hoop is drawn in and down by 0.045, which makes the canvas hang between the
        // full ones. The lowest points ignore the sag, so the cloth stays on the edge of the
        // boards.
        const float sag = station % 2 * 0.045f;
        const float x = box.max.x - sag;
        const float top = box.max.y - sag;
        const float z = Math::Lerp(box.min.z, box.max.z, station / 8.0f);
        hoops.push_back({{box.max.x, boards, z},
                         {x, top - 0.35f, z},
                         {x - 0.22f, top - 0.07f, z},
                         {0, top, z},
                         {0.22f - x, top - 0.07f, z},
                         {-x, top - 0.35f, z},
                         {-box.max.x, boards, z}});
    }
    Use(mesh, Finish::Trim, Color::Hex(0x7d7a52)).Loft(hoops, Shading::Flat);
    Steps(mesh, shape);
    for (int post = 0; post <= 4 && level < 2; ++post) {
        const float z = Math::Lerp(box.min.z + 0.04f, box.max.z - 0.04f, post / 4.0f);
        // One box spans the whole width and sticks out 0.015 on either side, so it shows as a post
        // on both without mirroring.
        Use(mesh, Finish::Trim, Plastic)
            .Box({0, boards - 0.23f, z}, {box.Size().x + 0.03f, 0.45f, 0.05f});
    }
}

void CarFittings::Armour(MeshBuilder& mesh, const CarShape& shape, int level)
{
    const Bounds box = LoadSpace(shape);
    // A level outline of the hull, drawn in by `inset` at the sides and the rear. The front stays
    // 0.1 beyond the load space and so reaches into the cab, leaving no gap there.
    const auto ring = [&](float y, float inset) {
        const float x = box.max.x - inset;
        return MeshBuilder::Ring{{x, y, box.max.z + 0.1f},
                                 {-x, y, box.max.z + 0.1f},
                                 {-x, y, box.min.z + inset},
                                 {x, y, box.min.z + inset}};
    };
    const float roof = shape.cabin.height;
    // Two outlines are enough for sloping walls: the inset grows from 0.04 at the bottom to 0.34
    // at the roof.
    Use(mesh, Finish::Paint).Loft({ring(box.min.y, 0.04f), ring(roof, 0.34f)}, Shading::Flat);
    const Vec3 turret{0, roof, box.Center().z + 0.3f};
    // Here the load height marks the top of the turret, so it must be greater than the cabin's
    // height.
    Use(mesh, Finish::Accent).Cone(turret, 0.6f, box.max.y - roof, 10, 0.42f);
    Use(mesh, Finish::Trim, Plastic)
        .Rod(turret + Vec3{0, 0.2f, 0.3f}, turret + Vec3{0, 0.3f, 1.7f}, 0.04f);
    Steps(mesh, shape);
    if (level == 2)
        return;
    // Drawn in the finish that Steps left behind, as are the boxes along the roof's edge.
    mesh.Rod({0.6f, roof, box.min.z + 0.5f}, {0.6f, roof + 1.1f, box.min.z + 0.35f}, 0.01f, 4);
    for (const int side : Sides) {
        for (const float along : {0.25f, 0.5f, 0.75f})
            mesh.Box(
                {side * (box.max.x - 0.22f), roof - 0.22f, Math::Lerp(box.min.z, box.max.z, along)},
                {0.08f, 0.1f, 0.3f});
    }
}

void CarFittings::LiftFans(MeshBuilder& mesh, const CarShape& shape, int level)
{
    // Gives 28, 14 and 9 sides for levels 0, 1 and 2.
    const int sides = 28 / (level + 1);
    for (const int side : Sides) {
        for (const float z : {-1.35f, 1.35f}) {
            const auto fan = mesh.At({side * (shape.halfWidth + 0.06f), shape.sill + 0.14f, z});
            // The profile pairs a radius with a height and ends on its first point, which closes
            // the duct into a solid ring.
            Use(mesh, Finish::Accent)
                .Lathe({},
                       {{0.33f, -0.12f},
                        {0.42f, -0.06f},
                        {0.43f, 0.05f},
                        {0.37f, 0.13f},
                        {0.33f, 0.05f},
                        {0.33f, -0.12f}},
                       sides);
            Use(mesh, Finish::Chrome, Color::Hex(0x45e0f0))
                .Torus({0, -0.12f, 0}, 0.34f, 0.03f, sides);
            Use(mesh, Finish::Chrome, DarkSteel).Ellipsoid({}, {0.1f, 0.12f, 0.1f}, 10);
            for (int blade = 0; blade < 7 && level < 2; ++blade) {
                // Blades are 360 / 7, about 51.4 degrees apart. Each runs from 0.07 to 0.33 out
                // from the middle, so its tip just meets the duct's inner wall.
                const auto turned = mesh.At({}, Quat::Euler(0, 360.0f * blade / 7, 25));
                mesh.Box({0, 0, 0.2f}, {0.13f, 0.01f, 0.26f});
            }
        }
        const float deck = shape.DeckAt(shape.Tail() + 0.3f);
        const float tail = shape.Tail();
        // The outline is given as z and height. The thickness is written from the lower x to the
        // higher for both sides, so the left fin is not turned inside out.
        Use(mesh, Finish::Accent)
            .ExtrudeAcross({{tail + 0.1f, deck - 0.1f},
                            {tail + 0.9f, deck},
                            {tail + 0.15f, deck + 0.36f},
                            {tail - 0.08f, deck + 0.36f}},
                           side * 0.55f - 0.02f, side * 0.55f + 0.02f);
    }
}

} // namespace Zolvan

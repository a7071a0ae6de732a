/*
 * Holds the measurements of twelve car bodies, one constant per function. Each is built on the
 * first call and handed out by reference, so callers share one object and may keep its address.
 * CarShape's methods derive the skin, the lamps and the driver's place from these numbers, which
 * is why each deck must run from tail to nose with z rising. A field that is not named keeps its
 * default from CarShape.
 */
#include "content/vehicles/CarShapes.h"

#include "content/vehicles/CarFittings.h"
#include "engine/core/Color.h"

namespace Zolvan {

// The cabin's values go by position: four places along z, height, lean, then the pillars.
// DriverHips makes (-0.378, 0.53, -0.2) of them: 0.42 of the half width 0.9, 0.94 below the roof
// at 1.47, and 0.42 behind the roof's front at 0.22.
const CarShape& CarShapes::Sedan()
{
    static const CarShape shape{
        .name = "Sedan_Refined",
        .deck = {{-2.15, 0.88},
                 {-2.06, 0.97},
                 {-1.5, 1.0},
                 {0.95, 0.95},
                 {1.55, 0.89},
                 {1.95, 0.81},
                 {2.15, 0.72}},
        .cabin = {0.95f, 0.22f, -0.92f, -1.58f, 1.47f, 0.16f, {-0.36f}},
        .axles = {1.35f, -1.3f},
    };
    return shape;
}

// The larger wheels lift the hem: over an axle it stands at 0.38 + 0.445 = 0.825, still under the
// deck at about 1.1.
const CarShape& CarShapes::Suv()
{
    static const CarShape shape{
        .name = "Crossover",
        .deck = {{-2.25, 1.08}, {-2.15, 1.17}, {0.95, 1.12}, {1.7, 1.07}, {2.1, 1.0}, {2.25, 0.92}},
        .halfWidth = 0.94f,
        .sill = 0.32f,
        .roundness = 0.85f,
        .cabin = {0.98f, 0.35f, -1.78f, -2.14f, 1.74f, 0.14f, {-0.28f, -1.15f}},
        .axles = {1.4f, -1.35f},
        .wheelRadius = 0.38f,
        .fittings = CarFittings::RoofRails,
    };
    return shape;
}

const CarShape& CarShapes::Cabriolet()
{
    // The cabin names its fields here because it skips the pillars and their width to reach
    // `open`. With roundness 1.25 the nose narrows by 0.2 * 1.25 = 0.25 at the waist, from 0.9 to
    // 0.65.
    static const CarShape shape{
        .name = "Roadster",
        .deck = {{-2.1, 0.8},
                 {-1.98, 0.9},
                 {-1.3, 0.94},
                 {-0.6, 0.88},
                 {0.6, 0.88},
                 {1.35, 0.85},
                 {1.85, 0.75},
                 {2.1, 0.64}},
        .sill = 0.18f,
        .roundness = 1.25f,
        .cabin = {.screenFoot = 0.62f,
                  .roofFront = 0.12f,
                  .roofRear = -0.6f,
                  .rearFoot = -0.95f,
                  .height = 1.38f,
                  .lean = 0.08f,
                  .open = true},
        .axles = {1.3f, -1.28f},
        .wheelRadius = 0.32f,
        .upholstery = Color::Hex(0xc99a68),
        .fittings = CarFittings::FoldedHood,
    };
    return shape;
}

// Roundness 0.4 keeps it boxy: the corners take only 0.08 off the half width at the waist.
const CarShape& CarShapes::Tank300()
{
    static const CarShape shape{
        .name = "Tank300",
        .deck = {{-2.15, 1.22}, {0.8, 1.22}, {2.05, 1.18}, {2.2, 1.1}},
        .halfWidth = 0.94f,
        .sill = 0.38f,
        .roundness = 0.4f,
        .cabin = {0.78f, 0.48f, -2.0f, -2.1f, 1.9f, 0.08f, {-0.25f, -1.15f}, 0.12f},
        .axles = {1.42f, -1.33f},
        .wheelRadius = 0.41f,
        .roundLamps = true,
        .rugged = true,
        .fittings = CarFittings::OffRoadKit,
    };
    return shape;
}

// The origin is not the middle: the nose is at 1.92 and the tail at -1.85, so measure from Nose()
// and Tail(), not from half the length.
const CarShape& CarShapes::RidaDevuzu()
{
    static const CarShape shape{
        .name = "RidaDevuzu",
        .deck = {{-1.85, 0.92}, {-1.76, 1.0}, {0.95, 0.93}, {1.5, 0.85}, {1.8, 0.77}, {1.92, 0.7}},
        .halfWidth = 0.85f,
        .cabin = {1.0f, 0.28f, -1.22f, -1.75f, 1.48f, 0.14f, {-0.38f}, 0.2f},
        .axles = {1.2f, -1.22f},
        .wheelRadius = 0.3f,
        .fittings = CarFittings::Spoiler,
    };
    return shape;
}

const CarShape& CarShapes::VolnaTouring()
{
    static const CarShape shape{
        .name = "VolnaTouring",
        .deck = {{-2.35, 0.9}, {-2.25, 0.96}, {0.9, 0.96}, {2.1, 0.92}, {2.3, 0.84}},
        .halfWidth = 0.9f,
        .sill = 0.24f,
        .roundness = 0.6f,
        .cabin = {0.85f, 0.35f, -1.9f, -2.24f, 1.52f, 0.12f, {-0.28f, -1.2f}, 0.08f},
        .axles = {1.48f, -1.35f},
        .roundLamps = true,
        .upholstery = Color::Hex(0x8a4a32),
        .fittings = CarFittings::Brightwork,
    };
    return shape;
}

// The cabin is only 2.0 high, so the collider's height has to come from `loadHeight`. The
// lettering in ServiceCarModel::AddTo relies on the half width of 1.0.
const CarShape& CarShapes::Ambulance()
{
    static const CarShape shape{
        .name = "TopDownMedic",
        .deck = {{-2.6, 1.2}, {1.65, 1.22}, {2.3, 1.06}, {2.55, 0.92}},
        .halfWidth = 1.0f,
        .sill = 0.3f,
        .roundness = 0.6f,
        .cabin = {1.7f, 1.05f, 0.3f, 0.25f, 2.0f, 0.1f, {}, 0.1f},
        .axles = {1.72f, -1.55f},
        .wheelRadius = 0.36f,
        .rugged = true,
        .loadHeight = 2.4f,
        .fittings = CarFittings::AmbulanceBox,
    };
    return shape;
}

const CarShape& CarShapes::FireEngine()
{
    static const CarShape shape{
        .name = "TopDownFirefighter",
        .deck = {{-3.1, 1.45}, {2.85, 1.55}, {3.0, 1.42}},
        .halfWidth = 1.15f,
        .sill = 0.45f,
        .roundness = 0.35f,
        .cabin = {2.85f, 2.6f, 0.9f, 0.85f, 2.5f, 0.06f, {1.75f}, 0.12f},
        .axles = {1.85f, -1.75f},
        .wheelRadius = 0.48f,
        .rugged = true,
        .loadHeight = 2.55f,
        .fittings = CarFittings::FireGear,
    };
    return shape;
}

const CarShape& CarShapes::ArmyJeep()
{
    static const CarShape shape{
        .name = "ArmyJeep",
        .deck = {{-1.9, 1.14}, {0.7, 1.14}, {1.85, 1.12}, {2.0, 1.02}},
        .halfWidth = 0.88f,
        .sill = 0.4f,
        .roundness = 0.4f,
        .cabin = {0.68f, 0.48f, -1.78f, -1.86f, 1.9f, 0.06f, {-0.3f}, 0.5f},
        .axles = {1.25f, -1.15f},
        .wheelRadius = 0.39f,
        .roundLamps = true,
        .rugged = true,
        .fittings = CarFittings::OffRoadKit,
    };
    return shape;
}

// Two close deck points make a step: from z 0.4 to 0.55 it climbs from 1.3 to 1.6. The rear arches
// reach 0.585 from their axles, to -1.735 and -1.865, which leaves 0.13 of plain hem between them.
// HemAt takes the first axle in reach, so overlapping arches would meet in a jump.
const CarShape& CarShapes::ArmyTruck()
{
    static const CarShape shape{
        .name = "ArmyTruck",
        .deck = {{-3.4, 1.3}, {0.4, 1.3}, {0.55, 1.6}, {1.95, 1.62}, {3.05, 1.52}, {3.2, 1.36}},
        .halfWidth = 1.12f,
        .sill = 0.6f,
        .roundness = 0.6f,
        .cabin = {1.95f, 1.68f, 0.68f, 0.6f, 2.5f, 0.08f, {}, 0.2f},
        .axles = {2.3f, -1.15f, -2.45f},
        .wheelRadius = 0.52f,
        .roundLamps = true,
        .rugged = true,
        .loadHeight = 2.9f,
        .fittings = CarFittings::CanvasBed,
    };
    return shape;
}

const CarShape& CarShapes::ArmoredCar()
{
    static const CarShape shape{
        .name = "ArmoredCar",
        .deck = {{-2.6, 1.45}, {1.4, 1.5}, {2.4, 1.32}, {2.7, 1.1}},
        .halfWidth = 1.15f,
        .sill = 0.5f,
        .roundness = 0.9f,
        .cabin = {1.4f, 0.95f, 0.25f, 0.2f, 2.05f, 0.22f, {}, 0.3f},
        .axles = {1.65f, -1.55f},
        .wheelRadius = 0.52f,
        .roundLamps = true,
        .rugged = true,
        .loadHeight = 2.42f,
        .fittings = CarFittings::Armour,
    };
    return shape;
}

// Without axles HemAt has no wheel to rise over: the edge stays at the sill of 0.08 and reaches
// 0.14 at the nose and the tail.
const CarShape& CarShapes::HoverCar()
{
    static const CarShape shape{
        .name = "HoverCar",
        .deck = {{-2.1, 0.68}, {-1.9, 0.8}, {0.9, 0.78}, {1.7, 0.66}, {2.15, 0.52}},
        .halfWidth = 0.85f,
        .sill = 0.08f,
        .roundness = 1.5f,
        .cabin = {1.15f, 0.2f, -0.6f, -1.55f, 1.3f, 0.16f, {}, 0.1f},
        .upholstery = Color::Hex(0xd9dde2),
        .fittings = CarFittings::LiftFans,
    };
    return shape;
}

} // namespace Zolvan

/*
 * Draws what lies over the map picture into one mesh, in local units around the middle of the
 * surface. BuildMesh takes the centre and scale from the surface and the positions from the
 * navigation owner, and projects the points itself. Later shapes cover earlier ones: the route,
 * places, then people or the selection, the target and last the player's arrow. The radar and the
 * full map share this code but differ in sizes and in what they show.
 */
#include "hud/map/CityMapMarkers.h"

#include "game/session/player/NetworkPlayer.h"
#include "hud/map/CityMapSurface.h"
#include "hud/map/CityNavigation.h"
#include "hud/map/WorkNavigation.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr Color RouteColor{0.25f, 1, 0.77f, 0.95f};
constexpr Color PlaceColor{0.95f, 0.83f, 0.58f};
constexpr Color RadarParkingColor{0.25f, 0.65f, 1};
constexpr Color ParkingSignColor{0.12f, 0.38f, 0.68f};
constexpr Color PersonColor{0.64f, 0.78f, 0.81f, 0.85f};
constexpr Color TargetColor{1, 0.69f, 0.18f};
constexpr Color ArrowColor{0.22f, 0.96f, 0.91f};
/// A dark rim keeps a marker readable on any part of the picture.
constexpr Color RimColor{0.01f, 0.04f, 0.05f, 0.8f};

/// In local units.
struct MarkerSizes {
    float routeWidth;
    float placeRadius;
    float targetRadius;
    float arrow;
    float rim;
};

constexpr MarkerSizes RadarSizes{3, 2.6f, 5, 7, 1};
constexpr MarkerSizes MapSizes{5, 6, 9, 11, 2};
constexpr float PersonRadius = 1.6f;
constexpr float SelectionRadius = 10;
constexpr float RadarEdgeMargin = 8;

// Offsets from the sign's centre: the stem spans x from -4 to -2 and y from -6 to 6, and the other
// three bars form the bowl at its upper right.
constexpr Rect LetterP[] = {Rect::Around({-3, 0}, {2, 12}), Rect::Around({0, 5}, {7, 2}),
                            Rect::Around({3, 2}, {2, 6}), Rect::Around({0, 0}, {7, 2})};

void AddParkingSign(UiMesh& mesh, Vec2 at)
{
    mesh.AddRoundedRect(Rect::Around(at, {18, 20}), 4, ParkingSignColor);
    for (const Rect& bar : LetterP)
        mesh.AddRect(Rect::Around(at + bar.Center(), bar.Size()), Color::White);
}

void AddArrow(UiMesh& mesh, Vec2 at, float yaw, float size, Color color)
{
    // Yaw 0 points up the map and 90 to the right, as world z is the map's y.
    const Vec2 ahead = Vec2{std::sin(Math::Radians(yaw)), std::cos(Math::Radians(yaw))} * size;
    const Vec2 right{ahead.y, -ahead.x};
    // Tip, left wing, notch, right wing. Starting at the tip lets a fan cover the notched shape
    // with two triangles.
    const Vec2 corners[] = {at + ahead, at - right * 0.65f - ahead * 0.7f, at - ahead * 0.25f,
                            at + right * 0.65f - ahead * 0.7f};
    mesh.AddFan(corners, color);
    for (size_t corner = 0; corner < std::size(corners); ++corner)
        mesh.AddLine(corners[corner], corners[(corner + 1) % std::size(corners)], mesh.pixel,
                     color);
}

} // namespace

Vec2 CityMapMarkers::ClampBearing(Vec2 offset, Vec2 halfSize)
{
    // Both axes share one divisor, which keeps the bearing: with a half size of (50, 50), the
    // offset (100, 25) is divided by 2 into (50, 12.5). The 1 leaves offsets inside unchanged.
    return offset /
           std::max({1.0f, std::abs(offset.x) / halfSize.x, std::abs(offset.y) / halfSize.y});
}

void CityMapMarkers::BuildMesh(UiMesh& mesh, const Rect& rect)
{
    if (!owner || !owner->player || !surface)
        return;
    const bool radar = surface->radar;
    const MarkerSizes& sizes = radar ? RadarSizes : MapSizes;
    const auto project = [center = surface->center, scale = surface->UnitsPerPixel()](Vec2 point) {
        return (point - center) / scale;
    };
    const auto addDot = [&](Vec2 at, float radius, Color fill) {
        // Only the centre is tested, so a dot at the edge may reach beyond the rectangle.
        if (!rect.Contains(at))
            return;
        mesh.AddDisc(at, radius + sizes.rim, RimColor);
        mesh.AddDisc(at, radius, fill);
    };

    if (const auto route = owner->ActiveWalkRoute())
        for (size_t index = 1; index < route->Points().size(); ++index)
            mesh.AddLine(project(CityNavigation::XZ(route->Points()[index - 1])),
                         project(CityNavigation::XZ(route->Points()[index])), sizes.routeWidth,
                         RouteColor);

    for (const CityMapPlace& place : owner->Places()) {
        const Vec2 at = project(place.position);
        if (!surface->Marks(place))
            continue;
        if (!place.IsParking())
            addDot(at, sizes.placeRadius, PlaceColor);
        else if (rect.Contains(at) && radar)
            mesh.AddRect(Rect::Around(at, {6, 6}), RadarParkingColor);
        else if (rect.Contains(at))
            AddParkingSign(mesh, at);
    }

    if (radar)
        for (const Vec2 person : owner->Nearby())
            addDot(project(person), PersonRadius, PersonColor);
    else if (const auto selection = owner->SelectionPosition())
        addDot(project(*selection), SelectionRadius, Color::White);

    if (const auto target = owner->TargetPosition()) {
        const Vec2 at = project(*target);
        // On the radar a far target stays 8 units inside the edge, enough for its radius of 5 and
        // rim of 1. On the full map addDot drops a target that is out of view.
        addDot(radar ? ClampBearing(at, rect.Grown(-RadarEdgeMargin).Size() / 2) : at,
               sizes.targetRadius, TargetColor);
    }

    if (const Vec2 at = project(owner->PlayerPosition()); rect.Contains(at)) {
        const float yaw = owner->player->Object().Yaw();
        AddArrow(mesh, at, yaw, sizes.arrow + 2 * sizes.rim, RimColor);
        AddArrow(mesh, at, yaw, sizes.arrow, ArrowColor);
    }
}

} // namespace Zolvan

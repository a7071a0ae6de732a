/*
 * Shows the map picture inside a mask and turns pointer input into calls on the navigation owner.
 * The centre and the span in metres define the view, and the projections both ways derive from
 * them, so picture and clicks agree on one scale. They are plain fields, so Redraw has to follow a
 * change to them. UseDetail chooses the picture in both MainTexture and BuildMesh, which must
 * agree or the texture would be laid over the wrong area.
 */
#include "hud/map/CityMapSurface.h"

#include "engine/ui/UiMask.h"
#include "game/shared/UiKit.h"
#include "hud/map/CityMapMarkers.h"
#include "hud/map/CityMapTiles.h"
#include "hud/map/CityNavigation.h"

#include <algorithm>

namespace Zolvan {
namespace {

/// No atlas has a sharper picture beyond the city's centre.
constexpr Rect DetailLimit = Rect::Between({-800, -3100}, {1800, 800});
constexpr float FrameWidth = 5;
constexpr float CornerRadius = 15;
/// A shorter drag still counts as a click.
constexpr float ClickSlopPixels = 8;
constexpr float WheelZoom = 1.25f;

} // namespace

CityMapSurface& CityMapSurface::Build(SceneObject& parent, const std::string& name,
                                      CityNavigation& owner, bool radar)
{
    UiRect& clip = UiKit::Cover(parent, name + "Clip");
    clip.Stretch(FrameWidth);
    clip.Object().Add<UiMask>();
    CityMapSurface& surface = UiKit::Cover(clip, name).Object().Add<CityMapSurface>();
    surface.owner = owner;
    surface.radar = radar;

    surface.tiles = UiKit::Cover(surface, "Tiles").Object().Add<CityMapTiles>();
    surface.tiles->surface = surface;

    CityMapMarkers& markers = UiKit::Cover(surface, "Markers").Object().Add<CityMapMarkers>();
    markers.owner = owner;
    markers.surface = surface;
    markers.takesHits = false;
    return surface;
}

float CityMapSurface::UnitsPerPixel() const
{
    // A span of 1000 over a width of 250 gives 4 metres to a unit. The minimum of 1 avoids a
    // division by zero.
    return span / std::max(Frame().Extent().x, 1.0f);
}

Rect CityMapSurface::View() const
{
    const Rect rect = Frame().LocalRect();
    return Rect::Between(Unproject(rect.Min()), Unproject(rect.Max()));
}

bool CityMapSurface::UseDetail() const
{
    if (!owner || !owner->atlas || !owner->atlas->detailTexture)
        return false;
    const Rect sharp = owner->atlas->detailBounds.Intersection(DetailLimit);
    const Rect view = View();
    return sharp.Contains(view.Min()) && sharp.Contains(view.Max());
}

bool CityMapSurface::Marks(const CityMapPlace& place) const
{
    // Compares addresses, so a copy of a left-out place would count as marked.
    return std::ranges::find(leftOut, &place) == leftOut.end();
}

void CityMapSurface::Redraw()
{
    Invalidate();
    tiles->Refresh();
    if (const auto markers = Object().GetInChildren<CityMapMarkers>(Inactive::Include))
        markers->Invalidate();
}

std::shared_ptr<Texture> CityMapSurface::MainTexture() const
{
    if (!owner || !owner->atlas)
        return nullptr;
    return UseDetail() ? owner->atlas->detailTexture : owner->atlas->texture;
}

void CityMapSurface::OnPointerDown(const PointerEvent&)
{
    // Clears a flag left by a drag that no click followed, which would otherwise swallow the next
    // click.
    dragged = false;
}

void CityMapSurface::OnPointerClick(const PointerEvent& event)
{
    if (radar)
        owner->Open();
    else if (!std::exchange(dragged, false))
        owner->Pick(Unproject(Frame().ToLocal(event.position)));
}

void CityMapSurface::OnBeginDrag(const PointerEvent& event)
{
    dragged = true;
    start = event.position - event.delta;
}

void CityMapSurface::OnDrag(const PointerEvent& event)
{
    if (radar)
        return;
    const Vec2 moved =
        Frame().ToLocal(event.position) - Frame().ToLocal(event.position - event.delta);
    // The centre moves against the pointer, so the picture follows it: 10 units to the right at 4
    // metres each move the centre by -40 in x.
    owner->Pan(-moved * UnitsPerPixel());
}

void CityMapSurface::OnEndDrag(const PointerEvent& event)
{
    // Measured straight from start to end, so a long drag that returns to within 8 pixels is not
    // marked as one.
    dragged = Distance(start, event.position) > ClickSlopPixels;
}

void CityMapSurface::OnScroll(const PointerEvent& event)
{
    if (!radar && event.scroll.y != 0)
        owner->Zoom(event.scroll.y > 0 ? 1 / WheelZoom : WheelZoom);
}

void CityMapSurface::AddPicture(UiMesh& mesh, const Rect& area) const
{
    const auto projected = [this](const Rect& rect) {
        return Rect::Between(Project(rect.Min()), Project(rect.Max()));
    };
    const Rect picture = projected(area);
    const Rect city = projected(owner->atlas->worldBounds);
    // The whole map's rounded shape, pressed into the picture, so that neighbours meet exactly.
    mesh.AddRoundedRect(Frame().LocalRect().Intersection(city), CornerRadius, color);
    // Vertices outside the picture move onto its edge: if it spans x from 0 to 100, -200 becomes 0
    // and 200 becomes 100. The loop touches the whole mesh, so it must have been empty before.
    for (UiVertex& vertex : mesh.vertices)
        vertex.position = picture.ClosestPoint(vertex.position);
    // Comes after the pressing, so that a vertex a quarter of the way across the picture gets 0.25
    // of the texture's width.
    mesh.ProjectTexture(picture, {0, 0, 1, 1});
}

void CityMapSurface::BuildMesh(UiMesh& mesh, const Rect&)
{
    if (owner && owner->atlas)
        AddPicture(mesh, UseDetail() ? owner->atlas->detailBounds : owner->atlas->worldBounds);
}

} // namespace Zolvan

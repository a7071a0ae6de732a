#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/UiGraphic.h"

namespace Zolvan {

class CityMapTiles;
class CityNavigation;
struct CityMapPlace;

/// The map's picture on the radar or the full map, and the pointer input on it.
class CityMapSurface final : public UiGraphic,
                             public IPressHandler,
                             public IDragHandler,
                             public IScrollHandler {
public:
    Ref<CityNavigation> owner;
    bool radar = false;
    Vec2 center;       ///< The map-plane point in the middle.
    float span = 1000; ///< Metres across the width.
    /// Places that there is no room to mark.
    std::vector<const CityMapPlace*> leftOut;

    /// Metres to a local unit.
    float UnitsPerPixel() const;
    Vec2 Project(Vec2 point) const { return (point - center) / UnitsPerPixel(); }
    Vec2 Unproject(Vec2 local) const { return center + local * UnitsPerPixel(); }
    /// The part of the map plane that it shows.
    Rect View() const;
    /// True while all that is in view lies on the sharper picture of the centre.
    bool UseDetail() const;
    bool Marks(const CityMapPlace& place) const;

    /// Has the picture and its markers drawn anew.
    void Redraw();
    /// Builds a surface with its markers over `parent`, inside a mask.
    static CityMapSurface& Build(SceneObject& parent, const std::string& name,
                                 CityNavigation& owner, bool radar);

    std::shared_ptr<Texture> MainTexture() const override;
    /// Fills an empty mesh with the part in view of a picture that covers `area`.
    void AddPicture(UiMesh& mesh, const Rect& area) const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

private:
    void BuildMesh(UiMesh& mesh, const Rect& rect) override;

    Ref<CityMapTiles> tiles;
    bool dragged = false;
    Vec2 start; ///< Where the drag began, in screen pixels.
};

} // namespace Zolvan

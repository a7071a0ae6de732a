#pragma once

#include "engine/core/Rect.h"
#include "engine/scene/Component.h"

#include <memory>
#include <vector>

namespace Zolvan {

class CityMapSurface;
class Texture;

/// Keeps a surface sharp where the atlas's own pictures are too coarse for it, with square tiles
/// painted to the scale of the screen. It holds those in view and, until all of them are painted,
/// the earlier ones beneath them.
class CityMapTiles final : public Component {
public:
    struct Tile {
        Rect area;
        std::shared_ptr<Texture> picture;
        Ref<SceneObject> object;
    };

    Ref<CityMapSurface> surface;

    /// After the surface has moved, and now and then to drop what is no longer needed.
    void Refresh();
    /// From the bottom to the top.
    const std::vector<Tile>& Tiles() const { return tiles; }

private:
    void OnDisabled() override;

    /// The width of the tiles that the surface needs, in metres; 0 when it needs none.
    float WantedSize() const;
    void Cover(const Rect& view, float size);
    void Add(const Rect& area);
    template <class Filter>
    void Drop(Filter unwanted);

    std::vector<Tile> tiles;
};

} // namespace Zolvan

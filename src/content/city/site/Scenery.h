#pragma once

#include "content/city/site/Figure.h"
#include "content/city/site/Pavement.h"
#include "content/city/site/Spot.h"
#include "engine/core/Bounds.h"

#include <map>
#include <optional>
#include <string>

namespace Zolvan {

class SceneObject;

using BuildStep = std::function<void(SceneObject& root)>;

/// Everything of a chunk that is only looked at. It is sorted into square cells, each of which
/// becomes one mesh that is not built until a camera comes near.
class Scenery {
public:
    void Add(const Spot& spot, Reach reach, Figure figure);
    void Adorn(Decor level, const Spot& spot, Reach reach, Figure figure);
    /// The joints of a paving run along `heading`.
    void Cover(const std::vector<Facet>& facets, const Pavement& pavement, float heading = 0);
    void Mark(const std::vector<Facet>& facets, Color color);

    /// One step for each cell, and none on a dedicated server. Markings are named `markingsName`
    /// and their cell.
    void MoveInto(std::vector<BuildStep>& steps, const std::string& markingsName);

private:
    struct Thing {
        Spot spot;
        Figure figure;
    };
    struct Patch {
        Facet facet;
        Pavement pavement;
        float heading;
    };
    template <class Item>
    struct Cell {
        Bounds bounds = Bounds::Empty();
        std::vector<Item> items;
    };
    template <class Item>
    using Grid = std::map<std::pair<int, int>, Cell<Item>>;

    static void Spread(Grid<Thing>& grid, Thing thing, Reach reach);
    static void Spread(Grid<Patch>& grid, const Patch& patch);
    static void Draw(MeshBuilder& mesh, const Patch& patch, Vec3 origin);
    static BuildStep ThingsStep(std::string name, Cell<Thing> cell,
                                std::optional<Decor> decor = {});
    static BuildStep PatchesStep(std::string name, Cell<Patch> cell, bool markings);

    Grid<Thing> things;
    std::map<Decor, Grid<Thing>> adornments;
    Grid<Patch> ground;
    Grid<Patch> markings;
};

} // namespace Zolvan

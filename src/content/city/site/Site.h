#pragma once

#include "content/city/site/Footprint.h"
#include "content/city/site/Scenery.h"

#include <array>
#include <map>
#include <string>

namespace Zolvan {

struct ScenePlan;

/// A building with an object and levels of detail of its own.
struct Landmark {
    std::string name;
    Spot spot;
    Reach reach;
    Figure figure;
    int levels = 3;
    /// Its meshes are this followed by "_LOD" and the level; the name when empty.
    std::string meshName;
    /// Metres beyond its own radius at which its levels give way to the next.
    std::array<float, 2> distances{130, 220};
};

/// Where a place writes down what stands in its chunk, as plain data and on any thread. The same
/// notes become the chunk's scene, keep the generated streets away, and are drawn on the map.
class Site {
public:
    /// The decals that `Mark` leaves are named after this.
    std::string markingsName = "SurfaceDecals_Road";

    void Claim(LandUse use, Outline plan);
    const std::vector<Footprint>& Footprints() const { return footprints; }

    /// Lays a convex figure of solid paving over the land, and claims it.
    void Pave(const Outline& plan, const Pavement& pavement, float heading = 0);
    /// Only the look of it, on ground that is paved already.
    void Inlay(const Outline& plan, const Pavement& pavement, float heading = 0);
    void Inlay(const std::vector<Facet>& facets, const Pavement& pavement, float heading = 0);
    /// Paint on paved ground; alpha lets the paving show through.
    void Mark(const Outline& plan, Color color);
    /// Ground of any shape, seen and solid, as part of the mesh collider of that name.
    void Lay(const std::string& collider, const std::vector<Facet>& facets,
             const Pavement& pavement, float heading = 0);

    void Draw(const Spot& spot, Reach reach, Figure figure);
    /// Optional detail, which has no collider and claims no ground.
    void Adorn(Decor level, const Spot& spot, Reach reach, Figure figure);
    void Add(Landmark landmark);
    /// Read by someone whom the spot faces.
    void Sign(const Spot& spot, std::string text, float emSize, Color color = Color::Grey(1),
              std::string name = "Sign");
    /// The size of letters with which a line of text fills a board.
    static float EmToFit(std::string_view text, float width, float height);

    /// A box collider, given in the spot's frame.
    void Solid(std::string name, const Spot& spot, Vec3 center, Vec3 size);
    /// The same, standing on the spot's ground between two corners, and claimed as a building.
    void Building(std::string name, const Spot& spot, Vec3 from, Vec3 to);
    /// Adds facets to the mesh collider of that name.
    void Shell(const std::string& name, const std::vector<Facet>& facets);
    void ShellOf(const std::string& name, const MeshData& shape);
    /// The same for what is solid just as it is drawn.
    void ShellOf(const std::string& name, const Spot& spot, const Figure& figure);
    /// Adds an upright prism to it: a trunk, a post, a round tower.
    void Column(const std::string& name, Vec3 base, float radius, float height, int sides = 4);

    /// Anything else, made on the main thread under the chunk's root.
    void Then(BuildStep step);

    /// Hands everything over, to be made under a root object of that name.
    void MoveInto(ScenePlan& plan, const std::string& rootName);

private:
    struct Box {
        std::string name;
        Spot spot;
        Vec3 size;
    };
    struct Triangles {
        std::vector<Vec3> corners;
        std::vector<uint32_t> indices;
    };

    Scenery scenery;
    std::vector<Footprint> footprints;
    std::vector<Box> boxes;
    std::map<std::string, Triangles> shells;
    std::vector<BuildStep> steps;
};

/// Makes a landmark's object; for steps that go on to add to it.
SceneObject& MakeLandmark(SceneObject& parent, const Landmark& landmark);

/// Footsteps sound by these collider names.
inline const std::string PavedCollider = "RoadPaving";
inline const std::string LawnCollider = "GroundCollider";
/// A door, or the porch round it, where it stands out from its wall.
inline const std::string DoorCollider = "DoorCollision";

} // namespace Zolvan

#pragma once

#include "content/economy/interiors/BakedLight.h"
#include "content/kit/Kit.h"
#include "content/people/Citizens.h"

#include <string>
#include <vector>

namespace Zolvan {

/// A piece of furniture in its own frame: it stands on y 0 and its front faces +z.
struct Furnishing {
    Kit::Drawing drawing;
    Vec3 solid; ///< The size of the box that blocks the way; zero for none.
};

struct Finish {
    Surface surface;
    Color tint;
};

/// The plan of a closed room, with its floor at y 0. Write it down, then build it as often as
/// needed.
class Interior {
public:
    /// `room` is the free space; floor, walls and ceiling go round it.
    Interior(Bounds room, Finish floor, Finish walls, Color ambient, float grain = 0.7f);

    /// Seen and solid, between two corners.
    void Block(Vec3 from, Vec3 to, Finish finish);
    /// Only seen, between two corners.
    void Trim(Vec3 from, Vec3 to, Finish finish);
    void Draw(Kit::Drawing drawing);
    /// `yaw` is a multiple of 90 for anything solid.
    void Put(const Furnishing& furnishing, Vec3 position, float yaw = 0);
    /// An unseen bar of that width and height: a flight of stairs, a railing.
    void Barrier(Vec3 from, Vec3 to, Vec2 section);
    /// An unseen upright cylinder.
    void RoundBarrier(Vec3 base, float radius, float height);

    /// Light without a fitting.
    void Glow(Vec3 position, Color color, float range);
    /// A shaded lamp that hangs from the ceiling.
    void Pendant(Vec3 position, Color shade, float range = 6);
    /// A real light for the people in the room, who have no baked light.
    void LightPeople(Vec3 position, Color color, float range);

    void Sign(std::string text, Vec3 position, float facingYaw, float emSize,
              Color color = Color::Grey(1));
    void Person(std::string name, Vec3 position, float yaw, CitizenPlan plan);
    /// Someone seated at an unturned café table, on its -x or +x `side`. `number` picks the look.
    void Diner(Vec3 table, float side, int number);

    void BuildUnder(SceneObject& root);

private:
    struct Solid {
        Vec3 center;
        Vec3 size;
        Quat rotation;
    };
    using Step = std::function<void(SceneObject&)>;

    void AddSolid(const Bounds& box);
    void AddLamps(SceneObject& root) const;

    Bounds room;
    BakedLight light;
    std::vector<Kit::Drawing> drawings;
    std::vector<Solid> solids;
    std::vector<BakedLight::Lamp> realLamps;
    std::vector<Step> steps;
    std::shared_ptr<Mesh> mesh; ///< Shared by every copy that is built.
};

} // namespace Zolvan

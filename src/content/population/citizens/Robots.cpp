/*
 * Builds four robots, one per entry in the livery table, and registers them with a district of
 * their own. Each is a skeleton with rigid painted pieces hung on its joints, then animated as a
 * citizen. The order matters: the pieces look the joints up by name, so the skeleton must exist
 * first, and both come before the plan that sets the robot walking. The table index doubles as the
 * robot's kind and decides its post, number and boldness.
 */
#include "content/kit/Kit.h"
#include "content/people/RigLayout.h"
#include "content/population/citizens/Crowd.h"
#include "content/population/citizens/Crowds.h"
#include "engine/render/MeshRenderer.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/population/citizens/RobotCitizen.h"

namespace Zolvan::Crowds {
namespace {

constexpr Color Frame = Color::Hex(0x30343c);
// The robots take 9001 to 9004 by hand, as no Crowd counts for them. A Crowd with block 9 would
// draw on the same thousand, so that block must stay free.
constexpr int FirstId = 9001;

struct Livery {
    Color shell;
    Color light;
    bool carriesBox;
};

/// By kind: guide, courier, repair, security.
constexpr Livery Liveries[] = {{Color::Hex(0xeef1f4), Color::Hex(0x4fd6ff), false},
                               {Color::Hex(0xf2c230), Color::Hex(0x7dffb0), true},
                               {Color::Hex(0xe8793a), Color::Hex(0xfff0a0), true},
                               {Color::Hex(0x35456b), Color::Hex(0xff5a4f), false}};

/// A plated bone that hangs from a ball joint.
Kit::Drawing Limb(Livery livery, float length, float radius)
{
    // Captured by value, because the drawing runs after the parameters are gone. The shell's axis
    // starts 1.6 radii below the joint, 0.096 for a thigh, and stops 1.4 radii short of the end,
    // which leaves bare frame at the joints.
    return [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Metal, Frame)
            .Sphere({}, radius, 8)
            .Rod({}, Vec3::Down * length, radius * 0.5f, 6);
        mesh.Use(Surface::Glossy, livery.shell)
            .Capsule(Vec3::Down * (1.6f * radius), Vec3::Down * (length - 1.4f * radius),
                     radius * 1.1f, radius * 0.8f, 8);
    };
}

/// Twelve rigid pieces.
void AddShell(SceneObject& visual, Livery livery)
{
    using namespace HumanMeasures;
    Kit::AddModel(visual, "RobotTorso", [livery](MeshBuilder& mesh) {
        mesh.Use(Surface::Metal, Frame)
            .Cylinder({0, 0.98, 0}, 0.075f, 0.2f)
            .Cylinder({0, 1.44, 0}, 0.035f, 0.12f);
        mesh.Use(Surface::Glossy, livery.shell)
            .BevelBox({0, 1.3, 0}, {0.3, 0.33, 0.22}, 0.06f)
            .BevelBox({0, 0.96, 0}, {0.24, 0.14, 0.17}, 0.05f);
        // Still in the shell's paint. The box is 0.28 deep around -0.25, so it begins at -0.11,
        // where the torso's back ends.
        if (livery.carriesBox)
            mesh.BevelBox({0, 1.26, -0.25}, {0.38, 0.42, 0.28}, 0.03f);
        // The torso's front is at 0.11, so the light stands 2 mm clear of it, as the eyes do
        // before the visor.
        mesh.Use(Surface::Glowing, livery.light)
            .Plate(Outlines::Ellipse({0.035, 0.035}, 12), {0, 1.34, 0.112});
    });
    Kit::AddModel(*visual.Find("HeadRig"), "RobotHead", [livery](MeshBuilder& mesh) {
        mesh.Use(Surface::Glossy, livery.shell).BevelBox({0, 0.14, 0}, {0.21, 0.21, 0.2}, 0.06f);
        mesh.Tint(Color::Hex(0x14161b)).BevelBox({0, 0.145, 0.085}, {0.16, 0.11, 0.05}, 0.022f);
        mesh.Use(Surface::Metal, Frame)
            .Rod({-0.12, 0.14, 0}, {0.12, 0.14, 0}, 0.035f)
            .Rod({0.11, 0.14, 0}, {0.11, 0.32, -0.02}, 0.005f, 4);
        for (const float x : {-0.034f, 0.034f})
            mesh.Use(Surface::Glowing, livery.light)
                .Plate(Outlines::Ellipse({0.013, 0.02}, 10), {x, 0.15, 0.112});
    });
    for (const std::string side : {"left", "right"}) {
        Kit::AddModel(*visual.Find(side + "Arm"), "RobotUpperArm",
                      Limb(livery, RigLayout::UpperArm, 0.048f));
        Kit::AddModel(*visual.Find(side + "Arm/Elbow"), "RobotForearm",
                      [livery](MeshBuilder& mesh) {
                          // Draws the limb into this same mesh, so that the hand added below its
                          // end moves with the forearm.
                          Limb(livery, Forearm, 0.038f)(mesh);
                          mesh.Use(Surface::Metal, Frame)
                              .BevelBox(Vec3::Down * (Forearm + 0.05f), {0.04, 0.13, 0.08}, 0.016f);
                      });
        Kit::AddModel(*visual.Find(side + "Leg"), "RobotThigh", Limb(livery, Thigh, 0.06f));
        Kit::AddModel(*visual.Find(side + "Leg/Knee"), "RobotShin", Limb(livery, Shin, 0.05f));
        // Hung from the knee and drawn a shin's length below it, so the foot follows the shin
        // without a joint of its own.
        Kit::AddModel(*visual.Find(side + "Leg/Knee"), "RobotFoot", [](MeshBuilder& mesh) {
            mesh.Use(Surface::Metal, Frame)
                .Sphere(Vec3::Down * Shin, 0.045f, 8)
                .BevelBox({0, -Shin - 0.07f, 0.05}, {0.11, 0.075, 0.26}, 0.025f);
        });
    }
}

} // namespace

void AddRobots(SceneObject& chunk)
{
    auto& district = chunk.CreateChild("Robots").Add<AmbientDistrict>();
    for (int kind = 0; kind < std::ssize(Liveries); ++kind) {
        // The posts run from x 5130 to 5190 in steps of 20, and the 15 m routes lie side by side
        // without crossing.
        const Vec3 post{5130 + 20 * kind, -14, 2440};
        SceneObject& robot = district.Object().CreateChild(fmt::format("Robot{}", kind), post);
        robot.Add<RobotCitizen>().kind = kind;
        SceneObject& visual = robot.CreateChild("Visual");
        BuildSkeleton(visual);
        AddShell(visual, Liveries[kind]);
        const CitizenPlan plan{.number = FirstId + kind,
                               .route = {post, post + Vec3::Forward * 15},
                               .speed = 0.8f,
                               .disturbable = true,
                               .bold = kind == 3};
        district.citizens.emplace_back(AnimateAsCitizen(robot, visual, plan));
    }
}

} // namespace Zolvan::Crowds

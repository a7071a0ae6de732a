/*
 * Builds the props from code and hangs them on a citizen's rig. The Add functions expect a
 * finished skeleton: the phone looks up an elbow joint, and the other props are placed in the
 * frame of the rig's root. Backpack, phone and scooter meshes are function statics, made on first
 * use and shared by every citizen after that. The guitar also brings its own sound source, and the
 * scooter hands back its wheels so that the caller can turn them.
 */
#include "content/people/CitizenProps.h"

#include "content/kit/Kit.h"
#include "content/sound/GuitarMusic.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/sound/StreetMusicVolume.h"

namespace Zolvan::CitizenProps {
namespace {

// Outer radius, tyre included. The wheels' lowest point is 0.275 - 0.145 = 0.13 above the
// scooter's origin, which AddScooter puts 0.22 below the rig's root, so they reach 0.09 below that
// root.
constexpr float WheelRadius = 0.145f;
/// In the scooter's frame, whose origin lies below the road.
constexpr float AxleHeight = 0.275f;
// Used twice, as the top end of the steering column and as the place of the separate bar mesh,
// which keeps the two joined.
constexpr Vec3 Handlebar{0, 1.27, 0.4};
constexpr Vec3 FrontAxle{0, AxleHeight, 0.52};
constexpr Vec3 RearAxle{0, AxleHeight, -0.52};

std::shared_ptr<Mesh> Backpack(uint32_t color)
{
    return Kit::MakeMesh("ResidentBackpack", [color](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Color::Hex(color))
            .BevelBox({0, 1.22, -0.175}, {0.27, 0.36, 0.14}, 0.05f);
        mesh.Tint(Color::Hex(color).Shaded(0.75f))
            .BevelBox({0, 1.14, -0.25}, {0.2, 0.15, 0.05}, 0.02f);
        // Each strap runs from the top of the pack over the shoulder, down the chest and back
        // under the arm. Every x is a multiple of the loop's value, so the second strap mirrors
        // the first; the factors up to 1.6 lead it outward round the ribs.
        for (const float x : {-0.1f, 0.1f})
            mesh.Tube({{x, 1.38, -0.13},
                       {x, 1.47, -0.06},
                       {x, 1.47, 0.03},
                       {x, 1.36, 0.118},
                       {x * 1.25f, 1.24, 0.12},
                       {x * 1.6f, 1.14, 0.02},
                       {x * 1.2f, 1.1, -0.13}},
                      {0.012f}, 4);
    });
}

void DrawGuitar(MeshBuilder& mesh)
{
    // Everything below is drawn upright in the guitar's own frame, and this tilts it into the
    // player's arms. It has to stay a named variable, since the frame applies while it lives.
    const auto held = mesh.At({0.16, 1.16, 0.29}, Quat::Euler(0, 18, 65));
    const Outline half = Outlines::Smoothed(Outline{{0, -0.22},
                                                    {0.14, -0.18},
                                                    {0.18, -0.07},
                                                    {0.115, 0.05},
                                                    {0.135, 0.16},
                                                    {0.08, 0.235},
                                                    {0, 0.25}},
                                            2);
    Outline body = half;
    // Walks back up the outline with x negated to close the left side. The first and last points
    // lie on the axis and are skipped, or they would appear twice: 7 points would give 5 mirrored
    // ones and 12 corners in all.
    for (size_t corner = half.size() - 2; corner > 0; --corner)
        body.push_back({-half[corner].x, half[corner].y});
    mesh.Use(Surface::Matte, Color::Hex(0xd9a054)).Extrude(body, -0.045f, 0.045f);
    mesh.Tint(Color::Hex(0x241812)).Plate(Outlines::Ellipse({0.045, 0.045}, 12), {0, 0.08, 0.047});
    // The parts are stacked in z so that no two faces coincide: the body's front is at 0.045, the
    // neck's at 0.0525, and the strings start at 0.054.
    mesh.Tint(Color::Hex(0x4a2e1e))
        .Box({0, 0.39, 0.04}, {0.048, 0.5, 0.025})
        .Box({0, 0.69, 0.035}, {0.07, 0.12, 0.02})
        .Box({0, -0.08, 0.05}, {0.13, 0.025, 0.012});
    // Spans y from -0.08 to 0.64, from the bridge to just over the lower end of the head.
    mesh.Tint(Color::Hex(0xe8e2d0)).Box({0, 0.28, 0.055}, {0.022, 0.72, 0.002});
}

void DrawScooter(MeshBuilder& mesh)
{
    mesh.Use(Surface::Matte, Color::Hex(0x2b2e34))
        .BevelBox({0, 0.262, -0.04}, {0.2, 0.05, 0.7}, 0.018f);
    mesh.Tint(Color::Hex(0x35c2a5))
        .Tube({{0, 0.26, 0.28}, {0, 0.42, 0.38}, {0, 0.52, 0.485}}, {0.028f})
        .Rod(FrontAxle + Vec3::Up * 0.15f, Handlebar, 0.022f);
    mesh.Beam({0, 0.3, -0.36}, {0, 0.44, -0.46}, {0.07, 0.012})
        .Beam({0, 0.44, -0.46}, {0, 0.43, -0.62}, {0.07, 0.012});
    // One fork leg and one rear stay on each side of the wheels, 0.04 off the middle.
    for (const float x : {-0.04f, 0.04f})
        mesh.Rod(FrontAxle + Vec3::Right * x, FrontAxle + Vec3{x, 0.18, -0.02}, 0.012f, 5)
            .Rod(RearAxle + Vec3::Right * x, {x, 0.26, -0.36}, 0.012f, 5);
}

} // namespace

void AddBackpack(SceneObject& visual, int number)
{
    static const std::shared_ptr<Mesh> packs[] = {Backpack(0xc9553d), Backpack(0x3d5a80),
                                                  Backpack(0xd9a83e)};
    // The number wraps round the three colours, so 4 gives the second pack.
    Kit::AddMesh(visual, "ResidentBackpack", packs[Math::Wrap(number, std::size(packs))])
        .castShadows = false;
}

void AddPhone(SceneObject& visual)
{
    static const auto phone = Kit::MakeMesh("Phone", [](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Color::Hex(0x22252b))
            .BevelBox({-0.028, -0.35, 0.005}, {0.01, 0.14, 0.068}, 0.004f);
    });
    // Hung on the elbow rather than the root, so the phone follows the forearm as it bends. The
    // joint must exist, as the result of Find is used unchecked.
    Kit::AddMesh(*visual.Find("rightArm/Elbow"), "Phone", phone).castShadows = false;
}

void AddGuitar(SceneObject& visual)
{
    Kit::AddModel(visual, "Guitar", DrawGuitar);
    auto& music = visual.Add<AudioSource>();
    music.clip = GuitarMusic();
    music.loop = true;
    music.playWhenEnabled = true;
    music.spatial = true;
    music.minDistance = 3;
    music.maxDistance = 35;
    // The volume component needs to know which source it controls, so it comes after the source.
    visual.Add<StreetMusicVolume>().source = music;
}

std::vector<Ref<SceneObject>> AddScooter(SceneObject& visual)
{
    static const auto frame = Kit::MakeMesh("RentalScooter", DrawScooter);
    static const auto bar = Kit::MakeMesh("RentalScooterBar", [](MeshBuilder& mesh) {
        mesh.Use(Surface::Matte, Color::Hex(0x2b2e34))
            .Rod({-0.31, 0, 0}, {0.31, 0, 0}, 0.016f)
            .BevelBox({0, 0.01, 0}, {0.07, 0.04, 0.08}, 0.012f);
    });
    static const auto wheel = Kit::MakeMesh("RentalScooterWheel", [](MeshBuilder& mesh) {
        // The ring and spokes are modelled lying flat, then turned a quarter about z so that the
        // axle points along x.
        const auto upright = mesh.At({}, Quat::Euler(0, 0, 90));
        // The ring's radius leaves out the tyre's thickness, so that the outer edge comes to
        // WheelRadius.
        mesh.Use(Surface::Matte, Color::Hex(0x1d1e21)).Torus({}, WheelRadius - 0.028f, 0.028f, 14);
        mesh.Tint(Color::Hex(0xb9bfc6)).Box({}, {0.2, 0.02, 0.03}).Box({}, {0.03, 0.02, 0.2});
    });

    SceneObject& scooter = visual.CreateChild("ElectricScooter", {0, -0.22, -0.07});
    Kit::AddMesh(scooter, "Frame", frame);
    Kit::AddMesh(scooter, "Handlebar", bar, Materials::Palette(), Handlebar);
    // Front wheel first, then rear. They are objects of their own, apart from the frame's mesh, so
    // each can spin about its axle.
    return {Kit::AddMesh(scooter, "FrontWheel", wheel, Materials::Palette(), FrontAxle).Object(),
            Kit::AddMesh(scooter, "RearWheel", wheel, Materials::Palette(), RearAxle).Object()};
}

} // namespace Zolvan::CitizenProps

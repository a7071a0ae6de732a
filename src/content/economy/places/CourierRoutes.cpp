/*
 * Lays out the courier job on two maps. AddPoint makes a networked point with its trigger but
 * nothing to see; AddDesk or AddFigure then gives it a look; AddRoute makes the route, which is
 * linked to its points by reference. The starter room has a separate desk for each step, while in
 * the city one citizen both gives the job and hands over the parcel.
 */
#include "content/economy/places/CourierRoutes.h"

#include "content/kit/Kit.h"
#include "content/people/Citizens.h"
#include "engine/net/NetworkObject.h"
#include "engine/physics/BoxCollider.h"
#include "game/economy/courier/CourierPoint.h"
#include "game/economy/courier/CourierRoute.h"
#include "game/population/citizens/AmbientCitizen.h"
#include "game/population/citizens/AmbientDistrict.h"
#include "game/shared/Layers.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr Color Livery = Color::Hex(0x1f8f84);
constexpr Color Cardboard = Color::Hex(0xc99a5f);

// Delivery points are numbered from 1 within their route; terminals and pickups keep the default
// 0.
CourierPoint& AddPoint(SceneObject& map, std::string name, Vec3 position, float yaw,
                       CourierPointKind kind, std::string displayName, uint16_t id = 0)
{
    SceneObject& object = map.CreateChild(std::move(name), position, Quat::FromYaw(yaw));
    object.Add<NetworkObject>();
    CourierPoint& point = object.Add<CourierPoint>();
    point.kind = kind;
    point.displayName = std::move(displayName);
    point.pointId = id;

    // The trigger sits on a child so that the Interactable layer does not touch the point's own
    // object, which carries the desk's collider. It reaches 0.2 past the desk's front and 0.1 past
    // its sides, so a look at the desk meets the trigger first.
    SceneObject& pick = object.CreateChild("PickTrigger", {0, 1, 0});
    pick.SetLayer(Layers::Interactable);
    BoxCollider& trigger = pick.Add<BoxCollider>();
    trigger.SetSize({1.2, 2, 1});
    trigger.SetTrigger(true);
    return point;
}

void DrawParcel(MeshBuilder& mesh, Vec3 base, Vec3 size, float yaw)
{
    // `base` is the underside of the parcel, so the frame is raised by half its height.
    const auto placed = mesh.At(base + Vec3::Up * (size.y / 2), yaw);
    mesh.Use(Surface::Matte, Cardboard).BevelBox({}, size, 0.012f, Shading::Flat);
    // The tape is 0.004 larger than the box in height and depth, to show 0.002 proud of its faces.
    mesh.Tint(Color::Hex(0xf2e2bd)).Box({}, {0.07, size.y + 0.004, size.z + 0.004});
}

void DrawParcelStack(MeshBuilder& mesh)
{
    // Each base is the sum of the heights below it: 0.4, then 0.4 + 0.3 = 0.7. A parcel of another
    // height shifts those above.
    DrawParcel(mesh, {}, {0.6, 0.4, 0.5}, 4);
    DrawParcel(mesh, {0.03, 0.4, 0}, {0.45, 0.3, 0.4}, -14);
    DrawParcel(mesh, {0, 0.7, 0.02}, {0.28, 0.18, 0.26}, 22);
}

/// A desk under a sign, with parcels on it where they are handed out.
void AddDesk(CourierPoint& point, const std::string& caption)
{
    // Read before the drawing is made, so that the lambda copies a bool and holds no reference to
    // the point.
    const bool stocked = point.kind == CourierPointKind::Pickup;
    Kit::AddModel(point.Object(), "Desk", [=](MeshBuilder& mesh) {
        mesh.Use(Surface::Glossy, Livery).BevelBox({0, 0.45, 0}, {1, 0.9, 0.6}, 0.04f);
        mesh.BevelBox({0, 2, -0.25}, {1.7, 0.44, 0.08}, 0.03f);
        mesh.Use(Surface::Metal, Color::Grey(0.8f)).Box({0, 0.92, 0}, {1.06, 0.04, 0.66});
        mesh.Rod({-0.45, 0.9, -0.25}, {-0.45, 1.8, -0.25}, 0.025f)
            .Rod({0.45, 0.9, -0.25}, {0.45, 1.8, -0.25}, 0.025f);
        mesh.Use(Surface::Matte, Color::Grey(0.12f)).Box({0, 0.66, 0.3}, {0.6, 0.07, 0.02});
        // The top of the desk. The frame covers both branches, so the stack and the screen are
        // measured from there.
        const auto top = mesh.At({0, 0.94, 0});
        if (stocked) {
            DrawParcelStack(mesh);
        } else {
            // Leans the screen back so that its face looks slightly upwards.
            const auto tilted = mesh.At({0, 0.2, -0.05}, Quat::Euler(-25, 0, 0));
            mesh.Box({}, {0.56, 0.4, 0.04})
                .Use(Surface::Glowing, Color::Hex(0x9fe8dc))
                .Panel({0, 0, 0.025}, {0.5, 0.34});
        }
    });
    Kit::AddSolid(point.Object(), "DeskCollision", {0, 0.45, 0}, {1, 0.9, 0.6});
    Kit::AddSign(point.Object(), "Caption", caption, {0, 2, -0.2}, 0, 0.2f);
}

/// The point is the citizen itself: one of its own would be a second speaker, with a stranger's
/// lines, in the same place.
void AddFigure(CourierPoint& point, int number)
{
    AmbientCitizen& figure =
        BuildCitizen(point.Object(), {.number = number, .activity = AmbientActivity::Talk});
    figure.visual->SetName("Citizen");
    point.Object().Add<AmbientDistrict>().citizens = {figure};
}

CourierRoute& AddRoute(SceneObject& map)
{
    SceneObject& object = map.CreateChild("CourierRoute");
    object.Add<NetworkObject>();
    return object.Add<CourierRoute>();
}

} // namespace

void AddStarterRoomCourierRoute(SceneObject& map)
{
    using enum CourierPointKind;
    CourierRoute& route = AddRoute(map);
    route.terminal = AddPoint(map, "JobTerminal", {-8, 0, -16}, 0, Terminal, "Диспетчер");
    route.pickup = AddPoint(map, "ParcelDepot", {-4, 0, -16}, 0, Pickup, "Склад");
    route.deliveries = {
        AddPoint(map, "CafeDelivery", {4, 0, -14}, 180, Delivery, "Кафе", 1),
        AddPoint(map, "PostDelivery", {8, 0, -16}, 0, Delivery, "Почта", 2),
        AddPoint(map, "WorkshopDelivery", {12, 0, -14}, 180, Delivery, "Мастерская", 3)};
    // Runs after the points exist, since it gives a desk to every courier point found under the
    // map, including those made by other code before this call.
    for (const Ref<CourierPoint>& point : map.GetAllInChildren<CourierPoint>())
        AddDesk(*point, point->displayName);
}

void AddCityCourierRoute(SceneObject& map)
{
    CourierPoint& courier =
        AddPoint(map, "PlazaCourier", PlazaCourierPoint, 180, CourierPointKind::Terminal, "Курьер");
    AddFigure(courier, 4);
    // Only a decoration beside the courier; the trigger belongs to the figure.
    Kit::AddModel(map, "CourierParcels", DrawParcelStack, {5.15, 0.06, -16.7});

    CourierPoint& receiver = AddPoint(map, "MosqueReceiver", {2, 1.75, 29}, 180,
                                      CourierPointKind::Delivery, "Смотритель Кул-Шарифа", 1);
    AddFigure(receiver, 2);

    CourierRoute& route = AddRoute(map);
    route.terminal = courier;
    // The same object serves as terminal and pickup, which goes together with handoverAtTerminal
    // below.
    route.pickup = courier;
    route.deliveries = {receiver};
    route.handoverAtTerminal = true;
    // A bare marker on the way in, between the plaza at z -17 and the receiver at z 29.
    route.entranceWaypoint = map.CreateChild("MosqueEntrance", {0, 1.75, 8});
}

} // namespace Zolvan

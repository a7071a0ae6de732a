/*
 * Registers templates that fill a row with figures for pictures. The walkers and faces go through
 * AddFigure, which dresses a bare rig and freezes it in one stride, whereas the activity row uses
 * real citizens collected in an AmbientDistrict.
 */
#include "content/people/LineUps.h"

#include "content/people/Citizens.h"
#include "engine/scene/ObjectTemplate.h"
#include "game/characters/appearance/CitizenFacePresentation.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/characters/body/HumanMotion.h"
#include "game/population/citizens/AmbientDistrict.h"

namespace Zolvan {
namespace {

void AddFigure(SceneObject& row, Vec3 position, float yaw, int gender, int look,
               const HumanStride& stride)
{
    // The outer object carries place and yaw, so the figure's own local pose starts out neutral.
    SceneObject& figure =
        AddHumanoid(row.CreateChild("Place", position, Quat::FromYaw(yaw)), "Figure");
    GarmentPresentation::Identity(figure, gender, look % CitizenFaceCatalog::StyleCount);
    GarmentPresentation::Ensure(figure)->SetLook(look, gender);
    HumanJoints joints;
    joints.FindJoints(figure);
    HumanMotion(figure, joints).Apply(stride);
}

void AddWalkers(SceneObject& row, int gender)
{
    for (int look = 0; look < 8; ++look)
        AddFigure(row, Vec3::Right * (0.8f * (3.5f - look)), 20, gender, look,
                  {.cycle = 0.13f * look, .amount = 1, .speed = 1.2f});
}

void AddActivities(SceneObject& row)
{
    auto& district = row.Add<AmbientDistrict>();
    // Guitar is the upper bound, so an activity declared after it would not be shown.
    for (int index = 0; index <= static_cast<int>(AmbientActivity::Guitar); ++index) {
        // Steps of 9 vary the looks: the first five numbers, 1, 10, 19, 28 and 37, give body types
        // 1, 0, 4, 3 and 2. Odd places are women, and only places 0 and 3 get a backpack.
        const CitizenPlan plan{.number = 9 * index + 1,
                               .attire = {index % 2 == 1},
                               .activity = static_cast<AmbientActivity>(index),
                               .backpack = index % 3 == 0 && index < 6};
        district.citizens.emplace_back(
            AddCitizen(row, "Citizen", Vec3::Right * (3.0f - index), 35, plan));
    }
}

} // namespace

void RegisterPeopleLineUps()
{
    ObjectTemplate::Register("MenLineUp", [](SceneObject& row) { AddWalkers(row, 0); });
    ObjectTemplate::Register("WomenLineUp", [](SceneObject& row) { AddWalkers(row, 1); });
    ObjectTemplate::Register("ActivityLineUp", AddActivities);
    ObjectTemplate::Register("FaceLineUp", [](SceneObject& row) {
        // Faces 0 to 2 are men and 3 to 5 women. Every second one stands 0.25 further back, as
        // they are only 0.33 apart.
        for (int face = 0; face < 6; ++face)
            AddFigure(row, {0.33 * (2.5 - face), 0, -0.25 * (face % 2)}, 0, face / 3, face, {});
    });
}

} // namespace Zolvan

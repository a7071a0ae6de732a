#pragma once

#include "engine/scene/Component.h"
#include "game/population/animals/NaturalAnimalCatalog.h"

namespace Zolvan {

class AnimalClips;
class CityAnimal;

/// The skinned model of an animal, and its poses.
class NaturalAnimalPresentation final : public Component {
public:
    struct Motion {
        double clock = 0;
        float phase = 0;
        double travelled = 0;
        float velocity = 0;
        float cruiseSpeed = 0;
        bool reacting = false;
        Vec3 viewer;
    };

    /// Swaps the animal's simple rig for the catalog's model. Empty when there is none.
    static Ref<NaturalAnimalPresentation> Install(CityAnimal& animal);

    /// Gives `visual` the model's joints, which it returns, and its skin in three levels of detail.
    static std::vector<Ref<SceneObject>> BuildSkeleton(SceneObject& visual,
                                                       const NaturalAnimalModel& model);

    void Build(const NaturalAnimalModel& data);
    bool Ready() const { return static_cast<bool>(visual); }

    /// For an animal that has walked at `speed` ever since the clock began.
    void Pose(double clock, float phase, float speed, bool idle, bool reacting, Vec3 viewer) const;
    void PoseMotion(const Motion& motion) const;

private:
    void PoseByClips(const Motion& motion, float walking) const;
    void PoseHeadAndTail(const Motion& motion, float clock) const;
    void PoseLeg(int leg, float cycle, float walking) const;

    NaturalAnimalModel model;
    Ref<SceneObject> visual;
    Ref<AnimalClips> authored;
    std::vector<Ref<SceneObject>> bones;
};

} // namespace Zolvan

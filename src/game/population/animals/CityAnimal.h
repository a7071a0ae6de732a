#pragma once

#include "engine/scene/Component.h"
#include "game/population/Audience.h"
#include "game/population/animals/AnimalRoute.h"
#include "game/population/animals/CityAnimalKind.h"

namespace Zolvan {

class NaturalAnimalPresentation;

/// An animal that roams by the shared clock. At its first showing the catalog's model of its kind
/// takes the place of `body`; the simple rig below serves when there is none.
class CityAnimal final : public Component {
public:
    CityAnimalKind kind = CityAnimalKind::Cat;
    std::vector<Vec3> route; ///< In world space; read once. A pigeon flies high above it.
    float speed = 1;
    float phase = 0;
    bool resting = true;

    Ref<SceneObject> body; ///< Without it the animal never shows.
    Ref<SceneObject> head;
    Ref<SceneObject> tail;
    std::vector<Ref<SceneObject>> legs;
    std::vector<Ref<SceneObject>> wings;
    std::vector<Ref<SceneObject>> trunk;

    Vec3 Sample(double time) const { return SampleMotion(time).position; }
    AnimalSample SampleMotion(double time) const;

    /// A pigeon's height above its route, 9 to 13 m.
    float FlightHeight() const;

    /// Places and poses the animal if there is a viewer near enough, and hides it otherwise.
    void Present(double time, const Audience::Viewer& viewer);
    bool Visible() const { return visible; }
    /// The viewer is close enough to be looked at.
    bool Reacting() const { return reacting; }

private:
    void OnFrame() override;

    void PoseSimpleRig(float time, const AnimalSample& sample, Vec3 viewer) const;
    void PoseSimpleHead(float time, const AnimalSample& sample, Vec3 viewer) const;

    mutable std::optional<AnimalRoute> path;
    Ref<NaturalAnimalPresentation> natural;
    bool presentationChecked = false;
    bool visible = false;
    bool reacting = false;
};

} // namespace Zolvan
